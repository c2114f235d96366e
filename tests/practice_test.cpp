/*
 * Plays the practice rooms through a simulated player and a server that the tests can hold back,
 * refuse, silence or cut off. Most tests enter the town, open the window, seat a partner by taps
 * or by a request to the model, and let time pass so that answers arrive. Then they compare the
 * texts on screen, the models and the requests the server has received. The models are global, so
 * the fixture keeps just the player, and the town must be entered before the helpers read rooms or
 * partners.
 */
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/data/tables.h"
#include "game/items/model_prop.h"
#include "game/link/socket_controller.h"
#include "game/partners/model_role.h"
#include "game/practice/exercise_room_choose_hore_view.h"
#include "game/practice/model_practices.h"
#include "game/practice/room_rules.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
// Somebody with one partner and five small pills; who practises in the first room, if he is seated.
class Practice : public testing::Test {
protected:
    void enter(const Value& role = Record{{"guideString", "99:1"}, {"needGuide", 0}}) {
        player.enterTown(role);
        player.tap("btnPractice");
        player.pass(1);
    }
    // Goes past the window and asks the model directly, with the first partner and the first room.
    // Both lists must be filled already, since front() on an empty one is undefined.
    void seat() {
        model<ModelPractices>().beaginPractice_REQ(model<ModelRole>().listCharacters().front()->id,
                                                   model<ModelPractices>().getRooms().front().siteId);
        player.pass(2);
    }
    // A drag from the middle of a node to the same point is a press that doesn't move, so its
    // length alone decides what it does.
    void hold(const std::string& name, double seconds) {
        const Node& node = player.look(name);
        const Vec2 middle = node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
        player.drag(middle, middle, seconds);
    }
    static const Trainee& trainee() { return model<ModelPractices>().getRooms().front().partner; }
    static bool isChooserOpen() { return viewsManager().isOpen(ExerciseRoomChooseHoreView::moduleName); }

    Player player;
};
} // namespace

TEST_F(Practice, APartnerIsSeatedFedAndStopped) {
    enter();
    player.tap("photoAddLayer");
    player.pass(1);
    player.tap("沈青禾");
    player.pass(1);
    EXPECT_FALSE(isChooserOpen());
    EXPECT_TRUE(player.reads("0/84"));

    player.tap("x5");
    player.server.hold("14.6");
    player.tap("沈青禾");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("0/84")) << "nothing shows before the answer";
    EXPECT_TRUE(player.reads("x5"));
    player.server.release("14.6");
    player.pass(1);
    // Five pills bring 1500 in AHoldIsOneRequest, so one brings 300: 231 of it went into the
    // levels passed, and 69 stay towards the next 210.
    EXPECT_TRUE(player.reads("69/210"));
    EXPECT_TRUE(player.reads("x4"));

    // With the pill back in its place a tap leads to the others.
    player.tap("x4");
    player.tap("沈青禾");
    player.pass(1);
    player.tap("btnStop");
    player.pass(1);
    EXPECT_FALSE(isChooserOpen());
    EXPECT_FALSE(player.reads("沈青禾"));
    player.tap("photoAddLayer");
    player.pass(1);
    EXPECT_TRUE(player.reads("69/210"));
}

TEST_F(Practice, WhoJoinsWhileTheLineIsAwayCanPractise) {
    enter();
    const auto choose = [this] {
        player.tap("photoAddLayer");
        player.pass(1);
    };
    choose();
    player.tap("btnClose");
    player.pass(1);
    player.server.cut();
    player.server.give("3:12:1");
    player.pass(8);
    choose();
    EXPECT_EQ(model<ModelPractices>().getFreePartners().size(), 2u);
}

// Right after the device has slept, on a line that is dead already.
TEST_F(Practice, WhoCanPractiseIsShownAlsoWhenTheLineWasSilent) {
    enter();
    player.server.loseLines();
    model<SocketController>().socket.wakeUp();
    player.tap("photoAddLayer");
    player.passUntil("he is in the list", [this] { return player.reads("沈青禾"); });
}

// The server fell silent behind the loading screen.
TEST_F(Practice, TheRoomsAreThereAfterASecondTryAtTheLogin) {
    player.chooseServer(Record{{"guideString", "99:1"}, {"needGuide", 0}});
    player.tap("btnEnterGame");
    // Silence starts once 2.2 has reached the server, so this try breaks off after that request
    // and not at the first contact.
    player.passUntil("he is let in", [this] { return !player.server.received("2.2").empty(); });
    player.server.setQuiet(true);
    player.passUntil("he is asked", [this] { return player.reads("返回登录"); });
    player.tap("btnCancel");
    player.server.setQuiet(false);
    player.pass(1);
    player.tap("btnEnterGame");
    player.passUntil("the town stands", [this] { return player.sees("btnPractice"); });
    player.pass(0.5);
    player.tap("btnPractice");
    player.pass(1);
    EXPECT_TRUE(player.sees("photoAddLayer"));
}

TEST_F(Practice, ASecondTapOnTheChosenOpensNothingElse) {
    enter();
    player.tap("photoAddLayer");
    player.pass(1);
    const Vec2 chosen = player.look("沈青禾").toScreen()({10, 10});
    player.tap(chosen);
    player.pass(0.1);
    player.tap(chosen);
    player.pass(1);
    EXPECT_FALSE(isChooserOpen());
    EXPECT_EQ(player.server.received("14.1").size(), 1u);
}

TEST_F(Practice, AHoldIsOneRequest) {
    enter();
    seat();
    player.tap("x5");
    hold("沈青禾", 1);
    player.pass(1);
    ASSERT_EQ(player.server.received("14.6").size(), 1u);
    EXPECT_EQ(player.server.received("14.6")[0].fields["count"], 5);
    EXPECT_EQ(trainee().exps, 1500);
    EXPECT_TRUE(player.reads("x0"));
    EXPECT_FALSE(isChooserOpen());
}

TEST_F(Practice, ARefusedHoldGivesThePillsBack) {
    enter();
    seat();
    player.server.refuse("14.6", 3);
    player.tap("x5");
    for (int i = 1; i < 3; i++) {
        hold("沈青禾", 0.6);
        player.pass(1);
        EXPECT_EQ(player.server.received("14.6").size(), static_cast<size_t>(i));
        EXPECT_TRUE(player.reads("x5"));
        EXPECT_TRUE(player.reads("0/84"));
    }
    player.server.hold("14.6");
    hold("沈青禾", 0.6);
    // A hold counts the pills down before the answer, unlike a single tap. After 13 seconds
    // without an answer they are back, so silence ends like a refusal.
    EXPECT_FALSE(player.reads("x5"));
    player.pass(13);
    EXPECT_TRUE(player.reads("x5"));
    player.server.release("14.6");
}

TEST_F(Practice, ScrollingFeedsNobody) {
    enter();
    seat();
    player.tap("x5");
    const Vec2 face = player.look("沈青禾").toScreen()({10, 10});
    // The drag lasts 1 second, longer than the 0.6 that are enough for a hold elsewhere; the 200
    // it moves are what makes it a scroll.
    player.drag(face, face + Vec2{0, 200}, 1);
    player.pass(1);
    EXPECT_TRUE(player.server.received("14.6").empty());
    EXPECT_TRUE(player.reads("x5"));
}

TEST_F(Practice, WhoIsFullGetsNoPill) {
    enter();
    seat();
    player.server.role().partnerLearns(trainee().id, 10000);
    player.pass(1);
    player.tap("x5");
    player.tap("沈青禾");
    player.pass(1);
    EXPECT_TRUE(isChooserOpen());
    EXPECT_TRUE(player.server.received("14.6").empty());
}

// Whoever goes on tapping still means pills.
TEST_F(Practice, AfterTheLastPillAPartnerCanBeExchanged) {
    enter();
    seat();
    Role& role = player.server.role();
    for (int pill : RoomRules::getInitMedicionList())
        if (role.itemCount(pill) == 5) role.changeItem(pill, -4);
    player.pass(0.5);
    player.tap("x1");
    for (int taps = 0; taps < 6; taps++) {
        // From the fourth tap on he is also full. Either reason, no pill or no room to learn,
        // would open the chooser for a lone tap, but not within a row of taps 0.2 seconds apart.
        // After a second's rest the same tap opens it.
        if (taps == 3) role.partnerLearns(trainee().id, 10000);
        player.tap("沈青禾");
        player.pass(0.2);
    }
    EXPECT_EQ(player.server.received("14.6").size(), 1u);
    EXPECT_FALSE(isChooserOpen());
    player.pass(1);
    player.tap("沈青禾");
    player.pass(1);
    EXPECT_TRUE(isChooserOpen());
}

TEST_F(Practice, AnswersCountAlsoWhenNobodyLooks) {
    enter();
    const PracticeRoom room = model<ModelPractices>().getRooms()[1];
    // The answer is held until the window is closed, so the model has to take it in by itself.
    player.server.hold("14.1");
    model<ModelPractices>().beaginPractice_REQ(model<ModelRole>().listCharacters().front()->id, room.siteId);
    player.tap("btnBack");
    player.pass(1);
    player.server.release("14.1");
    player.pass(1);
    EXPECT_TRUE(model<ModelPractices>().isPracticeByBaseId(1));
    player.tap("btnPractice");
    player.pass(1);
    EXPECT_TRUE(player.reads("沈青禾"));
}

TEST_F(Practice, RoomsAreBoughtAndImproved) {
    enter();
    const double diamonds = model<ModelUser>().getRoleResource(RESOURCE_CHONG_ZHI_BI);
    player.tap("btnOpen");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("600"));
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_EQ(model<ModelPractices>().getRooms().size(), 5u);
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_CHONG_ZHI_BI), diamonds - 88);
    EXPECT_TRUE(player.reads("需要VIP3"));
    player.tap("btnOpen");
    EXPECT_EQ(model<ModelPractices>().getRooms().size(), 5u);

    player.tap("升级");
    player.pass(0.5);
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_TRUE(player.reads("绿色修炼位"));
    // What is left doesn't pay for the next grade.
    player.pass(2);
    player.tap("188");
    EXPECT_EQ(player.server.received("14.3").size(), 1u);
}

// Some servers tell of a room only what it has brought.
TEST_F(Practice, WhatARoomHasBroughtStaysWithThePartner) {
    enter();
    seat();
    const PracticeRoom& room = model<ModelPractices>().getRooms().front();
    const int64_t partner = room.partner.id;
    // The push names the room and the new values but no partner, so the model has to find him
    // through the room. A total of 400 fits level 3, which by the numbers of the first test runs
    // from 231 to 441.
    player.server.push(
        "14.100",
        Record{{"message", 1},
               {"changes",
                List{Record{{"id", room.siteId}, {"heroLv", 3}, {"heroExps", 400}, {"growExp", 400}}}}});
    player.pass(1);
    EXPECT_EQ(model<ModelRole>().getCharacter(partner)->exps, 400);
    model<ModelPractices>().finishPractice_REQ(room.siteId);
    player.pass(1);
    player.tap("photoAddLayer");
    player.pass(1);
    EXPECT_EQ(model<ModelPractices>().getFreePartners().front().level, 3);
}

TEST_F(Practice, ARoomThatCostsNothingIsOpenedWithoutAQuestion) {
    player.enterTown();
    // Row 5 loses its price before the window is opened. Without a price btnOpen opens the room at
    // once, so no btnConfirm is tapped here.
    TableMetaHelper::getData(DIC_PRACTICE_UNLOCK)["5"].set("something", {});
    player.tap("btnPractice");
    player.pass(1);
    EXPECT_TRUE(player.reads("需要VIP0"));
    player.tap("btnOpen");
    player.pass(1);
    EXPECT_EQ(model<ModelPractices>().getRooms().size(), 5u);
    EXPECT_TRUE(player.reads("需要VIP3"));
}

TEST_F(Practice, MorePillsThanHaveRoomScroll) {
    constexpr int FIFTH = 7108;
    player.enterTown();
    // row.value is copied into parameter, yet set has to reach the row in the table, so the test
    // relies on both sharing their contents.
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_SYSTEM).fields())
        if (Value parameter = row.value; parameter["paramKey"] == "OUTFIT_EXP_KEYS")
            parameter.set("value", "7000,7001,7002,7003," + std::to_string(FIFTH));
    player.server.role().changeItem(FIFTH, 9);
    player.tap("btnPractice");
    player.pass(1);
    player.drag({1015, 200}, {1015, 400});
    player.pass(1);
    player.tap("x9");
    EXPECT_TRUE(player.reads("点击或长按英雄头像可使用丹药"));
}

// Between the server's news partners learn by themselves, up to what the team allows.
TEST_F(Practice, TimeMakesThemGrow) {
    enter();
    seat();
    // A step of 300 seconds brings 50, and the extra second makes sure that the first is over. The
    // second step makes 100, which is past the 84 of level 1.
    player.pass(301);
    EXPECT_EQ(trainee().exps, 50);
    EXPECT_TRUE(player.reads("50/84"));
    player.pass(300);
    EXPECT_EQ(trainee().level, 2);
    player.server.role().partnerLearns(trainee().id, 10000);
    player.pass(1);
    // 2656 is the limit for five stars: the 1897 for three stars in LevelsFollowTheTeam times 1.4,
    // the ratio of 4179 to 2985 there, rounded. Of the 10000 no more than this counts, and later
    // steps add nothing.
    EXPECT_EQ(trainee().exps, 2656);
    EXPECT_TRUE(player.reads("经验已满"));
    player.pass(300);
    EXPECT_EQ(trainee().exps, 2656);

    player.server.role().gainExperience(100000);
    player.pass(3);
    EXPECT_FALSE(TraineeLevels::getFullExpsFromTeamLevel(5) == 2656);
    EXPECT_TRUE(TraineeLevels::canGain(trainee()));
}

// The server counts on while nobody plays.
TEST_F(Practice, TheServerLetsThemLearn) {
    enter();
    seat();
    player.server.pass(0);
    player.server.pass(900);
    player.pass(1);
    EXPECT_EQ(trainee().exps, 150);
}

TEST_F(Practice, LevelsFollowTheTeam) {
    player.enterTown();
    const double last = TableMetaHelper::getRow(DIC_LEVEL, 100)["exp"].number();
    // The limit has a floor and a ceiling: team levels 1 and 8 both give 1897, and 120 gives no
    // more than 100. Between them it rises with the team and the stars.
    const struct {
        int team, stars;
        double full;
    } caps[] = {{1, 3, 1897}, {8, 3, 1897}, {10, 3, 2985}, {10, 5, 4179}, {100, 3, last}, {120, 3, last}};
    for (auto& [team, stars, full] : caps) {
        model<ModelUser>().setRoleValue("level", team);
        EXPECT_EQ(TraineeLevels::getFullExpsFromTeamLevel(stars), full) << team;
    }
    model<ModelUser>().setRoleValue("level", 8);
    // The team is at level 8 here. 60 is the first sum that leaves level 1; 5000 still gives 2,
    // since one call rises by one level at most; 1897 at level 8 stays, being the limit; and a
    // level above the team's isn't lowered.
    const struct {
        double exps;
        int level, becomes;
    } steps[] = {{59, 1, 1}, {60, 1, 2}, {5000, 1, 2}, {1896, 7, 8}, {1897, 8, 8}, {last, 100, 100}};
    for (auto& [exps, level, becomes] : steps)
        EXPECT_EQ(TraineeLevels::getPartnerLv(exps, level, 3), becomes) << exps;
}

// Whoever was full rises with the team, also where the server still names the old level.
TEST_F(Practice, NobodyKeepsAFullBarWhenTheTeamHasRisen) {
    enter();
    seat();
    model<ModelUser>().setRoleValue("level", 8);
    Value room = player.server.role().own("14.0")["details"][0].copy();
    room.merge(
        Record{{"fatherId", 201}, {"partnerId", 77}, {"partnerLv", 8}, {"siteTime", player.server.now()}});
    Trainee full{.id = 77, .fatherId = 201, .level = 8};
    // The limit is read from the team's level in the model, so this has to come while that is
    // still 8: he is exactly full then.
    room.set("partnerExps", TraineeLevels::getFullExpsFromTeamLevel(full.getStars()));
    player.server.answer("14.0", Record{{"details", List{room}}});
    // A refused 14.3 makes the model ask for the rooms again, and that is how read gets the
    // prepared 14.0 answer taken in. The answer says level 8 both times, so the 9 must come from
    // the team's level.
    player.server.refuse("14.3", 3);
    auto read = [&] {
        model<ModelPractices>().strongPractice_REQ(0);
        player.pass(1);
        return trainee().level;
    };
    EXPECT_EQ(read(), 8);
    model<ModelUser>().setRoleValue("level", 9);
    EXPECT_EQ(read(), 9);
}

// The device sleeps, and the line ends meanwhile.
TEST_F(Practice, WhatWasLearnedUnseenShowsWhenTheLineIsBack) {
    enter();
    seat();
    constexpr double NIGHT = 8 * 3600;
    // The server's time moves alone and the line is cut after that, so what he learned overnight
    // has to come with the new connection.
    player.server.pass(NIGHT);
    player.server.cut();
    player.pass(3);
    EXPECT_GT(trainee().exps, 0);
    EXPECT_EQ(trainee().exps, player.server.role().own("2.4")["partners"][0]["exps"].number());
}

TEST_F(Practice, ThatThereAreNoRoomsIsAnAnswer) {
    // Set before entering, so the first answer is already the empty list. It must end the asking:
    // five more seconds bring no further 14.0.
    player.server.answer("14.0", Record{{"details", List()}});
    enter();
    const size_t asked = player.server.received("14.0").size();
    EXPECT_LE(asked, 2u);
    player.pass(5);
    EXPECT_EQ(player.server.received("14.0").size(), asked);
}

TEST_F(Practice, TheRedPointTellsOfWhoCanLearn) {
    player.enterTown();
    auto& practices = model<ModelPractices>();
    auto shows = [&] {
        practices.initGetPractice_REQ();
        return getModuleOperateState(MODULE_XUNLIAN);
    };
    EXPECT_FALSE(shows());
    seat();
    EXPECT_TRUE(shows());
    // Behind an empty room nobody counts.
    practices.finishPractice_REQ(practices.getRooms()[0].siteId);
    // No time has passed since the finish request, so trainee() still names him in the first room.
    // He moves to the second, and the empty first room before him puts the red point out.
    practices.beaginPractice_REQ(trainee().id, practices.getRooms()[1].siteId);
    player.pass(1);
    EXPECT_FALSE(shows());
}
