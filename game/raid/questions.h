#pragma once

#include "game/common/consumption_tips.h"
#include "game/raid/stronghold.h"

// Partners leave strongholds that the enemy may take back then. Where there are none nothing is asked.
inline void askToLeaveOpen(const std::vector<const Stronghold*>& lost, std::function<void()> confirmed) {
    if (lost.empty()) return confirmed();
    std::string names;
    for (const Stronghold* stronghold : lost) names += (names.empty() ? "" : "、") + stronghold->name;
    ConsumptionTips::ask({"无人驻守，可能被敌人夺回：\n", {names, color::_f9970a}, "\n仍要出发吗？"},
                         std::move(confirmed));
}

// Sends somebody out for some hours. Takes the kind of patrol by its name and what an hour costs.
inline void askToExplore(const std::string& patrol, int hours, const Price& hourly,
                         std::function<void()> confirmed) {
    ConsumptionTips::ask(
        {patrol + std::to_string(hours) + "小时,需花费", {hourly * hours, color::_ffffff}, "?"},
        std::move(confirmed));
}
