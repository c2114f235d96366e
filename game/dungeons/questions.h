#pragma once

#include "game/common/consumption_tips.h"

// Gives a dungeon point its attempts of the day back. Takes the point's row, and how often that was done
// today.
inline void askToResetPoint(const Value& point, const std::function<int()>& resetsToday,
                            std::function<void()> confirmed) {
    auto wording = [=]() -> ConsumptionTips::Question {
        // It is paid for with what the arena's challenges cost.
        const int currency = Price::inParameter("CONTEST_CONFIG_STRING", 3).currency;
        return {"是否花费", Price{currency, getResetPrice(point["resetPrice"], resetsToday())},
                "重置副本扫荡次数？"};
    };
    ConsumptionTips::ask(wording, std::move(confirmed));
}
