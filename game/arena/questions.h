#pragma once

#include "game/common/consumption_tips.h"

// What the arena asks before the player pays. Who can't pay is told so instead.

// One more challenge today.
inline void askForChallenge(std::function<void()> confirmed) {
    const Price price = Price::inParameter("CONTEST_CONFIG_STRING", 3);
    if (!price.isCovered()) return price.sayLacking("Arena_NoEnoughMoney_BuyDekaronCount");
    ConsumptionTips::ask({"是否花费", price, "购买", {"1", color::_1ae032}, "次挑战次数?"},
                         std::move(confirmed));
}

// Other opponents at once.
inline void askToEndCooling(std::function<void()> confirmed) {
    const Price price = Price::inParameter("CONTEST_CONFIG_STRING", 7);
    if (!price.isCovered()) return price.sayLacking("Arena_NoEnoughMoney_BuyCoolingTimer");
    ConsumptionTips::ask({"是否花费", price, "消除冷却时间?"}, std::move(confirmed));
}
