#pragma once

#include "localserver/local_server.h"

// Challenges between homes, and marks: a part of the companions' server.
void serveVisits(LocalServer& server);
// What somebody who has played for long has seen of that: a guest, a companion who is away, a mark.
void beginVisits(LocalServer& server, Role& role);
// The stamina of an evening at that level of intimacy.
double staminaOf(const Value& level);
