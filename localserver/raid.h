#pragma once

#include "localserver/local_server.h"

// The states of a stronghold, as the client numbers them.
constexpr int HELD = 2, EXPLORED = 3;
// What a stronghold brings in two ways.
constexpr int BY_EXPLORING = 1, BY_DEFENCE = 2;

// What a role holds, and who is there, as his friends see it.
Value strongholdsOf(LocalServer& server, Role& role);
// Something that happened at a stronghold now, and brought one thing of a pool of table 82.
Value valleyNote(LocalServer& server, int income, const Value& pool);
// Gives somebody who has played for long a part of the valley.
void settleValley(LocalServer& server, Role& role);
void serveRaidFriends(LocalServer& server);
