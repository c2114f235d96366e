#pragma once

#include "game/account/model_user.h"
#include "game/common/consumption_tips.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/alert_view.h"

// One more attempt at the daily challenge, after so many that were bought today.
inline void askForDailyAttempt(int boughtToday, std::function<void()> confirmed) {
    const int limit = TableMetaHelper::getVipNum(1, model<ModelUser>().getVipLevel());
    ConsumptionTips::ask(
        {"是否花费",
         {Price::of(TableMetaHelper::getSystemByKey("DAILY_BOSS_BUYS_PRICE")), color::_1ae032},
         "购买挑战次数1次?\n",
         {"今日可购买次数还剩(" + std::to_string(limit - boughtToday) + "/" + std::to_string(limit) + ")",
          color::_fffddb}},
        std::move(confirmed));
}

// Begins the hidden family's trial anew, after so many times today. What costs nothing isn't asked.
inline void askToResetHiddenFamily(int resetsToday, std::function<void()> confirmed) {
    const Price price = Price::inParameter("CHALLENGE_RESETS_STRING", resetsToday + 1);
    if (!price.currency)
        return AlertView::showMessage(TableMetaHelper::getClientByKey("HiddenFamily_Over_ResetCount").text());
    if (!price.amount) return confirmed();
    ConsumptionTips::ask({"是否花费", price, "重置?"}, [price, confirmed = std::move(confirmed)] {
        if (!price.isCovered()) return price.sayLacking("HiddenFamily_InsufficientMoney_Reset");
        confirmed();
    });
}
