/*
 * Fills a partner tab with his comparable properties, the equipment slots around his figure and
 * the bonuses of the sets he wears. refresh() redraws all three for the partner that getPartner()
 * gives, while news from ModelEquipment leads straight to showSets(). The slots hang in the
 * window's left layer and not under this tab, so its visibility and opacity have to be carried
 * over to them.
 */
#include "game/equipment/property_tab.h"

#include "game/data/table_meta_helper.h"
#include "game/equipment/equip_slot_item.h"
#include "game/equipment/model_equipment.h"
#include "game/partners/partner.h"

// In the order of the table, without those that nobody can compare.
static constexpr const char* SHOWN[] = {"hp", "attack", "defense", "crit", "hedge", "tenacity", "accuracy"};

CharacterTabPropertyView::CharacterTabPropertyView(PartnerWindow& window)
    : PartnerTab(moduleName, window, "partnerProperties"),
      around(window.getWidget("layerLeft").add<Layout>("equipSlots")) {
    around->setAnchor(0, 0);
    around->setPosition(0, 0);
    // Slots count from 1, as the names in the layout do, but the vector counts from 0: slots[0]
    // holds slot 1.
    for (int i = 1; i <= EquipmentTables::SLOTS; i++) {
        slots.push_back(around->find("slot" + std::to_string(i))->add<EquipSlotItem>(i));
        slots.back()->setAnchor(0, 0);
        slots.back()->setPosition(0, 0);
    }
    // They come and go as this does.
    eachFrame([this](double) { around->setOpacity(getOpacity()); });
    listen(model<ModelEquipment>(), ModelEquipment::CHANGES, [this] { showSets(); });
}

void CharacterTabPropertyView::onEnter() {
    PartnerTab::onEnter();
    around->setVisible(true);
}

void CharacterTabPropertyView::onExit() {
    around->setVisible(false);
    PartnerTab::onExit();
}

void CharacterTabPropertyView::refresh() {
    const Partner& partner = *getPartner().data;
    fillList("listProperties", SHOWN, [&partner](Cell& cell, const char* name) {
        cell.setText("labelProperty",
                     TableMetaHelper::getProperty(name, "varName")["displayName"].text() + ":");
        cell.setText("labelValue", partner.get(name));
    });
    // Slots and sets go by `fatherid`, the key of the base partner, because the model keeps what
    // is worn under that key.
    for (EquipSlotItem* slot : slots) slot->show(partner.fatherid);
    showSets();
}

// "2件效果:  攻击+120", bright when it counts.
static void showSetBonus(Cell& cell, const SetBonus& bonus, bool isActive) {
    static constexpr Color NEEDED{231, 240, 22}, GIVEN{25, 225, 49}, MISSING{165, 96, 52};
    cell.setText("labelNeeded", std::to_string(bonus.secondKey) + "件效果:");
    cell.getWidget("labelNeeded").setColor(isActive ? NEEDED : MISSING);
    // There is room for two.
    std::string text;
    // The comma goes before the second addition only, and a third one is left out.
    for (size_t i = 0; i < std::min<size_t>(bonus.additions.size(), 2); i++)
        text += (i ? "," : "") + bonus.additions[i].name + bonus.additions[i].getText();
    cell.setText("labelBonus", text);
    cell.getWidget("labelBonus").setColor(isActive ? GIVEN : MISSING);
}

void CharacterTabPropertyView::showSets() {
    const auto sets = model<ModelEquipment>().getEquipmentSetInfoByOwnerkey(getPartner().data->fatherid);
    fillList("listSets", sets, [](Cell& cell, const std::pair<const int, int>& set) {
        const auto& bonuses = EquipmentTables::getEquipmentSetInfo(set.first);
        // The set's name is taken from its first bonus. front() on an empty vector is undefined,
        // so a set without bonuses gets an empty label.
        cell.setText("labelSet", bonuses.empty() ? "" : bonuses.front().name + "效果:");
        // A bonus counts once as many pieces are worn as it needs: with three, the one for two is
        // bright and the one for four is dim.
        cell.fillList("listBonuses", bonuses, [count = set.second](Cell& line, const SetBonus& bonus) {
            showSetBonus(line, bonus, bonus.secondKey <= count);
        });
    });
    setVisible("labelNoSet", sets.empty());
}
