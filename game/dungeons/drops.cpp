/*
 * Sorts a list of awards into coins, team experience and things to show in cells, and leaves out
 * what fits none of these.
 */
#include "game/dungeons/drops.h"

#include "game/items/model_award_type.h"
#include "game/session/def_resource.h"

Drops Drops::of(const Value& awards) {
    // Of the other awards an id of 999 is dropped and 1000 kept.
    constexpr int RESOURCE = 1, FIRST_THING = 1000;
    Drops drops;
    for (const Value& award : awards.items())
        if (award[0] == RESOURCE && award[1] == RESOURCE_YOU_XI_BI)
            drops.coins = award[2].number();
        else if (award[0] == RESOURCE && award[1] == RESOURCE_TEAM_EXP)
            drops.teamExp = award[2].number();
        else if (ModelAwardType::getAward(award[0], award[1])["id"].number() >= FIRST_THING)
            drops.things.add(award);
    return drops;
}
