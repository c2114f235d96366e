/*
 * Shows the goals of one activity tab, each with its awards, a button to claim them and one that
 * leads to the place in question. The rows are built once, in the constructor; updates only redraw
 * them from ModelActivity, and a reward event marks the row that is to blink and move to the end.
 */
#include "game/activities/counted.h"
#include "game/activities/pages/pages.h"
#include "game/activities/pages/parts.h"
#include "game/common/go_to_module.h"
#include "game/tasks/model_task.h"
#include "game/text/texts.h"

// For one line.
static void makeRoomBelow(Widget& list) {
    constexpr float LINE = 30;
    const Size size = list.getSize();
    list.setSize({size.width, size.height - LINE});
    // Half of the lost height goes to the position, so a list placed by its middle keeps one edge
    // and gives up the whole 30 at the other.
    list.setPosition(list.getPosition() + Vec2{0, LINE / 2});
}

PageTargets::PageTargets(const ActivityTab& tab, Leave leave)
    : BaseView(moduleName), leave(std::move(leave)), rewards(*this) {
    loadLayout("activityTargets");
    const std::vector<ActivityRow> rows = model<ModelActivity>().getActivityDatas(tab.tabIndex);
    std::vector<RewardList::Row> shown;
    for (const ActivityRow& row : rows)
        shown.push_back({row.key(), [this, row](Cell& cell) { show(cell, row); }});
    rewards.setRows(std::move(shown));

    // What the families ask for begins anew each day.
    const bool isDaily = tab.index == ActivityTab::HiddenFamily;
    showDates(*this, isDaily || rows.empty() ? Value() : rows[0].dic);
    setVisible("labelDaily", isDaily);
    if (isDaily) makeRoomBelow(getWidget("list"));

    listen(Event::ACTIVITY_CARNIVAL_DATA_UPDATE, [this] { rewards.refresh(); });
    listen(Event::ACTIVITY_REWARD_SUCCESS,
           [this](const Value& claim) { rewards.take(ActivityRow::keyOf(claim)); });
}

void PageTargets::show(Cell& cell, const ActivityRow& row) {
    constexpr int AT_LEAST = 2;
    // Progress is told only where compareType is 2. Rows that count RECHARGED have their numbers
    // scaled by showGoal.
    showGoal(cell, row,
             {.hasProgress = row.dic["compareType"] == AT_LEAST,
              .isMoney = row.dic["actionType"] == counted::RECHARGED});
    showAwards(cell.getWidget("awards"), sumAwards(row.something), IN_TEN_THOUSANDS);
    showClaim(cell, model<ModelActivity>().getActivityItemState(row));
    // Whether the place is open is asked at the tap, not when the row is drawn.
    cell.setHandle("btnGo", [this, place = row.dic["gotoModule"]] {
        goToModule(place, leave, ModelTask::checkModelOpen(place));
    });
    cell.setHandle("btnGet", [&cell, row] {
        model<ModelActivity>().getActivityReward(row.baseKey, row.step, cell.untilAnswered("btnGet"));
    });
}
