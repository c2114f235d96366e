#include "game/account/reward_gate.h"

// How long a row takes to blink and to move behind the others, and how long a reward may be on its way to the
// screen.
static constexpr double ROW_MOVES = 1.5, REWARD_COMES = 4;

RewardGate::RewardGate() {
    listen(Event::PROSHOWCLOSE, [this] {
        isShowing = false;
        openIn(ROW_MOVES);
    });
}

Model::Done RewardGate::close(Done done) {
    if (!std::exchange(isOpen, false)) {
        if (done) done(false);
        return {};
    }
    return [this, done = std::move(done)](bool succeeded) {
        if (!succeeded) open();
        // The reward may have been faster than the answer.
        if (succeeded && !isShowing) openIn(REWARD_COMES);
        if (done) done(succeeded);
    };
}

void RewardGate::open() {
    cancel(opening);
    isOpen = true;
}

void RewardGate::waitForPlayer() {
    cancel(opening);
    isShowing = true;
}

void RewardGate::openIn(double seconds) {
    if (isOpen) return;
    cancel(opening);
    opening = after(seconds, [this] { isOpen = true; });
}
