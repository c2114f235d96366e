/*
 * Parses a requirement into a kind and a bound, then weighs the bound against the team, arena and
 * sect models as they stand at each call, so the answer can change while the goods stay the same.
 */
#include "game/shops/condition.h"

#include "game/account/model_user.h"
#include "game/arena/model_competition_room.h"
#include "game/sect/model_guild.h"
#include "game/text/texts.h"

Condition Condition::of(const Value& text) {
    const Value fields = splitText(text, ':');
    const int kind = fields[0].integer();
    // The text "420:1:100" gives the bound 100 from its third field, "600:4" gives 4 from its
    // second.
    return {kind, fields[kind == ArenaRank ? 2 : 1].integer()};
}

bool Condition::isMet() const {
    switch (kind) {
    case TeamLevel:
        return model<ModelUser>().getRoleValue("level").number() >= bound;
    case ArenaRank: {
        constexpr int UNRANKED = 100000;
        const int rank = model<ModelCompetitionRoom>().mySelfRank;
        // A low rank is a good one: 80 meets a bound of 100. A rank of 0 becomes 100000 and fails
        // it.
        return (rank > 0 ? rank : UNRANKED) <= bound;
    }
    case SectLevel: {
        const Sect* sect = model<ModelGuild>().getSect();
        return sect && sect->level >= bound;
    }
    default:
        return true;
    }
}

std::string Condition::getText() const {
    const std::string number = std::to_string(bound);
    switch (kind) {
    case TeamLevel:
        return "等级" + number;
    case ArenaRank:
        return "排名" + number;
    case SectLevel:
        return "宗门等级" + number;
    default:
        return {};
    }
}
