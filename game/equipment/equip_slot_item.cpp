/*
 * Draws one equipment slot of an owner, either a plus sign or the worn piece's icon in a frame for
 * its quality. show() sets the owner, and changes in ModelEquipment redraw it. A click opens the
 * piece's details or, if the slot is empty, the choice of pieces.
 */
#include "game/equipment/equip_slot_item.h"

#include "engine/engine.h"
#include "engine/scene/mask_node.h"
#include "engine/scene/snapshot.h"
#include "game/equipment/change_view.h"
#include "game/equipment/choose_view.h"
#include "game/equipment/model_equipment.h"

// The frame of an empty slot, and for each quality.
static std::string equipmentBgConfig(int quality) {
    static constexpr const char* FRAMES[] = {"", "_bai", "_lv", "_lan", "_zi", "_cheng"};
    // The quality is the index: 2 gives "_lv". Zero, negative numbers and anything above 5 fall
    // back to the plain frame.
    const bool isKnown = quality > 0 && quality < static_cast<int>(std::size(FRAMES));
    return std::string("#charactersDetail/zhuangbei_yuankuang") + FRAMES[isKnown ? quality : 0] + ".png";
}

EquipSlotItem::EquipSlotItem(int index) : BaseView(moduleName), index(index) {
    loadSheet("equipment0");
    loadSheet("charactersDetail0");
    loadLayout("equipSlot");
    setHandle("btnSlot", [this] { onSelected(); });
    listen(model<ModelEquipment>(), ModelEquipment::CHANGES, [this] { updateUI(); });
}

void EquipSlotItem::show(int owner) {
    // The owner must be stored first, because updateUI() looks up the equipment by it.
    ownerKey = owner;
    updateUI();
}

// Whatever shape an icon has, it is cut to a circle: once, so that no frame has to do it.
static void showRound(Widget& place, const std::string& file) {
    // Emptied first, so that repeated updates don't pile up icons. If the picture isn't found, the
    // place stays empty.
    place.removeChildren();
    const Frame icon = engine().pictures.find(file);
    if (!icon.texture) return;
    const Size size = place.getSize();
    const Vec2 middle{size.width / 2, size.height / 2};
    // The mask lives only in this function; what stays in the slot is the snapshot made of it
    // below.
    MaskNode cut(std::make_shared<Sprite>("#equipment/round_inside.png"));
    cut.setSize(size);
    cut.add<Sprite>(icon.square());
    for (auto& part : cut.getChildren()) {
        // Everything is stretched to the place and centred, so icons of different sizes fill the
        // same circle.
        part->setSize(size);
        part->setPosition(middle);
    }
    place.add<Snapshot>(cut)->setPosition(middle);
}

void EquipSlotItem::updateUI() {
    const auto worn = model<ModelEquipment>().getEquipmentInstanceByOwnerkey(ownerKey);
    const Equipment* equipment = worn.at(static_cast<size_t>(index));
    setVisible("plus", !equipment);
    setVisible("icon", equipment);
    setPicture("rim", equipmentBgConfig(equipment ? equipment->kind->quality : 0));
    if (equipment) showRound(getWidget("icon"), "res/icon/" + equipment->kind->row["icon"].text());
}

void EquipSlotItem::onSelected() {
    // Asked anew at the click, so the window that opens suits what is worn now.
    const auto worn = model<ModelEquipment>().getEquipmentInstanceByOwnerkey(ownerKey);
    worn.at(static_cast<size_t>(index)) ? EquipChangeView::show(index, ownerKey)
                                        : EquipChooseView::show(index, ownerKey);
}
