#pragma once

#include "game/stage/base_view.h"

// The curtain over the change into a battle: two halves of a door that close over the screen while a bar
// runs and a hint passes the time, and open on the battle when it stands. There is one at a time.
class LoadingView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.LoadingView";

    // With "noHint" in its config, as for the door that opens on a battle, it says nothing.
    explicit LoadingView(Value config = {});

    // The one that is there, or a new one, which lives as long as its parent.
    static std::shared_ptr<LoadingView> getInstance(Value config = {});
    // Takes it away, if there is one.
    static void destroyInstance();

    // Closes the door and lets the bar run, by the clock, up to 99 percent.
    void show();
    // Opens the closed door, and calls back when it is gone.
    void hide(std::function<void()> opened = {});
    // It opens when everything is loaded, whatever closes meanwhile.
    void dismiss() override {}

private:
    void setDecorationsVisible(bool visible);

    Vec2 closedLeft, closedRight;
    ActionHandle running;
};

// For what the player has to see: follows when he is in the town, at once if he is on no way into it.
void afterLoading(std::function<void()> show);
