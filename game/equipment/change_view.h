#pragma once

#include "game/equipment/equipment.h"
#include "game/stage/base_view.h"

class PropItem;

// What a partner wears in one place: how far it has grown, and what its set gives him. It can be exchanged,
// taken off, and led to where it grows.
class EquipChangeView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equipment.EquipChangeView";
    static void show(int index, int ownerKey);
    EquipChangeView(int index, int ownerKey);

private:
    void updateUI();
    void updateEquipSetInfo();

    const int index, ownerKey;
    const Equipment* equipment = nullptr;
    PropItem* cell;
    std::vector<PropItem*> setCells;
};
