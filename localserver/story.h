#pragma once

#include "localserver/role.h"

// The player has come to what the newest chapter is about. When he enters it again, he needn't read the way
// there.
void comeToEvent(Role& role);
