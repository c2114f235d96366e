#pragma once

#include "game/link/model.h"
#include "game/shops/goods.h"

#include <vector>

// The two shops where honour and sect contribution are exchanged: whom they reward with what.
class ModelShopGuild : public Model {
public:
    // Watches what is bought there, the player's rank and his sect.
    ModelShopGuild();

    // What stands on each of a shop's two tabs, in the order in which the player reads it: rewards that wait
    // before those he has had, the easiest first.
    enum Tab { Props = 1, Rewards };
    std::vector<Goods> getGoods(int mallType, Tab tab) const;

    // Whether a reward waits that the player's rank, or his sect's level, has earned.
    bool checkRed() const;
    bool checkGuildRed() const;
    void updateRed();
};
