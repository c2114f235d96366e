/*
 * Hooks the account part into the game when installAccount is called. It describes the messages
 * exchanged with the server, registers the scenes for login and role creation, starts listening to
 * pushes, and offers other parts a description of the role and a way to report errors. What it
 * registers are mostly functions that run later, when a scene is entered or a value is asked for.
 */
#include "game/account/create_scene.h"
#include "game/account/developer_login_scene.h"
#include "game/account/login_scene.h"
#include "game/account/model_login.h"
#include "game/account/pushes.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/start/error_banner.h"
#include "game/start/native_bridge.h"

// Each entry has a number, a title, the fields that are sent and the fields that come back. "2.2",
// for example, sends roleId, which is what Entering::enterGame puts in its record.
static void addServices() {
    using ServiceMeta::add;
    add("1.0", "获取会话", {"key", "serverKey"}, {"message", "sessionId", "account", "serverKey"});
    add("1.1", "登录游戏", {"sessionId", "accname", "serverKey", "fcm"},
        {"message", "account", "serverKey", "isAdult", "vipLv", "vipExp",
         listOf("roleList", {"id", "name", "avatar", "level", "combat"}), "payCount", "payMoney"});
    add("1.2", "玩家重新登录", {"sessionId", "accname", "serverKey"}, {"message"});
    add("1.3", "连接检测", {}, {"message", "serverTime"});
    add("1.99", "缓存数据", {"invokes"}, {"message"});
    add("1.100", "玩家账号变更", {}, {"message", "type"});

    // The same list of fields is called "roleList" here but "roles" in the answer to "2.1". The
    // list in "1.1" has no "resources".
    add("2.0", "查询所有角色", {},
        {"message", listOf("roleList", {"id", "name", "avatar", "level", "combat", "resources"})});
    add("2.1", "创建角色", {"name", "sex"},
        {"message", listOf("roles", {"id", "name", "avatar", "level", "combat", "resources"})});
    add("2.2", "角色进入游戏", {"roleId"},
        {"message",     "roleId",      "openSystems",    "signs",        "signStatus", "name",
         "avatar",      "level",       "combat",         "resources",    "sevenDays",  "exps",
         "storyIndex",  "storyStatus", "duplicateIndex", "createDays",   "monthDays",  "guideString",
         "needGuide",   "buyTimes",    "restoreTimes",   "skyfateIndex", "createTime", "firstPay",
         "firstString", "agencyKey"});
}

void installAccount(Rooms& rooms) {
    addServices();
    rooms.addScene("LoginScene", [](const Value& given) -> std::shared_ptr<Scene> {
        // The channel is looked up each time the scene is made, not at installation, so a later
        // change of SDK_NAME still counts.
        if (config().SDK_NAME == "nosdk") return std::make_shared<DeveloperLoginScene>(given);
        return std::make_shared<LoginScene>(given);
    });
    ServiceMeta::add("2.13", "每日签到", {}, {"message", "signs", "signStatus"});
    ServiceMeta::add("2.14", "领取七日登录奖励", {"sevenIndex"}, {"message", "sevenDays"});
    ServiceMeta::add("2.19", "查看玩家阵容", {"roleKey"},
                     {"message", listOf("formations", {"fatherId", "position", "level", "quality"})});
    ServiceMeta::add("5.2", "兑换礼包码", {"giftCode"}, {"message"});
    listenToAccountPushes(rooms);
    rooms.addScene<CreateScene>("CreateScene");
    // Hands over a function instead of a finished record, so whoever asks gets the role's values
    // of that moment.
    rooms.offer(RoleDescription{[]() -> Value {
        auto& user = model<ModelUser>();
        return Record{{"id", user.getRoleValue("id")},
                      {"name", user.getRoleValue("name")},
                      {"level", user.getRoleValue("level")},
                      {"coins", user.getRoleResource(RESOURCE_YOU_XI_BI)},
                      {"vipLv", user.getUserValue("vipLv")}};
    }});
    rooms.offer(ErrorReporter{[](const std::string& banner) { model<ModelLogin>().log(banner); }});
}
