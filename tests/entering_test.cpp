/*
 * Follows a player from the choice of a server into the town and through what may disturb him on
 * the way and there. The tests drive the screen, let time pass and have the local server hold,
 * refuse or push messages at chosen moments; the number of requests it received then shows whether
 * the client asked again or kept still. Others cover the role's own data: the change of day,
 * pushed values, the news of a new level and the modules it opens. The last test checks what is
 * handed to the host under different `SDK_NAME` values.
 */
#include "engine/base/json.h"
#include "engine/host/recording_host.h"
#include "engine/widgets/digits.h"
#include "game/account/channel_reports.h"
#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/battle/model_fight.h"
#include "game/session/def_modules.h"
#include "game/stage/views_manager.h"
#include "game/text/time_util.h"
#include "localserver/battle.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// Requests are known by their numbers: 2.2 brings the role at login, 2.1 creates one, 2.4 has to
// be answered before the town stands, and 2.17 saves how far the opening has been heard.
class EnteringTest : public testing::Test {
protected:
    bool inTown() const { return viewsManager().getCurrentSceneName() == "MainScene"; }
    void reachTown() {
        player.passUntil("the town stands", [this] { return inTown(); });
    }
    // A new role first hears how everything began.
    void hearOpening() {
        player.passUntil("the story begins",
                         [] { return viewsManager().isOpen("game.views.story.StoryView"); });
        // At most 300 taps, 0.3 seconds apart, lead through the story. Whether they were enough is
        // decided by the wait for the town behind the loop.
        for (int taps = 0; taps < 300 && !inTown(); taps++) {
            player.tap(Vec2{540, 430});
            player.pass(0.3);
        }
        reachTown();
    }
    size_t count(const char* service) const { return player.server.received(service).size(); }
    // Keeps the order in which the steps were sent, so a test can compare the whole course at
    // once.
    std::vector<std::string> savedProgress() const {
        std::vector<std::string> saved;
        for (auto& request : player.server.received("2.17"))
            saved.push_back(request.fields["guideString"].text());
        return saved;
    }

    Player player;
};

TEST_F(EnteringTest, ANewPlayerNamesARoleAndEntersTheTown) {
    player.enterServer();
    player.pass(2.6);
    const std::string proposed = player.read("inputName");
    player.tap("btnName");
    EXPECT_NE(player.read("inputName"), proposed);

    // Six Chinese characters fit, or nine Latin letters. What is written beyond that is cut from
    // the end.
    const std::pair<const char*, const char*> names[] = {{"一二三四五六", "一二三四五六"},
                                                         {"一二三四五六七", "一二三四五六"},
                                                         {"abcdefghi", "abcdefghi"},
                                                         {"abcdefghij", "abcdefghi"}};
    for (auto& [written, kept] : names) {
        player.write("inputName", written);
        EXPECT_EQ(player.read("inputName"), kept);
    }
    // A name of nothing but a space is refused by the client itself, before any 2.1 goes out.
    player.write("inputName", " ");
    player.tap("btnEnter");
    EXPECT_TRUE(player.reads("昵称不能为空"));
    EXPECT_EQ(count("2.1"), 0u);

    // The spaces around the name are dropped before it is shown or sent.
    player.write("inputName", " 云小满 ");
    player.tap("btnEnter");
    // The story calls him by that name before the server has let him in.
    for (int taps = 0; taps < 40 && !player.sees("roleImg"); taps++) {
        player.tap(Vec2{540, 430});
        player.pass(0.3);
    }
    EXPECT_EQ(player.read("nameLabel"), "云小满");
    hearOpening();
    const Value asked = player.server.received("2.1").at(0).fields;
    EXPECT_EQ(asked["name"], "云小满");
    EXPECT_EQ(asked["sex"], 1);
    EXPECT_EQ(savedProgress(), (std::vector<std::string>{"0:-1", "0:-4", "0:-5", "0:-6"}));
    EXPECT_EQ(model<ModelUser>().getRoleValue("name"), "云小满");
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI), 50000);
}

// The server may let a new player fight before he is in the town.
TEST_F(EnteringTest, TheOpeningGoesOnBehindABattle) {
    player.enterServer();
    player.pass(3);
    player.tap("btnEnter");
    player.pass(4);
    const Fight fight{.cause = FIGHT_REASON_CREATE,
                      .left = partnerTeam("小满", {2, 1}, 20),
                      .right = partnerTeam("燕七", {5}, 1)};
    player.server.push("9.100", fightOut(fight).report);
    // The battle needs a moment to begin. Without it `inFight` could still be false, and the wait
    // below would end at once.
    player.pass(1);
    player.passUntil("the battle is over", [] { return !model<ModelFight>().inFight; });
    hearOpening();
}

TEST_F(EnteringTest, ARefusedOrUnansweredCreationCanBeRepeated) {
    player.enterServer();
    player.pass(2.6);
    // The creation stays unanswered. The count of one at the end shows that the client didn't try
    // to create a second role, but came in by a login that found the first.
    player.server.hold("2.1");
    player.tap("btnEnter");
    player.pass(10);
    // The role has been created meanwhile, and the next login finds it.
    player.server.addRole(Player::ACCOUNT, Record{{"name", "云小满"}});
    player.pass(10);
    hearOpening();
    EXPECT_EQ(count("2.1"), 1u);
}

TEST_F(EnteringTest, WhoHasARoleAfterAllEntersWithIt) {
    player.enterServer();
    player.pass(2.6);
    player.server.refuse("2.1", 2);
    player.tap("btnEnter");
    // The refusal leaves the window open, so the same button can be tapped again. By then the
    // account has a role, and the player enters under its name.
    EXPECT_TRUE(player.sees("btnEnter"));
    player.pass(0.5);
    player.server.addRole(Player::ACCOUNT, Record{{"name", "燕七"}});
    player.tap("btnEnter");
    hearOpening();
    EXPECT_EQ(model<ModelUser>().getRoleValue("name"), "燕七");
}

// Who was interrupted hears it from the beginning, and a lost line doesn't disturb him.
TEST_F(EnteringTest, TheOpeningIsHeardToItsEnd) {
    // 0:-1 is the first step that is ever saved. The opening starts over all the same, so this
    // step is saved again and the list is complete.
    player.server.addRole(Player::ACCOUNT, Record{{"guideString", "0:-1"}});
    player.enterServer();
    player.pass(3);
    player.server.cut();
    player.pass(3);
    hearOpening();
    EXPECT_EQ(savedProgress(), (std::vector<std::string>{"0:-1", "0:-4", "0:-5", "0:-6"}));
}

TEST_F(EnteringTest, AReturningPlayerGoesStraightToTheTown) {
    // Progress 5:3 lies behind the opening, so no story plays and no 2.17 is sent.
    player.enterTown(Record{{"name", "燕七"}, {"level", 12}, {"guideString", "5:3"}});
    EXPECT_TRUE(player.reads("燕七"));
    EXPECT_TRUE(savedProgress().empty());
    EXPECT_EQ(player.server.received().back().service, "2.4");
}

TEST_F(EnteringTest, ALostConnectionOnTheWayLeadsToOneTown) {
    player.server.addRole(Player::ACCOUNT, {});
    // Without an answer to 2.4 the client is logged in but stays at the progress bar. That is
    // where the line gets cut.
    player.server.hold("2.4");
    player.enterServer();
    player.pass(2);
    EXPECT_TRUE(player.sees("ProgressBar"));
    // What the server tells meanwhile counts.
    player.server.push("2.101", Record{{"changes", List{Record{{"code", 2}, {"cvalue", 7}}}}});
    player.pass(0.1);
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI), 7);

    player.server.cut();
    player.pass(1);
    // The second 2.2 is the new login. The town still has to wait for 2.4.
    EXPECT_EQ(count("2.2"), 2u);
    EXPECT_FALSE(inTown());
    player.server.release("2.4");
    reachTown();
    // The scene is compared by its address: if the first login's way into the town went on as
    // well, it would put another scene in this place.
    Scene* town = engine().stage.getScene();
    player.pass(3);
    EXPECT_EQ(engine().stage.getScene(), town);
}

TEST_F(EnteringTest, ALostConnectionInTheTownDisturbsNothing) {
    player.enterTown(Record{{"level", 12}});
    player.tap("btnConfig");
    player.pass(0.5);
    // While the new login is unanswered the client has to keep what it knows, such as the modules
    // that are open.
    player.server.hold("2.2");
    player.server.cut();
    player.pass(0.5);
    EXPECT_TRUE(model<ModelUser>().isModuleOpen(MODULE_COPY));
    // The new login brings another amount, 777. The window that was open stays, 2.4 isn't asked
    // for again, and the amount is seen once the window is closed.
    player.server.answer("2.2", Record{{"roleId", 1}, {"resources", List{"2:777"}}});
    player.server.release("2.2");
    player.pass(0.2);
    EXPECT_TRUE(player.reads("进入游戏"));
    EXPECT_TRUE(player.sees("btnClose"));
    EXPECT_EQ(count("2.4"), 1u);
    player.tap("btnClose");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("777"));
}

TEST_F(EnteringTest, WhatARoomAsksForGoesOutOnceMoreWhenTheAnswerIsLost) {
    player.server.hold("11.0");
    player.enterTown();
    player.passUntil("the bag is asked for again", [&] { return count("11.0") == 2; });
    // Another minute of silence mustn't bring a third request.
    player.pass(60);
    EXPECT_EQ(count("11.0"), 2u);
    EXPECT_EQ(count("2.4"), 1u);
}

TEST_F(EnteringTest, WhatARoomWasRefusedItAsksForWhenItOpens) {
    // Pairs each request with the room that has to repeat it when it opens.
    constexpr struct {
        const char* service;
        int module;
    } rooms[] = {{"2.4", MODULE_CHARACTER_LIST},
                 {"2.8", MODULE_STORY},
                 {"3.2", MODULE_CHAT},
                 {"3.4", MODULE_EMAIL},
                 {"7.2", MODULE_EQUIPMENT_SPECIAL},
                 {"8.2", MODULE_COPY},
                 {"10.0", MODULE_HAREM},
                 {"11.0", MODULE_BAG},
                 {"12.0", MODULE_ARENA},
                 {"14.0", MODULE_XUNLIAN},
                 {"15.0", MODULE_CARD},
                 {"16.0", MODULE_SHOP_ARENA},
                 {"17.1", MODULE_DAILY},
                 {"17.4", MODULE_TASK},
                 {"18.0", MODULE_HERO_TRIAL},
                 {"19.3", MODULE_REWARD_HALL},
                 {"20.3", MODULE_CARNIVAL},
                 {"20.8", MODULE_ACTIVITY},
                 {"21.0", MODULE_FRIEND},
                 {"22.0", MODULE_SEKKOKU},
                 {"23.0", MODULE_GUILD},
                 {"24.0", MODULE_XIN_FA}};
    player.chooseServer(Player::VETERAN);
    // Refused before the game is entered, so the town is reached without these answers.
    for (auto& room : rooms) player.server.refuse(room.service, 3);
    player.tap("btnEnterGame");
    reachTown();
    for (auto& room : rooms) {
        // Counted right before the room opens, so that requests made earlier don't count for it.
        const size_t asked = count(room.service);
        goToModule(room.module);
        player.pass(1);
        EXPECT_GT(count(room.service), asked) << room.service;
    }
}

TEST_F(EnteringTest, ASilentServerStrandsNobody) {
    player.server.addRole(Player::ACCOUNT, {});
    player.server.hold("2.2");
    player.enterServer();
    player.pass(20);
    EXPECT_TRUE(player.reads("服务器没有回应"));
    player.server.release("2.2");

    // The silence is tried at both waits, first for the login and then for 2.4. After the first
    // the player cancels and enters anew; after the second a confirmation is enough.
    player.server.hold("2.4");
    player.tap("btnCancel");
    player.tap("btnEnterGame");
    player.pass(21);
    EXPECT_TRUE(player.reads("服务器没有回应"));
    player.server.release("2.4");
    player.tap("btnConfirm");
    reachTown();
}

TEST_F(EnteringTest, AnAccountThatIsTakenOverLogsInAgain) {
    player.enterTown();
    player.server.push("1.100", Record{{"type", 8}});
    player.pass(0.1);
    EXPECT_TRUE(player.reads("账号在其他地方登录"));
    // After a takeover a broken line mustn't lead to a new login by itself, or two devices would
    // keep throwing each other out. The count of 1.1 stays at one until the player confirms.
    player.server.cut();
    player.pass(1);
    EXPECT_EQ(count("1.1"), 1u);
    player.tap("btnConfirm");
    player.pass(4);
    EXPECT_FALSE(model<ModelUser>().isRole());
    player.tap("btnClose");
    player.tap("btnEnterGame");
    reachTown();
}

TEST_F(EnteringTest, WhoComesJustBeforeMidnightSeesTheNewDay) {
    const double now = player.server.now() / 1000;
    // `getSecTime` gives milliseconds, while `now` is in seconds here. The clock moves to seven
    // seconds before midnight, so the day has changed by the end of the 20 seconds below and 2.4
    // goes out a second time.
    player.server.pass(TimeUtil::getSecTime(24, now) / 1000 - now - 7);
    player.enterTown();
    player.pass(20);
    EXPECT_EQ(count("2.4"), 2u);
}

TEST_F(EnteringTest, ANewDayAsksForEverythingOnce) {
    // Here both times are in milliseconds, and `evening` is ten seconds before midnight. If it is
    // already later than that, `max` leaves the clock alone instead of turning it back.
    const double now = player.server.now(), evening = TimeUtil::getSecTime(24, now / 1000) - 10000;
    player.server.pass(std::max(0., evening - now) / 1000);
    player.enterTown(Record{{"buyTimes", List{3, 1, 0, 0}}});
    auto& user = model<ModelUser>();
    // Two of the times lie before midnight and two behind it. The first of the new day raises the
    // count of 2.4 to two, and the second mustn't raise it again.
    for (double time : {evening, evening + 5000, evening + 20000, evening + 30000}) {
        const bool isNewDay = time > evening + 10000;
        if (isNewDay) player.server.role().set("buyTimes", List{0, 0, 0, 0});
        player.server.answer("1.3", Record{{"serverTime", time}});
        // Long enough for the client to ask for the time and get the prepared answer.
        player.pass(10.1);
        EXPECT_EQ(count("2.4"), isNewDay ? 2u : 1u);
        EXPECT_EQ(user.getRoleValue("buyTimes")[0].integer(), isNewDay ? 0 : 3);
    }
}

TEST_F(EnteringTest, PushesKeepAccountAndRoleUpToDate) {
    player.enterTown();
    auto& user = model<ModelUser>();
    EXPECT_FALSE(user.isModuleOpen(MODULE_ARENA));
    // None of these answers a request, so the client has to file the values by itself: `vipLv`
    // with the account; `level`, `combat` and `firstString` with the role.
    player.server.push("2.107", Record{{"systemKeys", List{MODULE_ARENA, MODULE_COPY}}});
    player.server.push("2.103", Record{{"level", 10}, {"exps", 300}, {"levelup", 1}});
    player.server.push("2.105", Record{{"combat", 4321}, {"change", 21}});
    player.server.push("5.100", Record{{"vipLv", 2}, {"vipExp", 60}});
    player.server.push("5.101", Record{{"count", 1}, {"total", 6}, {"firstString", "6"}});
    player.pass(0.1);
    EXPECT_TRUE(user.isModuleOpen(MODULE_ARENA));
    EXPECT_EQ(user.getRoleValue("level"), 10);
    EXPECT_EQ(user.getRoleValue("combat"), 4321);
    EXPECT_EQ(user.getUserValue("vipLv"), 2);
    EXPECT_EQ(user.getRoleValue("firstString"), "6");
    EXPECT_EQ(user.getFirstPayRewardState(), ModelUser::RewardWaits);
}

TEST_F(EnteringTest, TheNewsOfANewLevelWaitsForWhatBroughtIt) {
    player.enterTown(Record{{"level", 27}, {"resources", List{"5:80"}}});
    // The level is 28 in each push, so from the second one on it is `levelup` that makes it news.
    // Returns whether the window came by itself within half a second.
    auto gainLevel = [&](int cause) {
        player.server.push(
            "2.103", Record{{"level", 28}, {"levelup", 1}, {"maxPhysical", 114}, {"changeType", cause}});
        player.pass(0.5);
        return player.sees("digitsLevelAfter");
    };
    EXPECT_TRUE(gainLevel(1001));
    // The push carries only the new level and maximum. The 80 is what the role already has, and
    // the window shows 25 less, 55, as the amount before.
    const std::pair<const char*, const char*> numbers[] = {
        {"digitsLevelBefore", "27"},   {"digitsLevelAfter", "28"}, {"digitsPhysicalBefore", "55"},
        {"digitsPhysicalAfter", "80"}, {"digitsMaxBefore", "112"}, {"digitsMaxAfter", "114"}};
    for (auto& [name, number] : numbers)
        EXPECT_EQ(dynamic_cast<Digits&>(player.look(name)).getNumber(), number) << name;
    EXPECT_TRUE(player.reads("31级开启"));
    player.tap("btnClose");
    player.pass(0.5);

    // Some screens ask for the news when they close; after a fight it comes by itself.
    auto& hub = model<MessagerCenter>();
    // Cause 1013 passes over the end of a fight and waits for SHOW_LEVEL_UP. Cause 1014 is shown
    // at the end of the fight, and asking afterwards brings nothing more.
    const struct {
        int cause;
        bool afterFight, whenAsked;
    } causes[] = {{1013, false, true}, {1014, true, false}};
    for (auto& [cause, afterFight, whenAsked] : causes) {
        SCOPED_TRACE(cause);
        EXPECT_FALSE(gainLevel(cause));
        hub.send(Event::FIGHT_END);
        player.pass(1);
        EXPECT_EQ(player.sees("digitsLevelAfter"), afterFight);
        if (afterFight) player.tap("btnClose");
        player.pass(0.5);
        hub.send(Event::SHOW_LEVEL_UP);
        player.pass(0.5);
        EXPECT_EQ(player.sees("digitsLevelAfter"), whenAsked);
        if (whenAsked) player.tap("btnClose");
        player.pass(0.5);
    }
}

TEST_F(EnteringTest, TheRoleTakesOneLoginPrizeAtATime) {
    player.enterTown();
    auto& user = model<ModelUser>();
    std::string taken;
    // Declared after `taken`, so it is destroyed first and the listener can't write into a string
    // that is gone.
    Lifetime life;
    model<MessagerCenter>().listen(Event::GET_LOGIN_PRIZE_SUC, life,
                                   [&](const Value& prize) { taken += prize["baseId"].text(); });
    // The refusal of 1 has to free the way for the next request, so 2 goes out. 3 is asked for
    // while 2 is unanswered and is dropped, which makes two requests and one prize.
    player.server.refuse("2.14", 3);
    user.sendLoginPrize(1);
    player.pass(0.1);
    player.server.answer("2.14", Record{{"sevenDays", List{1, 2}}});
    user.sendLoginPrize(2);
    user.sendLoginPrize(3);
    player.pass(0.1);
    EXPECT_EQ(count("2.14"), 2u);
    EXPECT_EQ(taken, "2");
    EXPECT_EQ(user.getRoleValue("sevenDays").size(), 2u);
}

TEST_F(EnteringTest, AnotherPlayersLineUpCanBeLookedAt) {
    player.enterTown();
    Value found;
    // `found` is filled when the answer arrives, so time has to pass before it is read.
    model<ModelUser>().serchRoleBattle(20011, [&](const Value& answer) { found = answer["formations"]; });
    player.pass(0.1);
    EXPECT_EQ(player.server.received("2.19").at(0).fields["roleKey"], 20011);
    ASSERT_EQ(found.size(), 5u);
    EXPECT_EQ(found[0], Value(Record{{"fatherId", 14}, {"position", 1}, {"level", 24}, {"quality", 4}}));
}

TEST_F(EnteringTest, ANewLevelTellsWhichModulesItOpens) {
    // For each level: the module it opens, 0 for none, and those announced next, in their order.
    // At 28 the modules 10014 and 17004 have left the list, and at 45 nothing is left to come.
    const struct {
        int level;
        int opened;
        std::vector<int> next;
    } levels[] = {{1, 0, {12000, 10014, 17004, 17000}},
                  {10, 12000, {10014, 17004, 17000}},
                  {28, 90005, {22000, 13000, 10016}},
                  {45, 10016, {}}};
    player.startWith(installRooms());
    for (auto& [level, opened, next] : levels) {
        SCOPED_TRACE(level);
        model<ModelUser>().takeRole(Record{{"level", level}});
        std::vector<int> upcoming;
        // What is marked as opened has to be the expected module. The others are gathered and
        // compared as a whole, so their order counts too.
        for (const Value& shown : model<ModelUser>().getModuleOpenData().items())
            if (shown["isOpened"].isYes())
                EXPECT_EQ(shown["dic"]["id"], opened);
            else
                upcoming.push_back(shown["dic"]["id"].integer());
        EXPECT_EQ(upcoming, next);
    }
}

TEST(ChannelReports, EveryChannelHearsWhoEnters) {
    // The same role takes another form for each channel: its id is a bare number for qb, text for
    // uc and vivo, and missing for huawei.
    const struct {
        const char *sdk, *method;
        Value arguments;
    } channels[] = {
        {"qb", "SetExtRoleData",
         List{"{'_id':'enterServer', 'roleId':12345678901234568, 'roleName':'燕七','roleLevel':12, "
              "'zoneId':3, 'zoneName':'三区','balance':80, 'vip':0, 'partyName':'无帮派'}"}},
        {"uc", "submitExtendData",
         List{"'roleId':'12345678901234568','roleName':'燕七','roleLevel':'12','zoneId':'3','zoneName':'"
              "三区'"}},
        {"huawei", "saveRoleInfoSDKHuawei", List{"12", "燕七", "三区", "nodata"}},
        {"vivo", "saveRoleInfo", List{"12345678901234568", "12", 3, "燕七", "三区"}},
        {"nosdk", "login", List{"account"}},
    };
    for (auto& [sdk, method, arguments] : channels) {
        SCOPED_TRACE(sdk);
        // Made anew for each channel, so a call recorded for the one before can't be taken for
        // this one's.
        Player player("android");
        player.startWith(installRooms());
        config().SDK_NAME = sdk;
        config().SERVER_CONFIG = Record{{"serverKey", 3}, {"serverName", "三区"}};
        // The id lies above 2^53, where a double can't hold odd numbers. Being even, it keeps all
        // its digits even if it passes through one.
        model<ModelUser>().takeRole(Record{
            {"roleId", 12345678901234568}, {"name", "燕七"}, {"level", 12}, {"resources", List{"2:80"}}});
        config().HTTP_LOGIN_ACCOUNT = "account";
        ChannelReports::entered();
        auto* call = dynamic_cast<RecordingHost&>(*engine().host).last(method);
        ASSERT_TRUE(call);
        // Comparing the JSON texts keeps numbers and strings apart: 12 and "12" are different
        // arguments.
        EXPECT_EQ(writeJson(call->arguments), writeJson(arguments));
    }
}
