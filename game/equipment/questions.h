#pragma once

#include "game/common/consumption_tips.h"
#include "game/equipment/equipment.h"
#include "game/items/item_quality.h"

// Breaks equipment down, which can't be undone. Names one of the pieces.
inline void askToSalvage(const EquipmentKind& named, size_t count, std::function<void()> confirmed) {
    const std::string others = count > 1 ? "等" + std::to_string(count) + "件装备" : "";
    ConsumptionTips::ask(
        {"确定分解", {named.name, ItemQuality::getQualityColor(named.quality)}, others + "吗？"},
        std::move(confirmed));
}
