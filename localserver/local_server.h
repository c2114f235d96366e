#pragma once

#include "engine/net/tcp_client.h"
#include "game/link/frames.h"
#include "localserver/login_centre.h"

#include <atomic>
#include <functional>
#include <list>
#include <set>

// Login centre and game server for one player on this machine. The game server speaks the real protocol over
// a real socket and keeps what a player did while the program runs. Each room's file in answers/ says what
// its services answer, by the names that the room gave them; an answer that depends on what happened before
// is a handler. `message` is 1 and `systemTime` the present unless they are given. "now", "now-2h" or
// "now+3d" (m, h, d) is that moment, counted from the server's start:
//
//     {"12.0": {"location": 57, "matchs": [{"location": 56, "name": "初阳"}]}, "12.5": {"message": 105}}
//
// Tests keep a server in their own process, see what it received, and make it misbehave; all operations may
// be called from any thread.
class LocalServer {
public:
    // Where ./run expects the two.
    static constexpr int HTTP_PORT = 8600, GAME_PORT = 8601;

    LocalServer();
    ~LocalServer() { stop(); }
    // Port 0 takes any that is free. After a stop, the server comes back where it was.
    void start(int httpPort = 0, int gamePort = 0);
    void stop();
    int getGamePort() const { return port; }

    LoginCentre centre;

    // The answer to a service that depends on what the player did: gets the request's fields, may push.
    using Handler = std::function<Value(const Value& fields)>;
    void on(const std::string& service, Handler handler);
    // The record that answers a service from now on, in place of the room's file and of handlers. Nothing
    // goes back to those.
    void answer(const std::string& service, Value record);
    // Answers a service with that result code only.
    void refuse(const std::string& service, int code) { answer(service, Record{{"message", code}}); }

    // For the handlers of rooms: the record by which a room's file answers a service, which they may change,
    // the role that plays, as 2.2 describes it, and a data table.
    Value answerOf(std::string_view service) const { return answers[service]; }
    Value role() const { return roles[player][0]; }
    static Value table(int number);
    // Gives the role that much of a resource, or takes it, and tells the client.
    void change(int resource, double by);
    // The same for the items in the bag.
    void changeItem(int item, double by);
    // Gives what an award text names, so many times: "1:2:800#2:7001:2". -1 takes it. Partners, arts and
    // divine equipment are left out.
    void give(const Value& awards, double times = 1);

    // Gives an account a role. Where the record says nothing, it is like one that was just created; its
    // fields are those of the answer to 2.2.
    void addRole(const std::string& account, const Value& role);

    // What the game server received, oldest first: of one service, or of all but the heartbeat.
    struct Request {
        std::string service;
        Value fields;
    };
    std::vector<Request> received(std::string_view service = {}) const;
    // Returns once everything that reached the game server is answered: the answers wait at the client then.
    void settle();

    void push(const std::string& service, const Value& record);
    // Keeps the answers to a service back until it is released.
    void hold(const std::string& service);
    void release(const std::string& service);
    // Reads everything and answers nothing, not even the heartbeat.
    void setQuiet(bool isQuiet);
    // Breaks every connection.
    void cut();
    void sendRaw(std::string_view bytes);

private:
    struct Connection {
        TcpClient tcp;
        FrameReader frames;
        std::string account;
    };
    struct Held {
        Connection* connection;
        Request request;
    };

    bool serve();
    void wait();
    void read(Connection& connection);
    void reply(Connection& connection, const Request& request);
    Value answerTo(Connection& connection, const Request& request);
    Value login(Connection& connection, const Value& fields);
    void send(Connection& connection, const std::string& service, const Value& record);
    // The files in answers/.
    static Value readAnswers();
    void addRoles();

    mutable std::recursive_mutex lock;
    std::thread thread;
    std::atomic<bool> running = false;
    int listener = -1, port = 0;
    std::list<Connection> connections;
    std::map<std::string, Handler> handlers;
    // The rooms' answers, and those that a test put in their place.
    Value answers, replaced = Record();
    std::set<std::string> holding;
    std::vector<Held> held;
    bool quiet = false;
    std::vector<Request> requests;
    // Who is playing, and the roles of every account, as 2.2 describes them.
    std::string player;
    Value roles = Record();
};

// Adds the handlers of all rooms. Each has a file of its own here; rooms.cpp lists them.
void serveRooms(LocalServer& server);
