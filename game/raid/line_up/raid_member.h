#pragma once

#include "game/lineup/embattle_role.h"
#include "game/partners/model_role.h"
#include "game/raid/raid_partners.h"

// A partner as the valley's windows show him, with that place in a team: marked while he defends or explores
// somewhere. Whoever explores can't be sent elsewhere.
inline LineUpMember raidMember(const RaidPartner& partner, int position = 0) {
    LineUpMember member{.id = partner.heroKey, .position = position, .canJoin = !partner.isExploring()};
    if (const Partner* known = model<ModelRole>().getCharacter(partner.heroKey)) {
        member.fatherid = known->fatherid;
        member.level = known->level;
        member.quality = known->quality;
    }
    if (partner.isExploring()) member.mark = "#sekkokuAttack/yincangshijia_biaoqian_tansuo.png";
    if (partner.isDefending()) member.mark = "#sekkokuAttack/yincangshijia_biaoqian_fangshou.png";
    return member;
}
