#pragma once

#include "engine/net/tcp_client.h"
#include "game/link/frames.h"
#include "game/link/service_meta.h"
#include "localserver/login_centre.h"
#include "localserver/role.h"

#include <atomic>
#include <cmath>
#include <deque>
#include <functional>
#include <list>
#include <set>

// Login centre and game server for the players of this machine. The game server speaks the real protocol over
// a real socket, and keeps what they own and did.
//
// A ROOM'S PART OF IT
//
// 1. answers/ROOM.json says what its services answer, by the names that the room gave them. `message` is 1,
//    and `systemTime` the present, unless they are given. "now", "now-2h" or "now+3d" (m, h, d) is that
//    moment, counted from the server's start:
//
//        {"3.4": {"inboxs": [{"id": 30001, "title": "初入江湖", "attach": "1:1:100", "date": "now-20m"}]}}
//
// 2. ROOM.cpp, listed in rooms.inc, changes it. A handler gets the role (role.h) and the request's fields:
//
//        void serveMail(LocalServer& server) {
//            server.on("3.7", [](Role& role, const Value& fields) {
//                Value mail = role.own("3.4")["inboxs"].find("id", fields["emailKey"]);
//                if (mail["receive"].isYes()) return Record();
//                mail.set("receive", 1);
//                role.show(role.give(mail["attach"]));
//                return Record();
//            });
//        }
//
//    What it writes into role.own("3.4") answers 3.4 from then on, and is there again at the next ./run.
//    role.pay(cost) comes first: it refuses by itself. give(), pay(), partnerChanged() and the like tell the
//    client, behind the answer.
// 3. role.later(300, "patrol", key) and server.onTime("patrol", …) are for what takes its time; onNewDay()
//    for what begins anew.
// 4. cast() knows the other players, battle.h fights.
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
    // Without a thread of its own it only works when settle() asks for it: then everything has its order.
    bool hasThread = true;

    LoginCentre centre;

    // The answer to a service that depends on what the player did: gets his role and the request's fields. Or
    // the fields alone, where no role is needed.
    using Handler = std::function<Value(Role& role, const Value& fields)>;
    void on(const std::string& service, Handler handler);
    void on(const std::string& service, std::function<Value(const Value& fields)> handler);
    // What happens when the time has come that Role::later() named, with what it handed over. Where the role
    // didn't play then, it happens before it enters; now() is that moment all the same.
    using Event = std::function<void(Role& role, const Value& about)>;
    void onTime(const std::string& what, Event event) { events[what] = std::move(event); }
    // Runs each second while a role plays, and once before it enters.
    void onSecond(std::function<void(Role& role)> callback) { eachSecond.push_back(std::move(callback)); }
    // Runs at each role's first second of a new day.
    void onNewDay(std::function<void(Role& role)> callback) { eachDay.push_back(std::move(callback)); }
    // The same for what each day brings, also those on which the role didn't play; now() lies on that day.
    void onEveryDay(std::function<void(Role& role)> callback) { everyDay.push_back(std::move(callback)); }

    // The record that answers a service from now on, in place of the room's file and of handlers. Nothing
    // goes back to those.
    void answer(const std::string& service, Value record);
    // Answers a service with that result code only.
    void refuse(const std::string& service, int code) { answer(service, Record{{"message", code}}); }

    // A data table, one of its rows by id or by other columns, and a system parameter. Nobody writes into
    // them.
    static Value table(int number);
    static Value row(int table, const Value& id);
    static Value row(int table, const Value& value, std::string_view column, const Value& value2 = {},
                     std::string_view column2 = {});
    static Value itemRow(const Value& item);
    static Value setting(std::string_view key);

    // The server's clock, in milliseconds as the client hears it.
    double now() const { return happening ? *happening : moved ? std::round(*moved) : realNow(); }
    // Lets time pass. From the first call on the clock moves only by these.
    void pass(double seconds);
    // How many hours its days begin before those of this machine: it may stand abroad.
    int hoursAhead = 0;

    // Gives an account a role. Where the record says nothing, it is like one that was just created. Its
    // fields are those of the answer to 2.2, "vipLv" and the like, and whole answers: {"11.0", Record{…}}.
    void addRole(const std::string& account, const Value& role);
    // Gives an account a role that has played for long: every module open, and something of everything.
    void addVeteran(const std::string& account);
    bool hasRole(const std::string& account) { return roleOf(account); }
    // An account's role, or that of who logged in last, and what the latter gets: see Role::give.
    Role& role(const std::string& account = {});
    void give(const Value& awards, double times = 1);
    // What all roles share, like the sects and their members: a record by that name, kept like the roles.
    Value shared(const std::string& name);
    // Every role on this machine, and the one with that number, or nothing.
    std::vector<Role*> everybody();
    Role* roleWith(const Value& id);
    // Whether a player has entered with it and is still there.
    bool isPlayed(const Role& role) const;
    // The other players of this server, whom chat, friends, arena, sect and raid know: "key", "name", "sex",
    // "avatar", "level", "viplv", "sect", "combat", "realm", and "partners" like those of 2.4. They stand in
    // cast.json.
    static const Value& cast();
    // The one with that key, or nothing.
    static Value other(const Value& key);

    // Keeps accounts and roles in a file of that folder, and takes over those that are there. It is complete
    // when the server has stopped, and a second old at most while it runs.
    void keepIn(const std::string& folder);

    // What the game server received, oldest first: of one service, or of all but the heartbeat. It remembers
    // the last thousand.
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
    // Each answer takes as long as that says, and what the server sends behind it waits for it.
    void slowDown(std::function<double()> seconds);
    // How another server would say the same: gets each record before it is sent.
    using Wording = std::function<Value(const Service& service, const Value& record)>;
    void sayOtherwise(Wording how) { wording = std::move(how); }
    // Reads everything and answers nothing, not even the heartbeat.
    void setQuiet(bool isQuiet);
    // Breaks every connection.
    void cut();
    // For so many seconds nothing gets through in either direction; then all of it arrives at once.
    void stall(double seconds);
    // Every line dies without a word: nothing gets through any more, and nobody is told. New ones work.
    void loseLines();
    void sendRaw(std::string_view bytes);

private:
    friend class Role;
    struct Connection {
        TcpClient tcp;
        FrameReader frames;
        std::string account;
        // Its role has entered: it hears of changes.
        bool plays = false;
        // It has died without a word.
        bool isLost = false;
        // What is sent when its time has come, in order.
        struct Late {
            double at;
            std::string bytes;
        };
        std::deque<Late> late;
    };
    struct Held {
        Connection* connection;
        Request request;
    };

    bool serve();
    void wait();
    void makeRoom();
    void read(Connection& connection);
    void reply(Connection& connection, const Request& request);
    Value answerTo(Connection& connection, const Request& request);
    Value login(Connection& connection, const Value& fields);
    void takeOver(Connection& connection);
    void send(Connection& connection, const std::string& service, const Value& record);
    void sendBytes(Connection& connection, const std::string& bytes);
    std::string packed(const Service& service, const Value& record) const;
    // To those who play that account's role.
    void pushTo(const std::string& account, const std::string& service, const Value& record);
    Role* roleOf(const std::string& account);
    Value roleList(const std::string& account);
    void dateFirstThings(Role& role);
    void sendLate();
    void liveOn(Role& role);
    void liveOn();
    // Writes what has changed, at most once a second: with many players it takes a while.
    void saveInTime();
    void save();
    void warnUnsaved();
    static double realNow();
    // The files in answers/.
    static Value readAnswers();
    void serveRoles();

    mutable std::recursive_mutex lock;
    std::thread thread;
    std::atomic<bool> running = false;
    int listener = -1, port = 0;
    std::list<Connection> connections;
    std::map<std::string, std::function<Value(const Value& fields)>> handlers;
    // The rooms' answers, and those that a test put in their place.
    Value answers, replaced = Record();
    std::set<std::string> holding;
    std::vector<Held> held;
    bool quiet = false;
    double stalledUntil = 0;
    std::function<double()> slowness;
    Wording wording;
    std::deque<Request> requests;
    // Whose answer is being worked out, and the news that will follow it.
    Connection* answering = nullptr;
    std::string behind;
    std::vector<std::function<void(Role&)>> eachSecond, eachDay, everyDay;
    // Where a test has moved the clock to, and the last second that everybody has lived.
    std::optional<double> moved;
    double lived = 0;
    // When that was due which happens right now.
    std::optional<double> happening;
    std::map<std::string, Event> events;
    // What each account logged in with last: it is another ticket when the program was started anew.
    std::map<std::string, std::string> tickets;
    // Whose request is being answered, who logged in last, and the role of every account.
    std::string asking, player;
    std::map<std::string, Role> roles;
    Value common = Record();
    std::string file, saved;
    // Whether somebody may have something else than the file says, when that was written last, and when the
    // players read that it can't be.
    bool isChanged = false;
    double savedAt = 0, warnedAt = 0;
};

// Adds the handlers of all rooms. Each has a file of its own here; rooms.inc lists them.
void serveRooms(LocalServer& server);
