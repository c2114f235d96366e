#pragma once

#include "game/equipment/equipment_cell.h"

// What a partner could wear in one place: everything that fits and that nobody wears.
class EquipChooseView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equipment.EquipChooseView";
    static void show(int index, int ownerKey, float opacity = 204);
    EquipChooseView(int index, int ownerKey);

    void equip(const Equipment& equipment);

private:
    void showFitting();

    const int index, ownerKey;
};

class EquipPickItem : public EquipmentCell {
public:
    static constexpr const char* moduleName = "game.views.equipment.renderer.EquipPickItem";
    EquipPickItem(const Equipment& equipment, EquipChooseView& window);

    // What the tutorial tells the cells by.
    Value guideField(std::string_view path) const override;

private:
    const Equipment& equipment;
};
