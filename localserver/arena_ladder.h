#pragma once

#include "localserver/battle.h"

// The arena's ladder, from the first rank to the last: the other players of this server where their strength
// puts them, many more whom nobody knows yet, and between those, heroes who guard the way up.
namespace ArenaLadder {

// The last rank of all.
int last();
// The row of table 35 whose rewards a rank earns; nothing behind the last.
const Value& rewardsOf(int rank);

// Who held that rank on the first day. A player has the fields that LocalServer::cast() gives, a hero
// "isnpc", "team", "name", "level", "combat" and "basekey".
const Value& holder(int rank);
// Whom somebody meets between two ranks, the last included: the hero who stands there, or anybody.
int pickBetween(int first, int last);
// How he stands in a row of opponents: "formations" names his team as "place:partner:level:quality".
Value asOpponent(const Value& holder, int rank);
LineUp lineUpOf(const Value& holder);

// The player of the ladder with that key or that name, or nothing.
Value playerWith(const Value& key);
Value playerNamed(const std::string& name);

} // namespace ArenaLadder
