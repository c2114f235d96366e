#include "game/account/model_user.h"

#include "engine/engine.h"
#include "engine/net/http.h"
#include "game/account/channel_reports.h"
#include "game/account/entering.h"
#include "game/account/login_centre_address.h"
#include "game/common/alert_view.h"
#include "game/link/main_controller.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/start/page_answer.h"
#include "game/start/user_default_util.h"

ModelUser::ModelUser() {
    // The last session's ticket may be another player's.
    forgetTicket();
}

// --- The login centre

void ModelUser::getServerList(Listed callback, Value account, Value token) {
    const int listing = ++lastListing;
    const bool sameLogin = listedAccount == account && listedToken == token;
    if (!sameLogin) forgetTicket();
    if (!config().HTTP_LOGIN_SESSIONID.empty() && !_serverList.empty() &&
        account == UserDefaultUtil::getStringForKey("account")) {
        app().hideConnectState();
        return callback(Outcome::Success, _serverList);
    }

    app().showConnectState();
    engine().http->post(serverListAddress(account, token), lifetime(), [=, this](const HttpAnswer& page) {
        if (listing != lastListing) return;
        app().hideConnectState();
        const Value answer = readPage(page);
        if (!answer.isRecord()) return callback(Outcome::NotReached, {});
        if (answer["message"].text() != "success") return callback(Outcome::Refused, {});
        _serverList = answer["servers"].isList() ? answer["servers"] : List();
        listedAccount = account;
        listedToken = token;
        config().HTTP_LOGIN_SESSIONID = answer["player"]["uniqueKey"].text();
        config().HTTP_LOGIN_ACCOUNT = answer["player"]["playerKey"].text();
        callback(Outcome::Success, _serverList);
    });
}

void ModelUser::forgetTicket() {
    config().HTTP_LOGIN_SESSIONID.clear();
    config().HTTP_LOGIN_ACCOUNT.clear();
}

void ModelUser::logout() {
    isLogined = false;
    lastListing++;
    _serverList = List();
    forgetTicket();
    home.get<SocketController>().disconnect();
    app().hideConnectState();
}

void ModelUser::registAccount(const std::string& account, const std::string& password,
                              std::function<void(bool)> callback) {
    static const std::map<std::string, std::string> REFUSALS = {
        {"2", "账号重复"}, {"3", "账号字符有误"}, {"4", "账号密码不能为空"}, {"500", "服务器内部错误"}};
    app().showConnectState();
    engine().http->post(registrationAddress(account, password), lifetime(),
                        [=, this, registration = ++lastRegistration](const HttpAnswer& page) {
                            if (registration != lastRegistration) return;
                            app().hideConnectState();
                            const std::string message = readPage(page)["message"].text();
                            if (!page.ok()) AlertView::showMessage("注册失败, 请重试~");
                            if (auto known = REFUSALS.find(message); known != REFUSALS.end())
                                AlertView::showMessage(known->second);
                            callback(message != "1");
                        });
}

// --- The game server

void ModelUser::loginGameServer(const Value& server, std::function<void(bool)> callback) {
    app().showConnectState();
    onConnect = std::move(callback);
    if (config().HTTP_LOGIN_SESSIONID.empty())
        renewTicket(server);
    else
        connect(server);
}

// A ticket that was refused once is no good any more.
void ModelUser::renewTicket(const Value& server) {
    getServerList(
        [=, this](Outcome outcome, const Value&) {
            if (outcome == Outcome::Success) return connect(server);
            answerConnect(false);
            if (outcome == Outcome::NotReached) return AlertView::showMessage("您的网络不太给力哦~");
            AlertView::showMessage("登录已失效，请重新登录~");
            raise(Event::LOGIN_FAIL);
        },
        listedAccount, listedToken);
}

void ModelUser::connect(const Value& server) {
    app().showConnectState();
    config().GAME_SERVER_HOST = server["serverUrl"].text();
    config().GAME_SERVER_PORT = server["socketPort"].integer();
    config().SERVER_CONFIG = server;

    auto& link = home.get<SocketController>();
    link.init(config().GAME_SERVER_HOST, config().GAME_SERVER_PORT);
    link.socket.onServerTime = [this](double time) { setServerTime(time); };
    link.onFirstConnection = [this] { home.get<MainController>(); };
    link.onReconnected = [this] { doReconnectRequest(); };
    link.connect([this](bool connected) {
        if (connected) doReconnectRequest();
        answerConnect(connected);
    });
}

void ModelUser::answerConnect(bool connected) {
    if (auto callback = std::exchange(onConnect, {})) callback(connected);
}

void ModelUser::doReconnectRequest() {
    app().showConnectState();
    const Value login = Record{{"sessionId", config().HTTP_LOGIN_SESSIONID},
                               {"accname", config().HTTP_LOGIN_ACCOUNT},
                               {"serverKey", config().SERVER_CONFIG["serverKey"]},
                               {"fcm", 1}};
    sendFirst(
        "1.1", login,
        [this](const Value& answer) {
            app().hideConnectState();
            if (!succeeded(answer)) return refused();
            const Value entered = userValues["roleEnterGame"];
            userValues = answer;
            userValues.set("roleEnterGame", entered);
            setRoleList(answer["roleList"]);
        },
        [this] {
            app().hideConnectState();
            offerAnotherTry();
        });
}

void ModelUser::createRole(const std::string& name, int sex, std::function<void(bool)> callback) {
    send(
        "2.1", Record{{"name", name}, {"sex", sex}},
        [=, this](const Value& answer) {
            callback(succeeded(answer));
            if (!succeeded(answer)) return findRoles();
            setRoleList(answer["roles"]);
            ChannelReports::created();
        },
        // It may have been created all the same: the next login tells.
        [=, this] {
            callback(false);
            offerAnotherTry();
        });
}

// The account may have a role after all, and then no second one is created.
void ModelUser::findRoles() {
    send("2.0", {}, [this](const Value& answer) {
        if (succeeded(answer) && !answer["roleList"].empty()) setRoleList(answer["roleList"]);
    });
}

void ModelUser::setRoleList(const Value& roles) {
    userValues.set("roleList", roles);
    // Who plays already keeps everything until the server has described the role anew.
    if (!home.get<Entering>().isInGame() && !roles.empty()) roleValues = roles[0].copy();
    home.get<Entering>().begin(roles);
}

static bool isAtLogin() {
    return viewsManager().getCurrentSceneName() == "LoginScene";
}

// The link has told the player why.
void ModelUser::refused() {
    forgetTicket();
    home.get<SocketController>().disconnect();
    if (isAtLogin()) return raise(LOGIN_FAILED);
    AlertView::alert("登录已失效，请重新登录~");
    app().reset();
}

void ModelUser::offerAnotherTry(const std::string& reason) {
    if (isAtLogin()) {
        AlertView::showMessage(reason);
        home.get<SocketController>().disconnect();
        return raise(LOGIN_FAILED);
    }
    events.listenTo(AlertView::alert(reason)->events, AlertView::ALERT_EVENT_CONFIRM,
                    [this] { doReconnectRequest(); });
}

// --- Error reports

void ModelUser::log(std::string_view text) {
    const std::string uploader = config().USER_ID.text() + "_" + config().CHANNEL_LABEL + "_" +
                                 numberToString(getRoleValue("id").number());
    engine().http->post(errorReportAddress(uploader, text), lifetime(), [](const HttpAnswer&) {});
}
