#pragma once

#include "engine/base/value.h"

#include <string>

// A region beyond the town that is explored in ten steps a day.
struct Area {
    static constexpr int STEPS = 10;

    int id = 0;
    // Its row of DIC_EXPLORE.
    Value row;
    // The steps and the resets of today.
    int value = 0, rcount = 0;

    bool isDone() const { return value >= STEPS; }
    // How much of it is left for today, in percent.
    int getLeft() const { return (STEPS - value) * 100 / STEPS; }
    // The team level that it takes, and the energy for a step.
    int getNeededLevel() const;
    double getCost() const { return row["deplete"].number(); }
    // Whether somebody is in the way at the next step.
    bool isFightNext() const;
    bool isLastStepNext() const { return value + 1 == STEPS; }
    std::string getMap() const { return "res/img/map/" + row["mapName"].text() + ".jpg"; }
    std::string getSmallMap() const { return "res/img/harem/" + row["smallMapName"].text() + ".jpg"; }
};

// What may happen at a step: a find, or cards to turn. Its row of DIC_EXPLORE_EVENT.
struct ExploreEvent {
    enum Kind { Find = 1, Cards = 2 };
    Kind kind = Find;
    Value row;

    // Who is in the way there, as a row of DIC_BASE_NPC.
    Value getFoe(const Area& area) const;
    // Who deals the cards, likewise; nothing when nobody does.
    Value getDealer() const;
};
