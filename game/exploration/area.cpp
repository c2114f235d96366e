/*
 * Reads the colon-separated cells of an area's or an event's row: the team level asked for,
 * whether the coming step is a fight, and who stands there.
 */
#include "game/exploration/area.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>

int Area::getNeededLevel() const {
    return splitText(row["conditions"], ':')[1].integer();
}

bool Area::isFightNext() const {
    // The list counts steps from 1: with 4 steps done, "5:10" means a fight next.
    return std::ranges::any_of(splitText(row["fightPoint"], ':').items(),
                               [&](const Value& step) { return step == value + 1; });
}

Value ExploreEvent::getFoe(const Area& area) const {
    const Value team =
        TableMetaHelper::getRow(DIC_INSTANCE_NPC, row[area.isLastStepNext() ? "endNpcId" : "npcId"]);
    return TableMetaHelper::getRow(DIC_BASE_NPC, splitText(team["leader"], ':')[0]);
}

Value ExploreEvent::getDealer() const {
    return TableMetaHelper::getRow(DIC_BASE_NPC, row["cardNpcId"]);
}
