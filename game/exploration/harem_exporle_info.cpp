/*
 * Fills a popup from the table row of an area: its name, the level it needs, its description and
 * the awards to be had. The constructor reads everything at once and keeps no reference to the
 * area, which the model may replace while the popup is open.
 */
#include "game/exploration/harem_exporle_info.h"

#include "game/common/long_text.h"
#include "game/items/prop_item.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

void HaremExporleInfo::show(const Area& area) {
    openOverMask(std::make_shared<HaremExporleInfo>(area), {.popup = true, .outsideCloses = true});
}

HaremExporleInfo::HaremExporleInfo(const Area& area) : BaseView(moduleName) {
    loadLayout("haremExporleInfo");
    setText("labelName", area.row["name"]);
    setText("labelLevel", area.getNeededLevel());
    auto words = std::make_shared<RichText>(TextStyle{.size = 23, .outlineWidth = 2});
    words->addText(area.row["des"].text(), HEX2RGB("#e5d996"));
    showLongText(*this, "labelDetails", words);
    // One text holds all the awards; it is split first, so that each gets a cell of its own.
    fillList("list", awardSplit(area.row["exploreAward"]),
             [](const Value& award) { return PropItem::ofAward(award); });
    setHandle("btnClose", [this] { close(); });
}
