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

    // No step is under way: looks for the one that is due.
    void search(const std::string& top);
    void findBack();
    bool pointAt(GuideStep due);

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
    // The last step before which the assistant has spoken.
    std::pair<int, int> spokenFor;

    // What it looks for: the step, on which screen, and since when; since when the server has told all that
    // it was asked for, for nothing is given up before; and where the target was last.
    struct {
        const GuideStep* step = nullptr;
        std::string top;
        double since = 0, toldSince = 0;
        Vec2 place;
    } sought;
    // From where the player has strayed since the line last lost a change, and how many it had lost by then.
    std::set<std::string> strayed;
    int lostBefore = 0;
};
