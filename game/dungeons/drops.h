#pragma once

#include "engine/base/value.h"

// What a fight brings, as the dungeons show it: coins and the team's experience by numbers, things in cells.
struct Drops {
    double coins = 0, teamExp = 0;
    // Entries of awardSplit.
    Value things = List();

    static Drops of(const Value& awards);
};
