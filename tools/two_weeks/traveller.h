#pragma once

#include "tests/support/other_player.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// Somebody who plays from day to day with a role of his own: he spends what he has on what makes him
// stronger, and goes on where he can win.
class Traveller {
public:
    // Who follows what is lit never fights a beaten point again, unless a chapter of the story wants a higher
    // level: then the game leads him there.
    explicit Traveller(LocalServer& server, bool followsLights = false)
        : server(server), line(server, "云游"), followsLights(followsLights) {}

    // Until he has nothing left to do, or for so many seconds. Who has little time buys no coins or stamina.
    void visit(double seconds = ALL_DAY);

    Role& role() { return line.role(); }
    // Since the last call: what has opened, what was lacked most, and the fight with the most to see.
    std::string news();
    std::string lacks();
    Value longestFight();

private:
    static constexpr double ALL_DAY = 24 * 60 * 60;

    // Whether a request succeeded. He has no time for more when the visit is over.
    bool ask(const std::string& service, const Value& fields = {});
    bool wins(const std::string& service, const Value& fields = {}) { return ask(service, fields) && hasWon; }
    // The same for something that has a price: what there is too little of is remembered.
    bool buy(const Value& cost, const std::string& service, const Value& fields);
    // Diamonds for coins or stamina.
    void exchange(int resource, double upTo);
    bool isOpen(int module);
    double level() { return role()["level"].number(); }
    double stamina();
    // The next point there that he hasn't won.
    int nextElite();
    int nextHero();
    std::vector<Value> partners();
    std::vector<Value> team();

    void takeGifts();
    void growStronger();
    void placeTeam();
    bool make(int item, double count);
    void giveElixirs(const Value& partner);
    void raiseRealm(const Value& partner);
    void train(const Value& partner);
    void feed(const Value& partner);
    bool storyWantsLevel();
    void readStory();
    void goOn();
    void challengeMasters();
    void lookAround();
    void search();

    LocalServer& server;
    OtherPlayer line;
    const bool followsLights;
    Value lastReport, longest;
    size_t mostBlows = 0;
    bool hasWon = false;
    double secondsLeft = 0;
    bool isBusy = false;
    // Things that nobody can make, only find.
    std::set<int> wanted;
    std::map<std::string, int> lacked;
    std::set<std::string> known;
};
