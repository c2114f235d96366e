/*
 * Leads a player through three walks, a registration up to the town, the rooms of a veteran and
 * one battle, and saves numbered pictures on the way. Each walk makes players of its own, so the
 * walks share nothing but the folder and the running number. That number goes on from walk to
 * walk, so the order of the calls in main is the order of the pictures.
 */
#include "engine/base/error.h"
#include "game/battle/fights.h"
#include "game/session/rooms.h"
#include "game/stage/views_manager.h"
#include "localserver/battle.h"
#include "tests/support/field_names.h"
#include "tests/support/player.h"
#include "tools/words.h"

#include <cstdio>
#include <filesystem>
#include <set>

// Plays by itself and saves a picture of each screen: tour [FOLDER]
class Tour {
public:
    explicit Tour(std::string folder) : folder(std::move(folder)) {
        // The parameter of the same name has been moved from by now, so this-> is needed to reach
        // the member.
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
        // At most 300 taps with 0.3 seconds after each, so 90 seconds of story at the longest.
        for (int taps = 0; taps < 300 && !player.sees("layerRoleInfo"); taps++) {
            player.tap(Vec2{540, 430});
            player.pass(0.3);
        }
        player.passUntil("the town stands", [&] { return player.sees("layerRoleInfo"); });
        player.pass(4);
        save(player, "tutorial");
    }

    // What somebody finds who has played for long: the town, and every room behind its doors.
    void visitRooms() {
        // The 0 stands for the town itself. A set visits a number once, however many modules bear
        // it.
        std::set<int> modules{0};
        {
            Player player;
            player.enterTown(Player::VETERAN);
            for (const Module& module : app().rooms.modules) modules.insert(module.number);
        }
        // A new player for each room, so that no window of the room before lies in the picture.
        for (int module : modules) {
            Player player;
            player.enterTown(Player::VETERAN);
            if (module) app().rooms.find(module)->open();
            player.pass(3);
            // "game.views.copy.CopyView"
            const std::string view = viewsManager().getCurrentModuleName().module;
            // Takes what follows the last dot. A name without a dot stays whole, since npos + 1 is
            // 0.
            save(player, module ? view.substr(view.rfind('.') + 1).c_str() : "town");
        }
    }

    void watchBattle() {
        Player player;
        player.enterTown(Player::VETERAN);
        // The fight is reckoned out beforehand, and the screen only plays the report that is
        // pushed.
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
        // The first picture gets "01-", and the zero keeps up to 99 of them in order when sorted
        // by name.
        std::snprintf(place, sizeof place, "%02d-", ++number);
        const std::string path = folder + "/" + place + name + ".png";
        player.save(path);
        std::printf("%s\n", path.c_str());
    }

    const std::string folder;
    int number = 0;
};

int main(int count, char** given) {
    const auto words = readWords(count, given, "tour [FOLDER]", 0, 1);
    try {
        watchFieldNames();
        Tour tour(words.empty() ? "pictures" : words[0]);
        tour.beginAnew();
        tour.visitRooms();
        tour.watchBattle();
        // What went wrong on the way stands in the log.
        return takeFaults().empty() ? 0 : 1;
    } catch (const Error& error) {
        // An Error ends the whole tour, so the walks after it are left out, but pictures saved
        // before it stay.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
