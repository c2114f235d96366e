#include "localserver/famous_fights.h"

#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "localserver/battle.h"
#include "localserver/dungeon_progress.h"
#include "localserver/fight_archive.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <map>

struct Fame {
    const char *name, *combat, *report;
};
static constexpr Fame FAMES[] = {{"firstName", "firstCombat", "firstReportKey"},
                                 {"riskName", "riskCombat", "riskReportKey"}};

// Two of the cast are famous for a point.
static const Value& playerOf(int point, int place) {
    const auto cast = LocalServer::cast().items();
    return cast[static_cast<size_t>(point * 7 + place * 3) % cast.size()];
}

static int teamAt(int table, int point) {
    const Value row = LocalServer::row(table, point);
    if (table != DIC_COPY_HERO) return row["npcTeam"].integer();
    return LocalServer::row(DIC_COPY_HERO_UINT, row["firstKey"])["npcTeamKey"].integer();
}

// The level at which a team beats masters of that one: they soon grow faster than whoever trains for them.
static int levelToBeat(int masters) {
    constexpr int ALIKE = 20;
    return std::min(masters, ALIKE) + std::max(0, masters - ALIKE) * 3 / 10;
}

// His partners as they were then, with a new one every few levels. The second wasn't as far.
static Value partnersOf(int table, int point, int place) {
    constexpr int LEVELS_A_QUALITY = 7, LEVELS_A_PARTNER = 4;
    const LineUp enemies = npcTeam(teamAt(table, point));
    const int met = levelToBeat(enemies.fighters.empty() ? 1 : enemies.fighters.front().level);
    const int level = place ? std::max(1, met * 9 / 10) : met;
    Value partners = List();
    for (const Value& now : playerOf(point, place)["partners"].items()) {
        if (partners.size() > static_cast<size_t>(level / LEVELS_A_PARTNER)) break;
        Value then = grownPartner(now["fatherid"], level, 1 + level / LEVELS_A_QUALITY);
        then.set("position", now["position"]);
        partners.add(then);
    }
    return partners;
}

static double combatOf(int table, int point, int place) {
    static std::map<std::pair<int, int>, double> combats;
    auto [known, isNew] = combats.try_emplace({point, place});
    if (isNew)
        for (const Value& partner : partnersOf(table, point, place).items())
            if (partner["position"].isYes()) known->second += partner["combat"].number();
    return known->second;
}

// The weaker of the two has won most narrowly.
static int placeOf(int table, int point, int fame) {
    const bool isSecondWeaker = combatOf(table, point, 1) <= combatOf(table, point, 0);
    return isSecondWeaker ? fame : 1 - fame;
}

static std::string reportOf(int table, int point, int fame) {
    static std::map<std::pair<int, int>, std::string> reports;
    std::string& report = reports[{point, fame}];
    if (isReportKept(report)) return report;
    const int place = placeOf(table, point, fame);
    const Value& player = playerOf(point, place);
    Fight fight{.cause = FIGHT_REASON_FUBEN,
                .left = partnersInLineUp(partnersOf(table, point, place), player["name"].text(),
                                         player["avatar"].integer()),
                .right = npcTeam(teamAt(table, point))};
    // He did win, so he was as strong as it takes, and nobody watches him for long.
    constexpr double MOST = 100000;
    constexpr int LONGEST = 5;
    for (double bonus = 0; bonus < MOST; bonus = bonus * 2 + 50) {
        fight.left.bonus = bonus;
        const FightOutcome outcome = fightOut(fight);
        report = outcome.reportId;
        if (outcome.isWon && outcome.rounds <= LONGEST) break;
    }
    return report;
}

Value withFame(Value record, int point) {
    for (int fame : {0, 1}) {
        const int place = placeOf(tableOf(point), point, fame);
        record.set(FAMES[fame].name, playerOf(point, place)["name"]);
        record.set(FAMES[fame].combat, combatOf(tableOf(point), point, place));
        record.set(FAMES[fame].report, "");
    }
    return record;
}

Value withReports(Value record, int table, int point) {
    for (int fame : {0, 1}) record.set(FAMES[fame].report, reportOf(table, point, fame));
    return record;
}
