#pragma once

#include "tests/support/player.h"

#include <functional>

// A player whose server answers also while the game runs by itself.
class LivePlayer : public Player {
public:
    LivePlayer();
};

// Runs the game at its real pace until that has come about, and says how many seconds it took. Fails after a
// minute.
double secondsUntil(const std::function<bool()>& happened);
