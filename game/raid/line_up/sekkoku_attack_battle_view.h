#pragma once

#include "game/lineup/formation_board.h"
#include "game/raid/raid_partners.h"
#include "game/raid/stronghold.h"
#include "game/stage/base_view.h"

// The team that attacks a stronghold, or that which defends one of the player's own.
class SekkokuAttackBattleView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackBattleView";
    SekkokuAttackBattleView(const Stronghold& stronghold, RaidTeam team);
    static void show(const Stronghold& stronghold, RaidTeam team);

private:
    void showPartners();
    void move(const LineUpMember& member, int place);
    void askToAttack();
    void attack();

    const Stronghold& stronghold;
    const RaidTeam team;
    std::vector<LineUpMember> members;
    FormationBoard* board;
};
