#pragma once

#include "localserver/local_server.h"

// What the companions' server is made of besides harem.cpp: the question game, and challenges between homes.
void serveQuestions(LocalServer& server);
void serveVisits(LocalServer& server);
// What somebody who has played for long has seen of that: a guest, a companion who is away, a mark.
void beginVisits(LocalServer& server, Role& role);
// The stamina of an evening at that level of intimacy.
double staminaOf(const Value& level);
