#pragma once

#include "game/common/tabs.h"
#include "game/equipment/equipment_cell.h"
#include "game/items/model_prop.h"

class EquipmentRecoverPanel;

// The window of the divine equipment: what the player has, the pieces of which more is made, and where it is
// salvaged.
class EquipmentView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equipment.EquipmentView";
    explicit EquipmentView(Value config = {});

protected:
    void onEnter() override;

private:
    enum Tab { Whole = 1, Pieces, Recover };
    void onTabSelected(int tab);
    void updateList();

    Tabs tabs;
    EquipmentRecoverPanel* panelRecover = nullptr;
};

// One that the player has. Its arrow turns it around: from what it gives to the ways in which it grows.
class EquipmentItem : public EquipmentCell {
public:
    static constexpr const char* moduleName = "game.views.equipment.renderer.EquipmentItem";
    explicit EquipmentItem(const Equipment& equipment);

private:
    void updateUI();

    const Equipment& equipment;
    bool showsWays = false;
};

// Pieces in the bag, and how many it takes. Too few lead to where more can be had.
class EquipmentPieceItem : public EquipmentCell {
public:
    static constexpr const char* moduleName = "game.views.equipment.renderer.EquipmentPieceItem";
    // `window` closes when the player goes elsewhere.
    EquipmentPieceItem(const BagItem& item, BaseView& window);
};
