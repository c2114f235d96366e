// The hero trials: who may take part in each, the team that a role puts together for it, and its fights.
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <map>

namespace {

constexpr int LEVEL_TOO_LOW = 118001, NOT_ALLOWED = 118002;

// "5:24": the team's level opens it.
Value trials(Role& role) {
    for (Value trial : role.own("18.0")["details"].items()) {
        const Value row = LocalServer::row(DIC_HERO_TRIAL, trial["baseKey"]);
        // Worked out at each call, because the role's level may have risen since. Level 24 itself
        // is enough for "5:24".
        trial.set("open", int{role["level"].number() >= splitText(row["conditions"], ':')[1].number()});
    }
    return role.own("18.0");
}

// Listing, placing and fighting all pass through here first, so none of them works on an unknown
// or closed trial.
Value trialOf(Role& role, const Value& key) {
    const Value trial = trials(role)["details"].find("baseKey", key);
    if (trial.isNothing()) throw Refusal{WRONG};
    if (!trial["open"].isYes()) throw Refusal{LEVEL_TOO_LOW};
    return trial;
}

// "2:4" asks for so many stars, "1:2" for women.
bool isAllowed(const Value& partner, const Value& trial) {
    constexpr int BY_SEX = 1, BY_STARS = 2;
    const Value row = LocalServer::row(DIC_BASE_PARTNER, partner["fatherid"]),
                limit = splitText(LocalServer::row(DIC_HERO_TRIAL, trial)["heroLimits"], ':');
    if (limit[0] == BY_SEX) return row["sexType"] == limit[1];
    if (limit[0] == BY_STARS) return row["stars"].number() >= limit[1].number();
    // A limit of another kind shuts nobody out.
    return true;
}

// Where the partners stand in a trial, by their numbers.
Value places(Role& role, const Value& trial) {
    Value all = role.own("heroTrials");
    // The record is made on first use. A partner who isn't in it reads as position 0, which means
    // that he isn't placed.
    if (!all.has(trial.text())) all.set(trial.text(), Record());
    return all[trial.text()];
}

Value candidates(Role& role, const Value& fields) {
    const Value key = trialOf(role, fields["baseKey"])["baseKey"], placed = places(role, key);
    Value allowed = List();
    for (const Value& partner : role.own("2.4")["partners"].items())
        if (isAllowed(partner, key))
            allowed.add(Record{{"fatherId", partner["fatherid"]},
                               {"heroKey", partner["id"]},
                               {"level", partner["level"]},
                               {"combat", partner["combat"]},
                               {"position", placed[partner["id"].text()].integer()}});
    return Record{{"allows", allowed}};
}

Value place(Role& role, const Value& fields) {
    const Value key = trialOf(role, fields["baseKey"])["baseKey"], partner = role.partner(fields["heroKey"]),
                position = fields["position"];
    if (partner.isNothing()) throw Refusal{WRONG};
    if (!isAllowed(partner, key)) throw Refusal{NOT_ALLOWED};
    Value placed = places(role, key);
    const std::string id = partner["id"].text();
    // Where he stood until now, or 0. Whoever holds the wanted place gets this one in exchange.
    const int before = placed[id].integer();
    // With A on 2 and B on 3, moving A to 3 sends B to 2; had A not been placed, B would get 0 and
    // leave the team. Position 0 must skip the exchange, or it would match the others who aren't
    // placed. The loop runs over a copy because it changes the record.
    for (const Value::Entry& other : placed.copy().fields())
        if (position.isYes() && other.value == position) placed.set(other.key.text(), before);
    placed.set(id, position);
    return Record();
}

// What a victory brings. Something rare stands there several times, once for each try.
std::string spoils(Role& role, const Value& row) {
    std::map<std::string, double> counts;
    // Each entry is given by itself, so each has its own chance. What didn't come has too few
    // parts and is skipped; "2:7104:1" that came twice is told as "2:7104:2".
    for (const Value& one : splitText(row["winSomething"], '#').items())
        if (const Value came = splitText(role.give(one, 1, AFTER_FIGHT), ':'); came.size() > 2)
            counts[came[0].text() + ":" + came[1].text()] += came[2].number();
    std::string all;
    for (auto& [thing, count] : counts) all += (all.empty() ? "" : "#") + thing + ":" + numberToString(count);
    return all;
}

// The team's level alone decides where to begin, so easier ones may be beaten later.
bool isFirstVictory(Role& role, Value trial, const Value& difficulty) {
    Value all = role.own("heroTrialsPassedOver");
    const std::string key = trial["baseKey"].text();
    if (!all.has(key)) all.set(key, List());
    Value passedOver = all[key];
    // The trial's level is the lowest difficulty not yet dealt with. At level 3, beating 5 notes
    // 3, 4 and 5 and raises the level to 6; then 5 is struck out and counts as a first victory.
    // Beating 4 later strikes it out likewise, while beating 5 again finds nothing and returns
    // false.
    for (double next = trial["level"].number(); next <= difficulty.number(); next++) {
        passedOver.add(next);
        trial.set("level", next + 1);
    }
    const size_t before = passedOver.size();
    std::erase_if(passedOver.list(), [&](const Value& one) { return one == difficulty; });
    return passedOver.size() < before;
}

Value fight(Role& role, const Value& fields) {
    Value trial = trialOf(role, fields["baseKey"]);
    const Value key = trial["baseKey"], difficulty = fields["level"],
                row = LocalServer::row(DIC_HERO_TRIAL_DIFFICULTY, key, "baseKey", difficulty, "levelKey");
    if (row.isNothing()) throw Refusal{WRONG};
    if (role["level"].number() < row["limitlv"].number()) throw Refusal{LEVEL_TOO_LOW};
    // Defeats use up the day's fights as well, since the count below rises before the outcome is
    // looked at.
    if (trial["fights"].number() >= LocalServer::row(DIC_HERO_TRIAL, key)["limits"].number())
        throw Refusal{NO_FIGHTS_LEFT};

    const Value placed = places(role, key);
    Value team = List();
    for (const Value& partner : role.own("2.4")["partners"].items()) {
        // The places of this trial go onto copies, so the ordinary team keeps its own.
        Value fighter = partner.copy();
        fighter.set("position", placed[partner["id"].text()].integer());
        team.add(fighter);
    }
    const FightOutcome outcome = fightOut({.cause = FIGHT_REASON_YINXIONGSHILIAN,
                                           .left = lineUpOf(role, team),
                                           .right = npcTeam(row["monster"].integer())});
    Value report = outcome.report, answer = Record();
    trial.set("fights", trial["fights"].number() + 1);
    if (outcome.isWon) {
        // Must happen before the report is pushed, because the player reads there what he has won.
        report.set("something", spoils(role, row));
        if (isFirstVictory(role, trial, difficulty)) {
            answer.set("firstSomething", role.give(row["firstSomething"], 1, AFTER_FIGHT));
            // isFirstVictory has already raised the level, so one less is the highest difficulty
            // beaten: 5 when the level is 6.
            role.reach(HERO_TRIAL, key, trial["level"].number() - 1);
        }
    }
    role.push("9.100", report);
    answer.merge(Record{{"fights", trial["fights"]}, {"level", trial["level"]}});
    return answer;
}

} // namespace

void serveHeroTrials(LocalServer& server) {
    server.on("18.0", [](Role& role, const Value&) { return trials(role); });
    server.on("18.1", candidates);
    server.on("18.2", place);
    server.on("18.3", fight);
    // A new day gives back the fights; levels and places stay as they are.
    server.onNewDay([](Role& role) {
        for (Value trial : role.own("18.0")["details"].items()) trial.set("fights", 0);
    });
}
