#pragma once

#include "localserver/local_server.h"

// Brings a companion, a record of 10.0, so many points nearer to the player.
void bringNearer(Role& role, Value companion, double points);
// Whoever has played for long knows most companions, each a little less well than the one before.
void meetCompanions(Role& role);
