/*
 * Shows one goal with its awards and a single button that leads to payment or claims the awards,
 * and is disabled once they are taken. The constructor draws what stays the same from the tab's
 * first row; refresh redraws the button at each update.
 */
#include "game/activities/activity.h"
#include "game/activities/pages/pages.h"
#include "game/items/claims.h"
#include "game/session/def_modules.h"
#include "game/stage/display.h"
#include "game/text/texts.h"

PagePayByDays::PagePayByDays(const ActivityTab& tab)
    : BaseView(moduleName), rows(model<ModelActivity>().getActivityDatas(tab.tabIndex)) {
    loadLayout("activityDaily");
    setVisible("btnGet", !rows.empty());
    // Without a row no listener is set, so refresh can count on rows[0].
    if (rows.empty()) return;
    setText("labelGoal", rows[0].dic["activityDes"]);
    constexpr float STEP = 149;
    showNamedAwards(getWidget("awards"), sumAwards(rows[0].something), STEP, IN_TEN_THOUSANDS);
    refresh();
    listen({Event::ACTIVITY_CARNIVAL_DATA_UPDATE, Event::ACTIVITY_REWARD_SUCCESS}, [this] { refresh(); });
}

// Whatever else the server asks for, here it only counts what was paid.
void PagePayByDays::refresh() {
    const auto& activity = model<ModelActivity>();
    const ActivityRow& row = rows[0];
    const bool isTaken = activity.isClaimed(row.baseKey, row.step),
               isPaid = activity.getComplete(row.baseKey) >= row.target;
    setText("btnGet", isTaken ? "已领取" : isPaid ? "可领取" : "充值");
    display::setBtnEnabled(getWidget("btnGet"), !isTaken);
    // The handler keeps isPaid as it was at this drawing, so a payment counts only after the next
    // refresh. The row may be held by reference because rows isn't changed after construction.
    setHandle("btnGet", [this, isPaid, &row] {
        if (!isPaid) return goToModule(MODULE_PAY);
        model<ModelActivity>().getActivityReward(row.baseKey, row.step,
                                                 untilAnswered("btnGet", [this](bool) { refresh(); }));
    });
}
