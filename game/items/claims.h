#pragma once

#include "engine/base/value.h"
#include "engine/widgets/widget.h"
#include "game/stage/layout_owner.h"

// What rows have in common whose awards are earned, claimed and taken: tasks, activities, gifts, the sign-in.

// Whether awards can be had: not yet, now, or not any more.
enum class ClaimState { Waiting, Claimable, Taken };
// Shows the button that leads to where they are earned (btnGo), the one that takes them (btnGet), or the
// stamp of what was taken. The layout has all three by the style "claim".
void showClaim(const LayoutOwner& row, ClaimState state);

// Things side by side, as large as the place is high, smaller when there are more than fit. Awards are as
// awardSplit gives them. Called again it shows others. Counts from a limit on are told in ten thousands:
// "x10万".
void showAwards(Widget& place, const Value& awards, double shortenedFrom = 0);
// The same in the middle of the place, each with its name below, so far from the next or closer when there
// are many.
void showNamedAwards(Widget& place, const Value& awards, float step, double shortenedFrom = 0);
