#pragma once

#include "game/link/model.h"

// What follows a victory over a hidden family's host, one window after the other: a chest and what was in it.
// Where he was the family's last, there are its own rewards first, a bonus for the rest of the run and its
// name. The server has given everything with the fight already, but for the bonus. Hosts are named as in
// HiddenFamilies.
class FamilyRewards : public Model {
public:
    FamilyRewards();
    // After any fight: begins, if it was such a victory, and says so. `over` follows when the player has seen
    // everything.
    bool show(const Value& end, std::function<void()> over);
    // The bonus that the player still has to choose from an earlier time.
    void offerBonus();

private:
    void chooseBonus(const Value& host);
    void openBox(const Value& awards);
    void finish();

    std::function<void()> over;
};
