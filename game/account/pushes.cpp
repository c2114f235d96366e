/*
 * Takes in what the server pushes about the account and its role. listenToAccountPushes registers
 * the fields of the messages and ties each push to its handler. Most handlers first write into
 * ModelUser and then raise an event, so that listeners find the new values there. The push about a
 * taken account changes no data: it shows an alert, and confirming that leads out of the account.
 */
#include "game/account/pushes.h"

#include "game/account/channel_reports.h"
#include "game/account/level_news.h"
#include "game/account/model_user.h"
#include "game/link/service_meta.h"
#include "game/session/config.h"
#include "game/stage/alert_view.h"
#include "game/start/app.h"
#include "game/start/native_bridge.h"

static void onLevel(const Value& push) {
    auto& user = model<ModelUser>();
    // Every field is stored under its own name, also when only experience was gained. It happens
    // before the announcements, so that they meet the new level.
    for (const Value::Entry& field : push.fields()) user.setRoleValue(field.name(), field.value);
    if (!(push["levelup"] == 1)) return;
    raise(Event::SHOW_MAINSCENE_TASKUI);
    ChannelReports::levelGained();
    session().get<LevelNews>().announce(push);
    raise(Event::NOTIFY_TROOPS_LEVEL_UPDATE);
}

static void onCombat(const Value& push) {
    if (!succeeded(push)) return;
    model<ModelUser>().setRoleValue("combat", push["combat"]);
    // The change travels only in the event, as the role's record gets just the new total.
    raise(Event::NOTIFY_ROLE_COMBAT_UPDATE, Record{{"combat", push["combat"]}, {"change", push["change"]}});
}

static void onModules(const Value& push) {
    // No event is raised here: setModuleOpenState does that, and only for modules that are new to
    // the role.
    if (succeeded(push)) model<ModelUser>().setModuleOpenState(push["systemKeys"]);
}

static void onVip(const Value& push) {
    auto& user = model<ModelUser>();
    user.setUserValue("vipLv", push["vipLv"]);
    user.setUserValue("vipExp", push["vipExp"]);
    ChannelReports::vipChanged();
    raise(Event::VIP_LEVEL_UP);
}

static void onPayment(const Value& push) {
    if (!succeeded(push)) return;
    auto& user = model<ModelUser>();
    // The push uses other names than the account's record: count becomes payCount, total becomes
    // payMoney. firstString belongs to the role instead.
    user.setUserValue("payCount", push["count"]);
    user.setUserValue("payMoney", push["total"]);
    user.setRoleValue("firstString", push["firstString"]);
    raise(Event::PAY_DATA_UPDATE);
}

static void leaveAccount() {
    // Only Android looks at the channel. Elsewhere it is empty and the app is reset; for "qb" and
    // "uc" the logout is handed to the host and no reset happens here.
    const std::string channel = NativeBridge::isPlatform("android") ? config().SDK_NAME : "";
    if (channel == "qb") return NativeBridge::callHost(NativeBridge::AGGREGATOR, "logout");
    if (channel == "uc") return NativeBridge::callHost(NativeBridge::ACTIVITY, "logoutUc");
    app().reset();
}

static void onAccountTaken(const Value& push) {
    const std::string type = push["type"].text();
    // Types 7 and 8 have a reason of their own; any other, also a missing one, gets the general
    // text.
    const char* reason = type == "7"   ? "登录失败,请重新登陆"
                         : type == "8" ? "账号在其他地方登录,\n确定返回登录界面"
                                       : "确定返回登录界面";
    AlertView::alert(reason)->events.bind(AlertView::ALERT_EVENT_CONFIRM, leaveAccount);
}

void listenToAccountPushes(Rooms& rooms) {
    using ServiceMeta::add;
    // The handlers read the fields by these names, such as "systemKeys" in onModules, so both have
    // to change together.
    add("2.101", "资源变化", {}, {"message", listOf("changes", {"code", "cvalue"}), "changeType"});
    add("2.102", "防沉迷提示", {}, {"message"});
    add("2.103", "队伍经验变化", {},
        {"message", "roleKey", "level", "exps", "change", "levelup", "maxPhysical", "agile", "changeType"});
    add("2.105", "战斗力变化", {}, {"message", "combat", "change"});
    add("2.107", "模块开放", {}, {"message", "systemKeys"});
    add("5.100", "VIP变化", {}, {"message", "vipLv", "vipExp"});
    add("5.101", "充值到账", {}, {"message", "count", "total", "firstString", "totalValue"});

    rooms.onPush("1.100", onAccountTaken);
    rooms.onPush("2.101", [](const Value& push) { model<ModelUser>().onResourceChange(push); });
    rooms.onPush("2.103", onLevel);
    rooms.onPush("2.105", onCombat);
    rooms.onPush("2.107", onModules);
    rooms.onPush("5.100", onVip);
    rooms.onPush("5.101", onPayment);
}
