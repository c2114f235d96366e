#pragma once

#include "engine/base/value.h"

// What rises above everything when a partner has grown. It plays to its end, also when the window closes.

// By how much properties have risen, a line each, over the partner's figure. Losses and what is no property
// are passed over.
void floatGains(const Value& changes);
// The strength counts from what it was to what it is, at that height: where no number is that the player
// watches. A change that comes meanwhile is taken in.
constexpr float OVER_FIGURE = 150, OVER_WINDOW = 686;
void showCombatChange(int combat, int change, float height = OVER_FIGURE);
// Takes all that away again, for a window that shows itself what has changed.
void hideGains();
