#pragma once

#include "engine/base/value.h"

// What rises above everything when a partner has grown. It plays to its end, also when the window closes.

// By how much properties have risen, a line each. Losses and what is no property are passed over.
void floatGains(const Value& changes);
// The strength counts from what it was to what it is. A change that comes meanwhile is taken in.
void showCombatChange(int combat, int change);
// Takes that away again, for a window that shows the strength itself.
void hideCombatChange();
