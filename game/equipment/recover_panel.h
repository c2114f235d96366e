#pragma once

#include "game/equipment/equipment_cell.h"

#include <functional>
#include <vector>

// Salvages equipment that nobody wears, for gold and stones. What is chosen is forgotten when the window or
// the tab closes.
class EquipmentRecoverPanel : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equipment.tabs.EquipmentRecoverPanel";
    EquipmentRecoverPanel();

    void show();
    void hide();

private:
    void updateUI();

    // By the server's numbers, in the order of the slots.
    std::vector<int64_t> chosen;
    std::vector<PropItem*> cells;
};

// The window where the equipment for that is chosen. What was ticked counts when it is confirmed.
class EquipRecoverChooseView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equipment.EquipRecoverChooseView";
    using Chosen = std::function<void(const std::vector<int64_t>& chosen)>;
    static void show(const std::vector<int64_t>& chosen, Chosen confirmed);
    EquipRecoverChooseView(std::vector<int64_t> chosen, Chosen confirmed);

    // Ticks one or takes the tick away. False when there are enough already.
    bool choose(int64_t panoplyKey, bool isTicked);

private:
    void showIdle();

    std::vector<int64_t> chosen;
};

class EquipmentRecoverItem : public EquipmentCell {
public:
    static constexpr const char* moduleName = "game.views.equipment.renderer.EquipmentRecoverItem";
    EquipmentRecoverItem(const Equipment& equipment, bool isTicked, EquipRecoverChooseView& window);
};
