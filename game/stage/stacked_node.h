#pragma once

#include "engine/base/events.h"
#include "engine/scene/node.h"

// What the view stack handles: a view, or the mask behind one. It says by which module it is known and when
// it comes and goes.
class StackedNode : public Node {
public:
    explicit StackedNode(std::string moduleName) : currentModuleName(std::move(moduleName)) {}

    // The dotted path by which the guide's data and the view stack know the view: "game.views.copy.CopyView".
    const std::string currentModuleName;
    // What every view tells; GONE once it has been removed for good.
    static constexpr News ENTERED{"node_onEnter"}, EXITED{"node_onExit"}, GONE{"node_cleanup"};
    Events events;
    // How it comes and goes: heard or not, whether pictures that nobody shows are dropped afterwards, whether
    // windows that open later lie below it, whether it is news that has nothing to do with what it lies over
    // and doesn't close with that, and whether it stands in a battle that is on stage, where others wait
    // below until the player is back.
    struct Manners {
        bool opensSilently = false, closesSilently = false, keepsPictures = false, staysAbove = false,
             isNews = false, inBattle = false;
    };
    Manners manners;
    // Closes it because the player goes on elsewhere.
    virtual void dismiss() { remove(); }
    // Set as soon as it is being removed for good.
    bool isCleanup = false;
    // Its number among all that the view stack has opened, and through which door it came; 0 for none.
    int number = 0, door = 0;

protected:
    void onEnter() override {
        isCleanup = false;
        events.trigger(ENTERED);
    }
    void onExit() override { events.trigger(EXITED); }
    void onCleanup() override {
        isCleanup = true;
        events.trigger(GONE);
        events.unbindAll();
    }
};
