#include "game/items/first_clear_award.h"

#include "game/items/prop_item.h"
#include "game/text/texts.h"

HaremExporleFirstAward::HaremExporleFirstAward(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("firstClearAward");
    fillList("list", awardSplit(config["awards"]),
             [](const Value& award) { return PropItem::ofAward(award, PropItem::Named::Yes); });
    setHandle("btnSure", [this] { close(); });
}
