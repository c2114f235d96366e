#pragma once

#include "engine/engine.h"
#include "game/session/session.h"

#include <algorithm>

// A moment of this session, and how long ago it was. That counts on while the device sleeps and the game
// stands still, and it follows the clock of a game that is played faster.
class Since {
public:
    double seconds() const {
        return std::max(session().timers.now() - game, engine().steadyClock() - device);
    }

private:
    double game = session().timers.now(), device = engine().steadyClock();
};
