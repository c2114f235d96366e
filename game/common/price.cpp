#include "game/common/price.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

Price Price::of(const Value& text) {
    const Value parts = splitText(text, ':');
    const int last = static_cast<int>(parts.size()) - 1;
    return {parts[last - 1].integer(), parts[last].number()};
}

Price Price::inParameter(std::string_view key, int place, char separator) {
    return of(splitText(TableMetaHelper::getSystemByKey(key), separator)[place - 1]);
}

static Value rowOf(int currency) {
    return TableMetaHelper::getData(DIC_AWARD)[std::to_string(currency)];
}

std::string Price::getName() const {
    return rowOf(currency)["name"].text();
}

std::string Price::getIcon() const {
    const std::string file = rowOf(currency)["noBgIcon"].text();
    return file.empty() ? "" : "res/icon/" + file;
}

double Price::getOwned() const {
    return model<ModelUser>().getRoleResource(currency);
}

void Price::sayLacking(std::string_view tip) const {
    AlertView::showMessage(formatWithParamsEx(TableMetaHelper::getClientByKey(tip), getName()));
}

double getResetPrice(const Value& baseAndStep, int resetsMade) {
    const Value parts = splitText(baseAndStep, ':');
    return parts[0].number() + parts[1].number() * resetsMade;
}
