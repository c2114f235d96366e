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

// Begins the hidden family's trial anew, after so many times today. Where that is free, only a way that the
// player could still go on is worth a question.
inline void askToResetHiddenFamily(const std::function<int()>& resetsToday, bool canGoOn,
                                   std::function<void()> confirmed) {
    auto next = [resetsToday] { return Price::inParameter("CHALLENGE_RESETS_STRING", resetsToday() + 1); };
    const Price price = next();
    if (!price.currency)
        return AlertView::showMessage(TableMetaHelper::getClientByKey("HiddenFamily_Over_ResetCount").text());
    if (!price.amount && !canGoOn) return confirmed();
    auto wording = [next]() -> ConsumptionTips::Question {
        const Price now = next();
        if (!now.amount) return {"试炼将从第一家重新开始，\n确定重置？"};
        return {"是否花费", now, "重置?"};
    };
    ConsumptionTips::ask(wording, [next, confirmed = std::move(confirmed)] {
        if (!next().isCovered()) return next().sayLacking("HiddenFamily_InsufficientMoney_Reset");
        confirmed();
    });
}
