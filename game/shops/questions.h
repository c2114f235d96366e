#pragma once

#include "engine/base/log.h"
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

// One purchase of goods of the arena, which have four qualities. Its own shop lets the player choose how
// many: only other screens may ask so.
inline void askToExchangeGoods(const Goods& goods, std::function<void()> confirmed) {
    const int quality = goods.thing["quality"].integer();
    const bool isKnown = quality >= 1 && quality <= 4;
    if (!isKnown) logError("goods " + std::to_string(goods.key) + " have quality " + std::to_string(quality));
    ConsumptionTips::ask({"是否花费",
                          goods.price,
                          "兑换",
                          {goods.thing["name"].text() + "x" + std::to_string(goods.each),
                           ItemQuality::inSentence(isKnown ? quality : 0)}},
                         std::move(confirmed));
}
