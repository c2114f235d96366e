#pragma once

#include "localserver/role.h"

// With that ticket, a cost, the player skips the newest chapter's way to what it is about, or all of it.
void skipChapter(Role& role, const std::string& ticket);
