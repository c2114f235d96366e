/*
 * Talks to the game server over one TCP line. queue encodes a request and sorts it in by kind,
 * dispatch sends the first and waits, and receive hands the answer to finishHead or to a slow
 * request in overdue; what nobody asked for goes to the event listeners. passBy moves a late
 * request to overdue so that the next can go, and heartbeats tell whether its answer can still
 * come. poll drives the reading and must be called again and again. When the line breaks,
 * leaveConnection decides what is asked again and what is given up.
 */
#include "game/link/game_socket.h"

#include "engine/base/error.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "game/data/table_meta_helper.h"
#include "game/link/result_codes.h"
#include "game/session/config.h"
#include "game/session/messager_center.h"
#include "game/session/session.h"
#include "game/stage/alert_view.h"

#include <algorithm>

// Far above the biggest answer, once it is unpacked.
static constexpr size_t LARGEST_ANSWER = 64 << 20;
// The result code of who lacks stamina.
static constexpr int NO_STAMINA = 105;
// How long the answer to a change may take, in seconds, however fast others are: what costs something isn't
// offered again before.
static constexpr double LATEST_ANSWER = 12;
// How long a line may say nothing after the device has slept, in seconds.
static constexpr double SILENCE_AFTER_SLEEP = 5;
// Fields that open an account to whoever reads them.
static constexpr std::string_view SECRETS[] = {"sessionId", "key", "passWord", "password", "pwd", "token"};

static std::string forLog(const Value& record) {
    Value shown = record.copy();
    for (std::string_view name : SECRETS)
        if (shown.has(name)) shown.set(name, "***");
    return writeJson(shown);
}

GameSocket::GameSocket(Session& session) : session(session), timers(session.timers) {}

// What is unanswered survives: leaveConnection puts sent questions back in the queue, and waiting
// requests other than logins stay there for the new line.
void GameSocket::connect() {
    leaveConnection();
    isSilent = false;
    hasArrived = false;
    tcp.connect(host, port);
}

void GameSocket::disconnect() {
    leaveConnection();
    for (Request& request : std::exchange(requests, {})) drop(std::move(request));
    tcp.close();
}

void GameSocket::drop(Request request) {
    timers.after(0, life.guard([this, request = std::move(request)] { tell(request, nullptr); }));
}

void GameSocket::leaveConnection() {
    if (sending && !requests.empty()) {
        // The head was sent last, so it goes behind the older ones. Taken from the back, each
        // question is put before its kind: with questions A and B overdue, C sent and D waiting,
        // the queue ends as A, B, C, D.
        overdue.push_back(std::move(requests.front()));
        requests.pop_front();
    }
    // What was under way: a question goes out again, before everything that waits. Of a change nobody knows
    // whether the server has done it.
    for (; !overdue.empty(); overdue.pop_back()) {
        Request& request = overdue.back();
        if (request.isLost) continue;
        request.beat = 0;
        if (request.isQuestion())
            requests.insert(std::ranges::lower_bound(requests, request.kind, {}, &Request::kind),
                            std::move(request));
        else if (request.kind == Request::Change)
            drop(std::move(request));
    }
    sending = onlyLogin = isLoggedIn = isTimeAwaited = false;
    beats = beatsAnswered = 0;
    longestSilence = 2 * sendTimeout;
    for (Timers::Id* timer : {&sendTimer, &heartbeatTimer}) timers.cancel(std::exchange(*timer, 0));
    std::erase_if(requests, [](const Request& request) { return request.isLogin(); });
    frames = {};
    // poll compares this number to see that a callback has replaced the line under its loop.
    connection++;
}

void GameSocket::send(std::string_view service, const Value& record, Answered answered,
                      Unanswered unanswered) {
    queue(service, record, std::move(answered), std::move(unanswered), Request::Question);
}

// A change goes out once at most: when the line breaks after it was sent, unanswered is told
// instead. One that still waits goes out on the next line, unless disconnect drops it.
void GameSocket::sendOnce(std::string_view service, const Value& record, Answered answered,
                          Unanswered unanswered) {
    queue(service, record, std::move(answered), std::move(unanswered), Request::Change);
}

void GameSocket::sendFirst(std::string_view service, const Value& record, Answered answered) {
    queue(service, record, std::move(answered), {}, Request::Login);
}

// Questions queued within call take over the reason, and so do those that an answer's callback
// asks, since tell sets the asker's reason again. Calls may nest, hence the old reason is put
// back.
void GameSocket::because(const Reason& given, const std::string& what, const std::function<void()>& call) {
    const Reason before = std::exchange(reason, given);
    guarded(what, call);
    reason = before;
}

void GameSocket::byTheWay(const std::function<void()>& ask) {
    because({true, reason.isQuiet, reason.awaited}, "a question by the way", ask);
}

void GameSocket::quietly(const std::function<void()>& ask) {
    because({reason.isByTheWay, true, reason.awaited}, "a quiet question", ask);
}

void GameSocket::askAll(const std::function<void()>& ask, std::function<void(bool)> heard) {
    // open starts at 1 for askAll itself, so heard can't come before ask is through. Two questions
    // raise it to 3; the settle below and the two answers bring it to 0. Without a question heard
    // is called at once, with true.
    auto awaited = std::make_shared<Awaited>(Awaited{.open = 1, .heard = std::move(heard)});
    because({reason.isByTheWay, reason.isQuiet, awaited}, "questions", ask);
    settle(awaited, true);
}

void GameSocket::settle(const std::shared_ptr<Awaited>& awaited, bool isAnswered) {
    if (!awaited) return;
    awaited->areAnswered &= isAnswered;
    if (--awaited->open == 0)
        guarded("what waits for answers", [&] { awaited->heard(awaited->areAnswered); });
}

bool GameSocket::owes(Request::Kind last) const {
    auto isOpen = [last](const Request& one) { return one.kind <= last && !one.isLost; };
    return std::ranges::any_of(requests, isOpen) || std::ranges::any_of(overdue, isOpen);
}

// Two questions are the same when service and encoded bytes agree; the new asker then joins the
// earlier request, and one answer serves both. A waiting one of a later kind isn't joined, for
// that would put the new question off.
GameSocket::Request* GameSocket::findSame(const Request& question) {
    auto isSame = [&](const Request& one) {
        return one.isQuestion() && one.service == question.service && one.frame == question.frame;
    };
    // Those that wait go out behind every change.
    for (size_t i = sending ? 1 : 0; i < requests.size(); i++)
        if (isSame(requests[i]) && requests[i].kind <= question.kind) return &requests[i];
    // Behind a change what is under way has another answer.
    if (question.kind != Request::ByTheWay ||
        std::ranges::any_of(requests, [](const Request& one) { return !one.isQuestion(); }))
        return nullptr;
    // A question by the way is content with what is already under way, slow ones included, as long
    // as no change or login stands in the queue.
    if (sending && isSame(requests.front())) return &requests.front();
    auto slow = std::ranges::find_if(overdue, [&](const Request& one) { return isSame(one) && !one.isLost; });
    return slow == overdue.end() ? nullptr : &*slow;
}

void GameSocket::queue(std::string_view name, const Value& record, Answered answered, Unanswered unanswered,
                       Request::Kind kind) {
    // Without a line nothing is kept. A change counts as lost, and a question spoils the askAll it
    // belongs to; open stays as it is, for it hasn't been raised for this one.
    if (!isConnected()) {
        if (kind == Request::Change) changesLost++;
        // Not now: the caller may not have finished what it is doing.
        if (unanswered && kind != Request::Login) timers.after(0, life.guard(std::move(unanswered)));
        if (kind == Request::Question && reason.awaited) reason.awaited->areAnswered = false;
        return;
    }
    const Service& service = ServiceHelper::getMeta(name);
    if (kind == Request::Question && reason.isByTheWay) kind = Request::ByTheWay;
    Request request{&service, frame(Amf3::encode(ServiceHelper::makeIn(service, record))), {}, kind};
    Request* same = request.isQuestion() ? findSame(request) : nullptr;
    Asker asker{std::move(answered), std::move(unanswered), {}};
    // A change keeps the empty reason, so askAll doesn't wait for it.
    if (request.isQuestion()) asker.reason = reason;
    if (asker.reason.awaited) asker.reason.awaited->open++;
    (same ? *same : request).askers.push_back(std::move(asker));
    if (same) return;
    if (config().DEBUG_NET)
        logInfo("socket send:" + service.name + "," + service.desc + " " + forLog(record));
    // The head keeps its place while it is under way, for finishHead and passBy take the front.
    // Behind it the kinds stay in order, and equals go first come, first served.
    auto waiting = requests.begin() + (sending ? 1 : 0);
    requests.insert(std::upper_bound(waiting, requests.end(), kind,
                                     [](Request::Kind kind, const Request& one) { return kind < one.kind; }),
                    std::move(request));
    dispatch();
}

void GameSocket::sendNoQueue(std::string_view name, const Value& record, Answered answered) {
    const Service& service = ServiceHelper::getMeta(name);
    // Listens once on the event of the service. receive looks for a queued request first, so one
    // of the same service would take this answer.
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
    tcp.send(requests.front().frame);
    sendTimer = timers.after(sendTimeout, life.guard([this] { passBy(); }));
}

// No answer in time, but the line may still live. The request leaves the front so that others go
// out; a login stays there and holds the queue until it is answered or the line ends.
void GameSocket::passBy() {
    sendTimer = 0;
    Request& head = requests.front();
    if (config().SDK_NAME == "nosdk") AlertView::showMessage("请求无响应,事件id-" + head.service->name);
    // Nothing gets past a login.
    if (head.isLogin()) return;
    askTime();
    // This beat went out after the request. If it is number 5, the request counts as overtaken
    // once 5 beats are answered. A change waits LATEST_ANSWER in all: were sendTimeout 5, that
    // would be another 7 seconds.
    head.beat = beats;
    head.lostFrom = timers.now() + (head.kind == Request::Change ? LATEST_ANSWER - sendTimeout : 0);
    overdue.push_back(std::move(head));
    requests.pop_front();
    sending = false;
    dispatch();
}

void GameSocket::finishHead(const Value& answer) {
    timers.cancel(std::exchange(sendTimer, 0));
    // Taken off, and the next one sent, before the askers are told, so their callbacks find the
    // queue in order.
    const Request request = std::move(requests.front());
    requests.pop_front();
    sending = false;
    // What was asked before it will not be answered any more.
    std::erase_if(overdue, [&](const Request& one) { return one.service == request.service; });
    if (request.isLogin()) {
        // All that follows is measured by the server's clock.
        if (!isLoggedIn && config().DEBUG_ENABLE_HEART_BEAT) askTime();
        // Holds the rest back until the login's callbacks have run, so a further sendFirst from
        // there goes ahead of what waits.
        onlyLogin = isLoggedIn = true;
    }
    dispatch();
    tell(request, &answer);
    if (!request.isLogin()) return;
    onlyLogin = false;
    dispatch();
}

void GameSocket::tell(const Request& request, const Value* answer) {
    // A lost change was counted when it was given up; a late answer doesn't count it again.
    if (request.kind == Request::Change && !request.isLost) {
        if (!answer)
            changesLost++;
        else if (!request.service->isDone((*answer)["message"]))
            changesRefused++;
    }
    for (const Asker& asker : request.askers) {
        const std::string what = (answer ? "answer to " : "no answer to ") + request.service->name;
        because(asker.reason, what, [&] {
            if (answer && asker.answered) asker.answered(*answer);
            if (!answer && asker.unanswered) asker.unanswered();
        });
        // Of a lost one that comes all the same they have heard.
        if (!request.isLost) settle(asker.reason.awaited, answer);
    }
}

// An answer is matched by service alone: to the oldest slow request, else to the head, else to one
// already given up.
GameSocket::Request* GameSocket::findAsked(const Service& service) {
    auto slow = std::ranges::find_if(
        overdue, [&](const Request& one) { return one.service == &service && !one.isLost; });
    if (slow != overdue.end()) return &*slow;
    if (sending && requests.front().service == &service) return &requests.front();
    auto lost = std::ranges::find(overdue, &service, &Request::service);
    return lost == overdue.end() ? nullptr : &*lost;
}

void GameSocket::poll() {
    const TcpClient::State before = tcp.getState(), after = tcp.poll();
    if (before == TcpClient::State::Connecting) {
        if (after == TcpClient::State::Failed) raise(EVENT_CONNECT_FAILURE);
        if (after != TcpClient::State::Connected) return;
        heardAt = timers.now();
        raise(EVENT_CONNECTED);
        if (isConnected()) startHeartBeat();
        return;
    }
    // The state before the poll decides, so bytes that came along with the end of the line are
    // still read.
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
    if (!isConnected()) return lost();
    giveUpOvertaken();
    endSilence();
}

void GameSocket::receive(std::string_view body) {
    const auto [service, data] = ServiceHelper::parseOut(Amf3::decode(inflated(body, LARGEST_ANSWER)));
    const bool isBeat = service.name == "1.3", isLoggingIn = sending && requests.front().isLogin(),
               leadsNowhere = isLoggingIn || (!hasArrived && (sending || !overdue.empty()));
    // A heartbeat isn't taken as a sign of life during a login, nor before hasArrived while
    // something is awaited: a line that answers nothing else still falls to endSilence.
    if (!isBeat || !leadsNowhere) heardAt = timers.now();
    isTimeAwaited = false;
    longestSilence = 2 * sendTimeout;
    if (isBeat) {
        beatsAnswered++;
        if (onServerTime) onServerTime(data["serverTime"].number());
        return giveUpOvertaken();
    }
    if (config().DEBUG_NET)
        logInfo("socket received:" + service.name + "," + service.desc + " " + forLog(data));
    if (!(data["message"] == NOT_LOGGED_IN)) locked.erase(&service);
    if (Value code = data["message"]; !code.isNothing() && !service.isDone(code))
        guarded("result of " + service.name, [&] { showResult(service, code); });

    if (Request* asked = findAsked(service)) {
        if (sending && asked == &requests.front()) return finishHead(data);
        // Moved out before the askers are told, for their callbacks can change overdue.
        const Request slow = std::move(*asked);
        overdue.erase(overdue.begin() + (asked - overdue.data()));
        return tell(slow, &data);
    }

    const bool wasIdle = requests.empty();
    if (const int type = data["type"].integer(); service.name == "1.100" && (type == 7 || type == 8))
        notNeedReconnectOnUserChange = true;
    guarded("push " + service.name, [&] { events.trigger(service.identifier, data); });
    if (wasIdle) dispatch();
}

void GameSocket::showResult(const Service& service, const Value& code) {
    // It has forgotten him, and a new connection logs in anew. Where that doesn't help, only this room is
    // closed to him.
    if (code == NOT_LOGGED_IN && isLoggedIn && !(sending && requests.front().isLogin()) &&
        locked.insert(&service).second)
        tcp.close();
    // Nothing is shown when each asker wanted quiet. One other asker is enough for the message,
    // and so is a push that no request belongs to.
    const Request* asked = findAsked(service);
    if (asked && std::ranges::all_of(asked->askers, [](const Asker& one) { return one.reason.isQuiet; }))
        return;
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
    heartbeatTimer = timers.every(heartbeatTime, life.guard([this] { askTime(); }));
}

// Written by hand past the queue, so it goes out while a request is pending too. Beats sent and
// beats answered are counted apart, which gives each answer its number.
void GameSocket::askTime() {
    sendOrign(List{1, 3, List()});
    beats++;
    isTimeAwaited = true;
}

void GameSocket::wakeUp() {
    if (!isConnected()) return;
    askTime();
    // The time asleep isn't held against the line: it has SILENCE_AFTER_SLEEP from now, until
    // receive sets the usual limit again.
    heardAt = timers.now();
    longestSilence = SILENCE_AFTER_SLEEP;
}

void GameSocket::endSilence() {
    // With nothing awaited silence is normal, so the clock starts anew.
    if (!sending && overdue.empty() && !isTimeAwaited) heardAt = timers.now();
    if (timers.now() - heardAt < longestSilence) return;
    // The next line asks once more what this one has fallen silent over, but no third one dies of it.
    std::optional<Request> deadly;
    // The first time, the question is just marked, and leaveConnection queues it again. The second
    // time it is copied, given up and told at the end, after the events of the lost line.
    if (Request* owed = oldest(); owed && owed->isQuestion() && std::exchange(owed->hasSilenced, true)) {
        deadly = *owed;
        owed->isLost = true;
    }
    tcp.close();
    isSilent = true;
    lost();
    if (deadly) tell(*deadly, nullptr);
}

GameSocket::Request* GameSocket::oldest() {
    auto slow = std::ranges::find(overdue, false, &Request::isLost);
    return slow != overdue.end() ? &*slow : sending ? &requests.front() : nullptr;
}

// A beat answered before the request it followed means that no answer is expected any more. The
// request stays in overdue as lost, so findAsked can still match one that comes late.
void GameSocket::giveUpOvertaken() {
    auto isOvertaken = [this](const Request& request) {
        return request.beat && request.beat <= beatsAnswered && request.lostFrom <= timers.now() &&
               !request.isLost;
    };
    std::vector<Request> lost;
    for (Request& request : overdue)
        if (isOvertaken(request)) {
            // Copied before the flag is set, for tell counts and settles what isn't marked as
            // lost.
            lost.push_back(request);
            request.isLost = true;
        }
    for (const Request& request : lost) tell(request, nullptr);
}

void GameSocket::lost() {
    // Comes first, so that listeners find the old line's state cleared and can connect anew at
    // once.
    leaveConnection();
    raise(EVENT_CLOSED);
    // Last, for whoever hears it connects anew.
    raise(EVENT_CLOSE);
}

void GameSocket::raise(News event) {
    guarded(event, [&] { events.trigger(event); });
}
