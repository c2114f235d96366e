#pragma once

#include "game/stage/base_view.h"

class Sprite;

// One of the six places around a partner for divine equipment. A tap shows what he wears there, or what he
// could wear.
class EquipSlotItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equipment.renderer.EquipSlotItem";
    // The place, from 1 to 6.
    explicit EquipSlotItem(int index);

    // Shows what that base partner wears there.
    void show(int ownerKey);

private:
    void updateUI();
    void onSelected();

    const int index;
    int ownerKey = 0;
};
