/*
 * Fills the income panel with the defenders of a stronghold and the times of its defence. The base
 * calls showCapture() with a capture from the friends' model or the player's own, and what is
 * shown depends on isFriends throughout. At the player's own stronghold it also asks the server
 * repeatedly while the moment of the next attack is unknown or past. Those answers, like the one
 * after a claim, come back as news through the base's listeners.
 */
#include "game/raid/income/sekkoku_attack_defense_reward_cell.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/common/head_item.h"
#include "game/common/keep_looking.h"
#include "game/partners/model_role.h"
#include "game/raid/line_up/sekkoku_attack_battle_view.h"
#include "game/raid/model_raid_teams.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/raid/page_buttons.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/text/game_color.h"

#include <algorithm>

// Must outlive the panel, which keeps a reference to it and reads it again for claims and helps.
static constexpr IncomePanel::Kind DEFENCE_INCOME{.income = RaidIncome::Defence,
                                                  .layout = "SekkokuAttackDefenseRewardCell",
                                                  .title = "当前防守累计奖励",
                                                  .helpFailed = "Sekkoku_Help_Inspire_Fail"};
static constexpr Color RED{255, 0, 0};

SekkokuAttackDefenseRewardCell::SekkokuAttackDefenseRewardCell(const Stronghold& stronghold, bool isFriends,
                                                               std::function<void()> leave)
    : IncomePanel(moduleName, DEFENCE_INCOME, stronghold, isFriends, std::move(leave)) {
    EffectMgr::playForever(getWidget("guard"), "effect_xuegugongfa_fangshou");
    getWidget<ListView>("scrollBattle").setPaged(true);
    setHandle("btnBattle", [this] { SekkokuAttackBattleView::show(this->stronghold, RaidTeam::Defense); });
    display::setBtnEnabled(getWidget("btnBattle"), !isFriends);
    if (!isFriends) keepLooking(*this, [this] { askForEnemy(); });
}

// The server may not know yet when he comes.
void SekkokuAttackDefenseRewardCell::askForEnemy() const {
    const auto& raid = model<ModelSekkokuAttack>();
    const Capture* capture = raid.getStrongHoldSocketDataById(stronghold.id);
    const double now = model<ModelUser>().getServerTime();
    // Asks when the moment of the next attack is 0 or past, the occupation still runs and enemies
    // can get there. At 1000, with an attack at 990 and the end at 5000, it asks; with the attack
    // at 1010 it waits. After endOccupyTime it asks no more.
    if (capture && capture->endTimeNextFS <= now && capture->endOccupyTime > now &&
        !raid.isSafeCapture(stronghold.id))
        model<ModelSekkokuAttack>().refreshCapture_REQ(stronghold.id);
}

void SekkokuAttackDefenseRewardCell::showCapture(const Capture& capture) {
    setVisible("guard", !isFriends && capture.endTimeNextFS > 0);
    // Whether there is something is for the server to say.
    setClaimable(true);
    showDefenders(capture);
    showTimes(capture);
}

// The first one tells how all of them feel.
static void showLowMorale(Node& head) {
    constexpr float AROUND = 1.12f;
    // The rim is 1.12 times the head, so a head of 100 gets one of 112 that stands out by 6 on
    // either side.
    auto* rim = head.add<Sprite>("#common/slot_chosen.png");
    rim->setSize({head.getSize().width * AROUND, head.getSize().height * AROUND});
    rim->setColor(RED);
    rim->setPosition(head.getSize().width / 2, head.getSize().height / 2);
    // Starts invisible, and one round of waiting, fading in, staying and fading out takes a
    // second.
    rim->run(forever(sequence(fadeOut(0), delay(0.2), fadeIn(0.3), delay(0.2), fadeOut(0.3))));
    auto* words =
        head.add<Label>("士气下降", TextStyle{.size = 28, .outline = {0xff, 0xee, 0xd8}, .outlineWidth = 4});
    words->setColor(RED);
    words->setPosition(head.getSize().width / 2, 24);
}

void SekkokuAttackDefenseRewardCell::showDefenders(const Capture& capture) {
    // A copy, because the player's own defenders are added to it and the model's capture must stay
    // as it is. They come from the raid teams; those whom the role model doesn't know are left
    // out.
    std::vector<Capture::Defender> defenders = capture.formations;
    if (!isFriends)
        for (const RaidPartner& defender :
             model<ModelRaidTeams>().getPartners().getCaptureDefendersByBaseid(stronghold.id))
            if (const Partner* partner = model<ModelRole>().getCharacter(defender.heroKey))
                defenders.push_back({partner->fatherid, partner->quality});
    setVisible("labelNobody", defenders.empty());
    // Two stand side by side, up to six in sight.
    const int pairs = static_cast<int>(defenders.size() + 1) / 2;
    // Pairs are rounded up: 5 defenders make 3 lanes. None still gives 1 lane, and 9 would give 5
    // but stay at 3, with the rest on further pages.
    getWidget<ListView>("scrollBattle").setLanes(std::clamp(pairs, 1, 3));
    const bool isSad = isFriends && capture.negative == Capture::Disheartened;
    fillList("scrollBattle", defenders, [=](Cell& cell, const Capture::Defender& defender, int number) {
        Widget& place = cell.getWidget("head");
        auto* head = place.add<HeadItem>(PartnerTables::getCharacterData(defender.baseKey).row);
        head->setQuality(defender.quality);
        head->setScale(place.getSize().width / HeadItem::SIDE);
        if (isSad && number == 0) showLowMorale(*head);
    });
    showPageButtons(*this, "scrollBattle");
}

// At the player's own stronghold labelEnd counts down while rewards gather, asks for the claim
// once that is over, and stays empty where no enemy can come. At a friend's it is always empty.
void SekkokuAttackDefenseRewardCell::showTimes(const Capture& capture) {
    const double now = model<ModelUser>().getServerTime();
    // For a friend's stronghold a next attack of 0 is the sign of safety; for the player's own the
    // model decides.
    const bool isSafe =
        isFriends ? capture.endTimeNextFS == 0 : model<ModelSekkokuAttack>().isSafeCapture(stronghold.id);
    const bool isGathering = !isFriends && !isSafe && capture.endOccupyTime > now;
    countTo("labelEnd", "收集中 ", isGathering ? capture.endOccupyTime : 0);
    getWidget("labelEnd").setColor(isGathering ? Color() : HEX2RGB(color::_1ae032));
    // Has to follow countTo(), which empties the label for a moment of 0. The same goes for the
    // words about safety below.
    if (!isFriends && !isSafe && !isGathering) setText("labelEnd", "12小时后，奖励不再累积，请领取！");

    // isGathering is false at a friend's, so the attack is counted down there but the server isn't
    // asked once it is due.
    showNext("下次敌人来犯时间", isSafe ? 0 : capture.endTimeNextFS, isGathering);
    getWidget("labelNext").setColor(isSafe ? HEX2RGB(color::_1ae032) : RED);
    if (isSafe) setText("labelNext", "本据点敌人不可到达");
}

// A new cycle begins.
void SekkokuAttackDefenseRewardCell::claimed() {
    // The base refreshes right after this with the capture it still has; the new one is drawn when
    // the answer arrives.
    model<ModelSekkokuAttack>().refreshCapture_REQ(stronghold.id);
}
