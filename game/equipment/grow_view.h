#pragma once

#include "game/common/tabs.h"
#include "game/equipment/equipment.h"
#include "game/stage/base_view.h"

class PropItem;

// Where a piece of equipment grows: enhanced with gold, refined with stones. Both tabs say how far it is, and
// what the next level brings.
class EquipmentGrowView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equipment.EquipmentGrowView";
    enum Tab { Enhance = 1, Refine };
    static void show(const Equipment& equipment, Tab tab);
    EquipmentGrowView(const Equipment& equipment, Tab tab);

private:
    void updateUI();
    void showCombat();
    void showEnhancing();
    void showRefining();
    // How far it is, and what the present level gives and the next one will.
    struct Progress {
        const char *title, *effect;
        int level, most;
        bool isLast;
        const std::vector<Property>& gains;
    };
    void showProgress(const Progress& progress);
    void enhance(int count);
    void addStones();
    void celebrate();

    const Equipment& equipment;
    Tabs tabs;
    PropItem* cell;
    std::vector<PropItem*> stones;
    // The strength that is shown, on its way to what it is.
    int combat = 0;
    ActionHandle counting;
};
