// The services of tasks, draws, activities, the reward hall and the shops.
#include "game/link/service_meta.h"

using ServiceMeta::add;

static void addTasks() {
    const AnswerField tasks = listOf("systems", {"baseKey", "value", "section"});
    // Like a task, with "beautyKey" as a fourth value at the end of the row.
    const AnswerField wishes = listOf("beautys", {"baseKey", "value", "section", "beautyKey"});
    add("17.4", "查询任务成就", {}, {"message", tasks, wishes});
    // Changes come in one list for tasks and wishes alike, and without "beautyKey", so a receiver
    // has to find the entry by "baseKey".
    add("17.100", "任务进度变化", {}, {"message", listOf("changes", {"baseKey", "value", "section"})});
    add("17.101", "获得新任务", {}, {"message", tasks, wishes});
}

static void addDraws() {
    // None of these is described with listOf, so a value that is itself a list is passed on as the
    // server wrote it, without names for its parts.
    add("15.0", "查询寻宝", {},
        {"message", "supers", "generals", "coolTime", "tickets", "activitys", "activityType"});
}

static void addActivities() {
    add("20.0", "查询开服基金", {}, {"message", "totalCount", "buyCount", "records", "packages"});
    // "systemTime" is the value behind the list, not a field of its rows.
    add("20.3", "查询活动进度", {},
        {"message", listOf("completes", {"baseKey", "complete", "sections"}), "systemTime"});
    add("20.4", "查询活动", {},
        {"message",
         listOf("dynamics", {"baseKey", "tabIndex", "activityName", "activityDes", "actionType",
                             "compareType", "conditions", "valueString", "something", "gotoModule",
                             "beginTime", "finishDays", "disableDays"}),
         "systemTime"});
    add("20.8", "查询福利兑换", {},
        {"message",
         listOf("converts",
                {"convertKey", "limitCount", "fromSomething", "toSomething", "beginTime", "finishDays"}),
         "counts"});
    // "changes" is a plain field here, unlike in 17.100: its contents reach the listener unnamed.
    add("20.100", "活动进度变化", {}, {"message", "changes"});
}

static void addRewardHall() {
    add("19.3", "查询领奖大厅", {},
        {"message", listOf("gifts", {"giftKey", "giftName", "description", "modifyTime", "something"})});
}

static void addShops() {
    // The one service here that takes a field: a record with mallType 3 is sent as 16, 0 and the
    // list [3].
    add("16.0", "进入商店", {"mallType"},
        {"message",
         listOf("mallOutfits",
                {"baseMallKey", "fatherKey", "limitCount", "priceString", "stime", "etime", "haveCount"}),
         "lastTime", "moenyCount", "depleteCount"});
}

// The order of these calls doesn't matter, as each service is entered under its own name, but they
// must come before the first use of these services.
void addRewardServices() {
    addTasks();
    addDraws();
    addActivities();
    addRewardHall();
    addShops();
}
