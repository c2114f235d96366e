/*
 * Lets two accounts play on one local server and checks that a window opened by the first shows,
 * without being touched, what the second has just done. The two are made friends, and helpers
 * prepare the second's arena opponents and visits so that his requests reach the first. The cases
 * then run one after another: open a module, tap the way to the window, act, wait, read.
 */
#include "game/session/def_modules.h"
#include "game/stage/views_manager.h"
#include "localserver/arena_ladder.h"
#include "localserver/arena_places.h"
#include "tests/support/other_player.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <functional>

// Two who share a sect, friends and the valley. What one does the other reads in whatever window he has open.
TEST(Together, OpenWindowsNoticeWhatOthersDo) {
    Player player;
    // A sect's bosses are challenged by day.
    player.passUntilHour(12);
    constexpr const char* FRIEND = "阿月";
    player.server.centre.addAccount(FRIEND, "1");
    player.server.addVeteran(FRIEND);
    player.server.role(FRIEND).set("name", FRIEND);
    player.enterTown(Player::VETERAN);
    OtherPlayer other(player.server, FRIEND);
    other.ask("23.0");
    Role& own = player.server.role(Player::ACCOUNT);
    const Value self = own["id"];
    for (auto& [role, key] : {std::pair{&own, other.id()}, {&other.role(), self}})
        role->own("21.0")["friends"].add(Record{{"roleKey", key}});
    other.ask("12.0");
    own.own("12.0").set("location", 300);

    // Puts the first player into the other's list of opponents at place 300 and then challenges
    // that place. The location set above, the entry and the request have to agree.
    auto challenge = [&] {
        other.role().own("12.0").set("matchs",
                                     List{ArenaLadder::asOpponent(ArenaPlaces::asHolder(own), 300)});
        other.ask("12.2", Record{{"location", 300}});
    };
    // The key joins owner and companion: owner 7 and companion 3 would give 7003. The entry and
    // the request must carry the same one.
    auto callOn = [&](int companion) {
        other.role().own("10.14").set("objects",
                                      List{Record{{"playerKey", self},
                                                  {"playerName", own["name"]},
                                                  {"fatherKey", companion},
                                                  {"beautyKey", self.number() * 1000 + companion}}});
        other.ask("10.9", Record{{"beautyKey", self.number() * 1000 + companion}});
    };
    struct Case {
        const char* what;
        int module;
        std::vector<const char*> ways;
        std::function<void()> act;
        const char* reads;
    };
    // The order matters: the first case renames the friend to 阿月二, and later ones find or read him
    // under that name.
    const Case cases[] = {
        {"members",
         MODULE_GUILD,
         {"building2", "btnMembers"},
         [&] { other.role().set("name", "阿月二"); },
         "阿月二"},
        {"news",
         MODULE_GUILD,
         {"building2", "btnDynamic"},
         [&] {
             other.ask("23.11", Record{{"prayKey", 1}});
         },
         "宗门经验增加"},
        {"settings",
         MODULE_GUILD,
         {"building2", "btnSet"},
         [&] {
             other.ask("23.6", Record{{"verify", 1}, {"lv", 44}});
         },
         "44"},
        {"damage",
         MODULE_GUILD,
         {"building1", "btnGotoFight", "btnScore"},
         [&] {
             other.ask("23.14", Record{{"monsterKey", 12}});
         },
         "阿月二"},
        {"card", MODULE_FRIEND, {"阿月二"}, [&] { other.role().set("level", 77); }, "Lv.77"},
        {"fights", MODULE_ARENA, {"btnBattlefield"}, challenge, "阿月二挑战了你"},
        {"visits", MODULE_HAREM, {}, [&] { callOn(3); }, "正在阿月二家做客"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        app().rooms.find(one.module)->open();
        player.pass(2);
        for (const char* way : one.ways) {
            player.tap(way);
            player.pass(1);
        }
        // Without this, a text that was there before could pass for the result of the act.
        EXPECT_FALSE(player.reads(one.reads));
        one.act();
        // Nothing is tapped in these sixteen seconds, so the window has to learn of the change by
        // itself.
        player.pass(16);
        EXPECT_TRUE(player.reads(one.reads));
        // The next case starts from the town again and not on top of this one's windows.
        app().enterScene("MainScene");
        player.pass(2);
    }
}
