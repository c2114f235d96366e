#pragma once

#include "engine/base/value.h"

#include <cstdint>
#include <string>

// What the tables say of the arena.
namespace ArenaRules {

// What a rank brings each day, as sumAwards gives it, and of that the first so many; empty for whom has no
// rank, or one behind the last reward.
Value getRankAwards(int rank, size_t most = SIZE_MAX);
// The rules, with the challenges that a VIP level has each day.
std::string getCompetitionHelp(int vipLevel);

} // namespace ArenaRules
