#include "localserver/famous_fights.h"

#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "localserver/battle.h"
#include "localserver/local_server.h"

#include <map>

struct Fame {
    const char *name, *combat, *report;
};
static constexpr Fame FAMES[] = {{"firstName", "firstCombat", "firstReportKey"},
                                 {"riskName", "riskCombat", "riskReportKey"}};

static const Value& playerOf(int point, int fame) {
    const auto cast = LocalServer::cast().items();
    return cast[static_cast<size_t>(point * 7 + fame * 3) % cast.size()];
}

static int teamAt(int table, int point) {
    const Value row = LocalServer::row(table, point);
    if (table != DIC_COPY_HERO) return row["npcTeam"].integer();
    return LocalServer::row(DIC_COPY_HERO_UINT, row["firstKey"])["npcTeamKey"].integer();
}

static std::string reportOf(int table, int point, int fame) {
    static std::map<std::pair<int, int>, std::string> reports;
    std::string& report = reports[{point, fame}];
    if (!report.empty()) return report;
    const Value& player = playerOf(point, fame);
    Fight fight{.cause = FIGHT_REASON_FUBEN,
                .left =
                    partnersInLineUp(player["partners"], player["name"].text(), player["avatar"].integer()),
                .right = npcTeam(teamAt(table, point))};
    // He did win, so he was as strong as it takes.
    constexpr double MOST = 100000;
    for (double bonus = 0; bonus < MOST; bonus = bonus * 2 + 50) {
        fight.left.bonus = bonus;
        const FightOutcome outcome = fightOut(fight);
        report = outcome.reportId;
        if (outcome.isWon) break;
    }
    return report;
}

Value withFame(Value record, int point) {
    for (int fame : {0, 1}) {
        record.set(FAMES[fame].name, playerOf(point, fame)["name"]);
        record.set(FAMES[fame].combat, playerOf(point, fame)["combat"]);
        record.set(FAMES[fame].report, "");
    }
    return record;
}

Value withReports(Value record, int table, int point) {
    for (int fame : {0, 1}) record.set(FAMES[fame].report, reportOf(table, point, fame));
    return record;
}
