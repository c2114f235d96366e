#pragma once

#include "engine/base/value.h"

// The month's sign-in: one reward a day, from the month's first on. Some days can be taken a second time,
// from some VIP level on.
namespace SignDays {

// How a day stands for the player.
enum State { Ahead, Open, OpenAgain, NeedsVip, Taken };
State stateOf(int day);

// The month's days, and how many of them he has taken.
int getCount();
int getTaken();

// The table row of a day, and the VIP level from which it counts twice: 0 without one.
Value rowOf(int day);
int vipLevelOf(int day);

// Lights or puts out the way to the sign-in.
void updateSignTipData();

} // namespace SignDays
