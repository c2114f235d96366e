/*
 * Shows either the explorer's card or the chest, together with the times of the exploring. The
 * base calls showCapture() on every refresh that finds a capture, so the whole state is derived
 * anew from it and nothing is remembered here.
 */
#include "game/raid/income/sekkoku_attack_patrol_reward_cell.h"

#include "game/account/model_user.h"
#include "game/raid/line_up/sekkoku_attack_garrison_card.h"
#include "game/stage/effect_mgr.h"

static constexpr IncomePanel::Kind EXPLORING_INCOME{.income = RaidIncome::Exploring,
                                                    .layout = "SekkokuAttackPatrolRewardCell",
                                                    .title = "当前探索累计奖励",
                                                    .helpFailed = "Sekkoku_Help_Robbery_Fail"};

SekkokuAttackPatrolRewardCell::SekkokuAttackPatrolRewardCell(const Stronghold& stronghold, bool isFriends,
                                                             std::function<void()> leave)
    : IncomePanel(moduleName, EXPLORING_INCOME, stronghold, isFriends, std::move(leave)) {
    EffectMgr::playForever(getWidget("search"), "effect_xuegugongfa_souxun");
    Widget& place = getWidget("card");
    card = place.add<SekkokuAttackGarrisonCard>();
    card->setPosition(place.getSize().width / 2, 0);
}

void SekkokuAttackPatrolRewardCell::showCapture(const Capture& capture) {
    // A friend's capture names its explorer by exploreKey and brings the quality along; the
    // player's own is known by heroKey alone.
    const bool isOut = isFriends ? capture.exploreKey > 0 : capture.heroKey > 0;
    setVisible("search", isOut);
    setVisible("card", isOut);
    setVisible("chest", !isOut);
    // Also runs when nobody is out, but the card is hidden then.
    isFriends ? card->show(capture.exploreKey, capture.exploreQuality) : card->show(capture.heroKey);
    setClaimable(capture.hasChest());
    countTo("labelEnd", "探索中   ", capture.endTimeXB);
    // More is to come just while endTimeXB lies ahead; after that a next moment that has passed
    // leads to no further request.
    showNext("下次收益时间", capture.endTimeNextXB, capture.endTimeXB > model<ModelUser>().getServerTime());
}
