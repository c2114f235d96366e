/*
 * Fills the cell that the equipment lists share, and lays out properties as pairs of labels. A
 * cell derived from it calls show for a piece of equipment, or showThing alone for a thing that
 * has only a table row. The two free functions need no cell, so other windows can use them too.
 */
#include "game/equipment/equipment_cell.h"

#include "engine/scene/label.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/partners/model_role.h"

static constexpr Color PALE{229, 218, 150}, WHITE{255, 254, 219};
static constexpr float LETTERS = 20, COLUMN = 126, ROW = 36, GAP = 2;
static constexpr size_t ROWS = 2;

EquipmentCell::EquipmentCell(std::string moduleName) : BaseView(std::move(moduleName)) {
    loadLayout("equipmentCell");
    cell = getWidget("cell").add<PropItem>();
}

void EquipmentCell::showThing(const Value& row) {
    cell->setConfig(row);
    ItemQuality::showName(getWidget("labelName"), row);
}

void EquipmentCell::show(const Equipment& equipment) {
    showThing(equipment.kind->row);
    showProperties(getWidget("properties"), equipment.getEquipmentQHProperties());
}

std::string whoWears(const Equipment& equipment) {
    // Without a wearer the owner is 0, which is no partner to look up.
    if (!equipment.isWorn()) return "";
    return PartnerTables::getCharacterData(equipment.ownerKey).name + "使用中";
}

void showProperties(Widget& place, const std::vector<Property>& properties) {
    place.removeChildren();
    for (size_t i = 0; const Property& property : properties) {
        float x = COLUMN * static_cast<float>(i / ROWS);
        // Even places lie 18 over the middle and odd ones 18 under it, while x moves on after
        // every second one. The third property, i = 2, thus starts the second column at 126.
        const float y = place.getSize().height / 2 + ROW * (i % ROWS ? -0.5f : 0.5f);
        i++;
        for (auto& [text, color] : {std::pair{property.name + ":", PALE}, {property.getText(), WHITE}}) {
            auto* label = place.add<Label>(text, TextStyle{.size = LETTERS, .outlineWidth = 2});
            label->setColor(color);
            label->setAnchor(0, 0.5f);
            label->setPosition(x, y);
            // The value begins where the name ends, however long that is.
            x += label->getSize().width + GAP;
        }
    }
}
