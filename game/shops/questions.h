#pragma once

#include "game/common/consumption_tips.h"
#include "game/shops/goods.h"

// Other goods in a shop, at once.
inline ConsumptionTips* askToRefreshShop(const Price& price, std::function<void()> confirmed) {
    return ConsumptionTips::ask({"是否花费", price, "立即刷新?"}, std::move(confirmed));
}

// One purchase of goods that are sold without choosing how many.
inline void askToBuy(const Goods& goods, std::function<void()> confirmed) {
    static constexpr std::string_view BY_QUALITY[] = {color::_60553b, color::_ffffff, color::_1ae032,
                                                      color::_1cc2ee, color::_c21ecc, color::_ef5e16};
    const int quality = goods.thing["quality"].integer();
    ConsumptionTips::ask({"是否花费",
                          goods.price,
                          "购买",
                          {goods.thing["name"].text() + "x" + std::to_string(goods.each),
                           BY_QUALITY[quality >= 1 && quality <= 5 ? quality : 0]}},
                         std::move(confirmed));
}
