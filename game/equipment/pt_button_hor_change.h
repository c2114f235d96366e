#pragma once

#include "game/stage/base_view.h"

// Two arrows that switch between what stands side by side. The windows of this room have tabs, so only other
// screens place it.
class PTButtonHorChange : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equipment.renderer.PTButtonHorChange";
    static constexpr Size SIZE{42, 43};
    // `chosen` hears that number at each tap.
    PTButtonHorChange(int tabIndex, std::function<void(int)> chosen);

private:
    void grow(float to, std::function<void()> then = {});

    // Its scale when no finger is on it.
    float rest = 0;
    ActionHandle growing;
};
