#pragma once

#include "engine/base/events.h"
#include "engine/base/timers.h"
#include "engine/net/tcp_client.h"
#include "game/link/answered.h"
#include "game/link/frames.h"
#include "game/link/service_helper.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <vector>

class Session;

// The one link to the game server. Requests wait in a queue and go out one at a time; everything that answers
// none of them is a push and is raised as an event named by its identifier ("2__101"). A heartbeat keeps the
// connection open and brings the server's time, first of all behind the login.
//
// What the player does waits only for the request under way: changes go out before questions, each in their
// order, and questions that nobody has tapped for (see byTheWay) go out last.
//
// An answer that takes too long no longer holds up the queue, but it is still waited for. Answers carry no
// number, only their service; yet the server answers in order. So a heartbeat goes out behind the slow
// request: when that is answered first, the other one is taken for lost, though still welcome.
//
// Whoever talks is alive: the line is dead when something is awaited and nothing at all has come for a while.
class GameSocket {
public:
    // What the link raises about itself.
    static constexpr News EVENT_CONNECTED{"EVENT_CONNECTED"};
    static constexpr News EVENT_CONNECT_FAILURE{"EVENT_CONNECT_FAILURE"};
    static constexpr News EVENT_CLOSE{"EVENT_CLOSE"};
    static constexpr News EVENT_CLOSED{"EVENT_CLOSED"};
    static constexpr News EVENT_IDLE{"IDLE"};

    explicit GameSocket(Session& session);

    std::string host = "0.0.0.0";
    int port = 1;
    // How long an answer may hold up the queue, and how often the heart beats, in seconds.
    double sendTimeout = 9.5;
    double heartbeatTime = 10;
    // The server has told all that the player's screen needs. Until then, and while a login is under way, a
    // line that brings heartbeats alone leads nowhere and counts as silent.
    bool hasArrived = false;

    // Starts a new connection; the old one ends in silence. Requests that still wait are kept for it.
    void connect();
    // Ends the connection in silence. What waits ends with it: whoever asked hears that no answer will come.
    void disconnect();
    bool isConnected() const { return tcp.getState() == TcpClient::State::Connected; }
    bool isConnecting() const { return tcp.getState() == TcpClient::State::Connecting; }
    // The server still owes an answer: to a change; to what the player waits for; to anything at all.
    bool isChanging() const { return owes(Request::Change); }
    bool isAwaited() const { return owes(Request::Question); }
    bool isBusy() const { return owes(Request::ByTheWay); }
    // How many changes were refused so far, and of how many nobody knows what became of them.
    int changesRefused = 0, changesLost = 0;
    // The last connection was given up because the server said nothing.
    bool wasSilent() const { return isSilent; }

    // Queues a question: the fields of the record that the service names. Without a connection it is dropped.
    // `answered` hears the answer, however late; `unanswered` hears once that none is to be expected. A
    // question that waits in the queue already isn't asked twice: both callers hear the answer.
    void send(std::string_view service, const Value& record, Answered answered = {},
              Unanswered unanswered = {});
    // The questions that `ask` sends are the client's own, and so are those that follow from their answers:
    // they wait behind all that the player does, and one that is under way isn't asked again.
    void byTheWay(const std::function<void()>& ask);
    // Nobody is told why the questions that `ask` sends were refused.
    void quietly(const std::function<void()>& ask);
    // Tells once all the questions that `ask` sends have been heard of, and those that follow from their
    // answers: whether each was answered.
    void askAll(const std::function<void()>& ask, std::function<void(bool areAnswered)> heard);
    // For what changes something. When the connection breaks while it is under way it counts as unanswered;
    // any other request goes out again on the next connection.
    void sendOnce(std::string_view service, const Value& record, Answered answered, Unanswered unanswered);
    // For logging in: goes out before everything that waits. The rest goes on once the callback has returned
    // and what it sent first is answered too. It belongs to this connection: when that breaks, or is broken
    // already, the request is forgotten in silence, for the next connection logs in anew.
    void sendFirst(std::string_view service, const Value& record, Answered answered = {});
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
    // Waits until poll() has something to do, or so many seconds.
    void wait(double seconds) const { tcp.wait(seconds); }

    void startHeartBeat();
    // The device has slept, and the line may have ended without a word: asks at once, and waits less long.
    void wakeUp();

    Events events;
    // Hears the server's time in milliseconds at every heartbeat.
    std::function<void(double)> onServerTime;
    // The account was taken over elsewhere: the connection that ends now is not to be renewed.
    bool notNeedReconnectOnUserChange = false;

private:
    // Questions whose answers somebody waits for together.
    struct Awaited {
        int open = 0;
        bool areAnswered = true;
        std::function<void(bool areAnswered)> heard;
    };
    // Why something is asked: what the questions of a call have in common with those that follow.
    struct Reason {
        bool isByTheWay = false, isQuiet = false;
        std::shared_ptr<Awaited> awaited;
    };
    // One of those who asked.
    struct Asker {
        Answered answered;
        Unanswered unanswered;
        Reason reason;
    };
    struct Request {
        const Service* service;
        std::string frame;
        std::vector<Asker> askers;
        // In the order in which they go out.
        enum Kind { Login, Change, Question, ByTheWay } kind;
        bool isLogin() const { return kind == Login; }
        bool isQuestion() const { return kind >= Question; }

        // The heartbeat that was sent behind it when its answer took too long, from when on it may be taken
        // for lost, and whether that one was answered first.
        int beat = 0;
        double lostFrom = 0;
        bool isLost = false;
        // The last line went silent over it.
        bool hasSilenced = false;
    };

    void queue(std::string_view service, const Value& record, Answered answered, Unanswered unanswered,
               Request::Kind kind);
    // Something up to that kind has no answer yet.
    bool owes(Request::Kind last) const;
    // What is asked during that call has that reason.
    void because(const Reason& reason, const std::string& what, const std::function<void()>& call);
    void settle(const std::shared_ptr<Awaited>& awaited, bool isAnswered);
    // The same question where its answer will serve, too; or nullptr.
    Request* findSame(const Request& question);
    void dispatch();
    // The head's answer takes too long: the queue goes on without it.
    void passBy();
    void finishHead(const Value& answer);
    // What a message of that service answers; nullptr for a push.
    Request* findAsked(const Service& service);
    // Tells those who asked: of the answer, or that there will be none.
    void tell(const Request& request, const Value* answer);
    // Tells them so soon: the caller may not have finished what it is doing.
    void drop(Request request);
    // The answer to a heartbeat was faster than those to the requests before it: they will have none.
    void giveUpOvertaken();
    // Ends a line that has been silent for too long.
    void endSilence();
    // What the server owes an answer for longest.
    Request* oldest();
    void leaveConnection();
    void receive(std::string_view body);
    void showResult(const Service& service, const Value& code);
    void askTime();
    void lost();
    void raise(News event);

    Session& session;
    Timers& timers;
    TcpClient tcp;
    FrameReader frames;
    std::deque<Request> requests;
    // Those that were passed by, in the order in which they went out.
    std::vector<Request> overdue;
    // From the moment the head goes out until it is answered or given up.
    bool sending = false;
    Reason reason;
    // When the server was heard last, or something began to be awaited, and how long it may say nothing.
    double heardAt = 0, longestSilence = 0;
    bool isSilent = false;
    // Only requests of the login may go out: the rest would reach a server that doesn't know the player yet.
    bool onlyLogin = false;
    // A login has been answered on this connection.
    bool isLoggedIn = false;
    // What the server wouldn't answer without a login when it was asked last.
    std::set<const Service*> locked;
    // Counts the connections, to notice a new one.
    int connection = 0;
    // The heartbeats of this connection.
    int beats = 0, beatsAnswered = 0;
    // Since the last heartbeat the server hasn't said a word.
    bool isTimeAwaited = false;
    Timers::Id sendTimer = 0, heartbeatTimer = 0;
    Lifetime life;
};
