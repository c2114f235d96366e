#pragma once

#include "game/common/consumption_tips.h"
#include "game/items/item_quality.h"
#include "game/shops/goods.h"

// Other goods in a shop, at once.
inline ConsumptionTips* askToRefreshShop(const Price& price, std::function<void()> confirmed) {
    return ConsumptionTips::ask({"是否花费", price, "立即刷新?"}, std::move(confirmed));
}

// One purchase of goods that are sold without choosing how many.
inline void askToBuy(const Goods& goods, std::function<void()> confirmed) {
    ConsumptionTips::ask({"是否花费",
                          goods.price,
                          "购买",
                          {goods.thing["name"].text() + "x" + std::to_string(goods.each),
                           ItemQuality::inSentence(goods.thing["quality"])}},
                         std::move(confirmed));
}
