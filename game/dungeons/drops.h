#pragma once

#include "engine/base/value.h"

// What a fight brings, as the dungeons show it: coins and the team's experience by numbers, things in cells.
struct Drops {
    double coins = 0, teamExp = 0;
    // Entries of such a list as `of` takes.
    Value things = List();

    // Takes awards as awardSplit gives what a fight may bring, and sumAwards what it has brought.
    static Drops of(const Value& awards);
};
