/*
 * Drives the login screen as a chain of callbacks. A channel login ends in onSDKLoginSuccess,
 * which opens the notice, and the closing of the notice asks ModelLogin for the servers.
 * takeServers then picks one and offers the enter button, and onEnterGame hands the pick in
 * serverData back to ModelLogin. Whatever fails on the way returns either to the login button or,
 * once a server is known, to the enter button. Buttons are shown only for the step that the player
 * has reached.
 */
#include "game/account/login_scene.h"

#include "engine/engine.h"
#include "engine/host/host.h"
#include "engine/sound/audio.h"
#include "engine/widgets/button.h"
#include "game/account/model_login.h"
#include "game/account/pt_webview.h"
#include "game/account/remembered_server.h"
#include "game/account/server_list_view.h"
#include "game/account/title_landscape.h"
#include "game/stage/alert_view.h"
#include "game/stage/connect_state_view.h"
#include "game/stage/display.h"
#include "game/stage/loading_enter_view.h"
#include "game/start/app.h"
#include "game/start/native_bridge.h"

#include <algorithm>

using namespace NativeBridge;

// Seconds: before a login that the scene starts itself, between two questions to the login centre, and until
// a channel whose login window was closed is offered again.
static constexpr double LOGIN_DELAY = 2, RETRY_TIME = 4, SECOND_OFFER = 10;
static constexpr const char* NO_SERVERS = "暂时没有开放的服务器~";

// The channels that log in and out in windows of their own.
static bool channelIs(std::initializer_list<std::string_view> names) {
    return std::ranges::find(names, config().SDK_NAME) != names.end();
}

LoginScene::LoginScene(Value config) : BaseScene("LoginScene", "game.scenes.LoginScene", std::move(config)) {
    loadSheet("login0");
    auto* landscape = add<TitleLandscape>("scene/start.jpg");
    landscape->addTitle();
    loadLayout("login_2");
    landscape->setPosition(0, getLayout().getPosition().y);
    display::fitTargetScreen(getWidget("btnLogout"), getLayout(), 1);

    setHandle("btnLogin", [this] { onSDKLogin(); });
    setHandle("btnEnterGame", [this] { onEnterGame(); });
    setHandle("btnLogout", [this] { onLogout(); });
    setHandle("bgName", [this] { onServerList(); });
    setButton("btnLogout", false);
    setButton("btnLogin", true);
    // Its window can be closed without a word, so the button has to be there.
    if (!channelIs({"huawei"})) getLayout().setVisible(false);
    getWidget("bgName").setVisible(false);
    setButton("btnEnterGame", false);

    listen(Event::LOGIN_SUCCESS, [this] { onSDKLoginSuccess(); });
    listen(Event::LOGIN_FAIL, [this] { onSDKLoginFail(); });
    // The host keeps this callback outside the scene, so it reaches `this` only through the
    // lifetime guard. The road to the servers goes on from here once the notice is closed.
    engine().host->callbacks["globalOnMainSceneNoticeClosed"] =
        lifetime().guard([this](const Value&) { onNoticeClosedCallback(); });

    auto& login = model<ModelLogin>();
    // Puts the player back before the enter button, with the channel login still valid. LOGIN_FAIL
    // above is the harder case and asks for a new channel login.
    login.events.bind(ModelLogin::LOGIN_FAILED, lifetime().guard([this](const Value&) { onLoginFailed(); }));
    LoadingEnterView::readAhead();
}

void LoginScene::onEnter() {
    BaseScene::onEnter();
    checkAccount();
}

// Visibility and enabling change together here. onSDKLogin and onEnterGame disable a button that
// stays visible, so offering it again has to enable it too.
void LoginScene::setButton(std::string_view name, bool offered) {
    getWidget(name).setVisible(offered);
    display::setBtnEnabled(getWidget(name), offered);
}

// --- Logging in and out at the channel

void LoginScene::checkAccount() {
    // The remembered server is shown before anybody has logged in. It fills serverData, but the
    // enter button waits for takeServers.
    if (const Value stored = rememberedServer(); !stored.isNothing()) chooseServer(stored);
    if (channelIs({"qb", "huashuo", "vivo"})) loginLater();
    if (channelIs({"uc", "huawei"})) loginAtChannel();
    // Whether this panel exists decides later how onSDKLogin and onLogout work: with it they use
    // the panel and the stored account, without it the channel's own windows.
    if (channelIs({"ios"})) iosRegistPanel = add<IOSRegistPanel>([this] { iosRegistCallback(); });
}

void LoginScene::loginLater() {
    showConnectState();
    after(LOGIN_DELAY, [this] {
        hideConnectState();
        loginAtChannel();
    });
}

void LoginScene::loginAtChannel() {
    // What comes is a login, and no change of the account.
    ::config().CHANNEL_LABEL.clear();
    if (channelIs({"qb"})) callHost(AGGREGATOR, "login", List{"G_loginCallBack"});
    if (channelIs({"uc"})) callHost(ACTIVITY, "loginUc");
    if (channelIs({"huawei"})) callHost(ACTIVITY, "loginSDKHuawei");
    if (channelIs({"huashuo"})) callHost(ACTIVITY, "loginSDKHuashuo");
    if (channelIs({"vivo"})) callHost(ACTIVITY, "loginSDKVivo");
    // Most channels don't say when the player closed their window.
    secondOffer.stop();
    // Only one offer may be pending, so the old timer is stopped first. The login button comes
    // back 10 seconds after the latest try, unless a success or a failure stops the timer before.
    secondOffer = after(SECOND_OFFER, [this] { offerLogin(); });
}

void LoginScene::onSDKLogin() {
    // Blocks a second tap while the login runs. offerLogin enables the button again, by the timer
    // or after a failure.
    display::setBtnEnabled(getWidget("btnLogin"), false);
    if (!iosRegistPanel) return loginAtChannel();
    getLayout().setVisible(false);
    iosRegistPanel->show();
}

void LoginScene::onSDKLoginSuccess() {
    // Without this the timer would bring the login button back over a login that has succeeded.
    secondOffer.stop();
    // Has to be set before the notice opens: onNoticeClosedCallback does nothing without it, and
    // the server list would not be asked for.
    model<ModelLogin>().isLogined = true;
    setButton("btnLogin", false);
    const std::string& notice = ::config().HTTP_NOTICE_URL;
    if (isPlatform("android")) {
        callHost(ACTIVITY, "openWebview", List{notice});
        callHost(ANALYTICS, "login", List{::config().USER_ID});
    } else {
        createWithMask<PTWebview>(Record{{"url", notice}}, {.opacity = 0});
    }
}

void LoginScene::iosRegistCallback() {
    // The account is stored before the login goes on, because ModelLogin::getServerList compares
    // the stored "account" with the one it is asked about before it reuses its list.
    UserDefaultUtil::setStringForKey("account", ::config().USER_ID.key());
    UserDefaultUtil::setStringForKey("pwd", ::config().TOKEN.text());
    iosRegistPanel->hide();
    onSDKLoginSuccess();
}

// Shows the login button and nothing that needs a login.
void LoginScene::offerLogin() {
    // The layout may still be hidden, by the constructor or by onSDKLogin when it showed the
    // panel.
    getLayout().setVisible(true);
    setButton("btnEnterGame", false);
    setButton("btnLogout", false);
    setButton("btnLogin", true);
}

void LoginScene::onSDKLoginFail() {
    secondOffer.stop();
    // Also ends a running series of retries, as each of them checks this flag first.
    model<ModelLogin>().isLogined = false;
    offerLogin();
}

// Ends with a new session, which begins here again: the channels that log out by themselves say so later.
void LoginScene::onLogout() {
    if (channelIs({"qb"})) callHost(AGGREGATOR, "logout");
    if (channelIs({"uc"})) callHost(ACTIVITY, "logoutUc");
    if (iosRegistPanel) {
        UserDefaultUtil::setStringForKey("account", "");
        UserDefaultUtil::setStringForKey("pwd", "");
        return app().reset();
    }
    // The button goes at once, so that the channel isn't asked twice while its answer is on the
    // way.
    setButton("btnLogout", false);
}

// --- Choosing a server

void LoginScene::onNoticeClosedCallback() {
    if (!model<ModelLogin>().isLogined) return;
    model<ModelLogin>().getServerList(
        lifetime().guard([this](ModelLogin::Outcome outcome, const Value& list) {
            // An empty list is good enough when a server is remembered, for takeServers then keeps
            // that one. With neither there is nothing to enter, and the question is repeated like
            // one that failed.
            if (outcome == ModelLogin::Outcome::Success && !(list.empty() && rememberedServer().isNothing()))
                return takeServers(list);
            if (outcome == ModelLogin::Outcome::Refused) return onExpired();
            const bool reached = outcome == ModelLogin::Outcome::Success;
            AlertView::showMessage(reached ? NO_SERVERS : "您的网络不太给力哦~");
            retry.stop();
            // Asks again every 4 seconds until servers come, the account is refused or the login
            // is lost. Stopping the old timer first keeps it to one series.
            retry = after(RETRY_TIME, [this] { onNoticeClosedCallback(); });
        }));
}

void LoginScene::onExpired() {
    AlertView::showMessage("登录已失效，请重新登录~");
    onSDKLoginFail();
}

void LoginScene::takeServers(const Value& list) {
    // The list may know the remembered server under a new name or address. One that it doesn't know any more
    // stays as it was.
    const Value remembered = rememberedServer(), known = list.find("serverKey", remembered["serverKey"]);
    // With nothing remembered the first server is taken; onNoticeClosedCallback has ruled out an
    // empty list for that case. If key 7 is remembered and listed, the listed record wins, and if
    // 7 is missing, the remembered record is used.
    chooseServer(remembered.isNothing() ? list[0] : known.isNothing() ? remembered : known);
    getLayout().setVisible(true);
    setButton("btnEnterGame", true);
    setButton("btnLogout", !channelIs({"huawei", "huashuo", "vivo"}) &&
                               ::config().CHANNEL_LABEL != ::config().CHANNEL_LABEL_TOLVO);
}

// The only place that sets serverData, so that the name on the screen and the server that
// onEnterGame uses can't differ.
void LoginScene::chooseServer(const Value& server) {
    serverData = server;
    getWidget("bgName").setVisible(true);
    getWidget<Text>("labelServer").setText(server["serverName"].text());
}

void LoginScene::onServerList() {
    auto& login = model<ModelLogin>();
    // The server's name can be tapped before the login is through, since checkAccount shows a
    // remembered server early.
    if (!login.isLogined) return;
    login.getServerList(lifetime().guard([this](ModelLogin::Outcome outcome, const Value& list) {
        if (outcome == ModelLogin::Outcome::Refused) return onExpired();
        // Nothing is repeated by itself here: the current choice stays valid and the player can
        // tap again.
        if (outcome != ModelLogin::Outcome::Success) return AlertView::showMessage("您的网络不太给力哦~");
        if (list.empty()) return AlertView::showMessage(NO_SERVERS);
        auto* view =
            createWithMask<ServerListView>(Record{{"list", list}, {"history", serverData}}, {.opacity = 190});
        view->events.bind(ServerListView::SELECTED_GAME_SERVER, [this, view](const Value& event) {
            if (event["data"].isNothing()) return;
            // The choice is carried out a moment later on the view's own timer, so that the view
            // isn't closed from inside its own event. The server is copied into the lambda because
            // the event is over by then.
            view->after(0.01, [this, view, server = event["data"]] {
                rememberServer(server);
                chooseServer(server);
                view->close();
            });
        });
    }));
}

// --- Entering it

void LoginScene::onEnterGame() {
    // Stays disabled until onLoginFailed offers it again, so one tap starts one login.
    display::setBtnEnabled(getWidget("btnEnterGame"), false);
    engine().audio->playSound("res/sound/normalSound/dakaijiemian.mp3");
    model<ModelLogin>().loginGameServer(serverData);
}

void LoginScene::onLoginFailed() {
    setButton("btnEnterGame", true);
    // A server that left the list may be gone for good.
    const Value& list = model<ModelLogin>().getServers();
    // Falls back to the first server only if the list has entries and the chosen key isn't among
    // them. With an empty list the choice stays.
    if (!list.empty() && list.find("serverKey", serverData["serverKey"]).isNothing()) chooseServer(list[0]);
}
