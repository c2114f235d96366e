#pragma once

#include "game/stage/base_view.h"

// Celebrates a new team level: what it was and is, what that means for the stamina, and which modules of the
// game open by level.
class LevelupView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.LevelupView";
    // Takes the server's news: "level" and "maxPhysical".
    explicit LevelupView(Value config);

private:
    void compare(const std::string& row, double before, double after);
    void showModules();
};
