/*
 * Lists the unworn equipment that fits one slot and asks the server to put the chosen piece on.
 * The list is filled on opening and again whenever equipment is added. Each cell hands its piece
 * back to the window, which sends the request and closes.
 */
#include "game/equipment/choose_view.h"

#include "game/equipment/model_equipment.h"

void EquipChooseView::show(int index, int ownerKey, float opacity) {
    openOverMask(std::make_shared<EquipChooseView>(index, ownerKey), {.opacity = opacity, .keepShown = true});
}

EquipChooseView::EquipChooseView(int index, int ownerKey)
    : BaseView(moduleName), index(index), ownerKey(ownerKey) {
    loadLayout("equipmentPick");
    setHandle("btnClose", [this] { close(); });
    showFitting();
    listen(model<ModelEquipment>(), ModelEquipment::EQUIPMENT_ADDED_NOTIFY, [this] { showFitting(); });
}

void EquipChooseView::showFitting() {
    const auto fitting = model<ModelEquipment>().getEquipmentInstanceUnused(index);
    fillList(
        "list", fitting,
        [this](const Equipment* equipment) { return std::make_shared<EquipPickItem>(*equipment, *this); },
        &Equipment::panoplyKey);
    // Set on every filling, so the label also goes away when the first fitting piece arrives.
    setVisible("labelEmpty", fitting.empty());
}

void EquipChooseView::equip(const Equipment& equipment) {
    model<ModelEquipment>().equipEquipment_REQ(ownerKey, equipment.panoplyKey);
    // Closes without waiting for the answer; the request carries both keys it needs.
    close();
}

EquipPickItem::EquipPickItem(const Equipment& equipment, EquipChooseView& window)
    : EquipmentCell(moduleName), equipment(equipment) {
    show(equipment);
    setText("labelName", equipment.kind->name + " " + std::to_string(equipment.level) + "阶");
    setVisible("combat", true);
    setText("labelCombat", equipment.combat);
    setVisible("btnOperate", true);
    setText("btnOperate", "装备");
    // Window and piece are captured by reference, so both must outlive this cell.
    setHandle("btnOperate", [&window, &equipment] { window.equip(equipment); });
}

Value EquipPickItem::guideField(std::string_view path) const {
    if (path == "equipmentPos") return equipment.kind->position;
    if (path == "config.panoplyKey") return equipment.panoplyKey;
    // A path that isn't known here gives an empty value.
    return path == "config.fatherKey" ? Value(equipment.kind->id) : Value();
}
