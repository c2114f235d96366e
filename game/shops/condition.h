#pragma once

#include "engine/base/value.h"

#include <string>

// What some goods take besides their price: a team of that level, a rank in the arena, a sect that has grown.
struct Condition {
    enum Kind { None, TeamLevel = 5, ArenaRank = 420, SectLevel = 600 };
    int kind = None, bound = 0;

    // As the tables write it: "5:30", "420:1:100", "600:4".
    static Condition of(const Value& text);
    // Ranks and sects are rewarded once, whatever else the goods allow.
    bool isReward() const { return kind == ArenaRank || kind == SectLevel; }
    bool isMet() const;
    // "排名100"; empty for kinds that only the server knows.
    std::string getText() const;
};
