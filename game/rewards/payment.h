#pragma once

#include "engine/base/value.h"

// Lets the package's channel sell an offer of the table of recharges. What became of it the game server tells
// by a push; on a desktop the player hears that there is no way to pay.
void startPayment(const Value& offer);
