/*
 * Registers the services under their numbers, each with a description, the fields of its request
 * and the fields of its answer. addBasicServices adds session, login, roles and the 25.x group
 * itself and then calls one function for each further group of subjects. GameSocket names services
 * by the same numbers.
 */
#include "game/link/service_meta.h"

// By subject, a function for each room: a new room takes its own along.
void addAdventureServices();
void addGrowthServices();
void addRewardServices();
void addCompanyServices();

void addBasicServices() {
    using ServiceMeta::add;

    add("1.0", "获取会话", {"key", "serverKey"}, {"message", "sessionId", "account", "serverKey"});
    // The answer to 1.0 brings the sessionId that 1.1 and 1.2 take.
    add("1.1", "登录游戏", {"sessionId", "accname", "serverKey", "fcm"},
        {"message", "account", "serverKey", "isAdult", "vipLv", "vipExp",
         listOf("roleList", {"id", "name", "avatar", "level", "combat"}), "payCount", "payMoney"});
    add("1.2", "玩家重新登录", {"sessionId", "accname", "serverKey"}, {"message"});
    // GameSocket uses this as its heartbeat: it sends the numbers 1 and 3 by hand and reads
    // serverTime, so number and field must stay as they are.
    add("1.3", "连接检测", {}, {"message", "serverTime"});
    add("1.99", "缓存数据", {"invokes"}, {"message"});
    // GameSocket reads type: 7 or 8 sets notNeedReconnectOnUserChange.
    add("1.100", "玩家账号变更", {}, {"message", "type"});

    add("2.0", "查询所有角色", {},
        {"message", listOf("roleList", {"id", "name", "avatar", "level", "combat", "resources"})});
    // The list is called roles here but roleList in 2.0.
    add("2.1", "创建角色", {"name", "sex"},
        {"message", listOf("roles", {"id", "name", "avatar", "level", "combat", "resources"})});
    add("2.2", "角色进入游戏", {"roleId"},
        {"message",     "roleId",      "openSystems",    "signs",        "signStatus", "name",
         "avatar",      "level",       "combat",         "resources",    "sevenDays",  "exps",
         "storyIndex",  "storyStatus", "duplicateIndex", "createDays",   "monthDays",  "guideString",
         "needGuide",   "buyTimes",    "restoreTimes",   "skyfateIndex", "createTime", "firstPay",
         "firstString", "agencyKey"});

    add("25.0", "进入后宫探索地图", {"beautyKey"},
        {"message", listOf("explores", {"baseKey", "value", "rcount"}), "completes", "resetMax"});
    add("25.1", "", {"baseKey"}, {"message"});
    add("25.2", "后宫探索", {"eventKey"}, {"message", "something"});
    add("25.3", "后宫探索翻牌", {}, {"message", "something"});
    add("25.4", "后宫探索重置", {"baseKey"}, {"message"});

    addAdventureServices();
    addGrowthServices();
    addRewardServices();
    addCompanyServices();
}
