/*
 * Plays sessions against a test server whose answers are held, refused or silenced and whose
 * connection is cut, then checks what the client asks, shows and keeps. Each test sets its fault
 * before the step that meets it, moves time on with player.pass(), and judges by requests counted
 * per service, texts on the screen and boxes in the system layer. The fixture gives every test its
 * own player; the last test stands outside it, as it needs a new one in each round.
 */
#include "engine/draw/picture_loader.h"
#include "game/account/model_user.h"
#include "game/arena/model_competition_room.h"
#include "game/arts/model_xinfa.h"
#include "game/destiny/model_destiny.h"
#include "game/draws/model_pop_card.h"
#include "game/dungeons/model_copy.h"
#include "game/equipment/model_equipment.h"
#include "game/exploration/model_exporle.h"
#include "game/friends/model_friend.h"
#include "game/harem/model_capture.h"
#include "game/harem/model_harem.h"
#include "game/items/model_prop.h"
#include "game/partners/model_role.h"
#include "game/practice/model_practices.h"
#include "game/shops/model_mall.h"
#include "game/stage/alert_view.h"
#include "game/stage/views_manager.h"
#include "game/tasks/model_task.h"
#include "game/team/model_head_icons.h"
#include "game/text/time_util.h"
#include "game/trials/daily/model_daily.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// What a player meets when the line breaks or the server turns him away: he always gets on, is told once, and
// never sees what isn't his.
class BadLineTest : public testing::Test {
protected:
    bool inTown() const { return viewsManager().getCurrentSceneName() == "MainScene"; }
    // The condition also moves things on: while a story module is current, each call taps the
    // screen before it looks for the town.
    void reachTown() {
        player.passUntil("the town stands", [this] {
            // A new player hears the opening story first.
            if (viewsManager().getCurrentModuleName().module.find(".story.") != std::string::npos)
                player.tap(Vec2{540, 430});
            return inTown();
        });
    }
    // Counts what the server has received so far, not what is new, so a test that has already
    // caused traffic must take the number beforehand and compare.
    size_t count(const char* service) const { return player.server.received(service).size(); }
    static int countBoxes() {
        int boxes = 0;
        for (auto& child : viewsManager().getSystemLayer().getChildren())
            boxes += dynamic_cast<AlertView*>(child.get()) != nullptr;
        return boxes;
    }
    // Every connection ends as soon as it stands.
    void passCutting(double seconds) {
        // Goes in frames of a thirtieth of a second and cuts before each, so no connection lives
        // longer than one frame.
        for (double passed = 0; passed < seconds; passed += 1.0 / 30) {
            player.server.cut();
            player.pass(1.0 / 30);
        }
    }

    Player player;
};

TEST_F(BadLineTest, ALogoutAtTheLoginEndsTheSession) {
    // A model type that only this test knows. The session makes it on first use, so a role of 0
    // after the logout shows that the whole session was replaced, not just the user's data
    // cleared.
    struct Seen {
        int role = 0;
    };
    player.chooseServer();
    player.server.refuse("2.2", 7);
    player.tap("btnEnterGame");
    player.pass(1);
    model<Seen>().role = 1;
    EXPECT_TRUE(model<ModelUser>().isRole());
    player.tap("btnLogout");
    player.pass(1);
    EXPECT_EQ(model<Seen>().role, 0);
    EXPECT_FALSE(model<ModelUser>().isRole());
}

TEST_F(BadLineTest, AServerThatHangsUpIsNotFlooded) {
    player.chooseServer();
    // With the login held, the cuts always meet a request still waiting for its answer. Three
    // seconds of them may not produce a second 1.1.
    player.server.hold("1.1");
    player.tap("btnEnterGame");
    passCutting(3);
    EXPECT_TRUE(player.reads("无法连接服务器"));
    EXPECT_EQ(count("1.1"), 1u);
    player.server.release("1.1");
    player.tap("btnConfirm");
    player.tap("btnEnterGame");
    reachTown();

    player.server.hold("1.1");
    passCutting(1);
    EXPECT_TRUE(player.reads("您的网络不太给力哦~"));
    EXPECT_EQ(countBoxes(), 0);
    passCutting(10);
    EXPECT_TRUE(player.reads("网络君掉线了"));
    // The count runs from the start of the test: one login that failed, one that led into the
    // town, and so two attempts at coming back during eleven seconds of cuts.
    EXPECT_EQ(count("1.1"), 4u);
    player.server.release("1.1");
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_TRUE(player.reads("进入游戏"));
    EXPECT_EQ(countBoxes(), 0);
}

TEST_F(BadLineTest, ASilentServerIsGivenUpWithTheTruth) {
    player.chooseServer();
    player.server.setQuiet(true);
    player.tap("btnEnterGame");
    player.pass(20);
    EXPECT_TRUE(player.reads("服务器没有回应"));
    player.server.setQuiet(false);
    player.tap("btnConfirm");
    player.tap("btnEnterGame");
    reachTown();
}

TEST_F(BadLineTest, AServerThatLetsInAndHangsUpIsNotFloodedEither) {
    player.enterTown();
    player.pass(15);
    const size_t before = count("1.1");
    for (double passed = 0; passed < 30; passed += 1.0 / 30) {
        // Unlike passCutting(), this lets a connection stand until the client has sent its login.
        // The first frame cuts the standing line; from the first new 1.1 on, every frame cuts
        // again. As the login isn't held, success at logging in must not reset the limit on
        // attempts.
        if (count("1.1") > before) player.server.cut();
        if (passed == 0) player.server.cut();
        player.pass(1.0 / 30);
    }
    EXPECT_LE(count("1.1") - before, 3u);
    EXPECT_TRUE(player.reads("网络君掉线了"));
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_TRUE(player.reads("进入游戏"));
}

TEST_F(BadLineTest, ALineThatEndsBehindTheLoginIsNoSilence) {
    player.chooseServer();
    player.server.hold("1.1");
    player.tap("btnEnterGame");
    player.pass(0.5);
    player.server.release("1.1");
    // The cut comes right behind the released answer. The client has to treat this as a broken
    // line and come back by itself: nothing is tapped before the town is reached.
    player.server.cut();
    player.pass(0.1);
    EXPECT_FALSE(player.reads("服务器没有回应"));
    reachTown();
}

TEST_F(BadLineTest, OneBoxTellsOfSilenceAndGoesWithIt) {
    player.chooseServer();
    player.server.hold("2.4");
    player.tap("btnEnterGame");
    player.pass(21);
    EXPECT_TRUE(player.reads("服务器没有回应"));
    player.tap("btnConfirm");
    // The first box was confirmed while 2.4 was still held, so the silence lasts and is told
    // again. It must be one box then, not a second on top of the first.
    player.pass(21);
    EXPECT_EQ(countBoxes(), 1);
    player.server.release("2.4");
    player.tap("btnConfirm");
    reachTown();
    EXPECT_EQ(countBoxes(), 0);
}

// What changes something is asked for once, however often the player taps and whatever the line does, and the
// room asks what became of it.
TEST_F(BadLineTest, NothingIsPaidTwice) {
    player.enterTown(Player::VETERAN);
    model<ModelExporle>().reqExporleData();
    player.pass(0.5);
    const double partner = model<ModelRole>().listCharacters().front()->id,
                 room = model<ModelPractices>().getRooms().front().siteId;
    // Each row pairs a request that changes something with the one that asks for the state
    // afterwards. The question may belong to another group, as with 16.2 and 11.0.
    const struct {
        const char *change, *question;
        std::function<void()> ask;
    } cases[] = {
        {"2.10", "2.4", [=] { model<ModelRole>().upQuality_REQ(partner); }},
        {"2.16", "2.2", [] { model<ModelHeadIcons>().useHeadIcon_REQ(2); }},
        {"2.18", "2.2", [] { model<ModelDestiny>().strongSkyfate_RQE(); }},
        {"7.8", "7.2", [] { model<ModelEquipment>().newEquipment_REQ(1, {}); }},
        {"8.4", "8.2", [] { model<ModelCopy>().reqSweepData(3, 1); }},
        {"10.1", "10.0", [] { model<ModelHarem>().reqIntimateScene(3, [](const Value&) {}); }},
        {"10.9", "10.14", [] { model<ModelCapture>().reqCaptureFight({}, {}); }},
        {"11.3", "11.0", [] { model<ModelProp>().saleProp(7000, 1); }},
        {"14.3", "14.0", [=] { model<ModelPractices>().strongPractice_REQ(room); }},
        {"15.1", "15.0", [] { model<ModelPopCard>().reqPopCardData(ModelPopCard::Supreme, 10); }},
        {"16.2", "11.0", [] { model<ModelMall>().refresh_REQ(ModelMall::MainSceneMall); }},
        {"17.3", "17.1", [] { model<ModelDaily>().sendDailyBuyCount(); }},
        {"17.5", "17.4", [] { model<ModelTask>().reqGetTaskData({.baseKey = 1}); }},
        {"24.3", "24.0", [] { model<ModelXinfa>().levelup_REQ(1); }},
        {"25.4", "25.0", [] { model<ModelExporle>().reqExporleReset(1); }},
    };
    // The whole table runs twice on the same player, first with a cut line and then with mere
    // silence, which is why the counts are taken anew for each row.
    for (bool isCut : {true, false})
        for (auto& [change, question, ask] : cases) {
            SCOPED_TRACE(change);
            const size_t changes = count(change), questions = count(question);
            player.server.hold(change);
            // The second call comes while the first is unanswered and must send nothing. After a
            // cut the question has to follow within 11.6 seconds. Without one the client still
            // waits at 11.6 and asks by 12.6, since the answer might yet come.
            for (int taps = 0; taps < 2; taps++) ask();
            player.pass(0.1);
            if (isCut) player.server.cut();
            player.pass(11.5);
            EXPECT_EQ(count(question) > questions, isCut) << "it may still be answered";
            player.pass(1);
            EXPECT_EQ(count(change), changes + 1);
            EXPECT_GT(count(question), questions);
            player.server.release(change);
            player.pass(0.1);
        }
}

TEST_F(BadLineTest, ANewRoleIsAskedForOnce) {
    // The line breaks while 2.1 is held, so the client can't know whether the role was made. If
    // the server has it, the player gets into the town without another tap; if not, he has to tap
    // again.
    for (bool isCreated : {true, false}) {
        SCOPED_TRACE(isCreated);
        const std::string account = isCreated ? "甲" : "乙";
        player.server.centre.addAccount(account, "1");
        player.start();
        player.write("inputAccount", account);
        player.write("inputPwd", "1");
        player.tap("btnLogin");
        player.tap("btnClose");
        player.tap("btnEnterGame");
        player.pass(2.6);
        const size_t before = count("2.1");
        player.server.hold("2.1");
        player.tap("btnEnter");
        player.pass(0.5);
        if (isCreated) player.server.addRole(account, Record{{"name", "云小满"}});
        player.server.cut();
        player.pass(0.5);
        player.server.release("2.1");
        // Has to be checked before the second tap, which rightly sends another 2.1.
        EXPECT_EQ(count("2.1"), before + 1);
        if (!isCreated) player.tap("btnEnter");
        reachTown();
        engine().settings.set("account", "");
    }
}

TEST_F(BadLineTest, WhomTheServerHasForgottenLogsInAnew) {
    player.enterServer();
    player.pass(2.6);
    for (const char* service : {"2.1", "2.0"}) player.server.refuse(service, 6);
    player.tap("btnEnter");
    player.pass(0.5);
    // The first login came from entering the server, the second from the refusal with 6, without
    // the player doing anything for it.
    EXPECT_EQ(count("1.1"), 2u);
    for (const char* service : {"2.1", "2.0"}) player.server.answer(service, {});
    player.tap("btnEnter");
    reachTown();
}

TEST_F(BadLineTest, WhoIsNotLoggedInAnyMoreLogsInAnew) {
    player.enterTown();
    player.server.refuse("12.5", 6);
    model<ModelCompetitionRoom>().getbuyFights_REQ(1, {});
    player.pass(20);
    // 12.5 stays refused for the whole twenty seconds, yet there is just one new login: the
    // refused request must not be sent again and again, each time causing another.
    EXPECT_EQ(count("1.1"), 2u);
    EXPECT_EQ(count("12.0"), 1u) << "the room looks what there is";
}

// Logging in anew doesn't open it: the others stay open all the same.
TEST_F(BadLineTest, ARoomThatKnowsNobodyClosesNoOther) {
    player.chooseServer();
    for (const char* service : {"8.2", "21.0"}) player.server.refuse(service, 6);
    player.tap("btnEnterGame");
    reachTown();
    player.pass(30);
    EXPECT_LE(count("1.1"), 3u);
    EXPECT_TRUE(inTown());
    EXPECT_EQ(countBoxes(), 0);
    // Whom the server forgets later logs in all the same.
    for (const char* service : {"8.2", "21.0"}) player.server.answer(service, {});
    player.server.cut();
    player.pass(11);
    // Read after the eleven seconds, so that logins caused by the cut don't count. The refusal
    // that follows must bring exactly one more, although the same service was refused in vain
    // before.
    const size_t before = count("1.1");
    player.server.refuse("21.0", 6);
    model<ModelFriend>().reqFriendData();
    player.pass(0.1);
    EXPECT_EQ(count("1.1"), before + 1);
}

TEST_F(BadLineTest, WhoseServerIsGoneIsSentToAnother) {
    // Has to be set before the server is chosen, because the label shows the remembered server
    // first. Only the failed connection makes the client fall back to one from the list.
    engine().settings.set("gameServer",
                          R"({"serverKey":9,"serverName":"九区","serverUrl":"127.0.0.1","socketPort":1})");
    player.chooseServer();
    EXPECT_EQ(player.read("labelServer"), "九区");
    player.tap("btnEnterGame");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("无法连接服务器"));
    player.tap("btnConfirm");
    EXPECT_EQ(player.read("labelServer"), "一区 云起");
    player.tap("btnEnterGame");
    reachTown();
}

TEST_F(BadLineTest, BoxesDontPileUp) {
    player.enterTown();
    config().SDK_NAME = "vivo";
    for (int times = 0; times < 3; times++) {
        engine().onBackKey();
        model<MessagerCenter>().send(Event::NO_ENOUGH_PHYSICAL);
        player.pass(0.5);
    }
    EXPECT_EQ(countBoxes(), 1);
    // Two things are open, the box and the window with btnExchange. One tap on each must do,
    // though both were called for three times.
    player.tap("btnCancel");
    player.tap("btnClose");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("btnExchange"));
    EXPECT_EQ(countBoxes(), 0);
}

TEST_F(BadLineTest, AResetTakesBoxesAndLeavesNotices) {
    player.enterTown();
    AlertView::doMarquee("第一条");
    AlertView::doMarquee("第二条");
    // The text holds markup and an escaped sign on purpose: the box has to show it letter by
    // letter.
    AlertView::confirm("<b>[名字]</b>&lt;确定?");
    player.pass(1);
    EXPECT_TRUE(player.reads("<b>[名字]</b>&lt;确定?"));
    app().reset();
    player.pass(2);
    EXPECT_EQ(countBoxes(), 0);
    EXPECT_TRUE(player.reads("第一条"));
    // The notices queue up and go on through the reset: the first is there after 3 seconds, the
    // second after 16, and after 31 both have had their turn.
    player.pass(13);
    EXPECT_TRUE(player.reads("第二条"));
    player.pass(15);
    EXPECT_FALSE(player.reads("第二条"));
}

TEST_F(BadLineTest, PurchasesSinceMidnightOutliveANightWithoutALine) {
    player.enterTown(Record{{"guideString", "99:1"}, {"buyTimes", List{3, 0, 0, 0}}});
    // Until the next heartbeat tells what the clock says.
    auto passHours = [&](double hours) {
        player.server.pass(hours * 3600);
        player.pass(10.1);
    };
    // Both times are in milliseconds, so dividing by 3600e3 gives hours. At 22:00 this is 2, and
    // passing one hour less than that leads to 23:00, where the three purchases must still count.
    const double toMidnight = (TimeUtil::getSecTime(24) - player.server.now()) / 3600e3;
    passHours(toMidnight - 1);
    EXPECT_EQ(model<ModelUser>().getRoleValue("buyTimes")[0].integer(), 3);
    // In the morning the server describes the role anew.
    player.server.pass(9 * 3600);
    player.server.answer("2.2", Record{{"roleId", 1}, {"buyTimes", List{1, 0, 0, 0}}});
    const size_t before = count("2.4");
    player.server.cut();
    player.pass(11);
    EXPECT_EQ(model<ModelUser>().getRoleValue("buyTimes")[0].integer(), 1);
    EXPECT_GT(count("2.4"), before);
    passHours(24);
    EXPECT_EQ(model<ModelUser>().getRoleValue("buyTimes")[0].integer(), 0);
}

TEST_F(BadLineTest, TheServersClockRunsBetweenHeartbeats) {
    player.enterTown();
    auto& user = model<ModelUser>();
    // Set in milliseconds, read in whole seconds: the 250 are dropped, and five seconds later the
    // clock shows exactly five more.
    user.setServerTime(1.7e12 + 250);
    EXPECT_EQ(user.getServerTime(), 1.7e9);
    player.pass(5);
    EXPECT_EQ(user.getServerTime(), 1.7e9 + 5);
}

TEST(BadLine, ALoginThatEndsBadlyIsForgotten) {
    for (const char* refused : {"1.1", "2.2"}) {
        SCOPED_TRACE(refused);
        Player player;
        auto inTown = [] { return viewsManager().getCurrentSceneName() == "MainScene"; };
        auto countLists = [&] { return player.server.received("2.4").size(); };
        // The rooms have their data while the town's pictures are still on their way.
        keepPictures(0);
        player.chooseServer();
        player.tap("btnEnterGame");
        auto passUntilAsked = [&](const char* service, size_t times) {
            // Steps of a millisecond stop the login right after a given request, which whole
            // frames would overshoot. The loop gives up after 2000 steps, and the extra step lets
            // the answer arrive.
            auto step = [&] { player.server.settle(), engine().advance(0.001); };
            for (int i = 0; i < 2000 && player.server.received(service).size() < times; i++) step();
            step();
        };
        passUntilAsked("2.4", 1);
        ASSERT_FALSE(inTown());

        player.server.refuse(refused, 7);
        player.server.cut();
        // The first request belongs to the login that was cut, the second to the attempt to come
        // back, which is refused.
        passUntilAsked(refused, 2);
        player.pass(1);
        // Pictures from the first login may finish loading by now, but must not open the town for
        // a login that has failed.
        ASSERT_FALSE(inTown());
        player.server.answer(refused, {});
        player.tap("btnEnterGame");
        player.passUntil("the town stands", inTown);
        // One list from the first login and one from the last. A third would mean that something
        // left over from the failed one still ran.
        EXPECT_EQ(countLists(), 2u);
    }
}
