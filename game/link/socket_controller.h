#pragma once

#include "game/link/game_socket.h"

// Keeps the player connected to the chosen game server. It owns the link, tells the player how the connection
// stands, and after a loss connects again and has the role logged in anew. Models send through it by their
// own send(). It ends with the session, and the connection with it.
class SocketController {
public:
    // The pause before the second attempt of a cycle, in seconds.
    static constexpr double SOCKET_RECONNECT_TIME = 5;

    SocketController();

    // The server to connect to next.
    void init(const std::string& host, int port);
    // Connects; the callback hears once whether that succeeded.
    void connect(std::function<void(bool connected)> callback);
    // Leaves the server: nothing connects again before the next connect().
    void disconnect();

    // The link: see there for send, sendFirst, sendOrign, listenServiceEvent and stopListenServiceEvent.
    GameSocket socket;

    // Who starts with the first connection: the push dispatcher.
    std::function<void()> onFirstConnection;
    // Who logs the role in again when a lost connection is back.
    std::function<void()> onReconnected;

private:
    void connected();
    void failed();
    void reconnect();
    void answer(bool connected);

    Timers& timers;
    std::function<void(bool)> cbConnect;
    bool firstLogin = true;
    bool isConnected = false;
    // While connecting again after a loss, and how many attempts that took.
    bool isReconnect = false;
    int numReconnect = 0;
    Timers::Id retry = 0;
    Lifetime life;
};
