/*
 * Shows one worn piece of equipment with its set, and leads to changing, removing or improving it.
 * Each change in ModelEquipment runs updateUI(), which looks the piece up again and then refreshes
 * the set from it. The buttons use whatever piece was found last.
 */
#include "game/equipment/change_view.h"

#include "engine/widgets/list_view.h"
#include "game/equipment/choose_view.h"
#include "game/equipment/grow_view.h"
#include "game/equipment/model_equipment.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/stage/shader_util.h"

static constexpr float SET_CELL = 62, DARK = -0.5f;
static constexpr Color YELLOW{231, 240, 22}, BROWN{165, 96, 52};

void EquipChangeView::show(int index, int ownerKey) {
    openOverMask(std::make_shared<EquipChangeView>(index, ownerKey), {.opacity = 204, .keepShown = true});
}

EquipChangeView::EquipChangeView(int index, int ownerKey)
    : BaseView(moduleName), index(index), ownerKey(ownerKey) {
    loadLayout("equipmentChange");
    cell = getWidget("cell").add<PropItem>();
    for (int i = 1; i <= EquipmentTables::SLOTS; i++) {
        // Slots count from 1 but the vector from 0, so slot i is setCells[i - 1]. The scale makes
        // each one 62 wide, whatever PropItem::SIDE is.
        setCells.push_back(getWidget("set" + std::to_string(i)).add<PropItem>());
        setCells.back()->setScale(SET_CELL / PropItem::SIDE);
    }
    setHandle("btnClose", [this] { close(); });
    setHandle("btnUnequip", [this] {
        // `equipment` is read at the click, so the key is that of the piece found by the last
        // update.
        model<ModelEquipment>().unEquip_REQ(equipment->panoplyKey, this->ownerKey);
        close();
    });
    // Opened with opacity 0, as this window's own mask already darkens what lies behind.
    setHandle("btnChange", [this] { EquipChooseView::show(this->index, this->ownerKey, 0); });
    setHandle("btnQH", [this] { EquipmentGrowView::show(*equipment, EquipmentGrowView::Enhance); });
    setHandle("btnJL", [this] { EquipmentGrowView::show(*equipment, EquipmentGrowView::Refine); });
    listen(model<ModelEquipment>(), ModelEquipment::CHANGES, [this] { updateUI(); });
    updateUI();
}

void EquipChangeView::updateUI() {
    // Looked up again each time, since a change may have put another piece into the slot, or none.
    equipment =
        model<ModelEquipment>().getEquipmentInstanceByOwnerkey(ownerKey).at(static_cast<size_t>(index));
    // An empty slot leaves nothing to describe. Returning here also protects updateEquipSetInfo(),
    // which uses `equipment` without a check.
    if (!equipment) return closeWithWindows();
    const EquipmentKind& kind = *equipment->kind;
    setText("labelName", kind.name);
    getWidget("labelName").setColor(ItemQuality::getQualityColor(kind.quality));
    cell->setConfig(kind.row);
    setText("digitsCombat", equipment->combat);
    setText("labelStage", std::to_string(equipment->stage) + "级");
    setText("labelLevel", std::to_string(equipment->level) + "级");
    updateEquipSetInfo();
}

void EquipChangeView::updateEquipSetInfo() {
    const int set = equipment->kind->categoryKey;
    const auto worn = model<ModelEquipment>().getEquipmentInstanceByOwnerkey(ownerKey);
    const auto kinds = EquipmentTables::getEquipmentSet(set);
    int count = 0;
    for (size_t i = 1; i <= setCells.size(); i++) {
        PropItem& shown = *setCells[i - 1];
        shown.setVisible(kinds[i]);
        // A set may have no piece for a slot; that cell stays hidden and isn't counted.
        if (!kinds[i]) continue;
        // What counts is that the piece worn in this slot belongs to the same set.
        const bool isWorn = worn.at(i) && worn.at(i)->kind->categoryKey == set;
        count += isWorn;
        shown.setConfig(kinds[i]->row);
        shown.loadEffect(isWorn ? kinds[i]->quality : 0);
        // The cells are used again at every update, so a piece put on since must have its
        // darkening undone.
        isWorn ? ShaderUtil::undoBrights(shown) : ShaderUtil::doBrights(shown, DARK);
    }
    const auto& bonuses = EquipmentTables::getEquipmentSetInfo(set);
    // front() needs at least one entry, so a set without bonuses gets an empty title.
    setText("labelSet", bonuses.empty() ? "" : bonuses.front().name + "效果");
    fillList("listBonuses", bonuses, [count](Cell& line, const SetBonus& bonus) {
        line.setText("labelNeeded", std::to_string(bonus.secondKey) + "件效果:");
        // There is room for two.
        for (size_t i = 0; i < 2; i++)
            line.setText("labelBonus" + std::to_string(i + 1),
                         i < bonus.additions.size() ? bonus.additions[i].name + bonus.additions[i].getText()
                                                    : "");
        // With 3 pieces worn, a bonus that needs 2 is yellow and one that needs 4 stays brown.
        for (const char* label : {"labelNeeded", "labelBonus1", "labelBonus2"})
            line.getWidget(label).setColor(bonus.secondKey <= count ? YELLOW : BROWN);
    });
}
