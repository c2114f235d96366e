// The arena: the players of this machine climb one ladder, where everybody else stands still until one of
// them comes by.
#include "engine/base/random.h"
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/arena_ladder.h"
#include "localserver/arena_places.h"
#include "localserver/fight_archive.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace {

constexpr size_t MATCHES = 5;
// What the texts of table 38 say of a fight: by whom it was begun and how it ended.
constexpr int WON_AND_ROSE = 2031, LOST_AT_HOME = 2032, WON = 2033, LOST_TO_HIGHER = 2034, LOST = 2035,
              HELD_AT_HOME = 2036;
// Why somebody can't be challenged, and why the list stays as it is.
constexpr int OTHERS_BY_NOW = 112001, STILL_RESTS = 112003, NOBODY_PLACED = 112004, LIST_RESTS = 112005;

// What the arena's parameter says in that place, from 1: the second pause is between two lists of opponents.
Value config(int place) {
    return splitText(LocalServer::setting("CONTEST_CONFIG_STRING"), '#')[place - 1];
}
// Both pauses are given in seconds: they are multiplied by 1000 before they are added to
// server.now(), which counts milliseconds.
constexpr int PRICE = 3, FIGHT_PAUSE = 4, LIST_PAUSE = 5, PRICE_OF_PAUSE = 7;

Value textOf(int id) {
    return LocalServer::row(DIC_ARENA_DATA, id)["content"];
}

using ArenaPlaces::rankOf;

// Four who stand higher, each a step further up, and one whom the role has left behind; where the ladder
// ends, others in their place.
void findMatches(LocalServer& server, Role& role) {
    // A role without a rank counts as standing just behind the last one. The step is a twelfth of
    // the rank: from 120 it is 10, so that one step up covers 110 to 119 and -3 covers 141 to 150.
    const int last = ArenaLadder::last(), own = rankOf(role), from = own ? own : last + 1,
              step = std::max(1, from / 12);
    std::set<int, std::greater<>> ranks;
    // The first five windows are the ones wanted, the others fill in where those leave the ladder:
    // from rank 1 only the negative ones fit, which gives 4, 2, 3, 5 and 6. The windows neither
    // overlap nor contain the role's own rank, so the set loses no pick as a duplicate.
    for (int steps : {1, 2, 3, 4, -3, 5, -1, -2, -4, -5}) {
        const int first = from - steps * step + (steps < 0 ? 1 - step : 0), end = first + step - 1;
        // pickBetween() looks up the rung of the first rank, so both ends have to lie on the
        // ladder.
        if (ranks.size() < MATCHES && first >= 1 && end <= last)
            ranks.insert(ArenaLadder::pickBetween(first, end));
    }
    Value matches = List();
    // The set is sorted from the largest number down, so the list begins with whoever stands
    // lowest.
    for (int rank : ranks) matches.add(ArenaLadder::asOpponent(ArenaPlaces::holder(server, rank), rank));
    role.own("12.0").set("matchs", matches);
}

// --- How often, and when

int freeFights(Role& role) {
    constexpr int ARENA_FIGHTS = 2;
    // Used fights can exceed the allowance if that shrinks during the day; the result then stays 0
    // instead of turning negative.
    return std::max(0, role.vipNum(ARENA_FIGHTS) - role.own("arenaToday")["fights"].integer());
}

// The milliseconds until a pause is over. The fields of "arenaToday" hold the moment when it ends,
// not how long it lasts.
double left(LocalServer& server, Role& role, const char* pause) {
    return std::max(0., role.own("arenaToday")[pause].number() - server.now());
}

// Whether he still stands where the role's list has him.
bool isThere(LocalServer& server, const Value& match) {
    return ArenaPlaces::holder(server, match["location"].integer())["name"] == match["name"];
}

// What the answers of this room have in common.
Value stateOf(LocalServer& server, Role& role) {
    Value entry = role.own("12.0");
    const Value matches = entry["matchs"];
    // One opponent who has moved is enough to draw the whole list anew, since challenge() refuses
    // to fight anybody who no longer stands where the list has him.
    if (matches.empty() ||
        !std::ranges::all_of(matches.items(), [&](const Value& match) { return isThere(server, match); }))
        findMatches(server, role);
    const double cooling = left(server, role, "listPause");
    entry.merge(Record{{"lastFights", freeFights(role)},
                       {"lastFightTime", left(server, role, "fightPause")},
                       {"coolTime", cooling},
                       {"cooling", cooling > 0 ? 1 : 0}});
    return entry;
}

// The pause is checked before anything is drawn, so a refused request leaves both the list and the
// pause as they were.
Value changeMatches(LocalServer& server, Role& role) {
    if (left(server, role, "listPause") > 0) throw Refusal{LIST_RESTS};
    findMatches(server, role);
    role.own("arenaToday").set("listPause", server.now() + config(LIST_PAUSE).number() * 1000);
    return stateOf(server, role);
}

// --- Fights

LineUp teamOf(Role& role) {
    return partnersInLineUp(role.own("2.4")["partners"], role["name"].text(), role["avatar"].integer());
}

// The role fights on the left, so isWon in the outcome is meant from its side. An empty line-up is
// refused here, before any fight takes place.
FightOutcome meet(Role& role, const Value& other, double bonus = 0, double otherBonus = 0) {
    LineUp own = teamOf(role), others = ArenaLadder::lineUpOf(other);
    if (own.fighters.empty()) throw Refusal{NOBODY_PLACED};
    own.bonus = bonus;
    others.bonus = otherBonus;
    return fightOut({.cause = FIGHT_REASON_JINJICHANG, .left = own, .right = others});
}

// Somebody whom a role has met, as its records know him: by where he stood on the first day, or by his role.
struct Opponent {
    // Only used when `role` is empty or no longer found. A player's record has 0 here, which max()
    // turns into rank 1, because the ladder has no rank 0.
    int home = 0;
    Value role;
    Value holder(LocalServer& server) const {
        Role* player = role.isYes() ? server.roleWith(role) : nullptr;
        return player ? ArenaPlaces::asHolder(*player) : ArenaLadder::holder(std::max(1, home));
    }
};

// Puts the newest record first and drops the oldest beyond twenty. The rank is read here, so
// whoever moves the role with ArenaPlaces::take() has to do it before this call for the record to
// show the new place.
void remember(LocalServer& server, Role& role, int type, const Opponent& other, const std::string& reportId,
              bool isWon) {
    constexpr size_t MOST = 20;
    auto& records = role.own("12.4")["records"].list();
    records.insert(records.begin(), Record{{"type", type},
                                           {"name", other.holder(server)["name"]},
                                           {"location", rankOf(role)},
                                           {"reportId", reportId},
                                           {"ctime", server.now()},
                                           {"home", other.home},
                                           {"role", other.role},
                                           {"won", int{isWon}}});
    if (records.size() > MOST) records.pop_back();
}

// Fights whose reports are gone, like those of an earlier run, are fought until they end as they did.
Value listRecords(LocalServer& server, Role& role) {
    for (Value record : role.own("12.4")["records"].items()) {
        const Value other = Opponent{record["home"].integer(), record["role"]}.holder(server);
        const bool won = record["won"].isYes();
        // The side that won at the time gets a growing bonus: 0, 50, 150, 350 and so on. Once it
        // exceeds 100000, at 102350, the report is taken however the fight ended, so that an
        // outcome which can't be repeated doesn't keep the loop going.
        for (double bonus = 0; !isReportKept(record["reportId"].text()); bonus = bonus * 2 + 50) {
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
    // 0 means that the role had no rank before. The best rank is stored even if it earns nothing
    // new, as the next climb is measured from it.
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

// A player of this machine has been challenged by another one, who stood at that rank then.
void tellChallenged(LocalServer& server, Role& role, Role& by, int before, const FightOutcome& outcome) {
    // Needs the ranks as they are after ArenaPlaces::take(). The outcome is the challenger's: if
    // he won and this rank is still the same, he already stood higher and had nothing to gain.
    const int now = rankOf(role);
    const int type = !outcome.isWon ? HELD_AT_HOME : now == before ? LOST_TO_HIGHER : LOST_AT_HOME;
    remember(server, role, type, {.role = by["id"]}, outcome.reportId, !outcome.isWon);
    if (now == before) return;
    // The old list was drawn around the rank that has just been lost.
    findMatches(server, role);
    role.push("12.100", Record{{"before", before}, {"current", now}});
}

Value challenge(LocalServer& server, Role& role, const Value& fields) {
    const int rank = fields["location"].integer(), own = rankOf(role);
    const Value match = role.own("12.0")["matchs"].find("location", rank);
    // The rank comes from the client, so it must be in the role's own list, and the same name must
    // still stand there.
    if (match.isNothing() || !isThere(server, match)) throw Refusal{OTHERS_BY_NOW};
    Value entry = stateOf(server, role), today = role.own("arenaToday");
    const bool isFree = entry["lastFights"].isYes();
    if (!isFree && !entry["lastBuyFights"].isYes()) throw Refusal{NO_FIGHTS_LEFT};
    if (entry["lastFightTime"].isYes()) throw Refusal{STILL_RESTS};
    // Whom the role meets is settled before take(): afterwards playerAt() would find the role
    // itself at this rank.
    Role* player = ArenaPlaces::playerAt(server, rank);
    const Opponent other{player ? 0 : ArenaPlaces::homeOf(server, rank), player ? (*player)["id"] : Value()};
    // Who looks as strong as the role can be beaten.
    constexpr double CHALLENGER = 5;
    // meet() throws if nobody is placed, and nothing has been charged by then. From here on the
    // fight counts, whether won or lost: free ones are used up first, bought ones after that.
    const FightOutcome outcome = meet(role, other.holder(server), CHALLENGER);
    if (isFree)
        today.set("fights", today["fights"].number() + 1);
    else
        entry.set("lastBuyFights", entry["lastBuyFights"].number() - 1);
    today.set("fightPause", server.now() + config(FIGHT_PAUSE).number() * 1000);

    constexpr int DRAW = 0, VICTORY = 1, DEFEAT = 2;
    // Without a rank, any victory brings one; otherwise only a smaller number does. Beating
    // somebody further down leaves both where they are.
    const bool rises = outcome.isWon && (!own || rank < own),
               stands = std::ranges::any_of(outcome.left, [](const Survivor&one) { return one.hp > 0; });
    Value report = outcome.report;
    // A fight that isn't won is still a draw as long as somebody on the role's side has hit points
    // left.
    report.set("endType", outcome.isWon ? VICTORY : stands ? DRAW : DEFEAT);
    if (outcome.isWon)
        report.set("something",
                   role.give("1:7:20#1:2:" + numberToString(100 * role["level"].number()), 1, AFTER_FIGHT));
    // The order matters: remember() and tellChallenged() read the new ranks, and findMatches()
    // draws its windows around them.
    if (rises) ArenaPlaces::take(server, role, rank);
    remember(server, role,
             rises           ? WON_AND_ROSE
             : outcome.isWon ? WON
                             : LOST,
             other, outcome.reportId, outcome.isWon);
    if (player) tellChallenged(server, *player, role, rank, outcome);
    if (outcome.isWon) findMatches(server, role);
    if (rises) reached(role, rank);
    role.push("9.100", report);
    return stateOf(server, role);
}

// Somebody from below tries his luck.
void defend(LocalServer& server, Role& role) {
    // The attacker comes from about a twentieth further down: rank 100 is challenged by 106. On
    // the last rank min() gives the role's own, and nobody comes.
    const int own = rankOf(role), from = std::min(ArenaLadder::last(), own + 1 + own / 20);
    const Opponent other{.home = ArenaPlaces::homeOf(server, from)};
    // Players of this machine attack only by themselves through challenge(), and heroes keep their
    // posts. A role without a team is left alone, as meet() would throw for it.
    if (!own || from == own || ArenaPlaces::playerAt(server, from) || teamOf(role).fighters.empty() ||
        other.holder(server)["isnpc"].isYes())
        return;
    const FightOutcome outcome = meet(role, other.holder(server));
    // Only a team that is wiped out loses its place, so a draw holds it, although isWon is false
    // then.
    const bool holds = std::ranges::any_of(outcome.left, [](const Survivor& one) { return one.hp > 0; });
    if (!holds) {
        // take() works downwards, too: the role moves to `from`, and the attacker is noted as
        // standing on the role's old rank.
        ArenaPlaces::take(server, role, from);
        findMatches(server, role);
        role.push("12.100", Record{{"before", own}, {"current", from}});
    }
    remember(server, role, holds ? HELD_AT_HOME : LOST_AT_HOME, other, outcome.reportId, outcome.isWon);
}

void beginDay(LocalServer& server, Role& role) {
    Value entry = role.own("12.0");
    const int rank = rankOf(role);
    // Both letters go by the rank held overnight, so they are sent before defend() can lower it. A
    // role without a rank gets neither and isn't attacked.
    if (const Value row = ArenaLadder::rewardsOf(rank); !row.isNothing()) {
        role.sendLetter(textOf(2001).text(), textOf(2002).text(), row["rankSomething"]);
        // The number was drawn at the previous change of day and is compared with the rank's last
        // digit: 7 pays for 7, 17 and 127. The next one is drawn only after this.
        if (entry["luckyNumber"] == rank % 10)
            role.sendLetter(textOf(2011).text(), textOf(2012).text(),
                            LocalServer::setting("CONTEST_LUCKY_BOXS"));
        defend(server, role);
    }
    // Clears the used fights together with the ends of both pauses.
    role.record.set("arenaToday", {});
    entry.set("luckyNumber", randomWhole(0, 9));
}

Value topList(LocalServer& server) {
    constexpr int SHOWN = 50;
    Value details = List();
    // Asks for the holders of the first fifty ranks, so the ladder must be at least that long.
    for (int rank = 1; rank <= SHOWN; rank++) {
        Value row = ArenaLadder::asOpponent(ArenaPlaces::holder(server, rank), rank);
        row.set("avatar", row["basekey"]);
        details.add(row);
    }
    return Record{{"rankDetails", details}};
}

} // namespace

void serveArena(LocalServer& server) {
    server.on("12.0", [&server](Role& role, const Value&) { return stateOf(server, role); });
    server.on("12.1", [&server](Role& role, const Value&) { return changeMatches(server, role); });
    server.on("12.2", [&server](Role& role, const Value& fields) { return challenge(server, role, fields); });
    server.on("12.3", [&server](Role&, const Value&) { return topList(server); });
    server.on("12.4", [&server](Role& role, const Value&) { return listRecords(server, role); });
    server.on("12.5", [&server](Role& role, const Value& fields) {
        const double count = countOf(fields["count"]);
        role.pay("1:" + config(PRICE).text(), count);
        // Bought fights are kept in "12.0" and not in "arenaToday", so beginDay() doesn't take
        // them away.
        Value entry = stateOf(server, role);
        entry.set("lastBuyFights", entry["lastBuyFights"].number() + count);
        return entry;
    });
    server.on("12.6", [&server](Role& role, const Value&) {
        // Without a running pause there is nothing to skip, and nothing is charged.
        if (left(server, role, "listPause") <= 0) return Record();
        role.pay("1:" + config(PRICE_OF_PAUSE).text());
        role.own("arenaToday").set("listPause", 0);
        return Record();
    });
    server.onEveryDay([&server](Role& role) { beginDay(server, role); });
}
