/*
 * Lists the awards from its config with their names and closes on a button.
 */
#include "game/items/first_clear_award.h"

#include "engine/widgets/list_view.h"
#include "game/items/prop_item.h"
#include "game/text/texts.h"

HaremExporleFirstAward::HaremExporleFirstAward(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("firstClearAward");
    const Value awards = listAwards(config["awards"]);
    ListView& list = fillList(
        "list", awards, [](const Value& award) { return PropItem::ofAward(award, PropItem::Named::Yes); });
    // A few stand in the middle.
    constexpr float GAP = 24;
    const Size room = list.getSize();
    // The last thing has no gap after it. Without awards this is -24, which the check below turns
    // away; a row wider than the list keeps its size and scrolls.
    const float width = static_cast<float>(awards.size()) * (PropItem::SIDE + GAP) - GAP;
    if (width > 0 && width < room.width) list.setSize({width, room.height});
    setHandle("btnSure", [this] { close(); });
}
