/*
 * Tells the host app's services when a role is created, enters the game, or gains a level or VIP
 * level. Nothing is sent except on Android, and the channel's name decides which of the services
 * hear of it. No values are kept here: they are read from the user's model and the config at each
 * call, so the model must hold the new ones before an event is reported.
 */
#include "game/account/channel_reports.h"

#include "game/account/model_user.h"
#include "game/session/config.h"
#include "game/start/native_bridge.h"

using namespace NativeBridge;

static Value role(std::string_view key) {
    return model<ModelUser>().getRoleValue(key);
}

static std::string roleId() {
    return std::to_string(role("id").id());
}

static const std::string& channel() {
    return config().SDK_NAME;
}

static void tellAggregator(const char* event) {
    if (channel() == "qb") callHost(AGGREGATOR, "SetExtRoleData", List{roleReport(event)});
}

static void tellVivo() {
    if (channel() != "vivo") return;
    const Value server = config().SERVER_CONFIG;
    // The level goes as text here, while the analytics get the value as the model has it.
    callHost(ACTIVITY, "saveRoleInfo",
             List{roleId(), role("level").text(), server["serverKey"], role("name"), server["serverName"]});
}

// "'key':'value',..." in the order given.
static std::string quotedPairs(std::initializer_list<std::pair<const char*, std::string>> pairs) {
    std::string text;
    // The pairs a, 1 and b, 2 give 'a':'1','b':'2'. The inner brackets make a string first, as two
    // plain character pointers can't be added.
    for (auto& [key, value] : pairs) text += (text.empty() ? "'" : ",'") + (key + ("':'" + value)) + "'";
    return text;
}

void ChannelReports::created() {
    if (isPlatform("android")) tellAggregator("createRole");
}

void ChannelReports::entered() {
    if (!isPlatform("android")) return;
    const Value server = config().SERVER_CONFIG;
    if (channel() == "nosdk") callHost(ANALYTICS, "login", List{config().HTTP_LOGIN_ACCOUNT});
    callHost(ANALYTICS, "setLevel", List{role("level")});
    callHost(ANALYTICS, "setGameServer", List{server["serverName"].text()});
    // Entering also sends the VIP tag, so it is there without a change of level.
    vipChanged();

    tellAggregator("enterServer");
    if (channel() == "uc")
        callHost(ACTIVITY, "submitExtendData",
                 List{quotedPairs({{"roleId", roleId()},
                                   {"roleName", role("name").text()},
                                   {"roleLevel", role("level").text()},
                                   {"zoneId", server["serverKey"].text()},
                                   {"zoneName", server["serverName"].text()}})});
    if (channel() == "huawei")
        callHost(ACTIVITY, "saveRoleInfoSDKHuawei",
                 List{role("level").text(), role("name"), server["serverName"], "nodata"});
    tellVivo();
}

void ChannelReports::levelGained() {
    if (!isPlatform("android")) return;
    callHost(ANALYTICS, "setLevel", List{role("level")});
    tellAggregator("levelUp");
    tellVivo();
}

void ChannelReports::vipChanged() {
    if (!isPlatform("android")) return;
    const int level = model<ModelUser>().getVipLevel();
    // The tag of the level below goes before the new one comes: at level 3, vip 2 is removed and
    // vip 3 added. Level 0 has none below it and only adds its own.
    if (level > 0) callHost(ANALYTICS, "removeTag", List{"vip", level - 1});
    callHost(ANALYTICS, "addTag", List{"vip", level});
}
