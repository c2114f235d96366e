#pragma once

#include "localserver/local_server.h"

// Who stands where on the arena's ladder by now. The players of this machine climb the same one: whom they
// beat takes their place, and so do they.
namespace ArenaPlaces {

// A role's rank; 0 when it has none yet.
int rankOf(Role& role);
// The player of this machine who stands at a rank, or nullptr.
Role* playerAt(LocalServer& server, int rank);
// Who stands there, with the fields that ArenaLadder::holder() gives; a role has them, too.
Value holder(LocalServer& server, int rank);
Value asHolder(Role& role);
// Where somebody stood on the first day who stands there now, and isn't a player of this machine.
int homeOf(LocalServer& server, int rank);

// The role takes that rank. Whoever stood there gets its old one; where there is none, the next one below.
void take(LocalServer& server, Role& role, int rank);

} // namespace ArenaPlaces
