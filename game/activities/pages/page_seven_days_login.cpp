/*
 * Lists the login presents, with those not yet taken in front. A day's button sends the claim, and
 * the prize event passes the day's number as key to the reward list. When the row has blinked,
 * showDays builds the list anew instead of moving that one row to the end.
 */
#include "game/account/model_user.h"
#include "game/activities/pages/pages.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>

PageSevenDaysLogin::PageSevenDaysLogin() : BaseView(moduleName), rewards(*this) {
    loadLayout("activityLogin");
    showDays();
    listen(Event::GET_LOGIN_PRIZE_SUC,
           [this](const Value& prize) { rewards.take(prize["baseId"].key(), [this] { showDays(); }); });
    listen(Event::ACTIVITY_CARNIVAL_DATA_UPDATE, [this] { rewards.refresh(); });
}

static void showDay(Cell& cell, int day) {
    // Read at day - 1, so LOGIN_DAYS must not exceed these seven.
    static constexpr const char* NUMBERS[] = {"一", "二", "三", "四", "五", "六", "七"};
    const ClaimState state = model<ModelActivity>().getLoginPrizeState(day);
    // With createDays at 2, day 3 is the one promised for tomorrow.
    const bool isTomorrow = model<ModelUser>().getRoleValue("createDays").integer() + 1 == day;
    cell.setText("labelDay", std::string("第\n") + NUMBERS[day - 1] + "\n天");
    showAwards(cell.getWidget("awards"),
               sumAwards(TableMetaHelper::getRow(DIC_DAILY_SIGN, day)["sevenSomething"]));
    showClaim(cell, state);
    cell.setText("btnGo", isTomorrow ? "明日领取" : "无法领取");
    cell.setHandle("btnGet",
                   [&cell, day] { model<ModelUser>().sendLoginPrize(day, cell.untilAnswered("btnGet")); });
}

// Those that are still to be had come first.
void PageSevenDaysLogin::showDays() {
    std::vector<RewardList::Row> rows;
    for (int day = 1; day <= ModelActivity::LOGIN_DAYS; day++)
        rows.push_back({std::to_string(day), [day](Cell& cell) { showDay(cell, day); }});
    // Stable, so both groups keep the order of days: with days 1 and 3 of seven taken, the list
    // runs 2, 4, 5, 6, 7, 1, 3.
    std::ranges::stable_partition(rows, [](const RewardList::Row& row) {
        return model<ModelActivity>().getLoginPrizeState(Value(row.key).integer()) != ClaimState::Taken;
    });
    rewards.setRows(std::move(rows));
}
