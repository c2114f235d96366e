/*
 * Covers what a player is given and what he pays for: the hall of gifts, the daily sign-in, the
 * VIP window and the payment channels. The first three are played in the town through taps and a
 * simulated server, whose answers are refused, held back or replaced to see that nothing is taken
 * twice and nothing lost. The parts meet where nobody can pay, since the sign-in and the VIP
 * window then lead to the hall, whose gifts count as a payment. The payment tests do without a
 * town and read the calls recorded by the host.
 */
#include "engine/base/json.h"
#include "engine/host/recording_host.h"
#include "engine/widgets/digits.h"
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/items/prop_show_view.h"
#include "game/rewards/payment.h"
#include "game/rewards/reward_hall_main_view.h"
#include "game/rewards/sign.h"
#include "game/rewards/sign_days.h"
#include "game/rewards/sign_tips_view.h"
#include "game/rewards/vip_view.h"
#include "game/session/def_modules.h"
#include "game/stage/base_scene.h"
#include "game/stage/views_manager.h"
#include "game/start/native_bridge.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>

static bool isOpen(const char* view) {
    return viewsManager().isOpen(view);
}

namespace {
class Rewards : public testing::Test {
protected:
    // Takes the name of the button in the town that opens the window under test.
    void enter(const char* button) {
        player.enterTown();
        player.tap(button);
        player.pass(1);
    }
    // What the player has just received is shown over everything.
    void closeAwards() {
        // Several windows may follow one another, so it taps until none is open. The last pass
        // gives a window that waited behind them time to come up.
        while (isOpen(PropShowView::moduleName)) {
            player.tap(Vec2{540, 20});
            player.pass(0.5);
        }
        player.pass(0.5);
    }
    // Digits are pictures and not a label's text, so the number is asked from the widget. The cast
    // throws if the node is something else.
    std::string readDigits(const char* name) { return dynamic_cast<Digits&>(player.look(name)).getNumber(); }
    size_t count(const char* service) { return player.server.received(service).size(); }

    Player player;
};
} // namespace

// --- The hall

static Value gift(const Value& key, const char* name, const char* awards = "1:2:1000") {
    // The key may be a number or text. Awards are written as three numbers with the amount last,
    // joined by "#" when there are several.
    return Record{{"giftKey", key},
                  {"giftName", name},
                  {"description", "天凉加衣"},
                  {"modifyTime", 0},
                  {"something", awards}};
}

TEST_F(Rewards, GiftsAreTakenUntilNoneIsLeft) {
    enter("btnReward");
    EXPECT_EQ(count("19.3"), 1u);
    EXPECT_TRUE(player.reads("秒前"));
    player.server.refuse("19.4", 3);
    player.tap("btnGet");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("领奖失败,请重试!"));
    player.server.answer("19.4", {});
    const double keys[] = {35001, 35002};
    for (double key : keys) {
        ASSERT_TRUE(isOpen(RewardHallMainView::moduleName));
        // The second call for the same key comes before the first is answered and must send
        // nothing. With the refused attempt that makes 1 + 2 = 3 requests in all.
        model<ModelRewardHall>().receiveGift_REQ(key);
        model<ModelRewardHall>().receiveGift_REQ(key);
        player.pass(0.5);
    }
    EXPECT_EQ(count("19.4"), 3u);
    // With the last gift gone the hall closes by itself, and its button leaves the town.
    EXPECT_FALSE(isOpen(RewardHallMainView::moduleName));
    EXPECT_FALSE(player.sees("btnReward"));
}

TEST_F(Rewards, AGiftThatNamesAThingTwiceShowsOnePileOfBoth) {
    const char* key = "9007199254740993";
    // The first and the third entry name the same thing and add up to 1000 + 500 = 1500. The
    // second differs in its middle number and keeps its own pile of 5. The key is too large for a
    // double and has to go back to the server as the same text.
    player.server.answer("19.3", Record{{"gifts", List{gift(key, "冬衣", "1:2:1000#1:1:5#1:2:500")}}});
    enter("btnReward");
    EXPECT_TRUE(player.reads("x1500"));
    EXPECT_TRUE(player.reads("x5"));
    player.server.answer("19.4", Record());
    player.tap("btnGet");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("19.4").back().fields["giftKey"], key);
}

TEST_F(Rewards, AGiftWhoseAnswerWasLostHasComeAllTheSame) {
    player.server.answer("19.3", Record{{"gifts", List{gift(1, "冬衣"), gift(2, "手炉")}}});
    enter("btnReward");
    player.server.hold("19.4");
    player.tap("btnGet");
    // Set only after the hall has read the first list. The request for gift 1 gets no answer, but
    // the new list no longer has it, and the client takes that as proof that it was received,
    // without an error message.
    player.server.answer("19.3", Record{{"gifts", List{gift(2, "手炉")}}});
    player.pass(13);
    EXPECT_FALSE(player.reads("领奖失败,请重试!"));
    EXPECT_FALSE(player.reads("冬衣"));
    EXPECT_TRUE(player.reads("手炉"));
    player.server.release("19.4");
}

// On this machine nobody can pay; a gift does it for the player.
TEST_F(Rewards, EveryDayBringsGiftsAndAPurchase) {
    enter("btnReward");
    for (double key : {35001., 35002.}) model<ModelRewardHall>().receiveGift_REQ(key);
    player.pass(1);
    closeAwards();
    // The VIP level comes from the gifts alone, as no payment is made in this test.
    EXPECT_EQ(model<ModelUser>().getVipLevel(), 1);
    EXPECT_FALSE(player.sees("btnReward"));
    // The day passes on the server while the client stays open. The twelve seconds let it notice
    // the new day and bring the button back.
    player.server.pass(24 * 3600);
    player.pass(12);
    player.tap("btnReward");
    player.pass(1);
    EXPECT_TRUE(player.reads("每日补给"));
    EXPECT_TRUE(player.reads("掌柜的红包"));
}

// --- The sign-in

TEST_F(Rewards, ADaySaysWhetherItCanBeTaken) {
    player.enterTown();
    auto& user = model<ModelUser>();
    using enum SignDays::State;
    // Day 5 counts twice from VIP level 2 on, day 4 never.
    const struct {
        // With status 1, signs is the day that can be taken now: 5 opens day 5. With status 2 or 3
        // that day has been taken once and signs is already one further, so 6 still speaks of day
        // 5. Status 2 leaves a second reward, for which VIP level 1 is too low on day 5 and level
        // 2 is enough. With status 0 even day 4 lies ahead.
        int signs, status, vip;
        SignDays::State before, today, after;
        // Only the fifth case names another day. Day 4 asks for no VIP level, so with status 2 it
        // is open again even at level 0.
        int day = 5;
    } cases[] = {{5, 1, 0, Taken, Open, Ahead},         {6, 3, 9, Taken, Taken, Ahead},
                 {6, 2, 1, Taken, NeedsVip, Ahead},     {6, 2, 2, Taken, OpenAgain, Ahead},
                 {5, 2, 0, Taken, OpenAgain, Ahead, 4}, {5, 0, 0, Ahead, Ahead, Ahead}};
    for (auto& [signs, status, vip, before, today, after, day] : cases) {
        SCOPED_TRACE(std::to_string(signs) + " " + std::to_string(status) + " " + std::to_string(vip));
        user.setRoleValue("signs", signs);
        user.setRoleValue("signStatus", status);
        user.setUserValue("vipLv", vip);
        // The state is worked out from the three values in the model, so nothing has to be sent
        // between the cases.
        EXPECT_EQ(SignDays::stateOf(day - 1), before);
        EXPECT_EQ(SignDays::stateOf(day), today);
        EXPECT_EQ(SignDays::stateOf(day + 1), after);
    }
}

TEST_F(Rewards, ADayIsTakenOnceAndAgainWithAHigherLevel) {
    player.enterTown();
    EXPECT_TRUE(player.sees("btnSignRed"));
    player.tap("btnSign");
    player.pass(1);
    EXPECT_EQ(player.read("lab_day"), "已签到0天");
    // Holding the answer keeps the first tap pending, so that the second one falls into the wait
    // and must not send a request of its own.
    player.server.hold("2.13");
    player.tap("第1天");
    player.tap("第1天");
    player.server.release("2.13");
    player.pass(1);
    EXPECT_EQ(count("2.13"), 1u);
    closeAwards();
    EXPECT_EQ(player.read("lab_day"), "已签到1天");
    // The mark goes out although a second reward exists, because at his VIP level he can't take
    // it.
    EXPECT_FALSE(player.sees("btnSignRed"));

    // The first day counts twice for VIPs, who hear of it and are led to what counts as a payment here.
    ASSERT_TRUE(isOpen(SignTipsView::moduleName));
    player.tap("btnPay");
    player.pass(1);
    EXPECT_TRUE(isOpen(RewardHallMainView::moduleName));
    player.tap("btnClose");
    // What the server gives raises his VIP level, and with it the first day opens a second time.
    // The mark returns without the window being opened again.
    player.server.give("1:16:60");
    player.pass(1);
    EXPECT_TRUE(player.sees("btnSignRed"));
    player.tap("第1天");
    player.pass(1);
    closeAwards();
    EXPECT_EQ(count("2.13"), 2u);
    EXPECT_EQ(SignDays::stateOf(1), SignDays::Taken);

    // The next day brings the second reward, also for who has played on over midnight.
    player.server.pass(24 * 3600);
    player.pass(12);
    EXPECT_EQ(SignDays::stateOf(2), SignDays::Open);
    EXPECT_TRUE(player.sees("btnSignRed"));
}

// Also for who has taken nothing yet.
TEST_F(Rewards, AtAMonthsEndTheNextOneIsShown) {
    constexpr double DAYS = 24 * 3600;
    // Thirteen days on, the server stands on the last day of a month with 31 days. This happens
    // before the town is entered, so the client starts on that day.
    player.server.pass(13 * DAYS);
    enter("btnSign");
    // The reference is used again after midnight, so the window must fill the same list anew and
    // not replace it.
    const auto& list = dynamic_cast<ListView&>(player.look("containerSV"));
    EXPECT_EQ(list.getItemCount(), 31);
    player.passUntilHour(24);
    player.pass(12);
    EXPECT_EQ(list.getItemCount(), 30);
    EXPECT_EQ(SignDays::stateOf(1), SignDays::Open);
}

TEST_F(Rewards, LateInTheMonthTodayIsInSight) {
    player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}});
    // Written straight into the server's role, so the client has to look again to learn of it.
    // With signs at 25, days 1 to 24 are taken and day 25 is next.
    player.server.role().set("signs", 25);
    player.server.role().set("monthDays", 31);
    model<ModelUser>().lookAgain();
    player.pass(0.5);
    player.tap("btnSign");
    player.pass(1);
    player.server.hold("2.13");
    // Tapped without any scrolling, so the list must have moved to the current day by itself.
    player.tap("第25天");
    player.pass(13);
    EXPECT_EQ(player.read("lab_day"), "已签到24天");
    // The server's role now stands as if the sign-in had counted, and only then is the answer let
    // through. Until then the window must go on saying 24 days.
    player.server.role().set("signs", 26);
    player.server.role().set("signStatus", 3);
    player.server.answer("2.13", Record());
    player.server.release("2.13");
    player.pass(1);
    EXPECT_EQ(player.read("lab_day"), "已签到25天") << "a late answer counts";
}

// --- VIP levels and payments

TEST_F(Rewards, EveryWayToTheOffersArrives) {
    player.enterTown();
    // Waits for the window, checks that both it and the right panel in it are there, and closes
    // it, so that the next way starts from the town again. The panel matters because the offers
    // and the VIP levels share one view.
    auto arrives = [&](const char* shown, const char* view = VipView::moduleName) {
        player.pass(1);
        EXPECT_TRUE(isOpen(view));
        EXPECT_TRUE(player.sees(shown)) << shown;
        player.tap("btnClose");
        player.pass(1);
    };
    for (const char* button : {"btnChongzhi", "btnAddD"}) {
        SCOPED_TRACE(button);
        player.tap(button);
        arrives("renderPanel");
    }
    player.tap("btnVip");
    arrives("vipPanel");
    // Where nobody can pay, what counts as a payment lies in the hall.
    player.tap("btnFPay");
    player.pass(1);
    player.tap("btnOperate");
    arrives("scrollLayer", RewardHallMainView::moduleName);
}

TEST_F(Rewards, TheWindowTellsTheWayToTheNextLevel) {
    player.enterTown();
    const struct {
        // The bar counts from the start of the current level: level 1 begins at 60, so 180 in all
        // is shown as 120 of 240. The digits show the next level, 1 for level 0 and 2 for level 1,
        // except at 12, the highest, where they stay at 12 and Image_30 is gone.
        int level, experience;
        const char *progress, *shown;
    } cases[] = {{0, 0, "0/60", "1"}, {1, 180, "120/240", "2"}, {12, 320000, "20000/200000", "12"}};
    for (auto& [level, experience, progress, shown] : cases) {
        SCOPED_TRACE(level);
        model<ModelUser>().setUserValue("vipLv", level);
        model<ModelUser>().setUserValue("vipExp", experience);
        player.tap("btnVip");
        player.pass(1);
        EXPECT_EQ(player.read("barLabel"), progress);
        EXPECT_EQ(readDigits("digitsPrivileges"), shown);
        EXPECT_EQ(player.sees("Image_30"), level < 12);
        player.tap("btnClose");
        player.pass(1);
    }
    player.tap("btnVip");
    player.pass(1);
    // The server sends a lower level while the window is open. The bar keeps the values it was
    // opened with.
    player.server.push("5.100", Record{{"vipLv", 3}, {"vipExp", 700}});
    player.pass(0.5);
    EXPECT_EQ(player.read("barLabel"), "20000/200000") << "until it is opened again";
    // The levels go round in a circle: right of 12 comes 1, and left of 1 comes 12 again.
    player.tap("btnRight");
    player.pass(1);
    EXPECT_EQ(readDigits("digitsPrivileges"), "1");
    player.tap("btnLeft");
    player.pass(1);
    EXPECT_TRUE(player.reads(TableMetaHelper::getRow(DIC_VIPINFO, 12)["des"].text()));
}

TEST_F(Rewards, NobodyPaysOnADesktop) {
    enter("btnChongzhi");
    player.tap("6元");
    player.pass(0.6);
    EXPECT_TRUE(player.reads("支付功能仅在真机上有用!"));
}

TEST(Payment, GoesToTheChannel) {
    const Value offer = Record{{"id", 1}, {"money", 6}, {"zuanShi", 60}};
    const struct {
        // The same 6 is expected in the form of each channel: as "6", as "6.00", or in hundredths
        // as the number 600 or the text "600". Where "1001:77" appears, it joins the server's key
        // and the user's id. The channel without an SDK must call nothing, and iOS makes two
        // calls, submit before initPay.
        const char *platform, *channel, *calls;
    } cases[] = {
        {"android", "uc", R"(pay["6","1001","http://centre/"])"},
        {"android", "qb", R"(pay[600,"钻石",60,"1001:77","http://centre/pay.do"])"},
        {"android", "huawei",
         R"(pay["6.00","钻石","钻石x60","http://centre/pay.do?channelLabel=shop","1001:77"])"},
        {"android", "huashuo", R"(pay["6","钻石","1",60,"http://centre/pay.do?channelLabel=shop"])"},
        {"android", "vivo", R"(pay["600","钻石","钻石x60","1001","http://centre/pay.do?channelLabel=shop"])"},
        {"android", "nosdk", ""},
        {"ios", "ios", R"(submit{"channelKey":77,"money":6,"serverKey":1001}initPay{"pid":1})"}};
    for (auto& [platform, channel, calls] : cases) {
        SCOPED_TRACE(channel);
        // Each case gets a new player, because the platform is fixed when he is made.
        Player player(platform);
        player.startWith({});
        engine().pictures.loadSheet("plist/common");
        config().SDK_NAME = channel;
        config().SDK_LABEL = "shop";
        config().HTTP_LOGIN_SERIVCE = "http://centre/";
        config().SERVER_CONFIG = Record{{"serverKey", 1001}};
        config().USER_ID = 77;
        auto& host = static_cast<RecordingHost&>(*engine().host);
        // Drops the calls made during the start, so that only those of the payment are compared.
        host.calls.clear();
        startPayment(offer);
        std::string heard;
        // Method and arguments are strung together without a separator, so a missing, additional
        // or misplaced call changes the text.
        for (auto& call : host.calls) heard += call.method + writeJson(call.arguments);
        EXPECT_EQ(heard, calls);
    }
}

TEST(Payment, IsStartedOnceByTwoQuickTaps) {
    Player player("ios");
    Rooms rooms = installRooms();
    // A scene with nothing in it is enough to open the payment window on. No town is entered here,
    // so the pictures and tables are loaded by hand.
    rooms.addScene("PlainScene", [](const Value&) {
        return std::make_shared<BaseScene>("PlainScene", "game.scenes.PlainScene");
    });
    player.startWith(std::move(rooms));
    engine().pictures.loadSheet("plist/common");
    TableMetaHelper::readFrom(engine().files);
    app().enterScene("PlainScene");
    app().rooms.find(MODULE_PAY)->open();
    player.pass(1);
    // No time passes between the taps, and they go to different offers. The second must be ignored
    // because a payment is under way, not because its own button was used already.
    player.tap("6元");
    player.tap("30元");
    auto& host = static_cast<RecordingHost&>(*engine().host);
    EXPECT_EQ(std::ranges::count(host.calls, "initPay", &RecordingHost::Call::method), 1);
}
