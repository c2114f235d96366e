/*
 * Registers the services 20.x with the fields they send and return, asks for fund, progress,
 * activities and exchanges when the game is entered, and takes in two pushes that keep progress
 * and payments current. Two modules lead to the same window; only the first brings a button and a
 * red point.
 */
#include "game/activities/activity_view.h"
#include "game/activities/model_change.h"
#include "game/activities/model_fund.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/views_manager.h"

void installActivities(Rooms& rooms) {
    using ServiceMeta::add;
    add("20.0", "查询开服基金", {}, {"message", "totalCount", "buyCount", "records", "packages"});
    add("20.1", "购买开服基金", {}, {"message", "totalCount", "buyCount"});
    add("20.2", "领取开服基金奖励", {"welfareIndex"}, {"message", "totalCount", "buyCount", "records"});
    add("20.3", "查询活动进度", {},
        {"message", listOf("completes", {"baseKey", "complete", "sections"}), "systemTime"});
    add("20.4", "查询活动", {},
        {"message",
         listOf("dynamics", {"baseKey", "tabIndex", "activityName", "activityDes", "actionType",
                             "compareType", "conditions", "valueString", "something", "gotoModule",
                             "beginTime", "finishDays", "disableDays"}),
         "systemTime"});
    add("20.5", "领取活动奖励", {"baseKey", "rIndrx"}, {"message"});
    add("20.7", "购买VIP礼包", {"packageKey"}, {"message"});
    add("20.8", "查询福利兑换", {},
        {"message",
         listOf("converts",
                {"convertKey", "limitCount", "fromSomething", "toSomething", "beginTime", "finishDays"}),
         "counts"});
    add("20.9", "福利兑换", {"convertKey", "count"}, {"message"});
    add("20.100", "活动进度变化", {}, {"message", "changes"});

    rooms.onEnterGame(DataTurn::Fund, [] { model<ModelFund>().getFundInfo_REQ(); });
    // This tells how far the player is, the next request what there is to reach. A row's state
    // needs both: without progress its value counts as 0 and nothing can be claimed.
    rooms.onEnterGame(DataTurn::Activities, [] { model<ModelActivity>().reqCarnivalCompleteInfo(); });
    rooms.onEnterGame(DataTurn::Activities, [] { model<ModelActivity>().reqActivityCompleteInfo(); });
    rooms.onEnterGame(DataTurn::Activities, [] { model<ModelChange>().reqChangeInfo(); });
    rooms.onPush("20.100", [](const Value& push) {
        if (succeeded(push)) model<ModelActivity>().updateActivityComplete(push["changes"]);
    });
    // The push carries the whole sum, which replaces the old one, so a push that was missed is
    // made good by the next.
    rooms.onPush("5.101", [](const Value& push) {
        if (succeeded(push)) model<ModelActivity>().globalPays = push["totalValue"].number();
    });

    // The window is opened only when returnTo finds none to go back to, so there aren't two of
    // them.
    auto open = [] {
        if (!viewsManager().returnTo(ActivityView::moduleName)) popup<ActivityView>();
    };
    rooms.add({.number = MODULE_ACTIVITY,
               .open = open,
               .button = "btnActivity",
               .redPoint = "btnActivityRed",
               .waits = [] { return model<ModelActivity>().hasSomething(); }});
    rooms.add({.number = MODULE_QIRI, .open = open});
}
