#pragma once

#include "game/link/model.h"

// What follows a victory over a hidden family's host, one window after the other: a chest and what was in it.
// Where he was the family's last, there are its own rewards first, a bonus for the rest of the run and its
// name. The server has given everything with the fight already, but for the bonus. Hosts are named as in
// HiddenFamilies.
class FamilyRewards : public Model {
public:
    // Raised before the first of them and behind the last.
    static constexpr News BEGINS{"BEGINS"}, ENDS{"ENDS"};

    // After any fight: begins, if it was such a victory, and says so. `over` follows when the player has seen
    // everything.
    bool show(const Value& end, std::function<void()> over);
    // The bonus that the player still has to choose from an earlier time.
    void offerBonus();

    // --- What each window calls for when it closes, in this order

    void chooseBonus(const Value& host);
    void tellName(const Value& host);
    void bringChest(const Value& host);
    void openChest(const Value& host);

private:
    void finish();

    std::function<void()> over;
};
