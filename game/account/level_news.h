#pragma once

#include "game/link/model.h"

// A window that a room shows between a fight and the news of a new level: rooms.offer(AfterFight{...}). It is
// asked after every FIGHT_END and says whether it has opened one; `closed` follows when that closes.
struct AfterFight {
    std::function<bool(const Value& end, std::function<void()> closed)> show;
};

// Decides when the player hears of a new team level: at once, or after the fight, story or gift that brought
// it, so that the news doesn't lie over their own.
class LevelNews : public Model {
public:
    LevelNews();
    // Takes the server's push of a new level.
    void announce(const Value& push);

private:
    void onFightEnd(const Value& end);
    void showAfterFight();
    void showWaiting();

    // The news that waits; nothing when there is none. A newer one takes its place.
    Value waiting;
    bool showsAfterFight = false;
};
