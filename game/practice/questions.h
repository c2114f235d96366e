#pragma once

#include "game/account/model_user.h"
#include "game/common/consumption_tips.h"
#include "game/stage/alert_view.h"

// What the practice room asks before the player pays for a slot, by its number. Who can't pay is told so
// instead, and what costs nothing needs no question.

// The experience of an hour is that of now and that of afterwards; the colour is the slot's own.
inline void askToUpgradeSlot(int slot, const Price& price, double expNow, double expThen, Color color,
                             std::function<void()> confirmed) {
    if (!price.isCovered())
        return AlertView::showMessage("您的" + price.getName() + "不足 , 无法升级训练位!");
    if (price.amount == 0) return confirmed();
    ConsumptionTips::ask({"是否花费",
                          price,
                          "升级",
                          {"训练位" + std::to_string(slot), color},
                          "\n每小时获得经验" + shortNumber(expNow) + " → " + shortNumber(expThen)},
                         std::move(confirmed));
}

inline void askToOpenSlot(int slot, int vipLevel, const Price& price, double exp,
                          std::function<void()> confirmed) {
    if (model<ModelUser>().getVipLevel() < vipLevel)
        return AlertView::showMessage("需要VIP" + std::to_string(vipLevel));
    if (!price.isCovered()) return AlertView::showMessage("您的" + price.getName() + "不足 , 无法开启训练位");
    if (price.amount == 0) return confirmed();
    ConsumptionTips::ask(
        {"是否花费", price, "解锁训练位" + std::to_string(slot), "\n每小时获得经验" + shortNumber(exp)},
        std::move(confirmed));
}
