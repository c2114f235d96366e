#pragma once

#include "game/practice/trainee.h"
#include "game/stage/base_view.h"

#include <functional>

// The pill in the player's hand, and how partners get it: one by a tap, which shows when the server has
// answered, or more and more while the finger stays. What those bring shows at once, and the server hears of
// it when the finger has gone.
class PillFeeding {
public:
    // Lives with a view, and tells it that pills or partners look different, and how much the one in a room
    // has just learned.
    using Changed = std::function<void()>;
    using Learned = std::function<void(int64_t siteId, double exps)>;
    PillFeeding(BaseView& view, Changed changed, Learned learned)
        : view(view), changed(std::move(changed)), learned(std::move(learned)) {}

    // The pill in hand; 0 for none.
    int getPill() const { return pill; }
    // Takes a pill in hand, or puts back the one that is.
    void take(int newPill);
    // How many there are of a kind, less what is being eaten.
    int getCount(int kind) const;
    // The partner in a room who eats, as he will be; nullptr when nobody does there.
    const Trainee* getEater(int64_t siteId) const;
    // A partner eats, or the server hasn't answered yet: nobody else can be fed meanwhile.
    bool isEating() const { return isBusy; }

    // A finger comes down on the partner in a room, and goes: true when that was about pills.
    void press(int64_t siteId);
    bool release(int64_t siteId);
    // It slid away, or he did: what was eaten counts. The next tap elsewhere means nothing, says the second.
    void slideAway(int64_t siteId);
    bool swallowsTap() { return std::exchange(hasHeld, false); }
    // The bag has changed.
    void countAnew();
    // The view closes.
    void finish();

private:
    bool feed(int64_t siteId);
    void hold();
    void swallow(int pills);
    void eat(double seconds);
    void send(int count);
    void answered();

    BaseView& view;
    const Changed changed;
    const Learned learned;
    int pill = 0;
    // When a tap was about pills last, by the stage's clock.
    double fedAt = -1e9;

    // Who eats in which room, how many pills so far and at most, and of how many.
    bool isBusy = false, isSent = false;
    int64_t site = 0;
    Trainee eater, before;
    int eaten = 0, most = 0, had = 0;
    double portion = 0, flying = 0;
    ActionHandle gate, holding;
    // The last touch was long enough to be a hold; it began while the pill before was still being eaten.
    bool hasHeld = false, cameEarly = false;
};
