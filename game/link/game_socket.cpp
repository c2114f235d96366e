#include "game/link/game_socket.h"

#include "engine/base/error.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "game/data/table_meta_helper.h"
#include "game/session/config.h"
#include "game/session/messager_center.h"
#include "game/session/session.h"
#include "game/stage/alert_view.h"

#include <algorithm>

// Far above the biggest answer, once it is unpacked.
static constexpr size_t LARGEST_ANSWER = 64 << 20;
// Result codes: done, and out of stamina.
static constexpr int NO_STAMINA = 105;
// Fields that open an account to whoever reads them.
static constexpr std::string_view SECRETS[] = {"sessionId", "key", "passWord", "password", "pwd", "token"};

static std::string forLog(const Value& record) {
    Value shown = record.copy();
    for (std::string_view name : SECRETS)
        if (shown.has(name)) shown.set(name, "***");
    return writeJson(shown);
}

GameSocket::GameSocket(Session& session) : session(session), timers(session.timers) {}

void GameSocket::connect() {
    leaveConnection();
    tcp.connect(host, port);
}

void GameSocket::disconnect() {
    requests.clear();
    leaveConnection();
    tcp.close();
}

void GameSocket::leaveConnection() {
    // Nobody knows whether the server has done it.
    if (sending && !requests.empty() && requests.front().kind == Request::Change) {
        if (auto& unanswered = requests.front().unanswered)
            timers.after(0, life.guard(std::move(unanswered)));
        requests.pop_front();
    }
    sending = onlyLogin = false;
    for (Timers::Id* timer : {&sendTimer, &heartbeatTimer, &heartbeatTimeout})
        timers.cancel(std::exchange(*timer, 0));
    std::erase_if(requests, [](const Request& request) { return request.isLogin(); });
    frames = {};
    connection++;
}

void GameSocket::send(std::string_view service, const Value& record, Answered answered,
                      Unanswered unanswered) {
    queue(service, record, std::move(answered), std::move(unanswered), Request::Question);
}

void GameSocket::sendOnce(std::string_view service, const Value& record, Answered answered,
                          Unanswered unanswered) {
    queue(service, record, std::move(answered), std::move(unanswered), Request::Change);
}

void GameSocket::sendFirst(std::string_view service, const Value& record, Answered answered,
                           Unanswered unanswered) {
    queue(service, record, std::move(answered), std::move(unanswered), Request::Login);
}

void GameSocket::queue(std::string_view name, const Value& record, Answered answered, Unanswered unanswered,
                       Request::Kind kind) {
    if (!isConnected()) {
        // Not now: the caller may not have finished what it is doing.
        if (unanswered && kind != Request::Login) timers.after(0, life.guard(std::move(unanswered)));
        return;
    }
    const Service& service = ServiceHelper::getMeta(name);
    if (config().DEBUG_NET)
        logInfo("socket send:" + service.name + "," + service.desc + " " + forLog(record));
    auto place = requests.end();
    if (kind == Request::Login)
        place = std::find_if(requests.begin() + (sending ? 1 : 0), requests.end(),
                             [](const Request& request) { return !request.isLogin(); });
    requests.insert(place, {&service, ServiceHelper::makeIn(service, record), std::move(answered),
                            std::move(unanswered), kind});
    dispatch();
}

void GameSocket::sendNoQueue(std::string_view name, const Value& record, Answered answered) {
    const Service& service = ServiceHelper::getMeta(name);
    if (answered) events.one(service.identifier, std::move(answered));
    sendOrign(ServiceHelper::makeIn(service, record));
}

void GameSocket::sendOrign(const Value& list) {
    tcp.send(frame(Amf3::encode(list)));
}

void GameSocket::dispatch() {
    if (sending || !isConnected()) return;
    if (requests.empty()) return raise(EVENT_IDLE);
    if (onlyLogin && !requests.front().isLogin()) return;
    sending = true;
    sendOrign(requests.front().list);
    sendTimer = timers.after(sendTimeout, life.guard([this] {
        if (config().SDK_NAME == "nosdk")
            AlertView::showMessage("请求无响应,事件id-" + requests.front().service->name);
        finishHead(nullptr);
    }));
}

void GameSocket::finishHead(const Value* answer) {
    timers.cancel(std::exchange(sendTimer, 0));
    const Request request = std::move(requests.front());
    requests.pop_front();
    sending = false;
    if (request.isLogin()) onlyLogin = true;
    dispatch();
    guarded("answer to " + request.service->name, [&] {
        if (answer && request.answered) request.answered(*answer);
        if (!answer && request.unanswered) request.unanswered();
    });
    if (!request.isLogin() || (!answer && request.unanswered)) return;
    onlyLogin = false;
    dispatch();
}

void GameSocket::poll() {
    const TcpClient::State before = tcp.getState(), after = tcp.poll();
    if (before == TcpClient::State::Connecting) {
        if (after == TcpClient::State::Failed) raise(EVENT_CONNECT_FAILURE);
        if (after != TcpClient::State::Connected) return;
        raise(EVENT_CONNECTED);
        if (isConnected()) startHeartBeat();
        return;
    }
    if (before != TcpClient::State::Connected) return;

    frames.add(std::exchange(tcp.received, {}));
    const int current = connection;
    try {
        while (auto body = frames.next()) {
            guarded("message of the game server", [&] { receive(*body); });
            // A callback may have started a new connection, or ended the session.
            if (current != connection || &session != &::session()) return;
        }
    } catch (const Error&) {
        reportCurrentError("connection to the game server");
        tcp.close();
    }
    if (!isConnected()) lost();
}

void GameSocket::receive(std::string_view body) {
    const auto [service, data] = ServiceHelper::parseOut(Amf3::decode(inflated(body, LARGEST_ANSWER)));
    if (service.name == "1.3") {
        timers.cancel(std::exchange(heartbeatTimeout, 0));
        if (onServerTime) onServerTime(data["serverTime"].number());
        return;
    }
    if (config().DEBUG_NET)
        logInfo("socket received:" + service.name + "," + service.desc + " " + forLog(data));
    if (Value code = data["message"]; !code.isNothing() && !service.isDone(code))
        guarded("result of " + service.name, [&] { showResult(code); });

    if (!requests.empty() && requests.front().service == &service) return finishHead(&data);

    const bool wasIdle = requests.empty();
    if (const int type = data["type"].integer(); service.name == "1.100" && (type == 7 || type == 8))
        notNeedReconnectOnUserChange = true;
    guarded("push " + service.name, [&] { events.trigger(service.identifier, data); });
    if (wasIdle) dispatch();
}

void GameSocket::showResult(const Value& code) {
    if (code == NO_STAMINA) return session.get<MessagerCenter>().send(Event::NO_ENOUGH_PHYSICAL);
    const TableMetaHelper::OperateMsg tip = TableMetaHelper::getSystemOperateMsg(code);
    if (tip.row["alert"].number() != 1) AlertView::showMessage(tip.text);
}

void GameSocket::stopListenServiceEvent(std::string_view service) {
    events.unbind(ServiceHelper::getMeta(service).identifier);
}

void GameSocket::startHeartBeat() {
    if (!config().DEBUG_ENABLE_HEART_BEAT) return;
    timers.cancel(heartbeatTimer);
    heartbeatTimer = timers.every(heartbeatTime, life.guard([this] { beat(); }));
}

void GameSocket::beat() {
    sendOrign(List{1, 3, List()});
    timers.cancel(heartbeatTimeout);
    heartbeatTimeout = timers.after(sendTimeout, life.guard([this] {
        const auto dropped = std::exchange(requests, {});
        tcp.close();
        lost();
        for (const Request& request : dropped)
            if (!request.isLogin() && request.unanswered)
                guarded("no answer to " + request.service->name, request.unanswered);
    }));
}

void GameSocket::lost() {
    leaveConnection();
    raise(EVENT_CLOSED);
    // Last, for whoever hears it connects anew.
    raise(EVENT_CLOSE);
}

void GameSocket::raise(const char* event) {
    guarded(event, [&] { events.trigger(event); });
}
