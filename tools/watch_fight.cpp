// Watches a battle: saves a picture every half second, or as often as told, from the opening door to the
// town.
//   watch_fight FOLDER [SECONDS [LEFT_TEAM RIGHT_TEAM [WIDTH]]]
// The teams are those of table 19; without them partners fight.
#include "game/battle/fights.h"
#include "game/battle/model_fight.h"
#include "localserver/battle.h"
#include "tests/support/player.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

int main(int count, char** words) {
    if (count < 2) return std::puts("watch_fight FOLDER [SECONDS [LEFT_TEAM RIGHT_TEAM [WIDTH]]]"), 2;
    const std::string folder = words[1];
    const double step = count > 2 ? std::atof(words[2]) : 0.5;
    Fight fight{.cause = FIGHT_REASON_JINJICHANG,
                .left = partnerTeam("小满", {2, 1, 4, 3, 6}, 20),
                .right = partnerTeam("天下第一人", {5, 9, 8, 12, 14}, 20)};
    if (count > 4) fight.left = npcTeam(std::atoi(words[3])), fight.right = npcTeam(std::atoi(words[4]));
    std::filesystem::create_directories(folder);
    Player player("linux", {count > 5 ? static_cast<float>(std::atof(words[5])) : 1080, 720});
    player.enterTown();
    player.server.push("9.100", fightOut(fight).report);
    player.server.settle();
    player.pass(0.1);
    int atResult = 0;
    for (int i = 0; model<ModelFight>().inFight && i < 2000; i++) {
        char name[32];
        std::snprintf(name, sizeof name, "/%04d.png", i);
        player.save(folder + name);
        player.pass(step);
        // The result is looked at for a while.
        if (!player.sees("Panel_ui") && !player.sees("Panel")) continue;
        if (++atResult * step > 5) player.tap(Vec2{540, 60});
    }
}
