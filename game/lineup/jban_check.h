#pragma once

#include "game/lineup/embattle_role.h"

#include <vector>

// Bonds between those who stand in a line-up together, whichever line-up that is.
namespace JBanCheck {

// Somebody has just joined the others: each bond that he completes is announced in the middle of the screen,
// and JIBAN_VALID_CHARACTER_IN_EMBATTLE tells the figures of all who take part in it: their "baseId", and in
// "trigger" whether it is the newcomer.
void check(int newcomer, const std::vector<int>& others);
// The same for a team of whom one, by the server's number, has just got his place.
void check(int64_t newcomer, const std::vector<LineUpMember>& team);
// Ends the announcements that are still to be seen.
void clear();

} // namespace JBanCheck
