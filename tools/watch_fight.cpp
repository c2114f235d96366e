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

static Combatant partner(int baseId, int position) {
    return {.baseId = baseId,
            .position = position,
            .level = 20,
            .hp = 5200,
            .attack = 900,
            .defense = 420,
            .crit = 120,
            .tenacity = 120,
            .hedge = 90,
            .accuracy = 160,
            .power = 25,
            .commonSkill = baseId * 10 + 1,
            .powerSkill = baseId * 10 + 2};
}

static LineUp partners(std::initializer_list<int> ids, std::string name) {
    LineUp team{.name = std::move(name), .avatar = 1};
    int place = 0;
    for (int id : ids) team.fighters.push_back(partner(id, std::array{2, 5, 1, 3, 8}[place++ % 5]));
    return team;
}

int main(int count, char** words) {
    if (count < 2) return std::puts("watch_fight FOLDER [SECONDS [LEFT_TEAM RIGHT_TEAM [WIDTH]]]"), 2;
    const std::string folder = words[1];
    const double step = count > 2 ? std::atof(words[2]) : 0.5;
    Fight fight{.cause = FIGHT_REASON_JINJICHANG,
                .left = partners({2, 1, 4, 3, 6}, "小满"),
                .right = partners({5, 9, 8, 12, 14}, "天下第一人")};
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
        if (++atResult * step > 5) player.tap(Vec2{540, 10});
    }
}
