/*
 * Leads from an account to a running game in two stages. getServerList fetches the servers
 * together with a ticket, and loginGameServer connects, sends that ticket and passes the answers
 * on to ModelUser and the entrance. The ticket lies in the shared config, where an empty session
 * id means that a new one must be fetched first. Once a server has accepted the login, serverKey
 * and role tie the session to it, and going on as anybody else resets the app.
 */
#include "game/account/model_login.h"

#include "engine/base/error.h"
#include "engine/engine.h"
#include "engine/net/http.h"
#include "game/account/channel_reports.h"
#include "game/account/entrance.h"
#include "game/account/login_centre_address.h"
#include "game/account/main_controller.h"
#include "game/account/model_user.h"
#include "game/account/remembered_server.h"
#include "game/data/table_meta_helper.h"
#include "game/link/result_codes.h"
#include "game/session/user_default_util.h"
#include "game/stage/alert_view.h"
#include "game/stage/connect_state_view.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/start/page_answer.h"

static constexpr const char* EXPIRED = "登录已失效，请重新登录~";

ModelLogin::ModelLogin() {
    // The last session's ticket may be another player's.
    forgetTicket();
}

// --- The login centre

void ModelLogin::getServerList(Listed callback, Value account, Value token) {
    // serverKey is set once a game server has accepted the login. From then on another account
    // means a new session, and the callback isn't called.
    if (!serverKey.isNothing() && !(listedAccount == account)) return app().reset();
    const int listing = ++lastListing;
    const bool sameLogin = listedAccount == account && listedToken == token;
    // Must come before the check below, or the new login could be given the ticket of the old one.
    if (!sameLogin) forgetTicket();
    if (!config().HTTP_LOGIN_SESSIONID.empty() && !_serverList.empty() &&
        account == UserDefaultUtil::getStringForKey("account")) {
        // An earlier question may still be pending. Its answer will be dropped by number and won't
        // hide the connect state, so it is hidden here. The callback then runs before
        // getServerList returns.
        hideConnectState();
        return callback(Outcome::Success, _serverList);
    }

    showConnectState();
    engine().http->post(serverListAddress(account, token), lifetime(), [=, this](const HttpAnswer& page) {
        // A newer question has taken over, and with it the connect state and the duty to call
        // back.
        if (listing != lastListing) return;
        hideConnectState();
        const Value answer = readPage(page);
        // An answer that can't be read counts as not reached and is worth another try. A readable
        // one with any message but "success" is a refusal.
        if (!answer.isRecord()) return callback(Outcome::NotReached, {});
        if (answer["message"].text() != "success") return callback(Outcome::Refused, {});
        _serverList = answer["servers"].isList() ? answer["servers"] : List();
        // List, owner and ticket are all stored before the callback, since renewTicket connects
        // with them from inside it.
        listedAccount = account;
        listedToken = token;
        config().HTTP_LOGIN_SESSIONID = answer["player"]["uniqueKey"].key();
        config().HTTP_LOGIN_ACCOUNT = answer["player"]["playerKey"].key();
        callback(Outcome::Success, _serverList);
    });
}

void ModelLogin::forgetTicket() {
    config().HTTP_LOGIN_SESSIONID.clear();
    config().HTTP_LOGIN_ACCOUNT.clear();
}

void ModelLogin::registAccount(const std::string& account, const std::string& password,
                               std::function<void(bool)> callback) {
    static const std::string TAKEN = "2";
    static const std::map<std::string, std::string> REFUSALS = {
        {TAKEN, "账号重复"}, {"3", "账号字符有误"}, {"4", "账号密码不能为空"}, {"500", "服务器内部错误"}};
    // Account and password together name one attempt, so that the same account with another
    // password doesn't pass for a repetition.
    const std::string registered = account + "\n" + password;
    // Where an earlier answer may have been lost, the login tells whether the account is his.
    auto logIn = [=, this](const std::string& otherwise) {
        getServerList(
            [=](Outcome outcome, const Value&) {
                // The list question serves as a test of the login: success means that the
                // registration had worked. The callback wants to know whether it failed, hence the
                // reversed value.
                if (outcome != Outcome::Success) AlertView::showMessage(otherwise);
                callback(outcome != Outcome::Success);
            },
            account, password);
    };
    showConnectState();
    engine().http->post(registrationAddress(account, password), lifetime(),
                        [=, this, registration = ++lastRegistration](const HttpAnswer& page) {
                            if (registration != lastRegistration) return;
                            hideConnectState();
                            const std::string message = readPage(page)["message"].text();
                            if (!page.ok()) {
                                // The centre may have registered the account although its answer
                                // was lost. The attempt is noted and the login is tried to find
                                // out.
                                unheard = registered;
                                return logIn("注册失败, 请重试~");
                            }
                            // If the answer to a first try was lost and the same pair now comes
                            // back as taken, it was probably taken by that first try. The login
                            // decides, and the refusal is shown only if that fails too.
                            if (message == TAKEN && unheard == registered) return logIn(REFUSALS.at(TAKEN));
                            if (auto known = REFUSALS.find(message); known != REFUSALS.end())
                                AlertView::showMessage(known->second);
                            callback(message != "1");
                        });
}

// --- The game server

static bool isAtLogin() {
    return viewsManager().getCurrentSceneName() == "LoginScene";
}

void ModelLogin::loginGameServer(const Value& server) {
    // The session belongs to the server that accepted it. The new choice is stored before the
    // reset, so that the next session finds it as the remembered server.
    if (!serverKey.isNothing() && !(serverKey == server["serverKey"])) {
        rememberServer(server);
        return app().reset();
    }
    if (config().HTTP_LOGIN_SESSIONID.empty())
        renewTicket(server);
    else
        connect(server);
}

// A ticket that was refused once is no good any more.
void ModelLogin::renewTicket(const Value& server) {
    getServerList(
        [=, this](Outcome outcome, const Value&) {
            // listedAccount and listedToken outlive forgetTicket, which is why the ticket can be
            // renewed without asking the player or the channel.
            if (outcome == Outcome::Success) return connect(server);
            if (outcome == Outcome::NotReached) return offerAnotherTry("您的网络不太给力哦~");
            if (home.get<ModelUser>().isRole()) return startAnew(EXPIRED);
            AlertView::showMessage(EXPIRED);
            // LOGIN_FAIL leads to a new channel login, unlike LOGIN_FAILED, which only offers the
            // enter button again. Here the account itself was refused, so the same login wouldn't
            // help.
            raise(Event::LOGIN_FAIL);
        },
        listedAccount, listedToken);
}

void ModelLogin::connect(const Value& server) {
    showConnectState();
    config().GAME_SERVER_HOST = server["serverUrl"].text();
    config().GAME_SERVER_PORT = server["socketPort"].integer();
    // doReconnectRequest reads the server from here, also when the link comes back by itself and
    // nobody passes a server along.
    config().SERVER_CONFIG = server;

    auto& link = home.get<SocketController>();
    link.init(config().GAME_SERVER_HOST, config().GAME_SERVER_PORT);
    // The handlers are in place before link.connect is called, so that no early time or connection
    // is missed.
    link.socket.onServerTime = [this](double time) { home.get<ModelUser>().setServerTime(time); };
    link.onConnected = [this] {
        // The login goes on whatever becomes of the pushes.
        guarded("listening to the game server", [this] { home.get<MainController>(); });
        doReconnectRequest();
    };
    // At the login the scene simply offers to enter again, while in the game leaving ends the
    // session.
    link.onLeave = [this] { isAtLogin() ? raise(LOGIN_FAILED) : app().reset(); };
    link.connect([this] { raise(LOGIN_FAILED); });
}

void ModelLogin::doReconnectRequest() {
    showConnectState();
    const Value login = Record{{"sessionId", config().HTTP_LOGIN_SESSIONID},
                               {"accname", config().HTTP_LOGIN_ACCOUNT},
                               {"serverKey", config().SERVER_CONFIG["serverKey"]},
                               {"fcm", 1}};
    sendFirst("1.1", login, [this](const Value& answer) {
        home.get<SocketController>().loggedIn();
        rememberServer(config().SERVER_CONFIG);
        if (!succeeded(answer)) return refused(answer["message"]);
        // Set only after the server has accepted the login. Until then the player may still switch
        // account or server without a reset.
        serverKey = config().SERVER_CONFIG["serverKey"];
        // Comes before the roles, because takeAccount lays the answer over the account's values
        // and entering the game builds on them.
        home.get<ModelUser>().takeAccount(answer);
        setRoleList(answer["roleList"]);
    });
}

// Belongs to the login: when the answer is lost the role may have been created all the same, and the next
// login tells.
void ModelLogin::createRole(const std::string& name, int sex) {
    showConnectState();
    sendFirst("2.1", Record{{"name", name}, {"sex", sex}}, [this](const Value& answer) {
        // A failure may mean that the role exists already, so the server is asked for the roles
        // and no second creation is sent.
        if (!succeeded(answer)) return findRoles();
        setRoleList(answer["roles"]);
        ChannelReports::created();
    });
}

// The account may have a role after all, and then no second one is created. Or the server has forgotten who
// this is.
void ModelLogin::findRoles() {
    sendFirst("2.0", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return doReconnectRequest();
        setRoleList(answer["roleList"]);
    });
}

void ModelLogin::setRoleList(const Value& roles) {
    // Whoever plays goes on as the same, wherever that role stands.
    Value own = roles[0];
    // While role 12 is being played, a list of 11 and 12 yields 12 and not the first. If 12 is
    // missing, the session can't go on and starts anew.
    if (!role.isNothing() && own.has("id")) own = roles.find("id", role);
    if (!role.isNothing() && own.isNothing()) return startAnew(EXPIRED);
    if (own.has("id")) role = own["id"];
    // Listeners and the entrance get one role at most. An empty list tells them that a role has
    // still to be created.
    const Value mine = own.isNothing() ? List() : List{own};
    home.get<ModelUser>().takeRoles(mine);
    raise(ROLES_TOLD, mine);
    entrance().begin(mine);
}

// At the login the link has told the player why.
void ModelLogin::refused(const Value& code) {
    // With the ticket gone, the next loginGameServer goes through renewTicket and doesn't repeat
    // the refused one.
    forgetTicket();
    home.get<SocketController>().disconnect();
    if (isAtLogin()) return raise(LOGIN_FAILED);
    const bool isExpired = code == NOT_LOGGED_IN || code == WRONG_TICKET;
    startAnew(isExpired ? EXPIRED : TableMetaHelper::getSystemOperateMsg(code).text);
}

void ModelLogin::startAnew(const std::string& why) {
    app().reset();
    AlertView::alert(why);
}

void ModelLogin::offerAnotherTry(const std::string& reason) {
    auto& link = home.get<SocketController>();
    // In the game the link itself offers to reconnect. At the login the connection is dropped and
    // the scene gets its button back.
    if (!isAtLogin()) return link.offerReconnect(reason);
    AlertView::showMessage(reason);
    link.disconnect();
    hideConnectState();
    raise(LOGIN_FAILED);
}

// --- Error reports

void ModelLogin::log(std::string_view text) {
    // The sender is named by user, channel label and role id, such as "77_abc_12". The answer is
    // ignored, so a lost report isn't sent again.
    const std::string uploader = config().USER_ID.key() + "_" + config().CHANNEL_LABEL + "_" +
                                 std::to_string(home.get<ModelUser>().getId());
    engine().http->post(errorReportAddress(uploader, text), lifetime(), [](const HttpAnswer&) {});
}
