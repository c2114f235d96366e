#pragma once

#include "game/link/game_socket.h"

class AlertView;

// Keeps the player connected to the chosen game server. It owns the link, tells the player how the connection
// stands, and after a loss connects again and has the role logged in anew. Models send through it by their
// own send(). It ends with the session, and the connection with it.
//
// A connection counts as good when it has brought all that the player's screen needs and has held for a
// while. Until then each end is one more failed try, whatever the server has answered; after three he is
// asked.
class SocketController {
public:
    // The pause before the second attempt of a cycle, in seconds.
    static constexpr double SOCKET_RECONNECT_TIME = 5;
    // What the player hears of a server that takes the connection and says nothing.
    static constexpr const char* NO_ANSWER = "服务器没有回应，请再试一次~";

    SocketController();

    // The server to connect to next.
    void init(const std::string& host, int port);
    // Connects. `failed` hears when that didn't succeed; the player has been told.
    void connect(std::function<void()> failed);
    // Connects anew, with a second attempt after a pause.
    void reconnect();
    // The server has answered the login.
    void loggedIn();
    // The server has told all that the player's screen needs.
    void arrived();
    // Leaves the server: nothing connects again before the next connect().
    void disconnect();
    // Nothing connects, and nothing will by itself.
    bool isAway() const { return state == State::Away; }
    // Says what is wrong; the player connects anew, or goes back to the login. There is one such box, and it
    // goes as soon as a login is answered.
    void offerReconnect(const std::string& reason);

    // The link: see there for send, sendFirst, sendOrign, listenServiceEvent and stopListenServiceEvent.
    GameSocket socket;

    // Who logs in on every new connection, and calls loggedIn().
    std::function<void()> onConnected;
    // The player would rather go back to the login.
    std::function<void()> onLeave;

private:
    void lost();
    void tryAgain();

    Timers& timers;
    enum class State { Away, Connecting, Reconnecting, Online } state = State::Away;
    // The player has come in since he chose the server: from then on he is connected again, not asked.
    bool isIn = false;
    std::function<void()> onFailed;
    // The attempts since the last good connection.
    int numReconnect = 0;
    Timers::Id retry = 0, proof = 0;
    Weak<AlertView> offer;
    Lifetime life;
};
