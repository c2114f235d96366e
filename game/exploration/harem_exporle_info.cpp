#include "game/exploration/harem_exporle_info.h"

#include "game/items/prop_item.h"
#include "game/text/texts.h"

void HaremExporleInfo::show(const Area& area) {
    openOverMask(std::make_shared<HaremExporleInfo>(area), {.popup = true, .outsideCloses = true});
}

HaremExporleInfo::HaremExporleInfo(const Area& area) : BaseView(moduleName) {
    loadLayout("haremExporleInfo");
    setText("labelName", area.row["name"]);
    setText("labelLevel", area.getNeededLevel());
    setText("labelDetails", area.row["des"]);
    fillList("list", awardSplit(area.row["exploreAward"]),
             [](const Value& award) { return PropItem::ofAward(award); });
    setHandle("btnClose", [this] { close(); });
}
