#pragma once

#include "localserver/local_server.h"

// The states of a stronghold, as the client numbers them.
constexpr int HELD = 2, EXPLORED = 3;
// What a stronghold brings in two ways.
constexpr int BY_EXPLORING = 1, BY_DEFENCE = 2;
// What troubles a stronghold until a friend helps: one for each of the two.
constexpr int ROBBED = 1, DISHEARTENED = 2;
// Why something can't be done at a stronghold.
constexpr int LOST_BY_NOW = 122003;

// The number by which everybody knows a stronghold of somebody.
constexpr double NUMBERS = 100;
inline double strongholdNumber(const Value& owner, const Value& stronghold) {
    return owner.number() * NUMBERS + stronghold.number();
}

// What a role holds, and who is there, as his friends see it.
Value strongholdsOf(LocalServer& server, Role& role);
// What a role holds of that stronghold, to be changed in place, or nothing.
Value held(Role& role, const Value& stronghold);
// Something that happened at a stronghold now, and what it brought.
Value valleyNote(LocalServer& server, int income, const std::string& award);
// Gives somebody who has played for long a part of the valley.
void settleValley(LocalServer& server, Role& role);
void serveRaidFriends(LocalServer& server);
