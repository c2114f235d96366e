#pragma once

#include "localserver/role.h"

// What a partner wears besides the elixirs he has taken: divine equipment and arts. Both lie in lists of the
// same kind, whose things say who wears them ("ownerKey", a base partner) and what they give him
// ("attributes", "3:16#5:12"). Whoever changes one of the two calls Role::partnerChanged.

// Lets two partners of a role that has one of everything wear divine equipment.
void dressUp(Role& role);

// All that a partner wears gives him, with the bonuses of the sets among it, as one such text.
std::string wornBy(Role& role, const Value& partner);

// What the companions to whom the player is close give every partner in the line-up.
std::string companionsGive(Role& role);

// What the stars that the player has lit give every partner.
std::string litStars(Role& role);
