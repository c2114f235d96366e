// Plays a new role for two weeks and tells of each day, for whoever changes balance:
//   two_weeks [busy | simple] [DAYS]
// He looks in three times a day, or for ten minutes in the morning and in the evening when he is busy. A
// simple one follows what is lit, buys nothing and fights nobody twice without need. Each evening a line says
// what he has, how many seconds the longest fight took to watch, what his improvements lacked most, and what
// was new.
#include "game/battle/fights.h"
#include "game/battle/model_fight.h"
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "tests/support/player.h"
#include "tools/two_weeks/traveller.h"
#include "tools/words.h"

#include <cstdio>
#include <cstdlib>
#include <ctime>

// How many seconds a fight takes to watch, at the speed that everybody has.
static double watch(Player& player, Value report) {
    if (report.isNothing()) return 0;
    // No result follows this one.
    report.set("fightCause", FIGHT_REASON_CREATE);
    player.server.push("9.100", report);
    player.passUntil("the fight begins", [] { return model<ModelFight>().inFight; });
    double seconds = 0;
    for (; model<ModelFight>().inFight; seconds += 0.5) player.pass(0.5);
    return seconds;
}

int main(int count, char** given) {
    constexpr double HOUR = 3600, TEN_MINUTES = 600;
    constexpr const char* USAGE = "two_weeks [busy | simple] [DAYS]";
    std::vector<std::string> words = readWords(count, given, USAGE, 0, 2);
    const std::string way = words.empty() ? "" : words[0];
    const bool isBusy = way == "busy", isSimple = way == "simple";
    if (isBusy || isSimple) words.erase(words.begin());
    const int days = words.empty() ? 14 : std::atoi(words[0].c_str());
    if (days < 1 || words.size() > 1) showUsage(USAGE);
    Player player;
    player.enterTown();
    auto waitUntil = [&](double hour) {
        const auto now = static_cast<std::time_t>(player.server.now() / 1000);
        const std::tm date = *std::localtime(&now);
        const double wait = hour - date.tm_hour - date.tm_min / 60.;
        player.server.pass((wait > 0 ? wait : wait + 24) * HOUR);
    };
    waitUntil(9);
    Traveller traveller(player.server, isSimple);
    for (int day = 1; day <= days; day++) {
        for (double hour : isBusy ? std::vector{9.5, 20.} : std::vector{9.5, 13., 20.}) {
            waitUntil(hour);
            isBusy ? traveller.visit(TEN_MINUTES) : traveller.visit();
        }
        Role& role = traveller.role();
        std::printf("day %2d  level %2.0f  point %3s  strength %5.0f  coins %6.0f  diamonds %4.0f  stamina "
                    "%2.0f  fight %3.0f s  lacked%s  new%s\n",
                    day, role["level"].number(),
                    LocalServer::row(DIC_COPY_POINT, role["duplicateIndex"])["name"].text().c_str(),
                    role["combat"].number(), role.amount(RESOURCE_YOU_XI_BI),
                    role.amount(RESOURCE_CHONG_ZHI_BI), role.amount(RESOURCE_TI_LI),
                    watch(player, traveller.longestFight()), traveller.lacks().c_str(),
                    traveller.news().c_str());
        std::fflush(stdout);
    }
}
