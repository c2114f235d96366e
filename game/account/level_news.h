#pragma once

#include "game/link/model.h"

// Decides when the player hears of a new team level: at once, or after the fight, story or gift that brought
// it, so that the news doesn't lie over their own.
class LevelNews : public Model {
public:
    LevelNews();
    // Takes the server's push of a new level.
    void announce(const Value& push);

private:
    void showWaiting();

    // The news that waits; nothing when there is none. A newer one takes its place.
    Value waiting;
    bool showsAfterFight = false;
};
