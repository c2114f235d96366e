#pragma once

#include "engine/widgets/bar.h"
#include "engine/widgets/text.h"

#include <span>

// Lets the team's experience grow before the player's eyes after a battle. One bar moves at a time in the
// whole game, and goes on while views come and go: a view stops it when it is cleaned up.
namespace ProgressBarUtil {

// Fills the bar from the experience before a gain to the total after it, level by level. `values` are the
// totals at which each level ends, ascending. While another bar moves, or on the last level, nothing starts.
void show(Bar& target, double totalValue, double changeValue, std::span<const double> values,
          Text* expLabel = nullptr, Text* lvLabel = nullptr);
// Leaves the bar as it is.
void stop();

} // namespace ProgressBarUtil
