/*
 * Leads the player through the windows that follow a victory over a hidden family's host. show()
 * picks the first one from the fight's end and the state of the run, and the public steps then
 * each open the next, passing the same host along. Both ways meet at the chest and end in
 * finish(), which gives control back through `over`.
 */
#include "game/trials/family/family_rewards.h"

#include "game/battle/fights.h"
#include "game/items/prop_show_view.h"
#include "game/stage/views_manager.h"
#include "game/trials/family/hidden_families.h"
#include "game/trials/family/hidden_family_addition.h"
#include "game/trials/family/model_hidden_family.h"
#include "game/trials/family/reward_windows.h"

using namespace HiddenFamilies;

template <class Window>
static void openWindow(const Value& host) {
    createWithMask<Window>(host, {.opacity = 216, .popup = true});
}

bool FamilyRewards::show(const Value& end, std::function<void()> whenOver) {
    if (!(end["fightCause"] == FIGHT_REASON_YINCANGSHIJIA)) return false;
    const Value beaten = end["asker"];
    const FamilyRun* run = home.get<ModelHiddenFamily>().getRun();
    // `run` may be null, but the tests below look into it only when `isWon` holds.
    const bool isWon = end["endType"] == 1 && run && beaten.isYes();
    const bool clearsFamily =
        isWon && (run->schedule == FamilyRun::BonusOwed || run->schedule == FamilyRun::Complete);
    // The run must have moved past the beaten host: if 5 was beaten and the run still stands at 5,
    // the outcome counts as unknown.
    const bool goesOn = isWon && run->schedule == FamilyRun::GoesOn && run->host > beaten.integer();
    if (!clearsFamily && !goesOn) {
        // A defeat, or nobody knows yet what the fight has changed.
        home.get<ModelHiddenFamily>().setFighting(false);
        home.get<ModelHiddenFamily>().getDetails_REQ();
        // `whenOver` is neither kept nor called here, so on false the caller has to go on by
        // himself.
        return false;
    }
    over = std::move(whenOver);
    raise(BEGINS);
    clearsFamily ? openWindow<HiddenStromView>(beaten) : bringChest(beaten);
    return true;
}

void FamilyRewards::offerBonus() {
    for (const char* window : {HiddenStromView::moduleName, HiddenFamilyAddition::moduleName})
        if (viewsManager().isOpen(window)) return;
    // The run already stands in the next family: in family 4 the bonus is owed for 3, and its last
    // host is passed on. A run must exist here.
    const int cleared = familyOf(home.get<ModelHiddenFamily>().getRun()->host) - 1;
    if (!getBonuses(cleared).empty()) chooseBonus(hostOf(cleared, countHosts(cleared)));
}

// Behind the last family there is nobody left to be stronger for.
void FamilyRewards::chooseBonus(const Value& host) {
    const bool isOwed = home.get<ModelHiddenFamily>().getRun()->schedule == FamilyRun::BonusOwed;
    if (isOwed && !getBonuses(familyOf(host.integer())).empty())
        openWindow<HiddenFamilyAddition>(host);
    else
        tellName(host);
}

void FamilyRewards::tellName(const Value& host) {
    openWindow<HiddenFamilyPassText>(host);
}

void FamilyRewards::bringChest(const Value& host) {
    openWindow<HiddenFamilyTreasure>(host);
}

void FamilyRewards::openChest(const Value& host) {
    constexpr double LID_OPENS = 0.15;
    // The awards are looked up now and carried along until the lid is open.
    after(LID_OPENS, [this, awards = getChestRewardList(host.integer())] {
        PropShowView::show(awards, [this] { finish(); });
    });
}

void FamilyRewards::finish() {
    raise(ENDS);
    home.get<ModelHiddenFamily>().setFighting(false);
    // `over` is emptied before the call, so a callback that begins another round can store a new
    // one without losing it.
    if (auto callback = std::exchange(over, {})) callback();
}
