#pragma once

#include "game/common/consumption_tips.h"

// The next capture without waiting.
inline void askToEndCapturePause(std::function<void()> confirmed) {
    ConsumptionTips::ask({"是否花费", Price::inParameter("BEAUTY_SEIZE_CONFIG", 6, '|'), "清除冷却时间？"},
                         std::move(confirmed));
}

// Takes away the mark that another player left.
inline void askToClearMark(std::function<void()> confirmed) {
    const Price price = Price::inParameter("BEAUTY_SEIZE_CONFIG", 10, '|');
    ConsumptionTips::ask({"是否花费" + shortNumber(price.amount) + price.getName() + "清除留名？"},
                         std::move(confirmed));
}
