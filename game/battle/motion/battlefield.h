#pragma once

#include "engine/scene/node.h"
#include "game/battle/report.h"
#include "game/battle/script.h"

class FightView;

// Where the fighters meet: it shows one action after the other. Everything that moves here runs on nodes, so
// that the battle's speed reaches it, and stops with them.
class Battlefield : public Node {
public:
    explicit Battlefield(FightView& view) : view(view) {}

    // Shows an action, from the entrance of its fighters to the way back. When the script ends, the next one
    // follows; an error in it ends it too, and so does a minute in which nothing happens.
    Script play(const FightAction& action);
    // The battle is over before its end: holds everything that still moves.
    void stop();

private:
    FightView& view;
};
