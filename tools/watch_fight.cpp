// Watches a battle: saves a picture every half second, or as often as told, from the opening door to the
// town.
//   watch_fight FOLDER [SECONDS [LEFT_TEAM RIGHT_TEAM [WIDTH]]]
// The teams are those of table 19; without them partners fight.
#include "game/battle/fights.h"
#include "game/battle/model_fight.h"
#include "localserver/battle.h"
#include "tests/support/player.h"
#include "tools/words.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

int main(int count, char** given) {
    constexpr const char* USAGE = "watch_fight FOLDER [SECONDS [LEFT_TEAM RIGHT_TEAM [WIDTH]]]";
    const auto words = readWords(count, given, USAGE, 1, 5);
    const std::string& folder = words[0];
    const auto number = [&](size_t i, float otherwise) {
        return i < words.size() ? static_cast<float>(std::atof(words[i].c_str())) : otherwise;
    };
    const float step = number(1, 0.5), width = number(4, 1080);
    if (!(step > 0) || !(width > 0) || words.size() == 3) showUsage(USAGE);
    Fight fight{.cause = FIGHT_REASON_JINJICHANG,
                .left = partnerTeam("小满", {2, 1, 4, 3, 6}, 20),
                .right = partnerTeam("天下第一人", {5, 9, 8, 12, 14}, 20)};
    if (words.size() > 3)
        fight.left = npcTeam(std::atoi(words[2].c_str())), fight.right = npcTeam(std::atoi(words[3].c_str()));
    std::filesystem::create_directories(folder);
    Player player("linux", {width, 720});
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
