/*
 * Reads prices from colon-separated text and answers questions about them by handing the type and
 * currency to the award lookups or to the model that keeps the player's stock.
 */
#include "game/common/price.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_award_type.h"
#include "game/items/model_prop.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

Price Price::of(const Value& text) {
    const Value parts = splitText(text, ':');
    const int last = static_cast<int>(parts.size()) - 1;
    // Counted from the end, as the type in front may be absent: "1:50" has last = 1 and falls back
    // to type "1", while "2:7001:3" gives type "2", currency 7001, amount 3.
    return {parts[last - 1].integer(), parts[last].number(), last > 1 ? parts[last - 2].text() : "1"};
}

Price Price::inParameter(std::string_view key, int place, char separator) {
    return of(splitText(TableMetaHelper::getSystemByKey(key), separator)[place - 1]);
}

std::string Price::getName() const {
    return ModelAwardType::getAward(type, currency)["name"].text();
}

std::string Price::getIcon() const {
    return ModelAwardType::getSmallPicture(type, currency);
}

double Price::getOwned() const {
    // Every type but "2" is looked up as a resource.
    return type == "2" ? model<ModelProp>().getPropNum(currency)
                       : model<ModelUser>().getRoleResource(currency);
}

void Price::sayLacking(std::string_view tip) const {
    AlertView::showMessage(formatWithParamsEx(TableMetaHelper::getClientByKey(tip), getName()));
}

double getResetPrice(const Value& baseAndStep, int resetsMade) {
    const Value parts = splitText(baseAndStep, ':');
    return parts[0].number() + parts[1].number() * resetsMade;
}
