#pragma once

#include "game/common/consumption_tips.h"
#include "game/session/def_resource.h"
#include "game/shops/model_mall.h"

// Skill points for diamonds, as the day's next purchase has them.
inline void askForSkillPoints(std::function<void()> confirmed) {
    const ModelMall::Offer next = model<ModelMall>().getNext(RESOURCE_SKILL_POINT);
    ConsumptionTips::ask({"是否花费",
                          Price{next.currency, next.price},
                          "兑换",
                          {shortNumber(next.amount), color::_1ae032},
                          "技能点?"},
                         std::move(confirmed));
}
