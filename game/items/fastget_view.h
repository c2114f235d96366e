#pragma once

#include "game/stage/base_view.h"

// Where a thing can be had, with the ways there. Its config is the thing's table row.
class FastgetView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.fastget.FastgetView";
    // `caller` closes with the window when the player goes elsewhere.
    static FastgetView* show(const Value& row, BaseView* caller = nullptr);
    // Says that the team's level is too low for something, and shows what lets the team grow.
    static void showForLevel(const std::string& message, BaseView* caller = nullptr);

    explicit FastgetView(Value row, BaseView* caller = nullptr);

private:
    void showCount();
    void leave();

    Weak<BaseView> caller;
};
