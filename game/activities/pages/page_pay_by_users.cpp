/*
 * Splits the rows of an activity tab into two lists by their name and shows one at a time, under a
 * counter. Choosing a tab runs showRows, which sorts and fills the list and ends with refresh for
 * the counter, the red marks and the rows' states. Later events only refresh, so rows keep their
 * order until a claimed one has blinked and moves to the end.
 */
#include "game/account/reward_gate.h"
#include "game/activities/pages/pages.h"
#include "game/activities/pages/parts.h"
#include "game/session/def_modules.h"
#include "game/text/texts.h"

#include <algorithm>

// How the server names the rows of the two tabs.
static constexpr const char *FOR_ALL = "全民首充福利", *FOR_VIPS = "全民首充";

PagePayByUsers::PagePayByUsers(const ActivityTab& tab) : BaseView(moduleName), rewards(*this) {
    for (const ActivityRow& row : model<ModelActivity>().getActivityDatas(tab.tabIndex)) {
        if (row.dic["activityName"] == FOR_ALL) lists[0].push_back(row);
        // A row with another name goes to neither list and isn't shown.
        if (row.dic["activityName"] == FOR_VIPS) lists[1].push_back(row);
    }
    loadLayout("activityTogether");
    setText("btnFirst", "全民福利");
    setText("btnSecond", "豪华大礼");
    setText("labelCaption", "首充人数");
    setText("btnPay", "前往充值");
    setVisible("labelState", false);
    setHandle("btnPay", [] { goToModule(MODULE_PAY); });
    tabs.set(*this, {"btnFirst", "btnSecond"}, [this](int tab) {
        model<RewardGate>().open();
        setVisible("btnPay", tab == 2);
        setPicture("banner", tab == 1 ? "#activity/jingcaihuodong_quanminshouchong_shibeifl.png"
                                      : "#activity/jingcaihuodong_haohuadali.png");
        showRows();
        rewards.showTop();
    });
    listen(Event::ACTIVITY_CARNIVAL_DATA_UPDATE, [this] { refresh(); });
    listen(Event::ACTIVITY_REWARD_SUCCESS, [this](const Value& claim) {
        rewards.take(ActivityRow::keyOf(claim));
        refresh();
    });
}

void PagePayByUsers::showRows() {
    // Tabs count from 1, the lists from 0: tab 2 shows lists[1].
    Rows& list = lists[tabs.getChosen() - 1];
    // Sorts the member itself, before its rows are copied, so the list[0] used for the dates is
    // also the first row shown.
    model<ModelActivity>().sortActivityDatas(list);
    std::vector<RewardList::Row> shown;
    for (const ActivityRow& row : list)
        shown.push_back({row.key(), [this, row](Cell& cell) { show(cell, row); }});
    rewards.setRows(std::move(shown));
    if (!list.empty()) showDates(*this, list[0].dic);
    refresh();
}

void PagePayByUsers::refresh() {
    const auto& activity = model<ModelActivity>();
    const Rows& list = lists[tabs.getChosen() - 1];
    // The first row's progress stands for the whole list. An empty list counts as 0.
    showCounter(*this, "res/ui/common/number/common-shuzi-3.png",
                list.empty() ? 0 : activity.getComplete(list[0].baseKey));
    // Both tabs are looked at, not just the chosen one, so a red mark can point to awards on the
    // tab that isn't open.
    for (int tab : {1, 2})
        tabs.setRedVisible(tab, std::ranges::any_of(lists[tab - 1], [&](const ActivityRow& row) {
                               return activity.getActivityItemState(row) == ClaimState::Claimable;
                           }));
    rewards.refresh();
}

void PagePayByUsers::show(Cell& cell, const ActivityRow& row) {
    showThing(cell, splitText(row.something, ':'));
    showGoal(cell, row, {});
    showClaim(cell, model<ModelActivity>().getActivityItemState(row));
    cell.setHandle("btnGet", [&cell, row] {
        model<ModelActivity>().getActivityReward(row.baseKey, row.step, cell.untilAnswered("btnGet"));
    });
}
