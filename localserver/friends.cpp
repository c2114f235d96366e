// Friends: who asks whom, who gives whom a present, and whom nobody wants to hear of. Players of this machine
// meet each other and the cast, who agree after a moment and return what they are given.
#include "localserver/friends.h"

#include "engine/base/random.h"
#include "game/text/texts.h"
#include "localserver/arena_ladder.h"
#include "localserver/sect.h"

#include <algorithm>
#include <cmath>

static constexpr int KNOWN = 121002, TOO_MANY = 121003, NO_MORE_GIFTS = 121004, GIVEN = 121005,
                     TOO_MANY_THERE = 121006, NO_FRIEND = 121007, WITHDRAWN = 121009, ONESELF = 121010;
static constexpr double TILL_ACCEPTED = 6, TILL_RETURNED = 15;
// Of several who are asked at once, each takes so much longer than the one before.
static constexpr double TILL_NEXT = 5;

// --- Who somebody is

static Value playerOf(LocalServer& server, Role& role) {
    const bool isHere = server.isPlayed(role);
    return Record{{"roleKey", role["id"]},
                  {"name", role["name"]},
                  {"avatar", role["avatar"]},
                  {"level", role["level"]},
                  {"combat", role["combat"]},
                  {"viplv", role.vipLevel()},
                  {"realm", 0},
                  {"offlineTime", isHere ? Value(0) : role.own("seen")["at"]},
                  {"online", int{isHere}},
                  {"organize", Sects::all(server).find("agencyKey", role["agencyKey"])["agencyName"].text()},
                  {"sex", role["sex"].integer(1)}};
}

Value personOf(LocalServer& server, const Value& key) {
    // Players of this machine come first, then the others the server knows. An unknown key gives
    // nothing, which callers check to refuse with NOBODY.
    if (Role* role = server.roleWith(key)) return playerOf(server, *role);
    const Value other = LocalServer::other(key);
    if (other.isNothing()) return {};
    // Two of three of the cast are here, and each hour others. Whoever has just answered somebody is, too.
    constexpr double HOUR = 3600000;
    const double hour = std::floor(server.now() / HOUR);
    // In hour 10 the one with key 5 is away, as 10 + 5 is a multiple of 3, and in hour 11 he is
    // here. One who is away left at the start of this hour; an answer given to any role since then
    // makes him present.
    const bool isHere =
        std::fmod(hour + key.number(), 3) != 0 || std::ranges::any_of(server.everybody(), [&](Role* role) {
            return role->own("answered")[key.text()].number() >= hour * HOUR;
        });
    return Record{{"roleKey", key},
                  {"name", other["name"]},
                  {"avatar", other["avatar"]},
                  {"level", other["level"]},
                  {"combat", other["combat"]},
                  {"viplv", other["viplv"]},
                  {"realm", other["realm"]},
                  {"offlineTime", isHere ? 0 : hour * HOUR},
                  {"online", int{isHere}},
                  {"organize", other["sect"]},
                  {"sex", other["sex"]}};
}

void comeToAnswer(LocalServer& server, Role& role, const Value& key) {
    // personOf reads this time for the rest of the hour, so it has to be set before somebody's
    // entry is made or sent.
    role.own("answered").set(key.text(), server.now());
}

Value keyOf(LocalServer& server, const Value& name) {
    // Players here win over the cast, and the cast over the arena's ladder, when names are the
    // same.
    for (Role* role : server.everybody())
        if ((*role)["name"] == name) return (*role)["id"];
    const Value known = LocalServer::cast().find("name", name);
    return (known.isNothing() ? ArenaLadder::playerNamed(name.text()) : known)["key"];
}

// --- The lists of a role: "friends", "applys", "blacklist"

static bool isIn(Role& role, const char* list, const Value& key) {
    return !role.own("21.0")[list].find("roleKey", key).isNothing();
}

static void remove(Role& role, const char* list, const Value& key) {
    // Does nothing if the key isn't in the list, so callers needn't check.
    std::erase_if(role.own("21.0")[list].list(), [&](const Value& one) { return one["roleKey"] == key; });
}

bool hasBlocked(Role& role, const Value& key) {
    return isIn(role, "blacklist", key);
}

static Value lists(LocalServer& server, Role& role) {
    const Value all = role.own("21.0");
    // Friendship takes two.
    std::erase_if(all["friends"].list(), [&](const Value& one) {
        // When the other player's list no longer has this role, the entry goes. The cast keep no
        // lists, so their friendship stands.
        Role* other = server.roleWith(one["roleKey"]);
        return other && !isIn(*other, "friends", role["id"]);
    });
    // The entries were written when they were made; level, power and presence are brought up to
    // date at each look.
    for (const char* list : {"friends", "applys", "blacklist"})
        for (Value one : all[list].items()) one.merge(personOf(server, one["roleKey"]));
    return all;
}

// --- Becoming friends

static bool isFull(Role& role) {
    size_t most = 0;
    // The last pair whose VIP level is reached decides, so the pairs must ascend: of "0:20#3:30",
    // level 4 gets 30. Whoever reaches none has room for nobody.
    const Value limits = splitText(LocalServer::setting("FRIEND_COUNTCONFIG"), '#');
    for (const Value& limit : limits.items())
        if (const Value pair = splitText(limit, ':'); role.vipLevel() >= pair[0].number())
            most = static_cast<size_t>(pair[1].integer());
    return role.own("21.0")["friends"].size() >= most;
}

// Fills one side only; whoever calls it sees to the other. The application and an older entry go
// first, so doing it twice leaves one friend, with fresh data.
static Value befriend(LocalServer& server, Role& role, const Value& key) {
    const Value person = personOf(server, key);
    remove(role, "applys", key);
    remove(role, "friends", key);
    role.own("21.0")["friends"].add(person);
    return person;
}

// One of the cast agrees. Much may have changed since he was asked.
static void accepted(LocalServer& server, Role& role, const Value& by) {
    if (isIn(role, "friends", by) || isFull(role) || hasBlocked(role, by)) return;
    role.push("21.100", befriend(server, role, by));
}

// A player here finds the application in his list and is told at once; one of the cast answers
// through the "friendship" timer. An application that already lies there, or a block by the other,
// ends it silently, so the asker isn't told.
static void apply(LocalServer& server, Role& role, const Value& key, double wait = TILL_ACCEPTED) {
    Role* other = server.roleWith(key);
    if (!other) return role.later(wait, "friendship", key);
    if (isIn(*other, "applys", role["id"]) || hasBlocked(*other, role["id"])) return;
    const Value person = personOf(server, role["id"]);
    other->own("21.0")["applys"].add(person);
    other->push("21.101", person);
}

// By number, by name, or everybody who was recommended last.
static Value applyFor(LocalServer& server, Role& role, const Value& fields) {
    const Value name = fields["toName"];
    if (!fields["toRoleKey"].isYes() && name.text().empty()) {
        if (isFull(role)) throw Refusal{TOO_MANY};
        double wait = TILL_ACCEPTED;
        // The cast answer one after another, at 6, 11, 16 and so on; a stranger who plays here
        // uses up a turn as well, though he is told at once.
        for (const Value& key : role.own("recommended")["keys"].items())
            if (!isIn(role, "friends", key) && !hasBlocked(role, key))
                apply(server, role, key, std::exchange(wait, wait + TILL_NEXT));
        return Record();
    }
    const Value key = fields["toRoleKey"].isYes() ? fields["toRoleKey"] : keyOf(server, name);
    if (personOf(server, key).isNothing()) throw Refusal{NOBODY};
    if (key == role["id"]) throw Refusal{ONESELF};
    if (isIn(role, "friends", key)) throw Refusal{KNOWN};
    if (hasBlocked(role, key)) throw Refusal{BLOCKED};
    if (isFull(role)) throw Refusal{TOO_MANY};
    apply(server, role, key);
    return Record();
}

// Both become friends, or neither. Whoever decides the same once more has only missed the answer.
static Value decide(LocalServer& server, Role& role, const Value& fields) {
    const Value key = fields["applyKey"];
    if (!fields["accept"].isYes()) {
        remove(role, "applys", key);
        return Record{{"friends", List()}};
    }
    // Befriending again replaces the entry and sends it once more, without touching the other
    // side.
    if (isIn(role, "friends", key)) return Record{{"friends", List{befriend(server, role, key)}}};
    if (!isIn(role, "applys", key)) throw Refusal{WITHDRAWN};
    if (isFull(role)) throw Refusal{TOO_MANY};
    if (Role* other = server.roleWith(key)) {
        // Both lists are checked before either changes; otherwise one could be a friend of
        // somebody who isn't his.
        if (isFull(*other)) throw Refusal{TOO_MANY_THERE};
        other->push("21.100", befriend(server, *other, role["id"]));
    }
    return Record{{"friends", List{befriend(server, role, key)}}};
}

// Neither is the other's friend any more.
static void part(LocalServer& server, Role& role, const Value& key) {
    remove(role, "friends", key);
    if (Role* other = server.roleWith(key)) remove(*other, "friends", role["id"]);
}

// What each has asked of the other is forgotten, too.
static Value block(LocalServer& server, Role& role, const Value& fields) {
    const Value key = fields["oppositeKey"], person = personOf(server, key);
    if (person.isNothing()) throw Refusal{NOBODY};
    part(server, role, key);
    remove(role, "applys", key);
    if (Role* other = server.roleWith(key)) remove(*other, "applys", role["id"]);
    // The person may be in the list already when the request comes again; one entry is enough.
    if (!hasBlocked(role, key)) role.own("21.0")["blacklist"].add(person);
    return Record();
}

static Value recommend(LocalServer& server, Role& role) {
    constexpr size_t A_BATCH = 6;
    std::vector<Value> strangers;
    auto consider = [&](const Value& key) {
        if (key == role["id"] || isIn(role, "friends", key) || hasBlocked(role, key)) return;
        // Inserting each at a random place shuffles them all, so cutting to six afterwards favours
        // neither players nor cast. The upper bound is the size itself, as the end is a place,
        // too.
        strangers.insert(strangers.begin() + randomWhole(0, static_cast<int>(strangers.size())), key);
    };
    for (Role* other : server.everybody()) consider((*other)["id"]);
    for (const Value& other : LocalServer::cast().items()) consider(other["key"]);
    if (strangers.size() > A_BATCH) strangers.resize(A_BATCH);

    Value keys = List(), persons = List();
    for (const Value& key : strangers) {
        keys.add(key);
        persons.add(personOf(server, key));
    }
    // applyFor asks these when it gets neither key nor name.
    role.own("recommended").set("keys", keys);
    return Record{{"recommends", persons}};
}

// --- Presents. How many went to whom, and came from whom, are texts: "number:count".

// "1:5:2#25#1": what a present is, how many somebody gives a day, and how many one friend gets.
static Value giftRules() {
    return splitText(LocalServer::setting("FRIEND_HANDSEL_CONFIG"), '#');
}

static int countFor(Role& role, const char* list, const Value& key) {
    for (const Value& count : role.own("21.0")[list].items())
        if (const Value pair = splitText(count, ':'); pair[0] == key) return pair[1].integer();
    return 0;
}

static void countOne(Role& role, const char* list, const Value& key) {
    // The text "7:1" is replaced by "7:2". Without one, the count is 0, "7:0" isn't found, and
    // "7:1" is added.
    const int count = countFor(role, list, key);
    Value counts = role.own("21.0")[list];
    std::erase(counts.list(), Value(key.text() + ":" + std::to_string(count)));
    counts.add(key.text() + ":" + std::to_string(count + 1));
}

static void receive(LocalServer& server, Role& role, const Value& from) {
    constexpr size_t REMEMBERED = 50;
    const Value gift = Record{{"handselKey", from},
                              {"fromName", personOf(server, from)["name"]},
                              {"something", giftRules()[0]},
                              {"handselTime", server.now()}};
    Value diary = role.own("21.0")["handsels"];
    diary.add(gift);
    // The oldest goes first, so the diary holds the last 50.
    if (diary.size() > REMEMBERED) diary.removeItem(0);
    countOne(role, "becounts", from);
    role.give(gift["something"]);
    role.push("21.102", gift);
}

static Value present(LocalServer& server, Role& role, const Value& fields) {
    const Value key = fields["friendKey"], rules = giftRules();
    if (!isIn(role, "friends", key)) throw Refusal{NO_FRIEND};
    if (countFor(role, "counts", key) >= rules[2].integer()) throw Refusal{GIVEN};
    // "counts" has one text for each friend, so its size tells how many friends were given
    // something today.
    if (role.own("21.0")["counts"].size() >= static_cast<size_t>(rules[1].integer()))
        throw Refusal{NO_MORE_GIFTS};
    countOne(role, "counts", key);
    // A player gets it at once and decides himself about returning it. One of the cast returns it
    // later, and only if nothing has come from him yet today.
    if (Role* other = server.roleWith(key))
        receive(server, *other, role["id"]);
    else if (countFor(role, "becounts", key) == 0)
        role.later(TILL_RETURNED, "present", key);
    return Record();
}

void serveFriends(LocalServer& server) {
    auto on = [&server](const char* service, auto handler) {
        // The handler is copied into the service, because "on" itself is gone when serveFriends
        // returns; the server is held by reference and must outlive its services.
        server.on(service, [&server, handler](Role& role, const Value& fields) -> Value {
            return handler(server, role, fields);
        });
    };
    server.on("21.0", [&server](Role& role, const Value&) { return lists(server, role); });
    on("21.1", applyFor);
    on("21.2", decide);
    server.on("21.3", [&server](Role& role, const Value&) { return recommend(server, role); });
    on("21.4", present);
    server.on("21.5", [&server](Role& role, const Value& fields) {
        part(server, role, fields["friendKey"]);
        return Record();
    });
    on("21.6", block);
    server.on("21.7", [](Role& role, const Value& fields) {
        remove(role, "blacklist", fields["oppositeKey"]);
        return Record();
    });
    server.onTime("friendship", [&server](Role& role, const Value& by) {
        // Before accepted, so that the entry it sends already shows him as present.
        comeToAnswer(server, role, by);
        accepted(server, role, by);
    });
    server.onTime("present", [&server](Role& role, const Value& from) {
        comeToAnswer(server, role, from);
        // The friendship may have ended while the present was on its way.
        if (isIn(role, "friends", from)) receive(server, role, from);
    });
    // Both directions start at zero; friends, applications, the blacklist and the diary stay.
    server.onNewDay([](Role& role) {
        for (const char* counts : {"counts", "becounts"}) role.own("21.0").set(counts, List());
    });
    server.onSecond([&server](Role& role) {
        constexpr double MINUTE = 60000;
        // Rounded down to the minute, 125000 to 120000, so the stored time changes once a minute
        // though it is set each second.
        role.own("seen").set("at", std::floor(server.now() / MINUTE) * MINUTE);
    });
}
