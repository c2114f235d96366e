#pragma once

#include "game/guide/guide_view.h"
#include "game/link/model.h"
#include "game/stage/guide_manager.h"

#include <optional>
#include <set>

class GameSocket;
class ModelGuide;

// Shows the player the step of the tutorial that is due, as soon as what it points at can be touched, and
// takes it away when that has gone. Nobody is ever locked in: it looks around all the time and relies on no
// event.
class GuideDriver : public Model {
public:
    GuideDriver();
    // The role has entered: from here on it is guided, if the server says so.
    void begin();

private:
    void look();
    void rest();

    // No step is under way: looks for the one that is due.
    void search(const std::string& top);
    bool pointAt(const GuideStep& due);
    bool showWayOut(const std::string& top);

    // The step under way: it opens, is announced, and is shown.
    void keepUp(const std::string& top);
    void open();
    void show();
    void completed();
    bool hasEffect();
    void drop();

    bool canTouchTargets() const;
    GuideManager& manager;
    ModelGuide& guide;
    const GameSocket& socket;
    Timers::Id timer = 0;

    std::optional<GuideStep> step;
    Weak<Node> target, secondTarget;
    Weak<GuideView> view;
    // The player has done what the hand showed. Until it has had its effect, nothing else is shown; and what
    // was refused or lost before.
    struct Tried {
        GuideStep step;
        int refused, lost;
    };
    std::optional<Tried> tried;
    double completedAt = 0;
    // The last step before which the assistant has spoken, and the last one that the server has refused.
    std::pair<int, int> spokenFor, refused;

    // What it looks for: the step, on which screen, and since when; and where the target was last.
    struct {
        const GuideStep* step = nullptr;
        std::string top;
        double since = 0;
        Vec2 place;
    } sought;
    // The hand that shows the way out of a screen on which nothing is to be done.
    Weak<GuideView> wayOut;
    // How often the player was led back to a step.
    struct {
        std::string record;
        int times = 0;
    } led;
};
