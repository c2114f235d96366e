#include "localserver/famous_fights.h"

#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "localserver/battle.h"
#include "localserver/fight_archive.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <array>
#include <map>
#include <vector>

struct Fame {
    const char *name, *combat, *report;
};
static constexpr Fame FAMES[] = {{"firstName", "firstCombat", "firstReportKey"},
                                 {"riskName", "riskCombat", "riskReportKey"}};

static LineUp enemiesAt(int table, int point) {
    const Value row = LocalServer::row(table, point);
    if (table != DIC_COPY_HERO) return npcTeam(row["npcTeam"].integer());
    return npcTeam(LocalServer::row(DIC_COPY_HERO_UINT, row["firstKey"])["npcTeamKey"].integer());
}

// The level at which one stands before masters of that one: they soon grow faster than whoever trains for
// them.
static int levelToMeet(const LineUp& masters) {
    constexpr int ALIKE = 20;
    const int level = masters.fighters.empty() ? 1 : masters.fighters.front().level;
    return std::min(level, ALIKE) + std::max(0, level - ALIKE) * 3 / 10;
}

// Two of the cast who have come that far are famous for a point.
static Value playerOf(int table, int point, int fame) {
    const int level = levelToMeet(enemiesAt(table, point));
    std::vector<Value> players;
    for (const Value& player : LocalServer::cast().items())
        if (player["level"].integer() >= level) players.push_back(player);
    if (players.size() < 2) return LocalServer::cast()[fame];
    return players[static_cast<size_t>(point * 7 + fame) % players.size()];
}

// His partners as they were then, with a new one every few levels.
static Value partnersAt(const Value& player, int level) {
    constexpr int LEVELS_A_QUALITY = 7, LEVELS_A_PARTNER = 4;
    Value partners = List();
    for (const Value& now : player["partners"].items()) {
        if (partners.size() > static_cast<size_t>(level / LEVELS_A_PARTNER)) break;
        Value then = grownPartner(now["fatherid"], level, 1 + level / LEVELS_A_QUALITY);
        then.set("position", now["position"]);
        partners.add(then);
    }
    return partners;
}

struct Victory {
    double combat = 0;
    Value report;
    std::string reportId;
};

static double combatOf(const Value& partners) {
    double combat = 0;
    for (const Value& partner : partners.items())
        if (partner["position"].isYes()) combat += partner["combat"].number();
    return combat;
}

// He came again with a team that had grown by a level until he won, so many times with each, and with no less
// than that power.
static Victory win(int table, int point, int fame, int tries, double least) {
    constexpr int HIGHEST = 100;
    const Value player = playerOf(table, point, fame);
    Fight fight{.cause = FIGHT_REASON_FUBEN, .right = enemiesAt(table, point), .isKept = false};
    for (int level = 1;; level++) {
        const Value partners = partnersAt(player, level);
        const double combat = combatOf(partners);
        if (combat < least && level < HIGHEST) continue;
        fight.left = partnersInLineUp(partners, player["name"].text(), player["avatar"].integer());
        for (int i = 0; i < tries; i++)
            if (const FightOutcome outcome = fightOut(fight); outcome.isWon || level == HIGHEST)
                return {combat, outcome.report};
    }
}

// The first conqueror, and who has won against the odds.
static std::array<Victory, 2> winBoth(int table, int point) {
    constexpr int OFTEN = 12;
    const Victory risk = win(table, point, 1, OFTEN, 0);
    return {win(table, point, 0, 1, risk.combat), risk};
}

Value withFamousNames(Value record, int table, int point) {
    for (int fame : {0, 1})
        record.merge(Record{{FAMES[fame].name, playerOf(table, point, fame)["name"]},
                            {FAMES[fame].combat, 0},
                            {FAMES[fame].report, ""}});
    return record;
}

Value famousFights(int table, int point) {
    static std::map<int, std::array<Victory, 2>> points;
    auto [known, isNew] = points.try_emplace(point);
    if (isNew) known->second = winBoth(table, point);
    Value record = withFamousNames(Record(), table, point);
    for (size_t fame : {0, 1}) {
        Victory& victory = known->second[fame];
        if (!isReportKept(victory.reportId)) victory.reportId = keepReport(victory.report);
        record.set(FAMES[fame].combat, victory.combat);
        record.set(FAMES[fame].report, victory.reportId);
    }
    return record;
}
