#pragma once

#include "engine/base/value.h"

// What the system parameters say about life at home.
namespace HaremRules {

// The items that a question game costs, that settle a question, and that invite to an evening.
int ticket();
constexpr int SWEETS = 7104;
int eveningItem();
// How many diamonds a right answer brings, and how many questions a game has.
int answerReward();
constexpr int QUESTIONS = 5;

// Twice a day an evening together is free, once in each of these hours. Takes the last one, in milliseconds.
bool isEveningFree(double lastTime);
// Whether there hasn't been one since midnight.
bool isFirstToday(double lastTime);

// How long a companion is kept after a challenge, and how long a mark stays, both in minutes.
int detentionMinutes();
int markMinutes();
// The energy that a challenge costs.
int challengeCost();
// The VIP level that a kind of mark needs, or nothing.
Value markLevel(int kind);

} // namespace HaremRules
