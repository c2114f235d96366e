#pragma once

#include "game/link/model.h"

// The player takes one reward at a time, whatever page he takes it from: the next one when the last has been
// shown and its row has found its new place.
//
//     auto& gate = home.get<RewardGate>();
//     if (!gate.close()) return;
//     ask("20.5", fields, [this](const Value&) { ... }, gate.whenAnswered());
class RewardGate : public Model {
public:
    RewardGate();

    // No reward is being taken or shown.
    bool isActivityRewardAnimDone() const { return isOpen; }
    // Closes it for a reward that is to be taken; false when another one is under way.
    bool close();
    // Hears how that went. What was refused or not answered leaves the gate open; after a success it opens
    // when the reward has been shown, or soon when there was nothing to show.
    Done whenAnswered();
    // The player has turned to something else.
    void open();

private:
    void openIn(double seconds);

    bool isOpen = true;
    Timers::Id opening{};
};
