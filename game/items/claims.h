#pragma once

#include "engine/base/value.h"
#include "engine/widgets/widget.h"
#include "game/stage/layout_owner.h"

// What rows have in common whose awards are earned, claimed and taken: tasks, activities, gifts, the sign-in.

// Whether awards can be had: not yet, now, or not any more.
enum class ClaimState { Waiting, Claimable, Taken };
// Shows one of three that the row's layout has: btnGo until they are earned, which leads there or only rests;
// btnGet, which takes them; or the stamp of what was taken. The style "claim" is such a set.
void showClaim(const LayoutOwner& row, ClaimState state);

// Things side by side, as large as the place is high, smaller when there are more than fit. Awards are as
// sumAwards gives them. Called again it shows others. Counts from a limit on are told in ten thousands:
// "x10万".
void showAwards(Widget& place, const Value& awards, double shortenedFrom = 0);
// Things with their names below, so far from each other, in the middle of an empty place, which is made
// smaller when there are more than fit.
void showNamedAwards(Widget& place, const Value& awards, float step, double shortenedFrom = 0);
