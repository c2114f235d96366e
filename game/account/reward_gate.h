#pragma once

#include "game/link/model.h"

// The player takes one reward at a time, whatever page he takes it from: the next one when the last has been
// shown and its row has found its new place.
//
//     if (const Done answered = home.get<RewardGate>().close(std::move(done)))
//         ask("20.5", fields, [this](const Value&) { ... }, answered);
class RewardGate : public Model {
public:
    RewardGate();

    // No reward is being taken or shown.
    bool isActivityRewardAnimDone() const { return isOpen; }
    // Closes it for a reward that is to be taken. What it returns hears how that went, and `done` after it:
    // what was refused or not answered leaves the gate open; after a success it opens when the reward has
    // been shown, or soon when there was nothing to show. Nothing when another reward is under way, and
    // `done` hears so.
    Done close(Done done);
    // The player has turned to something else.
    void open();
    // The next one can be taken in so many seconds: for a window whose rows move in a time of their own.
    void openIn(double seconds);
    // A reward is on the screen, where the player reads it for as long as he likes.
    void waitForPlayer();

private:
    bool isOpen = true, isShowing = false;
    Timers::Id opening{};
};
