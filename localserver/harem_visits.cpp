// Visits between homes: the players of this machine call on each other and on the cast, and the cast calls
// now and then.
#include "localserver/harem_parts.h"

#include "engine/base/random.h"
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "localserver/arena_places.h"
#include "localserver/battle.h"

#include <algorithm>

namespace {

constexpr int WITHOUT_FIGHT = 1, WON = 2, LOST = 3;
// Why a visit can't be: see table 100.
constexpr int IS_BACK = 111002, HAD_EVENING = 110004, LIST_RESTS = 110005, IS_OUT = 110006;
// OFFERED is how many homes a role's list aims for. REMEMBERED bounds the owner's list of
// absences, from which inviteAway drops the oldest once a 21st is added.
constexpr size_t OFFERED = 2, REMEMBERED = 20;
// Moments here are in milliseconds, so durations from the setting, which are in minutes, are
// multiplied by this. TimeUtil takes seconds, hence the divisions by 1000 further down.
constexpr double MINUTE = 60000;

// --- Whose home it is

Value playerWith(LocalServer& server, const Value& key) {
    // A key that belongs to no role of this machine is looked up among the others, so callers can
    // treat both kinds of player alike.
    Role* role = server.roleWith(key);
    return role ? ArenaPlaces::asHolder(*role) : LocalServer::other(key);
}

// When somebody who left at that moment goes home.
double endOf(const Value& complyTime) {
    // The seventh field is the length of a stay in minutes: with 120 there, a stay ends 7200000
    // after it began. The guest's list, the owner's list and the rescue all use this sum, so they
    // agree on when a visit is over.
    return complyTime.number() + visitConfig(7).number() * MINUTE;
}

bool isAtHome(LocalServer& server, Role& role, const Value& girl) {
    constexpr int UNLOCKED = 1;
    // An absence keeps her away until it is rescued or runs out. At the very moment of its end she
    // counts as home, which matches the "<=" by which all() and bringBack() treat a visit as over.
    return girl["unlockStatus"] == UNLOCKED &&
           std::ranges::none_of(role.own("10.0")["secretlies"].items(), [&](const Value& absence) {
               return absence["fatherKey"] == girl["beautyKey"] && !absence["rescueTime"].isYes() &&
                      endOf(absence["complyTime"]) > server.now();
           });
}

std::vector<Value> girlsAtHome(LocalServer& server, Role& role) {
    std::vector<Value> girls;
    // A role whose module isn't open yet yields nobody, so neither other players nor the cast can
    // call on him.
    if (std::ranges::count(role["openSystems"].items(), MODULE_CATPURE))
        std::ranges::copy_if(role.own("10.0")["beautys"].items(), std::back_inserter(girls),
                             [&](const Value& girl) { return isAtHome(server, role, girl); });
    return girls;
}

Value anyOf(const std::vector<Value>& some) {
    // Without this check an empty list would ask for a random index between 0 and -1. Callers
    // recognise the empty case by isNothing().
    return some.empty() ? Value()
                        : some[static_cast<size_t>(randomWhole(0, static_cast<int>(some.size()) - 1))];
}

// --- Who can be challenged

bool isEqual(Role& role, const Value& player) {
    // A role of level 20 meets players up to level 28. There is no lower bound, so much weaker
    // ones qualify too.
    constexpr int FURTHER = 8;
    return player["level"].number() <= role["level"].number() + FURTHER;
}

// `number` is the one by which others know her, and comes back in a challenge; `girl` is her key
// in the table, from which the awards are read. "enemys" counts the remembered absences that this
// player caused, rescued ones included.
Value rivalOf(Role& role, const Value& player, double number, const Value& girl) {
    const auto visits = role.own("10.0")["secretlies"].items();
    return Record{{"playerKey", player["key"]},
                  {"playerName", player["name"]},
                  {"playerCombat", player["combat"]},
                  {"playerLevel", player["level"]},
                  {"beautyKey", number},
                  {"fatherKey", girl},
                  {"enemys", std::ranges::count_if(visits, [&](const Value& visit) {
                       return visit["complyKey"] == player["key"];
                   })}};
}

// Another player of this machine, if one has a companion at home, and the next of the cast: no stronger than
// those who dare it.
void offerRivals(LocalServer& server, Role& role) {
    // All companions at home of all suitable players compete for one place, so a player with more
    // of them at home is more likely to be drawn. The cast fills what is left.
    Value state = role.own("harem"), objects = List();
    std::vector<Value> here;
    for (Role* player : server.everybody())
        if (player != &role && isEqual(role, ArenaPlaces::asHolder(*player)))
            for (const Value& girl : girlsAtHome(server, *player))
                here.push_back(rivalOf(role, ArenaPlaces::asHolder(*player), companionNumber(*player, girl),
                                       girl["beautyKey"]));
    if (!here.empty()) objects.add(anyOf(here));

    const Value players = LocalServer::cast();
    const auto girls = LocalServer::table(DIC_HAREM).fields();
    int next = state["nextRival"].integer();
    // One round through the cast at most: if too few of them suit the role, the list stays short
    // instead of the loop running on. `next` moves past unsuitable ones as well.
    for (size_t tried = 0; objects.size() < OFFERED && tried < players.size(); tried++, next++) {
        const Value player = players[next % static_cast<int>(players.size())];
        if (isEqual(role, player))
            objects.add(rivalOf(role, player, 61000 + 2 * next + (objects.empty() ? 1 : 0),
                                girls[static_cast<size_t>(next) % girls.size()].value["id"]));
    }
    // Kept without wrapping, since only the indices take the remainder. The numbers of the cast's
    // companions therefore keep growing: with `next` at 4 and an empty list the first is 61009,
    // then 61010 for 5. The odd one is guarded and the even one isn't, see guardsOf.
    state.set("nextRival", next);
    role.own("10.14").set("objects", objects);
}

// Each change of the list takes ten minutes; after half an hour of them it is closed for a while.
Value coolTime(LocalServer& server, Role& role) {
    const double left = std::max(0., role.own("harem")["coolEnd"].number() - server.now());
    // With ten minutes a change and a limit of thirty, three quick changes leave 30, which isn't
    // more than the limit, so a fourth is allowed. That leaves 40 and closes the list until ten
    // minutes have passed.
    return Record{{"coolTime", left}, {"cooling", left > visitConfig(4).number() * MINUTE ? 1 : 0}};
}

// Now and then one of the cast calls.
void awaitVisit(Role& role) {
    constexpr int SOONEST = 2 * 3600, LATEST = 5 * 3600;
    role.later(randomWhole(SOONEST, LATEST), "visit");
}

Value all(LocalServer& server, Role& role) {
    Value answer = role.own("10.14"), state = role.own("harem");
    // The first look at the list starts the chain of the cast's calls, and visited() renews it
    // each time. Without the flag every look would start another chain beside it.
    if (!state["isVisited"].isYes()) awaitVisit(role);
    state.set("isVisited", 1);
    if (answer["objects"].empty()) offerRivals(server, role);
    // Guests whose time is up leave when the list is read; no timer does it.
    std::erase_if(answer["secretlies"].list(),
                  [&](const Value& guest) { return endOf(guest["complyTime"]) <= server.now(); });
    // The remaining time is worked out anew for each answer, since the stored record would still
    // hold the one from the last look.
    answer.merge(coolTime(server, role));
    return answer;
}

Value changeRivals(LocalServer& server, Role& role) {
    if (coolTime(server, role)["cooling"].isYes()) throw Refusal{LIST_RESTS};
    offerRivals(server, role);
    Value state = role.own("harem");
    // The rest is added to what remains of the earlier one, or to the present if that is already
    // over. This is how quick changes pile up to the limit in coolTime.
    state.set("coolEnd",
              std::max(server.now(), state["coolEnd"].number()) + visitConfig(3).number() * MINUTE);
    Value answer = coolTime(server, role);
    answer.set("objects", role.own("10.14")["objects"]);
    return answer;
}

// --- Visits

LineUp teamOf(const Value& player) {
    return partnersInLineUp(player["partners"], player["name"].text(), player["avatar"].integer());
}

// Those who keep a companion of a player company; the cast's team stands in every second home.
LineUp guardsOf(const Host& host, const Value& number, const Value& player) {
    // An empty line-up means that nobody stands guard, and both callers then skip the fight. For a
    // companion of the cast the parity set in offerRivals decides; for a role's own the number
    // isn't looked at.
    if (!host.role) return number.integer() % 2 == 1 ? teamOf(player) : LineUp();
    Value guards = List();
    for (const Value& guard : host.girl["formations"].items()) {
        // An entry is "partner:position", so "12:3" puts partner 12 on place 3. The position is
        // set on a copy, because the partner's own record holds his place in the ordinary team.
        const Value fields = splitText(guard, ':');
        Value partner = host.role->partner(fields[0]).copy();
        partner.set("position", fields[1]);
        guards.add(partner);
    }
    return partnersInLineUp(guards, player["name"].text(), player["avatar"].integer());
}

// The role stands on the left, so a win is his. The report is sent after either outcome, the award
// given only after a win.
bool fight(Role& role, const LineUp& others, const std::string& award) {
    const FightOutcome outcome = fightOut({.cause = FIGHT_REASON_HOUGONGDUOAI,
                                           .left = teamOf(ArenaPlaces::asHolder(role)),
                                           .right = others,
                                           .award = award});
    if (outcome.isWon) role.give(award, 1, AFTER_FIGHT);
    role.push("9.100", outcome.report);
    return outcome.isWon;
}

// What the owner reads about a companion whom somebody has invited.
void inviteAway(LocalServer& server, Role& role, const Value& girl, const Value& visitor, double ago = 0) {
    Value visits = role.own("10.0")["secretlies"];
    // "fatherKey" is whose absence it is, "complyKey" who invited her. A "rescueTime" of 0 marks
    // her as not yet brought back, and `ago` sets the beginning of the stay into the past.
    visits.add(Record{{"secretlyKey", numberToString(role.newKey())},
                      {"fatherKey", girl["beautyKey"]},
                      {"complyKey", visitor["key"]},
                      {"complyName", visitor["name"]},
                      {"enemyKey", role["id"]},
                      {"complyTime", server.now() - ago},
                      {"rescueTime", 0},
                      {"makeloveTime", 0},
                      {"markTime", 0},
                      {"markType", 0}});
    if (visits.size() > REMEMBERED) visits.removeItem(0);
}

Value challenge(LocalServer& server, Role& role, const Value& beautyKey) {
    const Value rival = role.own("10.14")["objects"].find("beautyKey", beautyKey);
    const Host host = hostOf(server, beautyKey);
    // She may have left, or been invited by somebody else, since the list was made. The list is
    // renewed before the refusal, so that the stale offer is gone from it.
    if (rival.isNothing() || (host.role && !isAtHome(server, *host.role, host.girl))) {
        offerRivals(server, role);
        throw Refusal{IS_OUT};
    }
    // Paid after the check but before the fight, so a lost fight costs as much as a won one.
    role.pay(visitConfig(5));
    const std::string award = LocalServer::row(DIC_HAREM, rival["fatherKey"])["secretlys"].text();
    const LineUp guards = guardsOf(host, beautyKey, playerWith(server, rival["playerKey"]));
    // Stays so if nobody guards her; the award is then given here, whereas fight() gives it
    // itself.
    int result = WITHOUT_FIGHT;
    if (!guards.fighters.empty())
        result = fight(role, guards, award) ? WON : LOST;
    else
        showLater(role, role.give(award));
    // After a defeat the list stays as it was, and the same home can be tried again.
    if (result != LOST) {
        // The guest is kept under the number by which others know her. spendEvening finds her by
        // it, and bringBack removes her by it when her owner wins her back.
        role.own("10.14")["secretlies"].add(Record{{"secretlyKey", numberToString(role.newKey())},
                                                   {"beautyKey", beautyKey},
                                                   {"fatherKey", rival["fatherKey"]},
                                                   {"enemyKey", rival["playerKey"]},
                                                   {"enemyName", rival["playerName"]},
                                                   {"enemyLevel", rival["playerLevel"]},
                                                   {"complyTime", server.now()},
                                                   {"makeloveTime", 0}});
        // A role's companion is recorded on both sides: as a guest with the visitor and as an
        // absence with the owner. The cast keeps no such list.
        if (host.role) inviteAway(server, *host.role, host.girl, ArenaPlaces::asHolder(role));
        offerRivals(server, role);
    }
    return Record{
        {"secretlyResult", result}, {"complyTime", server.now()}, {"objects", role.own("10.14")["objects"]}};
}

// Twice as much in the hours that are meant for visits.
Value spendEvening(LocalServer& server, Role& role, const Value& beautyKey) {
    Value guest = role.own("10.14")["secretlies"].find("beautyKey", beautyKey);
    const double now = server.now();
    if (guest.isNothing()) throw Refusal{IS_BACK};
    // An evening after hour 0 of today has used up the day. A new guest has 0 there and passes.
    if (guest["makeloveTime"].number() > TimeUtil::getSecTime(0, now / 1000)) throw Refusal{HAD_EVENING};
    double stamina = staminaOf(1);
    // The field holds hours such as "12-14:18-20", both ends included. At 13 o'clock the 10 of
    // level 1 become 20, and the answer reads "1:5:20".
    for (const Value& window : splitText(visitConfig(11), ':').items())
        if (const Value hours = splitText(window, '-');
            now >= TimeUtil::getSecTime(hours[0].integer(), now / 1000) &&
            now <= TimeUtil::getSecTime(hours[1].integer(), now / 1000))
            stamina *= 2;
    guest.set("makeloveTime", now);
    role.change(RESOURCE_TI_LI, stamina);
    return Record{{"makeloveTime", now}, {"loveSomething", "1:5:" + numberToString(stamina)}};
}

Value bringBack(LocalServer& server, Role& role, const Value& key) {
    Value absence = role.own("10.0")["secretlies"].find("secretlyKey", key);
    // Three cases get the same refusal: no such absence, one already rescued, and one that ended
    // by itself.
    if (absence.isNothing() || absence["rescueTime"].isYes() || endOf(absence["complyTime"]) <= server.now())
        throw Refusal{IS_BACK};
    const Value girl = role.own("10.0")["beautys"].find("beautyKey", absence["fatherKey"]);
    const std::string award = LocalServer::row(DIC_HAREM, absence["fatherKey"])["rescues"].text();
    // A defeat changes nothing in the absence, so he can try again while it lasts.
    if (!fight(role, teamOf(playerWith(server, absence["complyKey"])), award))
        return Record{{"rescueTime", 0}};
    absence.set("rescueTime", server.now());
    // The visitor loses his guest too if he is a role of this machine; otherwise an evening with
    // her would still be open to him.
    if (Role* other = server.roleWith(absence["complyKey"]))
        std::erase_if(other->own("10.14")["secretlies"].list(),
                      [&](const Value& guest) { return guest["beautyKey"] == companionNumber(role, girl); });
    return Record{{"rescueTime", server.now()}};
}

// --- The cast's own visits

// Somebody as strong as the role signs the book, and invites the companion along unless her guards prevail.
void visited(LocalServer& server, Role& role) {
    // Comes first, because the return below would otherwise end the chain of calls for good.
    awaitVisit(role);
    std::vector<Value> visitors;
    std::ranges::copy_if(LocalServer::cast().items(), std::back_inserter(visitors),
                         [&](const Value& player) { return isEqual(role, player); });
    const Value girl = anyOf(girlsAtHome(server, role)), visitor = anyOf(visitors);
    if (girl.isNothing() || visitor.isNothing()) return;
    // The mark stays even if the guards win the fight that follows.
    addMark(server, role, girl["id"], 1, visitor["name"]);
    const LineUp guards = guardsOf({&role, girl}, {}, ArenaPlaces::asHolder(role));
    // The visitor stands on the left here, so a win is his and the companion goes with him.
    if (guards.fighters.empty() ||
        fightOut({.cause = FIGHT_REASON_HOUGONGDUOAI, .left = teamOf(visitor), .right = guards}).isWon)
        inviteAway(server, role, girl, visitor);
}

} // namespace

Value visitConfig(int place) {
    // Fields are counted from 1 in the calls and from 0 in the list: place 7 reads index 6.
    return splitText(LocalServer::setting("BEAUTY_SEIZE_CONFIG"), '|')[place - 1];
}

// As the list of levels says.
double staminaOf(const Value& level) {
    // Level 1 gives 10, level 3 gives 20.
    return 5 + 5 * level.number();
}

void beginVisits(LocalServer& server, Role& role) {
    const Value visitor = LocalServer::cast()[13], friendly = LocalServer::cast()[11];
    const Value girls = role.own("10.0")["beautys"], host = girls[0];
    Value away;
    // The last unlocked companion is the one who is away. At least one must be unlocked, or there
    // is nobody to invite.
    for (const Value& girl : girls.items())
        if (girl["unlockStatus"] == 1) away = girl;
    inviteAway(server, role, away, visitor, 3 * MINUTE);
    addMark(server, role, host["id"], 1, friendly["name"]);
    addMark(server, role, host["id"], 3, visitor["name"]);
}

void serveVisits(LocalServer& server) {
    server.on("10.14", [&server](Role& role, const Value&) { return all(server, role); });
    server.on("10.8", [&server](Role& role, const Value&) { return changeRivals(server, role); });
    server.on("10.9", [&server](Role& role, const Value& fields) {
        return challenge(server, role, fields["beautyKey"]);
    });
    server.on("10.10", [&server](Role& role, const Value& fields) {
        return spendEvening(server, role, fields["beautyKey"]);
    });
    server.on("10.12", [&server](Role& role, const Value& fields) {
        return bringBack(server, role, fields["secretlyKey"]);
    });
    server.on("10.17", [&server](Role& role, const Value&) {
        // Ending the rest costs something while the list is closed; a shorter rest is cleared
        // without payment.
        if (coolTime(server, role)["cooling"].isYes()) role.pay(visitConfig(6));
        role.own("harem").set("coolEnd", 0);
        return coolTime(server, role);
    });
    server.onTime("visit", [&server](Role& role, const Value&) { visited(server, role); });
}
