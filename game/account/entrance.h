#pragma once

#include "engine/base/value.h"

#include <functional>

// The road into the town, which the town offers to the login.
struct Entrance {
    // Enters with the first of the account's roles, or has the player create one.
    std::function<void(const Value& roles)> begin;
    // The town stands.
    std::function<bool()> isInGame;
    // The player names a role at this moment: the one that comes next is new.
    std::function<void()> expectNewRole;
};
const Entrance& entrance();
