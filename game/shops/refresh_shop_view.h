#pragma once

#include "game/common/consumption_tips.h"
#include "game/shops/goods.h"
#include "game/stage/base_view.h"

// A shop that changes its goods every few hours, or when the player asks for it. Takes "shopType", the town's
// or that of the hidden families.
class RefreshShopView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.shop.RefreshShopView";
    explicit RefreshShopView(Value config);

private:
    void showOwned();
    void showGoods();
    void showOne(Cell& cell, const Goods& goods);
    static void buy(const Goods& goods);

    void showNewGoods();
    void showTimeLeft();
    void askToRefresh();
    void refresh();

    const int shopType;
    const Price currency;
    // The shop has told how it stands since the window opened.
    bool isTold = false;
    // How often it was due without a time after which it will be again.
    int dueInARow = 0;
    Weak<ConsumptionTips> question;
};
