#pragma once

#include "localserver/local_server.h"

// Refusals: there is no such player, or he is one whom the role has blocked.
constexpr int NOBODY = 121001, BLOCKED = 121008;

// A player of this machine or one of the cast, as friends, chats and sects know him: the fields of a friend
// in 21.0, and "sex". Nothing when nobody has that number.
Value personOf(LocalServer& server, const Value& key);
// One of the cast answers that role, and is here from now on for a while.
void comeToAnswer(LocalServer& server, Role& role, const Value& key);
// The number of who has that name, or nothing.
Value keyOf(LocalServer& server, const Value& name);
// Whether a role doesn't want to hear of somebody any more.
bool hasBlocked(Role& role, const Value& key);
