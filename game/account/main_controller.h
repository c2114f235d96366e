#pragma once

#include "game/link/model.h"

// Brings the game server's news to the rooms: hands every push to those that asked for it, and has all rooms
// ask for their data when the player enters the game, when a new day begins and when a module opens. There is
// one for each session, from the first connection on.
class MainController : public Model {
public:
    MainController();

    // Sends the rooms' first requests, the list of partners last. As the link answers one after the other,
    // its answer means that all are answered: `cached` follows it.
    void cacheBaseData(std::function<void()> cached);
    // Sends those that wait for one of these modules: it has opened, or the player has found another sect.
    void askForModules(const Value& modules);
    // Has every room work out anew whether something waits for the player.
    void checkRedTipsFromcacheBaseData();

private:
    // Without an answer the room would stay empty: the request goes out once more then.
    void request(const std::function<void()>& data, bool isSecondTry = false);
};

// What is asked for last when the player enters the game. The partners offer it.
struct LastRequest {
    std::function<void(std::function<void()> answered)> ask;
};
