#pragma once

#include "game/stage/base_view.h"

// The player's two switches: sound effects and music.
class SysView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sysView";
    explicit SysView(Value config = {});

private:
    void toggleSound();
    void toggleMusic();
    // Moves a switch's knob to where it belongs; the knob stands in the widget of that name.
    void show(std::string_view name, bool on, double seconds);
};
