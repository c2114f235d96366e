#include "game/link/socket_controller.h"

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "game/common/alert_view.h"
#include "game/start/app.h"

SocketController::SocketController() : socket(session()), timers(session().timers) {
    socket.events.bind(GameSocket::EVENT_CONNECTED, [this] { connected(); });
    socket.events.bind(GameSocket::EVENT_CONNECT_FAILURE, [this] { failed(); });
    socket.events.bind(GameSocket::EVENT_CLOSE, [this] {
        if (isConnected && !socket.notNeedReconnectOnUserChange) reconnect();
    });
}

void SocketController::init(const std::string& host, int port) {
    socket.host = host;
    socket.port = port;
}

void SocketController::connect(std::function<void(bool)> callback) {
    logInfo("connect:" + socket.host + ":" + std::to_string(socket.port));
    timers.cancel(std::exchange(retry, 0));
    isReconnect = false;
    cbConnect = std::move(callback);
    socket.connect();
}

void SocketController::disconnect() {
    timers.cancel(std::exchange(retry, 0));
    isConnected = isReconnect = false;
    cbConnect = {};
    socket.disconnect();
}

void SocketController::connected() {
    isConnected = true;
    app().hideConnectState();
    // The login goes on whatever becomes of the pushes.
    if (std::exchange(firstLogin, false) && onFirstConnection) guarded("first connection", onFirstConnection);
    answer(true);
    if (std::exchange(isReconnect, false) && onReconnected) onReconnected();
}

void SocketController::reconnect() {
    isReconnect = true;
    isConnected = false;
    app().showConnectState();
    socket.connect();
    numReconnect = 1;
}

void SocketController::failed() {
    answer(false);
    if (!isReconnect) {
        app().hideConnectState();
        AlertView::alert("无法连接服务器\n，网络连接不正常哦亲~");
    } else if (numReconnect < 2) {
        AlertView::showMessage("您的网络不太给力哦~");
        retry = timers.after(SOCKET_RECONNECT_TIME, life.guard([this] {
            socket.connect();
            numReconnect++;
        }));
    } else {
        isReconnect = false;
        app().hideConnectState();
        auto alert = AlertView::alert("网络君掉线了\n, 确定重新连接~");
        socket.events.listenTo(alert->events, AlertView::ALERT_EVENT_CONFIRM, [this] { reconnect(); });
    }
}

void SocketController::answer(bool connected) {
    if (auto callback = std::exchange(cbConnect, {})) callback(connected);
}
