#pragma once

#include "game/account/model_user.h"
#include "game/common/consumption_tips.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

// Begins an area anew. Takes its row, and how often that was done today.
inline void askToResetArea(const Value& area, const std::function<int()>& resetsToday,
                           std::function<void()> confirmed) {
    auto wording = [=]() -> ConsumptionTips::Question {
        const Price price{RESOURCE_CHONG_ZHI_BI, getResetPrice(area["resetprice"], resetsToday())};
        return {"是否花费", price, "重置探险进度？"};
    };
    ConsumptionTips::ask(wording, std::move(confirmed));
}

// The VIP level that all cards but the first take, or nothing. Takes the event's row.
inline Value vipLevelForCards(const Value& event) {
    constexpr int BY_VIP = 210;
    const Value condition = splitText(event["condition"], ':');
    return condition[0] == BY_VIP ? condition[1] : Value();
}

// Turns one more card, if the player's VIP level allows it. Takes the event's row.
inline void askForAnotherCard(const Value& event, std::function<void()> confirmed) {
    const Value level = vipLevelForCards(event);
    if (model<ModelUser>().getVipLevel() < level.number())
        return AlertView::showMessage("VIP等级需达到" + level.text());
    const Price price{RESOURCE_CHONG_ZHI_BI, Price::of(event["pay"]).amount};
    ConsumptionTips::ask({"是否花费", price, "额外翻牌一次？"}, std::move(confirmed));
}

// Leaves the cards before the first was turned.
inline void askToLeaveCards(std::function<void()> confirmed) {
    ConsumptionTips::ask({"是否确定放弃此次抽取宝物的机会?"}, std::move(confirmed));
}
