#include "game/equipment/equip_slot_item.h"

#include "game/equipment/change_view.h"
#include "game/equipment/choose_view.h"
#include "game/equipment/model_equipment.h"
#include "game/items/item_quality.h"

static constexpr Color EMPTY{140, 152, 158};

EquipSlotItem::EquipSlotItem(int index) : BaseView(moduleName), index(index) {
    loadSheet("equipment0");
    loadLayout("equipSlot");
    setHandle("btnSlot", [this] { onSelected(); });
    listen(model<ModelEquipment>(), ModelEquipment::CHANGES, [this] { updateUI(); });
}

void EquipSlotItem::show(int owner) {
    ownerKey = owner;
    updateUI();
}

void EquipSlotItem::updateUI() {
    const auto worn = model<ModelEquipment>().getEquipmentInstanceByOwnerkey(ownerKey);
    const Equipment* equipment = worn.at(static_cast<size_t>(index));
    setVisible("plus", !equipment);
    setVisible("icon", equipment);
    getWidget("rim").setColor(equipment ? ItemQuality::colorOf(equipment->kind->quality) : EMPTY);
    if (equipment) setPicture("icon", "res/icon/" + equipment->kind->row["icon"].text());
}

void EquipSlotItem::onSelected() {
    const auto worn = model<ModelEquipment>().getEquipmentInstanceByOwnerkey(ownerKey);
    worn.at(static_cast<size_t>(index)) ? EquipChangeView::show(index, ownerKey)
                                        : EquipChooseView::show(index, ownerKey);
}
