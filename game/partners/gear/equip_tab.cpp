/*
 * The gear tab of the partner window, with two faces: the slots, and an overview of what each
 * quality asks for. refresh() draws both from the current partner, and decides whether the player
 * may fill slots or raise the quality. Requests go to ModelRole, and the news of a raised quality
 * comes back as ROLE_EQUIP_CHANGE, which opens the window that presents it.
 */
#include "game/partners/gear/equip_tab.h"

#include "engine/widgets/list_view.h"
#include "game/data/table_meta_helper.h"
#include "game/items/prop_item.h"
#include "game/partners/details/gains.h"
#include "game/partners/gear/detail_equip_item.h"
#include "game/partners/gear/equip_operate_view.h"
#include "game/partners/gear/equip_up_quality_view.h"
#include "game/partners/looks.h"
#include "game/partners/model_role.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"

#include <algorithm>

static constexpr int COLUMNS = 3;
static constexpr float THING = 84;

CharacterTabEquipView::CharacterTabEquipView(PartnerWindow& window)
    : PartnerTab(moduleName, window, "partnerGear") {
    setHandle("btnWearAll", [this] { wearAll(); });
    setHandle("btnQuality", [this] {
        model<ModelRole>().upQuality_REQ(getPartner().data->id, untilAnswered("btnQuality"));
    });
    listen(Event::ROLE_EQUIP_CHANGE, [this](const Value& news) {
        // The event also tells of other changes and other partners; only a raised quality of the
        // partner on show opens the window.
        if (!news["qualityUp"].isYes() || !(news["instanceId"] == getPartner().data->id)) return;
        hideGains();
        EquipUpQualityView::open(news);
    });
    setHandle("btnOverview", [this] { showOverview(true); });
    setHandle("btnOverviewBack", [this] { showOverview(false); });
}

// Whoever comes back from another tab finds the slots.
void CharacterTabEquipView::onEnter() {
    showOverview(false);
    PartnerTab::onEnter();
}

void CharacterTabEquipView::refresh() {
    const Partner& partner = *getPartner().data;
    // What another one waits for doesn't concern him.
    const bool isAnother = std::exchange(shown, partner.id) != partner.id;
    // Only when the partner changes. Enabling the buttons on each refresh would free one whose
    // request is still unanswered.
    if (isAnother)
        for (const char* button : {"btnWearAll", "btnQuality"})
            display::setBtnEnabled(getWidget(button), true);
    Widget& place = getWidget("slots");
    const Size step{place.getSize().width / COLUMNS, place.getSize().height / 2};
    // Slots are made when first needed and then kept. A partner with fewer leaves the rest hidden,
    // so switching between partners builds nothing anew.
    while (slots.size() < partner.equips.size()) {
        const auto i = static_cast<int>(slots.size());
        auto* slot = slots.emplace_back(place.add<CharacterDetailEquipItem>());
        slot->setAnchor(0.5f, 0.5f);
        // Fills rows from the top, where y is larger. In a place of 300 by 200, slot 0 is at (50,
        // 150) and slot 4, second in the lower row, at (150, 50).
        slot->setPosition(step.width * (static_cast<float>(i % COLUMNS) + 0.5f),
                          step.height * (1.5f - static_cast<float>(i / COLUMNS)));
    }
    for (size_t i = 0; i < slots.size(); i++) {
        slots[i]->setVisible(i < partner.equips.size());
        if (i < partner.equips.size()) slots[i]->show(partner, partner.equips[i]);
    }

    // True for an empty list as well, so a partner without slots counts as complete.
    const bool isComplete =
        std::ranges::all_of(partner.equips, [](const Gear& gear) { return gear.state == Gear::Worn; });
    // No row for the next quality means that this one is the highest.
    const bool isTop = TableMetaHelper::getRow(DIC_PARTNER_QUALITY, partner.quality + 1).isNothing();
    Widget& raise = getWidget("btnQuality");
    setVisible("btnWearAll", !isComplete);
    raise.setVisible(isComplete && !isTop);
    setVisible("labelTop", partner.equips.empty());
    setVisible("labelNeeds", !isComplete);
    if (std::exchange(pulses, isComplete && !isTop) != pulses) {
        pulsing.stop();
        // A pulse that is stopped midway leaves the button enlarged.
        raise.setScale(1);
        if (pulses) pulsing = raise.run(forever(sequence(scaleTo(1, 1.1f), scaleTo(1, 1))));
    }
    // An open overview is filled again in place. It keeps its scroll position for the same partner
    // and goes back to the start for another.
    if (!getWidget("overview").isVisible()) return;
    showOverview(true);
    if (isAnother) getWidget<ListView>("listQualities").scrollTo(0);
}

// 1 when at least one slot can be filled now, otherwise 0. Other paths get an empty value.
Value CharacterTabEquipView::guideField(std::string_view path) const {
    if (path != "guideMark") return {};
    return int{std::ranges::any_of(getPartner().data->equips, &Gear::isReady)};
}

void CharacterTabEquipView::wearAll() {
    const Partner& partner = *getPartner().data;
    // Leaving here when nothing is ready also means that openAll() below gets at least one piece
    // to lay out.
    if (std::ranges::none_of(partner.equips, &Gear::isReady)) return AlertView::showMessage("无丹药满足条件");
    // What has to be made for it first costs gold.
    if (std::ranges::count(partner.equips, Gear::CanBeCompounded, &Gear::state))
        return EquipOperateView::openAll(partner);
    model<ModelRole>().equipAuto_REQ(partner.id, untilAnswered("btnWearAll"));
}

// --- What each quality asks for

static void showQuality(Cell& cell, const Partner& partner, const QualityGear& gear) {
    PartnerLooks::showName(cell.getWidget("labelName"), *partner.base, gear.quality);
    cell.setVisible("badgeNow", gear.quality == partner.quality);
    for (size_t i = 0; i < gear.equips.size(); i++) {
        // The widgets count from 1, so the first elixir goes to thing1 and tick1.
        const std::string number = std::to_string(i + 1);
        auto* thing =
            cell.getWidget("thing" + number).add<PropItem>(TableMetaHelper::getPropData(gear.equips[i]));
        thing->setScale(THING / PropItem::SIDE);
        thing->setTipsEnabled(true);
        // For a partner of quality 3, the rows of 1 and 2 are ticked throughout, that of 3 only
        // where the elixir is worn, and those above not at all.
        const bool isWorn = gear.quality == partner.quality &&
                            std::ranges::count(partner.equips, Gear{gear.equips[i], Gear::Worn});
        cell.setVisible("tick" + number, isWorn || gear.quality < partner.quality);
        // What he wears now looks otherwise than what he has behind him.
        if (isWorn) cell.setPicture("tick" + number, "#common/check_ticked.png");
    }
}

void CharacterTabEquipView::showOverview(bool shown) {
    // Has to be read before the visibility changes, or a newly opened overview would look like one
    // that was open already and wouldn't start at the top.
    const bool isNew = shown && !getWidget("overview").isVisible();
    setVisible("overview", shown);
    setVisible("main", !shown);
    if (!shown) return;
    const Partner& partner = *getPartner().data;
    auto& list =
        fillList("listQualities", PartnerTables::getCharacterQualityInfo(getPartner().id),
                 [&partner](Cell& cell, const QualityGear* gear) { showQuality(cell, partner, *gear); });
    if (isNew) list.scrollTo(0);
}
