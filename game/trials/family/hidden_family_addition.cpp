/*
 * Draws up to two bonuses of the finished family, lets the player mark one and sends it to the
 * server. The view doesn't close on the tap: the model changes the run once the choice is
 * answered, raises RUN_CHANGED, and the listener here closes the view and passes the host on to
 * FamilyRewards. The run must be known before the view is made, since its bonuses are read at
 * once.
 */
#include "game/trials/family/hidden_family_addition.h"

#include "engine/base/random.h"
#include "engine/widgets/list_view.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/alert_view.h"
#include "game/trials/family/family_rewards.h"
#include "game/trials/family/hidden_families.h"
#include "game/trials/family/model_hidden_family.h"

#include <algorithm>

using namespace HiddenFamilies;

static constexpr size_t OFFERS = 2;

static void say(std::string_view tip) {
    AlertView::showMessage(TableMetaHelper::getClientByKey(tip).text());
}

// The offers are read from config, since host has been moved from by then; the base class is built
// before the members, so config is already filled.
HiddenFamilyAddition::HiddenFamilyAddition(Value host)
    : BaseView(moduleName, std::move(host)), offers(getBonuses(familyOf(config.integer()))) {
    // Strikes out random entries until two are left: of five, three go. A family with two or fewer
    // keeps them all, and the order of the table stays.
    while (offers.size() > OFFERS)
        offers.erase(offers.begin() + randomWhole(0, static_cast<int>(offers.size()) - 1));
    loadSheet("hiddenfamily0");
    loadLayout("hiddenAddition");
    setHandle("btnContinueFight", [this] { choose(); });
    auto& family = model<ModelHiddenFamily>();
    showBonuses(*this, "layAttribute", family.getRun()->additions);
    setVisible("labNone", family.getRun()->additions.empty());
    showOffers();
    // It is chosen, or the run has begun anew elsewhere: there is nothing left to choose.
    listen(family, ModelHiddenFamily::RUN_CHANGED, [this, &family] {
        // Other news of the run arrives here too and must leave the view open as long as the bonus
        // is still owed.
        if (family.getRun()->schedule != FamilyRun::BonusOwed) goOn();
    });
}

void HiddenFamilyAddition::showOffers() {
    fillList("layCells", offers, [this](Cell& cell, const Property& offer) {
        cell.setPicture("layPhoto", getAttributePhoto(offer.id));
        cell.setText("labName", offer.name);
        cell.setText("labValue", offer.getText());
        cell.setVisible("imgSelectedIcon", chosen == offer.id);
        cell.setHandle("layPhoto", [this, id = offer.id] {
            chosen = id;
            // Filling the list again moves the mark from the old offer to the new one.
            showOffers();
        });
    });
}

void HiddenFamilyAddition::choose() {
    auto offer = std::ranges::find(offers, chosen, &Property::id);
    // With chosen still at 0 no offer is found, and the player is told to select one instead of a
    // request being sent.
    if (offer == offers.end()) return say("HiddenFamily_NeedSelect_OnAddition");
    model<ModelHiddenFamily>().chooseBonus_REQ(*offer, untilAnswered("btnContinueFight", [](bool isChosen) {
        // Success needs nothing here, because by then the news of the changed run leads to goOn().
        if (!isChosen) say("HiddenFamily_FailAddition_OnAddition");
    }));
}

void HiddenFamilyAddition::goOn() {
    // A view that is already being cleared away must not pass the host on again.
    if (isCleanup) return;
    close();
    model<FamilyRewards>().tellName(config);
}

void showBonuses(const LayoutOwner& view, std::string_view list, const std::vector<Property>& bonuses) {
    view.fillList(list, bonuses, [](Cell& cell, const Property& bonus) {
        cell.setText("name", bonus.name);
        cell.setText("value", bonus.getText());
    });
}
