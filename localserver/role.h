#pragma once

#include "engine/base/value.h"
#include "game/activities/counted.h"

#include <map>
#include <string>
#include <string_view>

class LocalServer;

// Result codes of answers (table 100). A handler refuses with `throw Refusal{WRONG}`, before it has changed
// anything; the client shows what the code says.
constexpr int DONE = 1, WRONG = 2, FAILED = 3, TOO_LITTLE = 100;
// Of awards: the player has had them, or hasn't earned them yet.
constexpr int HAD_ALREADY = 120002, TOO_EARLY = 120003;
// Of what is allowed so many times a day.
constexpr int NO_FIGHTS_LEFT = 108002, NO_RESETS_LEFT = 108010;
struct Refusal {
    int code = FAILED;
};

// Why something comes, as pushes tell the client. It decides when a new level is celebrated: at once, after
// the fight that brought it, or when the window with the result closes.
constexpr int AT_ONCE = 1001, AFTER_RESULT = 1013, AFTER_FIGHT = 1014, BY_ITSELF = 1031;

// How many the player asks for in a request: a whole number, and one where it says nothing. Anything else is
// refused.
double countOf(const Value& field);

using namespace counted;

// What a player on this machine owns and has done, and how it changes. Every operation tells the client by
// the pushes that belong to it. All of it lies in one record, by the services that answer it, and is saved.
class Role {
public:
    Role(LocalServer& server, std::string account, Value record);
    Role(const Role&) = delete;

    // A field of the answer to 2.2: role["level"], role["storyIndex"].
    Value operator[](std::string_view field) { return own("2.2")[field]; }
    void set(std::string_view field, const Value& value) { own("2.2").set(field, value); }

    // What a service answers this role, to be changed in place: role.own("3.4")["inboxs"]. It begins as the
    // room's file says. A name that is no service is a place for what no answer holds: role.own("mail").
    Value own(std::string_view service);

    // --- Amounts. What is taken must be there: see pay().

    double amount(int resource);
    void change(int resource, double by, int cause = AT_ONCE);
    double itemCount(int item) { return itemCounts()[item]; }
    void changeItem(int item, double by);

    // Gives what an award text names, so many times, each with its own luck, and returns what came: a text
    // without alternatives (exactly one of "2:7102:24:2000$2:7102:25:2000" comes, by their weights) and
    // chances ("2:1108:1:6500" comes in 65 of 100 cases), and with shards for partners already owned. Knows
    // resources, experience of the team and of the partners in the line-up, recharges, items, partners, arts
    // and divine equipment.
    std::string give(const Value& awards, double times = 1, int cause = AT_ONCE);
    // Opens the window of things obtained: role.show(role.give(awards)).
    void show(const Value& awards);
    // Takes a cost, written like an award. Refuses the request when too little is held, and takes nothing
    // then.
    void pay(const Value& cost, double times = 1);
    bool canPay(const Value& cost, double times = 1) { return lacking(cost, times).isNothing(); }

    // Sends a letter, which reaches the player at once if he is there. What it brings is an award text.
    // Without a sender it comes from the system.
    void sendLetter(std::string_view title, std::string_view content, const Value& attach = {},
                    const Value& from = {});

    // What was paid or won belongs to the player until he has it: a room owes him those awards, and none any
    // more when he has had them. What is still owed when he starts the program anew comes in one letter; so
    // does what rooms owe him for the day that ends (onNewDay).
    void owe(std::string_view what, const Value& awards) { own("owed").set(what, awards); }

    // --- Partners, by their own id or that of their table row

    // The record of the answer to 2.4, or nothing.
    Value partner(const Value& id);
    // Gives a partner new values. Its attributes, gear and strength follow.
    void partnerChanged(const Value& id, const Value& fields = {});
    // Works all of them out anew, after something that strengthens several, or the line-up, has changed.
    void refreshPartners();
    // Experience makes levels, as far as the team's level allows.
    void partnerLearns(const Value& id, double experience);

    // --- How far the role has come

    void gainExperience(double experience, int cause = AT_ONCE);
    void gainVip(double experience);
    int vipLevel() { return own("1.1")["vipLv"].integer(); }
    // Refuses the request when the VIP level is lower.
    void needVip(const Value& level);
    // How often a day the VIP level allows something, by the types of table 99.
    int vipNum(int type);
    // The player has paid for that many diamonds.
    void recharge(double diamonds);
    // Opens the modules whose conditions are met: after a change of "storyIndex".
    void openModules();
    // A chapter of the story asks for as much stamina as for levels. Who has come to it, by a level or by the
    // end of the last one, is rested enough to go on.
    void restForStory(int cause = AT_ONCE);

    // --- What the player did, by the kinds of the tables that ask for it (tasks 49, activities 80, heads 50)
    // and their "someKey"

    // Requests that succeed, purchases of resources and recharges count by themselves, ten at once as ten.
    void count(int kind, const Value& key = 0, double by = 1);
    // Where it doesn't add up, like a rank.
    void reach(int kind, const Value& key, double value);
    double counted(int kind, const Value& key = 0);
    double countedToday(int kind, const Value& key = 0);

    // --- Time

    // LocalServer::onTime(what) happens after so many seconds, also when the server is off meanwhile.
    void later(double seconds, const std::string& what, const Value& about = {});

    // A number that this role has not seen yet, for things that need one.
    double newKey();
    void push(const std::string& service, const Value& record);

    const std::string account;
    // Everything, as it is saved.
    Value record;

private:
    friend class LocalServer;
    // Fills what the record of a new role leaves out.
    void begin(const Value& given);
    void refill();
    Value untilRefilled();
    void sendOwed();
    std::string giveOne(const Value& award, double count, int cause);
    Value lacking(const Value& cost, double times);
    std::map<int, double> itemCounts();
    void addPartner(const Value& base, int cause);
    // Works out what follows from a partner's values and from the bag, and pushes what is new.
    void refresh(Value partner, const Value& before, std::map<int, double>& bag);

    LocalServer& server;
};
