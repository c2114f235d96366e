// The arena: each role climbs a ladder of its own, where the others stand still until somebody beats them.
#include "engine/base/random.h"
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/arena_ladder.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace {

constexpr size_t MATCHES = 5;
// What the texts of table 38 say of a fight: by whom it was begun and how it ended.
constexpr int WON_AND_ROSE = 2031, LOST_AT_HOME = 2032, WON = 2033, LOST = 2035, HELD_AT_HOME = 2036;

// What the arena's parameter says in that place, from 1: the second pause is between two lists of opponents.
Value config(int place) {
    return splitText(LocalServer::setting("CONTEST_CONFIG_STRING"), '#')[place - 1];
}
constexpr int PRICE = 3, FIGHT_PAUSE = 4, LIST_PAUSE = 5, PRICE_OF_PAUSE = 7;

Value textOf(int id) {
    return LocalServer::row(DIC_ARENA_DATA, id)["content"];
}

// --- The ladder as this role has changed it

// Who stands there now, by the rank that he held at first.
int homeOf(Role& role, int rank) {
    return role.own("arenaMoves")[std::to_string(rank)].integer(rank);
}
const Value& holderOf(Role& role, int rank) {
    return ArenaLadder::holder(homeOf(role, rank));
}

int rankOf(Role& role) {
    return role.own("12.0")["location"].integer();
}

// Whoever stood there takes the role's old rank; nobody does, when it had none.
void moveTo(Role& role, int rank) {
    Value moves = role.own("arenaMoves");
    const int before = rankOf(role), other = homeOf(role, rank);
    moves.set(std::to_string(rank), {});
    if (before) moves.set(std::to_string(before), other == before ? Value() : Value(other));
    role.own("12.0").set("location", rank);
}

// Four who stand higher, each a step further up, and one whom the role has left behind; where the ladder
// ends, others in their place.
void findMatches(Role& role) {
    const int last = ArenaLadder::last(), own = rankOf(role), from = own ? own : last + 1,
              step = std::max(1, from / 12);
    std::set<int, std::greater<>> ranks;
    for (int steps : {1, 2, 3, 4, -3, 5, -1, -2, -4, -5}) {
        const int first = from - steps * step + (steps < 0 ? 1 - step : 0), end = first + step - 1;
        if (ranks.size() < MATCHES && first >= 1 && end <= last)
            ranks.insert(ArenaLadder::pickBetween(first, end));
    }
    Value matches = List();
    for (int rank : ranks) matches.add(ArenaLadder::asOpponent(holderOf(role, rank), rank));
    role.own("12.0").set("matchs", matches);
}

// --- How often, and when

int freeFights(Role& role) {
    constexpr int ARENA_FIGHTS = 2;
    return std::max(0, role.vipNum(ARENA_FIGHTS) - role.own("arenaToday")["fights"].integer());
}

double left(LocalServer& server, Role& role, const char* pause) {
    return std::max(0., role.own("arenaToday")[pause].number() - server.now());
}

// What the answers of this room have in common.
Value stateOf(LocalServer& server, Role& role) {
    Value entry = role.own("12.0");
    if (entry["matchs"].empty()) findMatches(role);
    const double cooling = left(server, role, "listPause");
    entry.merge(Record{{"lastFights", freeFights(role)},
                       {"lastFightTime", left(server, role, "fightPause")},
                       {"coolTime", cooling},
                       {"cooling", cooling > 0 ? 1 : 0}});
    return entry;
}

Value changeMatches(LocalServer& server, Role& role) {
    if (left(server, role, "listPause") > 0) throw Refusal{WRONG};
    findMatches(role);
    role.own("arenaToday").set("listPause", server.now() + config(LIST_PAUSE).number() * 1000);
    return stateOf(server, role);
}

// --- Fights

LineUp teamOf(Role& role) {
    return partnersInLineUp(role.own("2.4")["partners"], role["name"].text(), role["avatar"].integer());
}

// The server keeps its reports only as long as it runs.
std::set<std::string>& reports() {
    static std::set<std::string> known;
    return known;
}

FightOutcome meet(Role& role, const Value& other, double bonus = 0, double otherBonus = 0) {
    LineUp own = teamOf(role), others = ArenaLadder::lineUpOf(other);
    if (own.fighters.empty()) throw Refusal{WRONG};
    own.bonus = bonus;
    others.bonus = otherBonus;
    const FightOutcome outcome = fightOut({.cause = FIGHT_REASON_JINJICHANG, .left = own, .right = others});
    reports().insert(outcome.reportId);
    return outcome;
}

void remember(LocalServer& server, Role& role, int type, int home, const FightOutcome& outcome) {
    constexpr size_t MOST = 20;
    auto& records = role.own("12.4")["records"].list();
    records.insert(records.begin(), Record{{"type", type},
                                           {"name", ArenaLadder::holder(home)["name"]},
                                           {"location", rankOf(role)},
                                           {"reportId", outcome.reportId},
                                           {"ctime", server.now()},
                                           {"home", home},
                                           {"won", int{outcome.isWon}}});
    if (records.size() > MOST) records.pop_back();
}

// Fights of an earlier run are fought once more, until they end as they did.
Value listRecords(Role& role) {
    for (Value record : role.own("12.4")["records"].items()) {
        const Value& other = ArenaLadder::holder(record["home"].integer());
        const bool won = record["won"].isYes();
        for (double bonus = 0; !reports().contains(record["reportId"].text()); bonus = bonus * 2 + 50) {
            const FightOutcome again = meet(role, other, won ? bonus : 0, won ? 0 : bonus);
            constexpr double MOST = 100000;
            if (again.isWon == won || bonus > MOST) record.set("reportId", again.reportId);
        }
    }
    return role.own("12.4");
}

// A higher rank than ever: each reward that is new brings diamonds, and some ranks a letter.
void reached(Role& role, int rank) {
    constexpr int NOBODY = 15000;
    constexpr double DIAMONDS = 20;
    Value entry = role.own("12.0");
    const int before = entry["history"].integer();
    if (before && rank >= before) return;
    entry.set("history", rank);
    role.reach(RANK, 3, rank);
    const Value row = ArenaLadder::rewardsOf(rank);
    if (before && ArenaLadder::rewardsOf(before)["id"] == row["id"]) return;
    // Twice as high is worth the same, from wherever.
    const double times = std::log2(1. * (before ? before : NOBODY) / rank);
    const std::string award = "1:1:" + numberToString(std::max(1., std::round(DIAMONDS * times)));
    role.give(award);
    role.push("12.101", Record{{"before", before}, {"current", rank}, {"something", award}});
    if (row.has("sectionSomething"))
        role.sendLetter(textOf(2021).text(), textOf(2022).text(), row["sectionSomething"]);
}

Value challenge(LocalServer& server, Role& role, const Value& fields) {
    Value entry = stateOf(server, role), today = role.own("arenaToday");
    const int rank = fields["location"].integer(), own = rankOf(role);
    const bool isFree = entry["lastFights"].isYes();
    if (entry["matchs"].find("location", rank).isNothing() || !(isFree || entry["lastBuyFights"].isYes()) ||
        entry["lastFightTime"].isYes())
        throw Refusal{WRONG};
    const int home = homeOf(role, rank);
    // Who looks as strong as the role can be beaten.
    constexpr double CHALLENGER = 5;
    const FightOutcome outcome = meet(role, ArenaLadder::holder(home), CHALLENGER);
    if (isFree)
        today.set("fights", today["fights"].number() + 1);
    else
        entry.set("lastBuyFights", entry["lastBuyFights"].number() - 1);
    today.set("fightPause", server.now() + config(FIGHT_PAUSE).number() * 1000);

    constexpr int DRAW = 0, VICTORY = 1, DEFEAT = 2;
    const bool rises = outcome.isWon && (!own || rank < own),
               stands = std::ranges::any_of(outcome.left, [](const Survivor&one) { return one.hp > 0; });
    Value report = outcome.report;
    report.set("endType", outcome.isWon ? VICTORY : stands ? DRAW : DEFEAT);
    if (outcome.isWon)
        report.set("something",
                   role.give("1:7:20#1:2:" + numberToString(100 * role["level"].number()), 1, AFTER_FIGHT));
    if (rises) moveTo(role, rank);
    remember(server, role, rises ? WON_AND_ROSE : outcome.isWon ? WON : LOST, home, outcome);
    if (outcome.isWon) findMatches(role);
    server.afterAnswer([&role, report, rises, rank] {
        if (rises) reached(role, rank);
        role.push("9.100", report);
    });
    return stateOf(server, role);
}

// Somebody from below tries his luck.
void defend(LocalServer& server, Role& role) {
    const int own = rankOf(role), from = std::min(ArenaLadder::last(), own + 1 + own / 20),
              home = homeOf(role, from);
    const Value& other = ArenaLadder::holder(home);
    if (!own || from == own || other["isnpc"].isYes() || teamOf(role).fighters.empty()) return;
    const FightOutcome outcome = meet(role, other);
    const bool holds = std::ranges::any_of(outcome.left, [](const Survivor& one) { return one.hp > 0; });
    if (!holds) {
        moveTo(role, from);
        findMatches(role);
        role.push("12.100", Record{{"before", own}, {"current", from}});
    }
    remember(server, role, holds ? HELD_AT_HOME : LOST_AT_HOME, home, outcome);
}

void beginDay(LocalServer& server, Role& role) {
    Value entry = role.own("12.0");
    const int rank = rankOf(role);
    if (const Value row = ArenaLadder::rewardsOf(rank); !row.isNothing()) {
        role.sendLetter(textOf(2001).text(), textOf(2002).text(), row["rankSomething"]);
        if (entry["luckyNumber"] == rank % 10)
            role.sendLetter(textOf(2011).text(), textOf(2012).text(),
                            LocalServer::setting("CONTEST_LUCKY_BOXS"));
        defend(server, role);
    }
    role.record.set("arenaToday", {});
    entry.set("luckyNumber", randomWhole(0, 9));
}

Value topList(Role& role) {
    constexpr int SHOWN = 50;
    Value details = List();
    for (int rank = 1; rank <= SHOWN; rank++) {
        if (rank == rankOf(role)) {
            Value own = Record{{"name", role["name"]},
                               {"avatar", role["avatar"]},
                               {"level", role["level"]},
                               {"combat", role["combat"]},
                               {"partners", role.own("2.4")["partners"]}};
            details.add(ArenaLadder::asOpponent(own, rank));
        } else {
            details.add(ArenaLadder::asOpponent(holderOf(role, rank), rank));
        }
    }
    for (Value row : details.items()) row.set("avatar", row["basekey"]);
    return Record{{"rankDetails", details}};
}

} // namespace

void serveArena(LocalServer& server) {
    server.on("12.0", [&server](Role& role, const Value&) { return stateOf(server, role); });
    server.on("12.1", [&server](Role& role, const Value&) { return changeMatches(server, role); });
    server.on("12.2", [&server](Role& role, const Value& fields) { return challenge(server, role, fields); });
    server.on("12.3", [](Role& role, const Value&) { return topList(role); });
    server.on("12.4", [](Role& role, const Value&) { return listRecords(role); });
    server.on("12.5", [&server](Role& role, const Value& fields) {
        const double count = countOf(fields["count"]);
        role.pay("1:" + config(PRICE).text(), count);
        Value entry = stateOf(server, role);
        entry.set("lastBuyFights", entry["lastBuyFights"].number() + count);
        return entry;
    });
    server.on("12.6", [&server](Role& role, const Value&) {
        if (left(server, role, "listPause") <= 0) throw Refusal{WRONG};
        role.pay("1:" + config(PRICE_OF_PAUSE).text());
        role.own("arenaToday").set("listPause", 0);
        return Record();
    });
    server.onNewDay([&server](Role& role) { beginDay(server, role); });
}
