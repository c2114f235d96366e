#pragma once

#include "engine/base/events.h"
#include "engine/base/timers.h"
#include "engine/net/tcp_client.h"
#include "game/link/answered.h"
#include "game/link/frames.h"
#include "game/link/service_helper.h"

#include <deque>
#include <functional>

class Session;

// The one link to the game server. Requests wait in a queue and go out one at a time; an answer belongs to
// the request at the head, everything else that arrives is a push and is raised as an event named by its
// identifier ("2__101"). A heartbeat keeps the connection open and brings the server's time.
class GameSocket {
public:
    // What the link raises about itself.
    static constexpr const char* EVENT_CONNECTED = "EVENT_CONNECTED";
    static constexpr const char* EVENT_CONNECT_FAILURE = "EVENT_CONNECT_FAILURE";
    static constexpr const char* EVENT_CLOSE = "EVENT_CLOSE";
    static constexpr const char* EVENT_CLOSED = "EVENT_CLOSED";
    static constexpr const char* EVENT_IDLE = "IDLE";

    explicit GameSocket(Session& session);

    std::string host = "0.0.0.0";
    int port = 1;
    // How long an answer may take, and how often the heart beats, in seconds.
    double sendTimeout = 9.5;
    double heartbeatTime = 10;

    // Starts a new connection; the old one ends in silence. Requests that still wait are kept for it.
    void connect();
    // Ends the connection in silence, with everything that waits.
    void disconnect();
    bool isConnected() const { return tcp.getState() == TcpClient::State::Connected; }
    bool isConnecting() const { return tcp.getState() == TcpClient::State::Connecting; }

    // Queues a request: the fields of the record that the service names. Without a connection it is dropped.
    // `answered` hears only of an answer; `unanswered` hears once, in its place, that there will be none.
    void send(std::string_view service, const Value& record, Answered answered = {},
              Unanswered unanswered = {});
    // For what changes something. When the connection breaks while it is under way it counts as unanswered;
    // any other request goes out again on the next connection.
    void sendOnce(std::string_view service, const Value& record, Answered answered, Unanswered unanswered);
    // For logging in: goes out before everything that waits. The rest goes on once the callback has returned
    // and what it sent first is answered too; after `unanswered` the rest waits for another login. It belongs
    // to this connection: when that breaks, or is broken already, the request is forgotten in silence, for
    // the next connection logs in anew.
    void sendFirst(std::string_view service, const Value& record, Answered answered = {},
                   Unanswered unanswered = {});
    // Sends at once, outside the queue. The callback hears the next message of that service that belongs to
    // no queued request.
    void sendNoQueue(std::string_view service, const Value& record, Answered answered);
    // Sends a list as it is.
    void sendOrign(const Value& list);

    // Calls back at every push of that service ("2.101").
    template <class F>
    Events::Binding listenServiceEvent(std::string_view service, F callback) {
        return events.bind(ServiceHelper::getMeta(service).identifier, std::move(callback));
    }
    void stopListenServiceEvent(Events::Binding binding) { events.unbind(binding); }
    // Ends all who listen to that push.
    void stopListenServiceEvent(std::string_view service);

    // Handles what has arrived. The app calls it whenever it has time, so that a row of requests doesn't wait
    // a frame for each answer.
    void poll();

    void startHeartBeat();

    Events events;
    // Hears the server's time in milliseconds at every heartbeat.
    std::function<void(double)> onServerTime;
    // The account was taken over elsewhere: the connection that ends now is not to be renewed.
    bool notNeedReconnectOnUserChange = false;

private:
    struct Request {
        const Service* service;
        Value list;
        Answered answered;
        Unanswered unanswered;
        enum Kind { Question, Change, Login } kind;
        bool isLogin() const { return kind == Login; }
    };

    void queue(std::string_view service, const Value& record, Answered answered, Unanswered unanswered,
               Request::Kind kind);
    void dispatch();
    void finishHead(const Value* answer);
    void leaveConnection();
    void receive(std::string_view body);
    void showResult(const Value& code);
    void beat();
    void lost();
    void raise(const char* event);

    Session& session;
    Timers& timers;
    TcpClient tcp;
    FrameReader frames;
    std::deque<Request> requests;
    // From the moment the head goes out until it is answered or given up.
    bool sending = false;
    // Only requests of the login may go out: the rest would reach a server that doesn't know the player yet.
    bool onlyLogin = false;
    // Counts the connections, to notice a new one.
    int connection = 0;
    Timers::Id sendTimer = 0, heartbeatTimer = 0, heartbeatTimeout = 0;
    Lifetime life;
};
