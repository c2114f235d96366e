#pragma once

#include "game/common/consumption_tips.h"
#include "game/exchanges/model_exchange.h"
#include "game/session/def_resource.h"
#include "game/stage/alert_view.h"

// Skill points for diamonds, as the day's next purchase has them.
inline void askForSkillPoints(std::function<void()> confirmed) {
    if (model<ModelExchange>().isBuying(RESOURCE_SKILL_POINT)) return AlertView::showMessage(STILL_BUYING);
    ConsumptionTips::ask(
        [] {
            const ModelExchange::Offer next = model<ModelExchange>().getNext(RESOURCE_SKILL_POINT);
            return ConsumptionTips::Question{
                "是否花费", next.price, "兑换", {shortNumber(next.amount), color::_1ae032}, "技能点?"};
        },
        std::move(confirmed));
}

// Gold, stamina or energy for diamonds, where a question is enough; the town has a window for it. Only other
// screens may ask so.
void askToExchange(int resource, std::function<void()> confirmed);
