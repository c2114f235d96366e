#pragma once

#include "game/common/price.h"
#include "game/shops/condition.h"

#include <optional>

// One offer of a shop, as the server makes it to this player.
struct Goods {
    // What is named when it's bought.
    int64_t key = 0;
    // The table row of what is sold, and how many pieces a purchase brings.
    Value thing{};
    int each = 1;
    // Of one purchase.
    Price price{};
    // How many purchases a day (or week) allows, or 0 for any number; how many are left, below 0 for any
    // number; and how many were made.
    int limit = 0, left = -1, bought = 0;
    // Whether the server has told how often.
    bool isCounted = true;
    // Of a shop that sells each of its goods once, until it changes them: whether the server says that it has
    // sold these, and whether they were bought here and the server hasn't said so yet.
    bool isGone = false, isTaken = false;
    // Whether the shop praises it as a bargain.
    bool isBargain = false;
    Condition condition{};

    // Reads a record of "mallOutfits". Nothing for goods that the tables don't know.
    static std::optional<Goods> of(const Value& record);
    // The same from the row of an exchange shop, whose answers only count what was bought.
    static std::optional<Goods> ofRow(const Value& row, const Value& bought);

    bool isLimited() const { return left >= 0; }
    bool isSoldOut() const { return left == 0; }
    // Some were bought.
    void take(int purchases);
};
