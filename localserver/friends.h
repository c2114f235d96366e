#pragma once

#include "localserver/local_server.h"

// A player of this machine or one of the cast, as friends, chats and sects know him: the fields of a friend
// in 21.0, and "sex". Nothing when nobody has that number.
Value personOf(LocalServer& server, const Value& key);
// Whether a role doesn't want to hear of somebody any more.
bool hasBlocked(Role& role, const Value& key);
