#pragma once

#include "game/link/model.h"

// What the activities of the game have in common: the player takes one reward at a time, whatever page he
// takes it from.
class ModelActivity : public Model {
public:
    // No reward is being taken or shown. Who takes one clears it; it is set again when that failed, or when
    // the reward has been shown.
    bool isActivityRewardAnimDone = true;
};
