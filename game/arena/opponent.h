#pragma once

#include "engine/base/value.h"

#include <string>

// Somebody on the arena's ladder whom the player may challenge: another player, or a team of NPCs.
struct Opponent {
    explicit Opponent(const Value& record);

    // His rank; 0 when he has none.
    int location = 0;
    std::string name;
    int level = 0;
    double combat = 0;
    // The row of his face: "icon", and "half" for half his figure.
    Value face;
    // As the server tells of him. A preview of his line-up takes it.
    Value record;

    bool operator==(const Opponent& other) const {
        return location == other.location && name == other.name && combat == other.combat;
    }
};

// "战力：8800".
std::string combatText(const Value& combat);
// The row of a face: an NPC's own, or the one that a player has chosen; those who show a partner's are named
// by him.
Value faceOf(const Value& key, bool isNpc = false);
