/*
 * Runs the connection as a small state machine: connect(), reconnect(), disconnect() and
 * offerReconnect() set the state, and lost(), which hears both a failed attempt and a closed
 * connection, chooses by it what comes next. numReconnect carries the count of tries from one loss
 * to the next, and goes back to zero only in connect() or once a connection has held long enough
 * after arrived().
 */
#include "game/link/socket_controller.h"

#include "engine/base/log.h"
#include "game/session/config.h"
#include "game/stage/alert_view.h"
#include "game/stage/connect_state_view.h"

// Compared with numReconnect, which reconnect() sets to 1. After a good connection is lost, the
// first attempt starts at once; if it fails, 1 < 2 allows a second after the pause; if that fails
// too, 2 < 2 is false and the player is asked.
static constexpr int MOST_ATTEMPTS = 2;
// For how long, in seconds, a good connection holds at least.
static constexpr double SHORTEST_STAY = 10;

SocketController::SocketController() : socket(session()), timers(session().timers) {
    socket.events.bind(GameSocket::EVENT_CONNECTED, [this] {
        if (onConnected) onConnected();
    });
    for (News end : {GameSocket::EVENT_CONNECT_FAILURE, GameSocket::EVENT_CLOSE})
        socket.events.bind(end, [this] { lost(); });
}

void SocketController::init(const std::string& host, int port) {
    socket.host = host;
    socket.port = port;
}

void SocketController::connect(std::function<void()> failed) {
    if (config().DEBUG_NET) logInfo("connect:" + socket.host + ":" + std::to_string(socket.port));
    timers.cancel(retry);
    state = State::Connecting;
    isIn = false;
    numReconnect = 0;
    onFailed = std::move(failed);
    socket.connect();
}

void SocketController::reconnect() {
    timers.cancel(retry);
    state = State::Reconnecting;
    numReconnect = 1;
    showConnectState();
    socket.connect();
}

void SocketController::loggedIn() {
    state = State::Online;
    hideConnectState();
    if (offer) offer->close();
}

void SocketController::arrived() {
    socket.hasArrived = isIn = true;
    timers.cancel(proof);
    proof = timers.after(SHORTEST_STAY, life.guard([this] { numReconnect = 0; }));
}

void SocketController::disconnect() {
    timers.cancel(retry);
    // Set before the socket closes, so that lost() finds Away and starts no new attempt.
    state = State::Away;
    socket.disconnect();
}

void SocketController::offerReconnect(const std::string& reason) {
    state = State::Away;
    hideConnectState();
    if (offer) offer->close();
    offer = AlertView::confirm(reason);
    offer->setText("btnCancel", "返回登录");
    socket.events.listenTo(offer->events, AlertView::ALERT_EVENT_CONFIRM, [this] { reconnect(); });
    socket.events.listenTo(offer->events, AlertView::ALERT_EVENT_CANCEL, [this] {
        disconnect();
        if (onLeave) onLeave();
    });
}

// The connection has ended, or none came about.
void SocketController::lost() {
    // Otherwise the timer of the dead connection could reset numReconnect amid the next attempts
    // and put off the question to the player.
    timers.cancel(proof);
    if (socket.notNeedReconnectOnUserChange) state = State::Away;
    switch (state) {
    case State::Away:
        return hideConnectState();
    case State::Connecting:
        // Set before onFailed runs, which may call connect() and with it choose a new state.
        state = State::Away;
        hideConnectState();
        AlertView::alert(socket.wasSilent() ? NO_ANSWER : "无法连接服务器\n，网络连接不正常哦亲~");
        return onFailed ? onFailed() : void();
    case State::Online:
    case State::Reconnecting:
        // A server that is there and says nothing on the way in has had its time.
        if (socket.wasSilent() && !isIn) return offerReconnect(NO_ANSWER);
        numReconnect == 0 ? reconnect() : tryAgain();
    }
}

// Once more after a pause, or when the player wants to.
void SocketController::tryAgain() {
    if (numReconnect++ < MOST_ATTEMPTS) {
        state = State::Reconnecting;
        showConnectState();
        AlertView::showMessage("您的网络不太给力哦~");
        retry = timers.after(SOCKET_RECONNECT_TIME, life.guard([this] { socket.connect(); }));
        return;
    }
    offerReconnect("网络君掉线了\n, 确定重新连接~");
}
