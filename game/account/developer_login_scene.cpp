/*
 * Takes an account name, fetches the server list for it and goes on to a game server. The login
 * and the server button share one path: onLogin, ask, takeServers, then either connect or the list
 * and onSelected. isServerSelected tells them apart: while it is set, the list opens even if a
 * server is remembered, and the pick is stored without connecting. Both buttons go off with each
 * request, so every way that ends without a connection has to turn them on again.
 */
#include "game/account/developer_login_scene.h"

#include "engine/widgets/button.h"
#include "engine/widgets/input.h"
#include "game/account/model_login.h"
#include "game/account/remembered_server.h"
#include "game/account/server_list_view.h"
#include "game/account/title_landscape.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/text/texts.h"

// Seconds between a request that reached nobody and its repetition.
static constexpr double ASKS_AGAIN_AFTER = 4;

DeveloperLoginScene::DeveloperLoginScene(Value config)
    : BaseScene("LoginScene", "game.scenes.LoginScene", std::move(config)) {
    loadSheet("login0");
    auto* landscape = add<TitleLandscape>("scene/scene_create.jpg");
    landscape->addTitle();
    loadLayout("login");
    landscape->setPosition(0, getLayout().getPosition().y);
    setHandle("btnLogin", [this] { onLogin(); });
    setHandle("btnServer", [this] { onSelectServer(); });
    for (const char* name : {"name_TextField", "password_TextField"})
        getWidget<Input>(name).setReturnHandler([this] { onLogin(); });

    // After connect the buttons are still off; this event gives them back when the login fails.
    auto& login = model<ModelLogin>();
    login.events.bind(ModelLogin::LOGIN_FAILED, lifetime().guard([this](const Value&) { setButtons(true); }));
}

void DeveloperLoginScene::onEnter() {
    BaseScene::onEnter();
    getWidget<Text>("labelServer").setText(rememberedServer()["serverName"].text());
    const std::string account = UserDefaultUtil::getStringForKey("account");
    // Without a stored account both fields keep what the layout gave them.
    if (account.empty()) return;
    getWidget<Input>("name_TextField").setText(account);
    getWidget<Input>("password_TextField").setText(UserDefaultUtil::getStringForKey("pwd"));
}

void DeveloperLoginScene::setButtons(bool enabled) {
    for (const char* name : {"btnLogin", "btnServer"}) display::setBtnEnabled(getWidget(name), enabled);
}

void DeveloperLoginScene::onSelectServer() {
    // Set before onLogin, because takeServers reads it when the answer comes.
    isServerSelected = true;
    onLogin();
}

void DeveloperLoginScene::onLogin() {
    // A repetition may still be pending from the last failure. It would ask for the account as it
    // was written then, beside the new request.
    retry.stop();
    const std::string account = trimmed(getWidget<Input>("name_TextField").getText());
    if (account.empty()) {
        // The attempt ends here, so the flag has to fall; otherwise the next press of the login
        // button would be taken for a choice of server.
        isServerSelected = false;
        return AlertView::showMessage("账号不能为空");
    }
    ask(account);
}

void DeveloperLoginScene::ask(const std::string& account) {
    setButtons(false);
    // The answer may come after the scene has gone, hence the guard. A refusal ends the attempt,
    // while a network failure arranges another one.
    model<ModelLogin>().getServerList(
        lifetime().guard([=, this](ModelLogin::Outcome outcome, const Value& list) {
            if (outcome == ModelLogin::Outcome::Success) return takeServers(account, list);
            setButtons(true);
            if (outcome == ModelLogin::Outcome::Refused) {
                isServerSelected = false;
                return AlertView::showMessage("请检查账号密码是否正确~");
            }
            AlertView::showMessage("您的网络不太给力哦~");
            // Asks again with the same account until an answer comes or onLogin stops it. The flag
            // is left alone here, so a server choice still ends at the list.
            retry = after(ASKS_AGAIN_AFTER, [=, this] { ask(account); });
        }),
        account);
}

void DeveloperLoginScene::takeServers(const std::string& account, const Value& list) {
    // Stored after a success, so a refused account doesn't replace the one that last worked.
    UserDefaultUtil::setStringForKey("account", account);
    UserDefaultUtil::setStringForKey("pwd", trimmed(getWidget<Input>("password_TextField").getText()));
    // The list is skipped when a server is remembered and the player didn't ask to choose.
    if (const Value stored = rememberedServer(); !stored.isNothing() && !isServerSelected)
        return connect(stored);
    openList(list);
}

void DeveloperLoginScene::openList(const Value& list) {
    auto* view = createWithMask<ServerListView>(Record{{"list", list}, {"history", rememberedServer()}},
                                                {.opacity = 190});
    view->events.bind(ServerListView::SELECTED_GAME_SERVER, [this, view](const Value& event) {
        // An event without data means that no server was picked: the attempt is dropped and the
        // buttons return.
        if (!event["data"].isNothing()) {
            view->close();
            return onSelected(event["data"]);
        }
        isServerSelected = false;
        setButtons(true);
    });
}

void DeveloperLoginScene::onSelected(const Value& server) {
    // Reads and clears the flag in one step, so that a choice holds for one press. The next login
    // connects again.
    if (!std::exchange(isServerSelected, false)) return connect(server);
    rememberServer(server);
    getWidget<Text>("labelServer").setText(server["serverName"].text());
    setButtons(true);
}

void DeveloperLoginScene::connect(const Value& server) {
    model<ModelLogin>().loginGameServer(server);
}
