#pragma once

#include "game/common/consumption_tips.h"

// Sends somebody out for some hours. Takes the kind of patrol by its name and what an hour costs.
inline void askToExplore(const std::string& patrol, int hours, const Price& hourly,
                         std::function<void()> confirmed) {
    ConsumptionTips::ask(
        {patrol + std::to_string(hours) + "小时,需花费", {hourly * hours, color::_ffffff}, "?"},
        std::move(confirmed));
}
