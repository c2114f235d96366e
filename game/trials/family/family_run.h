#pragma once

#include "game/data/properties.h"

#include <vector>

// A partner on the road through the hidden families, where wounds stay from fight to fight.
struct FamilyMember {
    // The server's number, and his row.
    int64_t sequence = 0;
    int fatherId = 0;
    int level = 1, quality = 1;
    // 1 to 9, or 0.
    int position = 0;
    double hp = 0, maxhp = 0;

    bool isFallen() const { return hp <= 0; }
    // What is left of his hit points, in percent. Who still stands has at least one.
    int getHealth() const;
};

// Where the player is on that road, as the server tells it. It goes on until he begins anew.
struct FamilyRun {
    // Takes over what the server has told.
    void take(const Value& answer);

    // Who is to be fought next: see HiddenFamilies.
    int host = 101;
    enum Schedule { GoesOn = 0, BonusOwed = 2, Complete = 5 };
    int schedule = GoesOn;
    // Today's.
    int resetCount = 0;
    std::vector<FamilyMember> details;
    // What makes the partners stronger until the end of the run, in percent.
    std::vector<Property> additions;
};

// "1:5#2:3" as bonuses: life +5%, attack +3%.
std::vector<Property> readBonuses(const Value& list);
