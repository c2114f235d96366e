#include "engine/base/error.h"
#include "game/battle/fights.h"
#include "game/session/rooms.h"
#include "localserver/battle.h"
#include "tests/support/field_names.h"
#include "tests/support/player.h"

#include <cstdio>
#include <filesystem>

// Plays by itself and saves a picture of each screen: tour FOLDER
class Tour {
public:
    explicit Tour(std::string folder) : folder(std::move(folder)) {
        std::filesystem::create_directories(this->folder);
    }

    // The road of a new player, from a fresh start to the town.
    void beginAnew() {
        Player player;
        player.start();
        player.pass(1);
        save(player, "login");
        player.tap("btnToRegist");
        player.write("inputAccountR", "云小满");
        player.write("inputPwdR1", "secret");
        player.write("inputPwdR2", "secret");
        save(player, "registration");
        player.tap("btnRegist");
        player.pass(1);
        save(player, "notice");
        player.tap("btnClose");
        player.pass(1);
        save(player, "server");
        player.tap("bgName");
        player.pass(1);
        save(player, "server-list");
        player.tap("btnBack");
        player.pass(0.5);
        player.tap("btnEnterGame");
        player.pass(3);
        save(player, "new-role");
        player.write("inputName", "云小满");
        player.tap("btnEnter");
        player.pass(4);
        save(player, "opening-story");
        for (int taps = 0; taps < 300 && !player.sees("layerRoleInfo"); taps++) {
            player.tap(Vec2{540, 430});
            player.pass(0.3);
        }
        player.passUntil("the town stands", [&] { return player.sees("layerRoleInfo"); });
        player.pass(4);
        save(player, "tutorial");
    }

    // What somebody finds who has played for long.
    void visit(int module, const char* name) {
        Player player;
        player.enterTown(Player::VETERAN);
        if (module) app().rooms.find(module)->open();
        player.pass(3);
        save(player, name);
    }

    void watchBattle() {
        Player player;
        player.enterTown(Player::VETERAN);
        player.server.push("9.100", fightOut({.cause = FIGHT_REASON_JINJICHANG,
                                              .left = partnerTeam("云小满", {2, 1, 4, 3, 6}, 20),
                                              .right = partnerTeam("燕七", {5, 9, 8, 12, 14}, 20)})
                                        .report);
        player.passUntil("the battle begins", [&] { return player.sees("btnSpeed"); });
        player.pass(4);
        save(player, "battle");
    }

private:
    void save(Player& player, const char* name) {
        char place[16];
        std::snprintf(place, sizeof place, "%02d-", ++number);
        const std::string path = folder + "/" + place + name + ".png";
        player.save(path);
        std::printf("%s\n", path.c_str());
    }

    const std::string folder;
    int number = 0;
};

int main(int count, char** words) {
    try {
        watchFieldNames();
        Tour tour(count > 1 ? words[1] : "pictures");
        tour.beginAnew();
        constexpr std::pair<int, const char*> ROOMS[] = {{0, "town"},
                                                         {MODULE_STORY, "story"},
                                                         {MODULE_COPY, "dungeon"},
                                                         {MODULE_CHARACTER_LIST, "partners"},
                                                         {MODULE_EMBATTLE, "line-up"},
                                                         {MODULE_BAG, "bag"},
                                                         {MODULE_CARD, "draws"},
                                                         {MODULE_XUNLIAN, "practice"},
                                                         {MODULE_TASK, "tasks"},
                                                         {MODULE_EQUIPMENT_SPECIAL, "equipment"},
                                                         {MODULE_XIN_FA, "arts"},
                                                         {MODULE_DESTINY, "destiny"},
                                                         {MODULE_HAREM, "companions"},
                                                         {MODULE_EXPLORE, "exploration"}};
        for (auto [module, name] : ROOMS) tour.visit(module, name);
        tour.watchBattle();
        // What went wrong on the way stands in the log.
        return takeFaults().empty() ? 0 : 1;
    } catch (const Error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
