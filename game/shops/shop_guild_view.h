#pragma once

#include "game/common/tabs.h"
#include "game/shops/goods.h"
#include "game/stage/base_view.h"

// The shop where honour or sect contribution is exchanged, with the rewards for a rank or a sect's level on a
// tab of their own. Takes "shopType", the arena's or the sect's.
class ShopGuildView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.shop.ShopGuildView";
    explicit ShopGuildView(Value config);

private:
    void showOwned();
    void refresh();
    void showOne(Cell& cell, const Goods& goods);
    static void buy(const Goods& goods);

    const int shopType;
    const Price currency;
    Tabs tabs;
};
