#include "game/trials/family/hidden_family_chest_view.h"

#include "engine/widgets/list_view.h"
#include "game/common/price.h"
#include "game/items/model_award_type.h"
#include "game/items/prop_item.h"
#include "game/stage/display.h"
#include "game/text/texts.h"
#include "game/trials/family/hidden_families.h"
#include "game/trials/family/model_hidden_family.h"

#include <algorithm>

using namespace HiddenFamilies;

static void showChest(Cell& cell, int family) {
    const Value row = getHiddenFamilyDicById(family), award = awardSplit(row["buyString"])[0];
    const Price price = Price::of(row["buyPrice"]);
    cell.getWidget("item").addChild(PropItem::ofAward(award));
    cell.setText("labelName", ModelAwardType::getAward(award[0], award[1])["name"]);
    cell.setText("labelOriginal", row["originalPrice"]);
    cell.setText("labelPrice", price.amount);
    for (const char* icon : {"iconOriginal", "iconPrice"}) cell.setPicture(icon, price.getIcon());
}

HiddenFamilyChestView::HiddenFamilyChestView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("hiddenfamily0");
    loadLayout("hiddenChest");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnBuy", [this] { buy(); });
    setHandle("leftBtnLayer", [this] { strip->turnTo(strip->getPage() - 1); });
    setHandle("rightBtnLayer", [this] { strip->turnTo(strip->getPage() + 1); });
    strip = &getWidget<ListView>("layCon");
    strip->setPaged(true);
    strip->setScrollHandler([this] { showPage(); });
    events.listenTo(model<ModelHiddenFamily>().events, ModelHiddenFamily::RUN_CHANGED,
                    [this] { showChests(); });
    showChests();
}

void HiddenFamilyChestView::showChests() {
    const auto before = std::exchange(chests, model<ModelHiddenFamily>().getChests());
    if (chests.empty()) return close();
    if (chests == before) return;
    fillList("layCon", chests, showChest);
    strip->turnTo(static_cast<int>(chests.size()) - 1, 0);
    showPage();
}

void HiddenFamilyChestView::showPage() {
    const int page = strip->getPage(), last = static_cast<int>(chests.size()) - 1;
    setVisible("leftBtnLayer", page > 0);
    setVisible("rightBtnLayer", page < last);
    setPicture("imgFamily", getNamePicture(chests.at(static_cast<size_t>(std::clamp(page, 0, last)))));
}

void HiddenFamilyChestView::buy() {
    Widget& button = getWidget("btnBuy");
    display::setBtnEnabled(button, false);
    model<ModelHiddenFamily>().buySomething_REQ(
        chests.at(static_cast<size_t>(strip->getPage())),
        lifetime().guard([&button](bool) { display::setBtnEnabled(button, true); }));
}
