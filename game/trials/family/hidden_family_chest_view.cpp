/*
 * Sells the chests of the finished families, one page for each that isn't bought yet. The model
 * holds the truth: each RUN_CHANGED compares its list with the pages, rebuilds them when they
 * differ and closes the view when nothing is left. The arrows, the family's picture and the
 * purchase all go by the page that the strip shows.
 */
#include "game/trials/family/hidden_family_chest_view.h"

#include "engine/widgets/list_view.h"
#include "game/common/consumption_tips.h"
#include "game/items/model_award_type.h"
#include "game/items/prop_item.h"
#include "game/text/texts.h"
#include "game/trials/family/hidden_families.h"
#include "game/trials/family/model_hidden_family.h"

#include <algorithm>

using namespace HiddenFamilies;

static void showChest(Cell& cell, int family) {
    const Value row = getHiddenFamilyDicById(family), award = awardSplit(row["buyString"])[0];
    // One price serves both lines: the original amount is shown with the icon of the currency that
    // is really paid.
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
    listen(model<ModelHiddenFamily>(), ModelHiddenFamily::RUN_CHANGED, [this] { showChests(); });
    showChests();
}

void HiddenFamilyChestView::showChests() {
    const std::vector<int> left = model<ModelHiddenFamily>().getChests();
    // This has to come before the comparison: at the first call chests is empty too, so an empty
    // list would count as unchanged and the view would stay open without pages.
    if (left.empty()) return closeWithWindows();
    // News that doesn't touch the chests leaves the player on the page he has turned to.
    if (left == chests) return;
    chests = left;
    fillList("layCon", chests, showChest);
    // The families are in rising order, so the last page is the highest: with 1, 3 and 4 left it
    // is page 2, family 4.
    strip->turnTo(static_cast<int>(chests.size()) - 1, 0);
    showPage();
}

void HiddenFamilyChestView::showPage() {
    // With a single chest, front and back are the same family and both arrows vanish. The list
    // must not be empty here, which showChests() ensures.
    setVisible("leftBtnLayer", getFamily() != chests.front());
    setVisible("rightBtnLayer", getFamily() != chests.back());
    setPicture("imgFamily", getNamePicture(getFamily()));
}

// Whose chest is seen, also while a finger pulls the strip beyond its end.
int HiddenFamilyChestView::getFamily() const {
    const int last = static_cast<int>(chests.size()) - 1;
    return chests.at(static_cast<size_t>(std::clamp(strip->getPage(), 0, last)));
}

// Behind a purchase the next chest comes by itself: whoever taps on is asked whether he wants that one, too.
void HiddenFamilyChestView::buy() {
    // The family is fixed now, before any question is asked, so that a yes buys the chest that was
    // asked about even if the strip has moved since.
    auto pay = lifetime().guard([this, family = getFamily()] {
        auto& trial = model<ModelHiddenFamily>();
        // Where the answer was lost, the chest is gone all the same.
        trial.buySomething_REQ(family, untilAnswered("btnBuy", [this, family, &trial](bool) {
                                   // The model answers this before it raises RUN_CHANGED, so the
                                   // flag is set before the pages change. Once true it stays so,
                                   // and each further purchase is asked about.
                                   hasBought |= std::ranges::count(trial.getChests(), family) == 0;
                               }));
    });
    if (!hasBought) return pay();
    ConsumptionTips::ask(
        {"是否花费", Price::of(getHiddenFamilyDicById(getFamily())["buyPrice"]), "再买一只宝箱？"}, pay);
}
