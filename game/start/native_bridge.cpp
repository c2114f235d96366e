/*
 * Connects the host's callbacks with the game: install enters a handler under each name that the
 * host calls, and the handlers turn their list of values into settings, events, a reset or a call
 * back to the host. Logins fill config() first and raise LOGIN_SUCCESS last, so that listeners
 * find the settings complete. Ways out of the game end in leave, and logouts in app().reset().
 * roleReport stands apart and describes the player as text for a channel.
 */
#include "game/start/native_bridge.h"

#include "engine/engine.h"
#include "engine/host/host.h"
#include "engine/net/http.h"
#include "game/session/config.h"
#include "game/session/messager_center.h"
#include "game/session/user_default_util.h"
#include "game/stage/alert_view.h"
#include "game/stage/connect_state_view.h"
#include "game/start/app.h"
#include "game/start/page_answer.h"

void NativeBridge::callHost(const char* target, const std::string& method, const Value& arguments) {
    engine().host->call(target, method, arguments);
}

bool NativeBridge::isPlatform(std::string_view name) {
    return engine().options.platform == name;
}

// Both must hold: a phone platform, and a build with a channel's SDK.
bool NativeBridge::takesPayment() {
    return (isPlatform("android") || isPlatform("ios")) && config().SDK_NAME != "nosdk";
}

using namespace NativeBridge;

// --- Login and logout

static void forgetLogin() {
    // onAggregatorLogin may take a login under the label already stored for a change of account.
    // If the label stayed, the next login there would end in another logout.
    config().CHANNEL_LABEL.clear();
    UserDefaultUtil::setStringForKey("account", "");
    UserDefaultUtil::setStringForKey("pwd", "");
}

static void onLogout() {
    forgetLogin();
    // Raised before the reset, while the session that is logging out still stands.
    raise(Event::LOGOUT_SUCCESS);
    app().reset();
}

// The channel that unites others: user, user at the partner's, channel, its label, name, token, product.
static void onAggregatorLogin(const Value& login) {
    if (login[0].text() == "no") return raise(Event::LOGIN_FAIL);
    std::string label = login[3].text();
    // This partner lets players change their account without a logout.
    if (label == config().CHANNEL_LABEL_TOLVO && label == config().CHANNEL_LABEL) return onLogout();
    // login[4], the name, isn't kept.
    config().USER_ID = login[0];
    config().CHANNEL_USER_ID = login[1];
    config().CHANNEL_ID = login[2];
    config().CHANNEL_LABEL = label;
    config().TOKEN = login[5];
    config().PRODUCT_CODE = login[6];
    raise(Event::LOGIN_SUCCESS);
}

static void onStoreLogin(const Value& login) {
    config().USER_ID = login[0];
    callHost(ACTIVITY, "showFloatButton", List{true});
    raise(Event::LOGIN_SUCCESS);
}

// "user:token"; the token may hold colons itself.
static void onPhoneMakerLogin(const Value& login) {
    std::string both = login[0].text();
    // Without a colon, find gives npos, which becomes the length: "42" is then all user, with an
    // empty token. "42:ab:c" splits into "42" and "ab:c".
    size_t colon = std::min(both.find(':'), both.size());
    // Before onStoreLogin, which already raises LOGIN_SUCCESS.
    config().TOKEN = both.substr(std::min(colon + 1, both.size()));
    onStoreLogin(List{both.substr(0, colon)});
}

// --- Exit

static void leave() {
    // Has to precede the exit, after which nothing more is called here.
    if (config().SDK_NAME == "qb") callHost(AGGREGATOR, "releaseResource");
    app().exit();
}

static void leaveWithoutDialogOfTheChannel() {
    if (config().SDK_NAME == "vivo") callHost(ACTIVITY, "exitSDKVivo");
    leave();
}

static void askToLeave() {
    // During an update there is nothing to lose, and nothing that could ask.
    if (!app().isRunning()) return leaveWithoutDialogOfTheChannel();
    AlertView::confirm("确定退出游戏?")
        ->events.bind(AlertView::ALERT_EVENT_CONFIRM, leaveWithoutDialogOfTheChannel);
}

static void onBackKey() {
    // For other channels the key does nothing.
    const std::string& sdk = config().SDK_NAME;
    if (sdk == "qb") callHost(AGGREGATOR, "exit");
    if (sdk == "uc") callHost(ACTIVITY, "ucExit");
    if (sdk == "huawei" || sdk == "vivo") askToLeave();
}

static void onNotice(const Value& notice) {
    std::string what = notice[0].text();
    if (what == "logout") onLogout();
    if (what == "onNo3rd") askToLeave();
    if (what == "onGameExit") leave();
}

// --- Payment

static Value describeRole() {
    auto* role = app().rooms.offered<RoleDescription>();
    // An empty Record if no room offers a description, so callers needn't check for null.
    return role ? role->describe() : Record();
}

// The order that is being fetched. A new one takes its place, and a logout ends it.
struct PaymentOrder {
    Lifetime lifetime;
};

static void fetchPaymentOrder(const Value& request) {
    showConnectState();
    auto& waiting = session().get<PaymentOrder>().lifetime;
    // Ends the wait for an earlier order, whose answer would otherwise still start a payment.
    waiting.end();
    engine().http->post(request[0].text(), waiting, [](const HttpAnswer& answer) {
        // Before the answer is checked, so that the sign also goes when the order is refused. Any
        // respCode but 200 ends here without a message.
        hideConnectState();
        Value order = readPage(answer), role = describeRole();
        if (order["respCode"].text() != "200") return;
        callHost(ACTIVITY, "payReqResponse",
                 List{order["orderNumber"].text(), order["accessKey"].text(), order["orderAmount"].text(),
                      role["vipLv"].text(), role["level"].text(), std::to_string(role["id"].id()),
                      role["name"].text(), config().SERVER_CONFIG["serverName"].text()});
    });
}

// --- Voice chat

static void onVoice(const Value& notice) {
    // One string carries four kinds of news: "time12" means 12, two fixed words report success,
    // and whatever is left is taken for a URL. A new word must therefore be tested before the last
    // line. The spelling of "playSucess" is part of the agreement with the host.
    std::string what = notice[0].text();
    if (what.starts_with("time"))
        return raise(Event::VOICE_TIME, Record{{"time", Value(what.substr(4)).number()}});
    if (what == "ok") return raise(Event::VOICE_LOGINSUCESS);
    if (what == "playSucess") return raise(Event::VOICE_PLAYSUCESS);
    raise(Event::VOICE_URL, Record{{"url", what}});
}

void NativeBridge::install() {
    auto& callbacks = engine().host->callbacks;
    callbacks["G_loginCallBack"] = onAggregatorLogin;
    callbacks["ucLoginback"] = onStoreLogin;
    callbacks["globalHuaweiLoginback"] = onPhoneMakerLogin;
    callbacks["globalVivoLoginback"] = onPhoneMakerLogin;
    callbacks["globalHuashuoLoginback"] = [](const Value& login) {
        config().USER_ID = login[0];
        raise(Event::LOGIN_SUCCESS);
    };
    // Unlike onLogout this raises no LOGOUT_SUCCESS.
    callbacks["logoutCallBack"] = [](const Value&) {
        forgetLogin();
        app().reset();
    };
    callbacks["globalCallBack"] = onNotice;
    callbacks["globalIosCallBack"] = [](const Value&) {};
    callbacks["globalOnKeyback"] = [](const Value&) { onBackKey(); };
    callbacks["globalOnMainSceneNoticeClosed"] = [](const Value&) {};
    callbacks["globalVivoPayReq"] = fetchPaymentOrder;
    callbacks["vexaGlobalMsg"] = onVoice;
    callbacks["deviceModel"] = [](const Value& device) {
        // Encoded once here; whoever puts it into an address mustn't encode it again.
        config().DEVICE_MODEL = urlEncode(device[0].text());
    };
    callbacks["globalShowConnectState"] = [](const Value&) {
        // Hiding, below, has no such condition: a sign that is up can be taken away at any time.
        if (app().isRunning()) showConnectState();
    };
    callbacks["globalHideConnectState"] = [](const Value&) { hideConnectState(); };
    engine().onBackKey = onBackKey;
}

// --- The role, as channels want to know it

static std::string inQuotes(const Value& text) {
    // The report puts text in single quotes, so a quote or backslash in a name would end or
    // distort it: O'Neil becomes 'O\'Neil'. Going byte by byte is enough for UTF-8, where neither
    // sign occurs inside a longer character.
    std::string result = "'";
    for (char letter : text.text()) {
        if (letter == '\'' || letter == '\\') result += '\\';
        result += letter;
    }
    return result + "'";
}

std::string NativeBridge::roleReport(const std::string& event) {
    // Numbers go in bare and texts through inQuotes. The event also decides one blank:
    // "enterServer" has none before 'balance', the others have one.
    Value role = describeRole(), server = config().SERVER_CONFIG;
    // The blanks between the pairs are part of the form.
    return "{'_id':" + inQuotes(event) + ", 'roleId':" + std::to_string(role["id"].id()) +
           ", 'roleName':" + inQuotes(role["name"]) + ",'roleLevel':" + role["level"].text() +
           ", 'zoneId':" + server["serverKey"].text() + ", 'zoneName':" + inQuotes(server["serverName"]) +
           (event == "enterServer" ? "," : ", ") + "'balance':" + role["coins"].text() +
           ", 'vip':" + role["vipLv"].text() + ", 'partyName':'无帮派'}";
}
