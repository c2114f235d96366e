#pragma once

#include "engine/base/value.h"

#include <functional>
#include <optional>
#include <string>

// How a challenge on the arena's ladder went.
struct Duel {
    // From FIGHT_END; nothing when that was another battle, or one of the past.
    static std::optional<Duel> read(const Value& end);

    // As the server numbers them. Now and then a battle never comes.
    enum Result { Draw, Won, Lost, NeverFought } result = NeverFought;
    std::string opponent;
    // The player's rank when he sent the challenge, and behind it; 0 for none.
    int before = 0, now = 0;

    bool hasRisen() const { return result == Won && (before == 0 || now < before); }
    bool hasFallen() const { return before > 0 && (now == 0 || now > before); }
    // What the player is told, unless his new rank tells it.
    std::string getMessage() const;
};

// Shows the new rank, and then the highest ever, with what they bring; `closed` follows. False when there is
// nothing to show.
bool showDuelNews(const Value& end, const std::function<void()>& closed);
