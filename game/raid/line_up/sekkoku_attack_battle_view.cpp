/*
 * Runs the window in which the player sets up the team for one stronghold. showPartners turns the
 * partners of ModelRaidTeams into list members for the formation board, and the moves that the
 * board reports go back to that model. News from ModelSekkokuAttack refreshes the board, or closes
 * the window when the stronghold that is defended here has fallen. An attack first passes a
 * question about what would be lost elsewhere, and then goes to the server.
 */
#include "game/raid/line_up/sekkoku_attack_battle_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/lineup/jban_check.h"
#include "game/partners/line_up_rules.h"
#include "game/raid/line_up/raid_member.h"
#include "game/raid/model_raid_teams.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/raid/questions.h"
#include "game/stage/effect_mgr.h"

static std::string over(auto part, auto whole) {
    // Two separate auto parameters, because an int is set against a size_t: 3 and a list of 12
    // give "3/12".
    return std::to_string(part) + "/" + std::to_string(whole);
}

SekkokuAttackBattleView::SekkokuAttackBattleView(const Stronghold& stronghold, RaidTeam team)
    : BaseView(moduleName), stronghold(stronghold), team(team) {
    loadSheet("commonEmbattle0");
    loadSheet("SekkokuAttackWindows0");
    loadLayout("SekkokuAttackBattle");
    const bool attacks = team == RaidTeam::Attack;
    setText("labelTitle", (attacks ? "进攻" : "驻守") + stronghold.name);
    setText("labelTips", attacks ? "获胜后，上阵的伙伴留在据点防守" : "有伙伴防守的据点，击退来敌即有收益");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnFight", [this] { askToAttack(); });
    setVisible("btnFight", attacks);
    EffectMgr::playForever(getWidget("btnFight"), "tiaozhanUIanniu_effect");

    board = getLayout().add<FormationBoard>(
        *this, getWidget<ListView>("scroll"),
        FormationBoard::Handlers{
            .show = [this] { showPartners(); },
            .move = [this](const LineUpMember& member, int place) { move(member, place); }});
    listen(model<ModelSekkokuAttack>(), ModelSekkokuAttack::VALLEY_TOLD, [this] { board->refresh(); });
    listen(model<ModelSekkokuAttack>(), ModelSekkokuAttack::SEKKOKE_CAPTURE_NPCOCCUPATION,
           [this](const Value& news) {
               // A window for an attack, or for the defence of another stronghold, stays open and
               // is refreshed, as the fall changes where partners stand. The constructor's
               // parameters hide the members of the same name, hence `this->`.
               const bool isLost =
                   this->team == RaidTeam::Defense && news["fatherKey"] == this->stronghold.id;
               isLost ? closeWithWindows() : board->refresh();
           });
    // Comes last, when `board` is assigned: showPartners uses that pointer.
    board->refresh();
}

void SekkokuAttackBattleView::show(const Stronghold& stronghold, RaidTeam team) {
    openOverMask(std::make_shared<SekkokuAttackBattleView>(stronghold, team),
                 {.opacity = 220, .popup = true});
}

void SekkokuAttackBattleView::showPartners() {
    members.clear();
    int busy = 0;
    for (const RaidPartner& partner : model<ModelRaidTeams>().getAllBattlePartner(team)) {
        members.push_back(raidMember(partner, partner.placeIn(team, stronghold.id)));
        // For an attack this counts who has a place in this very team. For a defence it counts
        // everybody with a stronghold, be it this one or another.
        busy += team == RaidTeam::Attack ? members.back().isPlaced() : partner.fatherKey > 0;
    }
    fillList("scroll", members, EmbattleRole::inList, &LineUpMember::id);
    const int allowed = LineUpRules::getBattleCountByRoleLv(model<ModelUser>().getLevel()).now;
    board->show(members, {.allowed = allowed, .whenFull = "上阵人数已达最大值", .ignoresTaps = true});
    setText("labHoldRate", over(busy, members.size()));
    setText("labBattleRate", over(board->countPlaced(), allowed));
}

void SekkokuAttackBattleView::move(const LineUpMember& member, int place) {
    // The model applies the move before formation_REQ returns, so the refresh at the end of this
    // method shows it at once. The refresh in the callback shows the outcome, which may be the old
    // order again. `member` is captured by value, because showPartners empties the list that the
    // reference may point into.
    model<ModelRaidTeams>().formation_REQ(member.id, place, team, stronghold.id,
                                          lifetime().guard([this, member](bool moved) {
                                              board->refresh();
                                              // The captured copy still has the position from
                                              // before the move, so the check runs for somebody
                                              // who has newly joined and not for one who just
                                              // changed places.
                                              if (moved && !member.isPlaced())
                                                  JBanCheck::check(member.id, members);
                                          }));
    board->refresh();
}

// Whoever wins stays there, and may be missed where he was.
void SekkokuAttackBattleView::askToAttack() {
    // The losses are worked out from the teams as they stand now. The list is empty when nobody is
    // placed for this attack.
    askToLeaveOpen(model<ModelSekkokuAttack>().getLostByAttack(stronghold.id),
                   lifetime().guard([this] { attack(); }));
}

// The battle comes by itself. Whatever the server says, this window has done its part.
void SekkokuAttackBattleView::attack() {
    model<ModelSekkokuAttack>().captureAttack_RQE(stronghold.id,
                                                  untilAnswered("btnFight", [this](bool) { close(); }));
}
