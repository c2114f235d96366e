#pragma once

#include "engine/base/value.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace httplib {
class Server;
}

// The login centre of this machine: accounts, the server list, update packs, error reports and the notice
// page, over HTTP.
class LoginCentre {
public:
    LoginCentre();
    ~LoginCentre();
    // Serves on that port, or on any free one for 0. Players are sent on to the game server's port.
    void start(int port, int gamePort);
    void stop();
    int getPort() const { return port; }
    // "http://127.0.0.1:8600/"
    std::string getAddress() const;

    void addAccount(const std::string& name, const std::string& password);
    // Every account by its name, for a file that keeps them. No password can be read from it.
    Value getAccounts() const;
    void addAccounts(const Value& accounts);
    // Whether the game server of that number lets nobody in for a while.
    static bool isMaintained(const Value& serverKey) { return serverKey == 3; }
    // What a player who just logged in here carries to the game server: `uniqueKey` and `playerKey`.
    Value ticketFor(const std::string& account);
    // Whose ticket that is, or "".
    std::string accountOf(std::string_view ticket) const;

    // Where update packs lie: zip files named after their version. None are offered without it.
    void setPacks(std::string folder);
    // The next download of that pack ("10013.zip") breaks off in the middle.
    void breakPack(std::string name);

    // Answers every question with that page, in place of the right answer; nothing brings the right ones
    // back.
    struct Page {
        int status = 200;
        std::string body;
        // The connection ends in the middle of it.
        bool breaksOff = false;
    };
    void spoil(std::optional<Page> page);
    // Keeps all answers back until they are released.
    void hold();
    void release();
    bool isHolding() const;

    // The last thousand requests, oldest first: their paths and their fields.
    struct Request {
        std::string path;
        Value fields;
    };
    std::vector<Request> received() const;

private:
    void addPages();
    Value registered(const Value& fields);
    Value listed(const Value& fields);
    Value offered(const Value& fields);

    mutable std::recursive_mutex lock;
    std::unique_ptr<httplib::Server> server;
    std::thread thread;
    int port = 0, gamePort = 0;
    // What is kept of each account's password.
    Value passwords = Record();
    // Each account's ticket; a new login makes the old one useless.
    std::map<std::string, std::string> tickets;
    std::string packs;
    std::string breaking;
    std::optional<Page> spoilt;
    bool holding = false;
    std::condition_variable_any released;
    std::deque<Request> requests;
};
