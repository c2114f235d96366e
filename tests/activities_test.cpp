/*
 * Plays through the activities window as a player would, with a server that the test itself
 * steers. A test may fix, refuse, hold back or release the answer to a service, push news, and let
 * time pass; then it looks at the texts and buttons on the screen, at the models, and at how often
 * a service was asked. Fixed lists of activities and exchanges have to be in place before enter.
 * Claims share a gate that stays shut while a reward is shown and a little longer, so the waits
 * between two taps are part of what is tested.
 */
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/account/reward_gate.h"
#include "game/activities/activity_view.h"
#include "game/activities/model_change.h"
#include "game/activities/model_fund.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

static constexpr double DAY = 24 * 3600;
static constexpr int SWEEP_TICKET = 7125;
static constexpr const char *GIFTS = "jingcaihuodong_icon5", *EXCHANGE = "jingcaihuodong_icon13",
                            *STARS = "jingcaihuodong_icon4", *PAY_BY_DAYS = "jingcaihuodong_icon11",
                            *PAY_BY_USERS = "jingcaihuodong_icon12", *CODE = "qirili_icon3";

namespace {
// The framework builds a new fixture for each test, so each starts with its own player and server
// and no claims left over from another.
class ActivitiesTest : public testing::Test {
protected:
    void enter(const Value& role = Record()) {
        Value fields = Record{{"guideString", "99:1"}, {"needGuide", 0}};
        fields.merge(role);
        player.enterTown(fields);
    }
    // Without a tab it stays with the one that the window shows first. A named tab has to be one
    // that turning the list can bring into reach, because the loop waits for that.
    void open(const std::string& tab = {}) {
        player.tap("btnActivity");
        player.pass(1);
        while (!tab.empty() && !isInReach(tab)) turn();
        if (!tab.empty()) player.tap(tab);
        player.pass(0.5);
    }
    // Some tabs are there before the list has brought them into sight.
    bool isInReach(const std::string& tab) {
        // Asks first whether the tab is there at all. Then its middle decides: for a tab of 80 by
        // 60 that is the point 40, 30 in its own space, carried over to the screen.
        if (!player.sees(tab)) return false;
        const Node& found = player.look(tab);
        return found.isPointVisible(
            found.toScreen()({found.getSize().width / 2, found.getSize().height / 2}));
    }
    void turn() {
        player.tap("btnBottom");
        player.pass(0.4);
    }
    // In the row of that key.
    void tapIn(const std::string& row, const std::string& button) {
        // The same button name stands in many rows, so it is searched for below its row and then
        // tapped by its place on the screen instead of by name.
        Node* found = player.look(row).find(button);
        // A failed ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(found && found->isVisible()) << button << " of " << row;
        player.tap(found->toScreen()({found->getSize().width / 2, found->getSize().height / 2}));
    }
    // Looks at what has come, and closes it.
    void takeThings() {
        // This takes 1.2 seconds in all, 0.2 of them after the tap that closes the reward. Tests
        // that measure when the gate opens again count on it.
        player.pass(1);
        player.tap(Vec2{10, 400});
        player.pass(0.2);
    }
    // Counts all requests to that service since the player began, those sent on entering among
    // them, and not just those since the last check.
    size_t asked(const char* service) const { return player.server.received(service).size(); }
    // From the top: where that text stands.
    float heightOf(const std::string& text) const { return player.look(text).toScreen()({0, 0}).y; }

    Player player;
};
} // namespace

// --- The window

TEST_F(ActivitiesTest, OnlyWhatRunsHasATab) {
    // Both lists are empty before the player enters, so the tabs that live on them must be
    // missing, while the four that don't need them remain.
    player.server.answer("20.4", Record{{"dynamics", List()}});
    player.server.answer("20.8", Record{{"converts", List()}, {"counts", List()}});
    enter();
    open();
    EXPECT_TRUE(player.reads("明日领取"));
    for (const char* tab : {"qirili_icon1", "qirili_icon2", GIFTS, CODE})
        EXPECT_TRUE(player.sees(tab)) << tab;
    for (const char* tab : {EXCHANGE, STARS, PAY_BY_DAYS}) EXPECT_FALSE(player.sees(tab)) << tab;
    // So few tabs fit without turning the list.
    EXPECT_FALSE(player.sees("btnBottom"));
    EXPECT_GE(asked("20.4"), 2u);
}

// --- Claims: refused, late, never answered, tapped twice

TEST_F(ActivitiesTest, APresentIsTakenOnceAndMovesBehindTheOthers) {
    enter();
    EXPECT_TRUE(player.sees("btnActivityRed"));
    open();
    // The first claim fails, and the button has to work again afterwards.
    player.server.refuse("2.14", FAILED);
    tapIn("1", "btnGet");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("操作失败"));
    player.server.answer("2.14", Record{{"sevenDays", List{1}}});
    // The answer is held back so that the next tap falls into the time when the claim is still
    // under way.
    player.server.hold("2.14");
    tapIn("1", "btnGet");
    player.pass(0.5);
    tapIn("1", "btnGet");
    // One was refused and one is held back; the third tap sent nothing.
    EXPECT_EQ(asked("2.14"), 2u);
    const float before = heightOf("第\n二\n天");
    player.server.release("2.14");
    player.pass(0.2);
    player.server.push("11.101", Record{{"changeType", AT_ONCE}, {"something", "1:1:100"}});
    takeThings();
    EXPECT_EQ(heightOf("第\n二\n天"), before) << "the row blinks first";
    player.pass(1.2);
    // The first row has gone behind the others and the second has moved up. A greater y is higher
    // on the screen.
    EXPECT_GT(heightOf("第\n二\n天"), before);
    EXPECT_FALSE(player.sees("btnGet"));
}

// Rows have closed up behind the reward: whoever has read it for long looks first.
TEST_F(ActivitiesTest, NothingIsTakenBehindARewardHoweverLongItIsRead) {
    enter();
    open();
    player.server.answer("2.14", Record{{"sevenDays", List{1}}});
    player.server.hold("2.14");
    tapIn("1", "btnGet");
    player.pass(0.5);
    const Record reward{{"changeType", AT_ONCE}, {"something", "1:1:100"}};
    // Here the reward comes before the answer to the claim, the other way round than in the test
    // above.
    player.server.push("11.101", reward);
    player.pass(0.2);
    player.server.release("2.14");
    // Far longer than the gate needs once a reward is closed. It must still be shut, because the
    // time counts from the closing and not from the arrival.
    player.pass(10);
    auto& gate = model<RewardGate>();
    EXPECT_FALSE(gate.isActivityRewardAnimDone());
    takeThings();
    EXPECT_FALSE(gate.isActivityRewardAnimDone());
    // Right after takeThings 0.2 seconds have passed since the closing and the gate is shut; with
    // these it is 1.7 and the gate has to be open.
    player.pass(1.5);
    EXPECT_TRUE(gate.isActivityRewardAnimDone());
}

TEST_F(ActivitiesTest, WhatIsNeverAnsweredCanBeTakenAgain) {
    enter();
    open(STARS);
    player.server.hold("20.5");
    // Rows of activities are named by their key and stage: this is stage 1 of activity 1018.
    tapIn("1018:1", "btnGet");
    // Long enough for the client to stop waiting for an answer that is still held back.
    player.pass(13);
    EXPECT_TRUE(model<RewardGate>().isActivityRewardAnimDone());
    EXPECT_GE(asked("20.3"), 2u) << "it may have arrived all the same";
    tapIn("1018:1", "btnGet");
    player.pass(0.5);
    // The second tap was really sent, although the first claim never got its answer.
    EXPECT_EQ(asked("20.5"), 2u);
}

TEST_F(ActivitiesTest, ALateAnswerCountsAllTheSame) {
    enter();
    const struct {
        std::string tab, row, button;
        const char* service;
    } claims[] = {{"qirili_icon1", "1", "btnGet", "2.14"},
                  {GIFTS, "1", "btnBuy", "20.7"},
                  {STARS, "1018:1", "btnGet", "20.5"}};
    open();
    // All three claims run in one window, one after the other. Each closes its reward and waits 2
    // seconds more, or the gate would still be shut for the next one.
    for (auto& [tab, row, button, service] : claims) {
        SCOPED_TRACE(service);
        player.tap(tab);
        player.pass(0.5);
        player.server.hold(service);
        tapIn(row, button);
        // The client has given up waiting by now, so the answer released below comes late. It
        // still has to hide the button.
        player.pass(13);
        player.server.release(service);
        takeThings();
        player.pass(2);
        EXPECT_FALSE(player.look(row).find(button)->isVisible());
    }
}

TEST_F(ActivitiesTest, ASuccessThatShowsNothingKeepsNobodyWaiting) {
    enter();
    // An empty answer: the claim succeeds, but no reward follows whose closing could open the
    // gate.
    player.server.answer("20.5", Record());
    auto& activity = model<ModelActivity>();
    activity.getActivityReward(1018, 1);
    player.pass(0.5);
    EXPECT_TRUE(activity.isClaimed(1018, 1));
    activity.getActivityReward(1005, 1);
    player.pass(5);
    // The claim for 1005 came half a second after the first, while the gate was shut. It was
    // dropped and not kept for later, so even after 5 seconds only one request has gone out.
    EXPECT_EQ(asked("20.5"), 1u);
    activity.getActivityReward(1005, 1);
    player.pass(0.5);
    EXPECT_TRUE(activity.isClaimed(1005, 1));
}

// --- Goals

TEST_F(ActivitiesTest, RowsAreJudgedByTheirTargets) {
    // The VIP level is what the conditions "4:3" and "4:2" below are measured against.
    enter(Record{{"vipLv", 2}});
    auto& activity = model<ModelActivity>();
    using enum ClaimState;
    // The target is 10 throughout. Comparison 1 wants at most that, but 0 means nothing reached
    // yet; 2, or none given, wants at least that; 3 accepts 10 and not 11; for 4 even 10 is too
    // little. The condition "4:3" holds back a player of VIP level 2 and "4:2" doesn't, while
    // "9:99", of a kind that isn't judged, holds back nobody.
    const struct {
        Value comparison;
        const char* conditions;
        double complete;
        ClaimState state;
    } cases[] = {{1, "", 3, Claimable},     {1, "", 0, Waiting},        {1, "", 11, Waiting},
                 {{}, "", 10, Claimable},   {2, "", 9, Waiting},        {2, "4:3", 10, Waiting},
                 {2, "4:2", 10, Claimable}, {2, "9:99", 10, Claimable}, {3, "", 10, Claimable},
                 {3, "", 11, Waiting},      {4, "", 10, Waiting}};
    for (auto& [comparison, conditions, complete, state] : cases) {
        // Progress arrives as key and count in one text, such as "77:3". The key 77 ties it to the
        // row built by hand below.
        activity.updateActivityComplete(List{"77:" + std::to_string(static_cast<int>(complete))});
        const Value dic = Record{{"compareType", comparison}, {"conditions", conditions}};
        EXPECT_EQ(activity.getActivityItemState({.baseKey = 77, .target = 10, .dic = dic}), state)
            << comparison.text() << " " << conditions << " " << complete;
    }
}

TEST_F(ActivitiesTest, StagesCountTogetherAndAreClaimedApart) {
    // One activity with three stages at 5, 10 and 20, and a reward for each in the same order. All
    // stages share the count of 12, and the first is already claimed.
    const Value now = player.server.now();
    player.server.answer("20.4", Record{{"dynamics", List{Record{{"baseKey", 7},
                                                                 {"tabIndex", 1},
                                                                 {"valueString", "5,10,20"},
                                                                 {"something", "1:1:5,1:1:10,1:1:20"},
                                                                 {"activityDes", "第{0}关"},
                                                                 {"compareType", 2},
                                                                 {"beginTime", now},
                                                                 {"finishDays", 3},
                                                                 {"disableDays", 3}}}}});
    player.server.answer(
        "20.3", Record{{"completes", List{Record{{"baseKey", 7}, {"complete", 12}, {"sections", List{1}}}}}});
    player.server.answer("20.5", Record());
    enter();
    auto& activity = model<ModelActivity>();
    std::string order;
    auto tell = [&] {
        order.clear();
        for (const ActivityRow& row : activity.getActivityDatas(1)) order += row.something + " ";
        return order;
    };
    // What can be claimed comes first, then what is still waiting, then what has been claimed: 12
    // is enough for 10 but not for 20, and the stage at 5 is done.
    EXPECT_EQ(tell(), "1:1:10 1:1:20 1:1:5 ");
    activity.getActivityReward(7, 2);
    player.pass(0.5);
    // With the second stage claimed too, the waiting one leads and the claimed ones follow in the
    // order of their stages.
    EXPECT_EQ(tell(), "1:1:20 1:1:5 1:1:10 ");
    open(STARS);
    EXPECT_TRUE(player.reads("第20关(12/20)"));
    player.server.push("20.100", Record{{"changes", List{"7:25"}}});
    player.pass(0.5);
    // The count of 25 is shown as no more than the target.
    EXPECT_TRUE(player.reads("第20关(20/20)"));

    // Only the server's clock jumps; the seconds that follow give the client time to notice.
    player.server.pass(3 * DAY);
    player.pass(11);
    EXPECT_EQ(tell(), "") << "its third day was the last";
}

// Keys have more digits than a number holds, and of two words on the same activity the later one counts.
TEST_F(ActivitiesTest, TheServerNamesItsActivitiesAsItLikes) {
    // As a double the first key would turn into 9007199254740992 and the second into
    // 9007199254740996, so both have to stay text all the way from the answer to the request.
    const std::string key = "9007199254740993", offer = "9007199254740995";
    const Value now = player.server.now();
    player.server.answer("20.4", Record{{"dynamics", List{Record{{"baseKey", key},
                                                                 {"tabIndex", 1},
                                                                 {"valueString", 5},
                                                                 {"something", "1:1:5"},
                                                                 {"beginTime", now},
                                                                 {"finishDays", 3},
                                                                 {"disableDays", 3}}}}});
    // The first entry says that stage 1 is claimed and the second, for the same key, doesn't. The
    // later one counts, or there would be no button to tap below.
    player.server.answer(
        "20.3", Record{{"completes", List{Record{{"baseKey", key}, {"complete", 5}, {"sections", List{1}}},
                                          Record{{"baseKey", key}, {"complete", 6}}}}});
    // The price names the same currency twice, 5 and 10, and is shown as one sum of 15. One of
    // three exchanges is used up, which leaves 2.
    player.server.answer("20.8", Record{{"converts", List{Record{{"convertKey", offer},
                                                                 {"limitCount", 3},
                                                                 {"fromSomething", "1:1:5#1:1:10"},
                                                                 {"toSomething", "1:2:5"},
                                                                 {"beginTime", now},
                                                                 {"finishDays", 3}}}},
                                        {"counts", List{offer + ":1"}}});
    for (const char* service : {"20.5", "20.9"}) player.server.answer(service, Record());
    enter();
    open(STARS);
    tapIn(key + ":1", "btnGet");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("20.5").back().fields["baseKey"], key);
    player.tap(EXCHANGE);
    player.pass(0.5);
    EXPECT_TRUE(player.reads("钻石x15 兑换"));
    EXPECT_TRUE(player.reads("剩余次数:2/3"));
    player.tap("btnChange");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("20.9").back().fields["convertKey"], offer);
    EXPECT_TRUE(player.reads("剩余次数:1/3"));
}

TEST_F(ActivitiesTest, EveryStageOfTheServersActivitiesPays) {
    enter();
    // Goes through what the server offers by itself, with no answers fixed. A target of 0 or an
    // empty reward would mean a row of its tables that was read wrongly.
    for (const ActivityTab& tab : ModelActivity::defineActivityBase())
        for (const ActivityRow& row : model<ModelActivity>().getActivityDatas(tab.tabIndex)) {
            EXPECT_GT(row.target, 0) << row.key();
            EXPECT_FALSE(row.something.empty()) << row.key();
        }
}

TEST_F(ActivitiesTest, NobodyBeginsAmongTheBest) {
    constexpr int RANK = 430;
    enter();
    for (int tab = 1; tab <= 3; tab++)
        for (const ActivityRow& row : model<ModelActivity>().getActivityDatas(tab)) {
            // Other goals in these tabs may well be reached already by somebody new, so only the
            // rankings are judged.
            if (!(row.dic["actionType"] == RANK)) continue;
            EXPECT_EQ(model<ModelActivity>().getActivityItemState(row), ClaimState::Waiting) << row.key();
        }
}

TEST_F(ActivitiesTest, GoalsLeadToWhereTheyAreReached) {
    // At level 20 the first goal leads to a module that is still closed: a message appears and the
    // window stays, so that another tab can be tapped. The second goal leads away, and the window
    // closes.
    enter(Record{{"level", 20}});
    open("jingcaihuodong_icon8");
    tapIn("1011:1", "btnGo");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("模块未开放"));
    player.tap(STARS);
    player.pass(0.5);
    tapIn("1009:1", "btnGo");
    player.pass(1);
    EXPECT_FALSE(viewsManager().isOpen(ActivityView::moduleName));
}

// --- Fund, gifts, payments

// However the tables write it, and nothing where they write something else.
TEST_F(ActivitiesTest, ThePriceOfTheFundIsReadBeforeItIsPaid) {
    enter();
    Value row = TableMetaHelper::getData(DIC_SYSTEM)["44"];
    // Stops here if row 44 is no longer the price, before the cases below write into some other
    // setting.
    ASSERT_EQ(row["paramKey"], "ACTIVITY_BUY_PRICE");
    // A plain number is the price itself, and of "1:1:3000" the last part is. "2#vip" is no price,
    // and then no text about the cost may appear at all.
    const std::pair<Value, const char*> cases[] = {
        {2000, "花费2000钻石"}, {"1:1:3000", "花费3000钻石"}, {"2#vip", ""}};
    for (auto& [value, price] : cases) {
        row.set("value", value);
        open("qirili_icon2");
        EXPECT_EQ(player.reads("花费"), *price != 0);
        EXPECT_TRUE(player.reads(price));
        player.tap("btnClose");
        player.pass(0.5);
    }
}

TEST_F(ActivitiesTest, TheFundPaysBack) {
    enter(Record{{"level", 26}, {"vipLv", 2}});
    player.server.give("1:1:1000");
    open("qirili_icon2");
    EXPECT_TRUE(player.reads("VIP2以上可以购买"));
    EXPECT_FALSE(player.sees("btnGet"));
    // What is bought, or another tab, begins at its top; news leaves the list where it is.
    auto& list = dynamic_cast<ListView&>(player.look("list"));
    list.scrollTo(100);
    // Asks for the state of the fund again. Its answer refreshes the list, which must stay where
    // it was scrolled to.
    model<ModelFund>().getFundInfo_REQ();
    player.pass(0.5);
    EXPECT_GT(list.getPercent().y, 50);
    player.tap("btnPay");
    // The second tap comes before the first is answered and must not buy twice.
    player.tap("btnPay");
    player.pass(0.5);
    EXPECT_EQ(asked("20.1"), 1u);
    EXPECT_TRUE(player.reads("您已领取了0钻石,还可再领取10000钻石"));
    EXPECT_EQ(list.getPercent().y, 0);
    tapIn("1", "btnGet");
    takeThings();
    // The two sums always make up the same whole: 0 and 10000 before, 500 and 9500 now.
    EXPECT_TRUE(player.reads("您已领取了500钻石,还可再领取9500钻石"));
    player.pass(2);
    EXPECT_TRUE(player.reads("达到25级可领取"));
    player.tap("btnPay");
    player.pass(0.2);
    EXPECT_TRUE(player.reads("您已购买~"));
    // Scrolled down again on purpose, so that the tab tapped next shows that it begins at its top.
    list.scrollTo(100);
    player.tap("btnSecond");
    player.pass(0.5);
    EXPECT_EQ(list.getPercent().y, 0);
    EXPECT_TRUE(player.reads("购买人数达到30可领取"));
}

TEST_F(ActivitiesTest, GiftsAreBoughtOnceByThoseOfTheirLevel) {
    enter(Record{{"vipLv", 1}});
    auto idsOf = [] {
        std::string ids;
        for (const Value& gift : model<ModelActivity>().getVIPGiftBaseData()) ids += gift["id"].text() + " ";
        // Six characters are the first three ids as long as each has one digit: "2 3 4 ".
        return ids.substr(0, 6);
    };
    open(GIFTS);
    tapIn("1", "btnBuy");
    takeThings();
    EXPECT_TRUE(model<ModelActivity>().getVIPGiftState(1));
    EXPECT_EQ(idsOf(), "2 3 4 ");
    // Lets the gate open again, or the next tap would be ignored instead of being answered with
    // the lack of diamonds.
    player.pass(2);
    // The next one costs more than he has left.
    tapIn("2", "btnBuy");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("钻石不足"));
    EXPECT_FALSE(model<ModelActivity>().getVIPGiftState(2));
}

TEST_F(ActivitiesTest, ThanksForTheDaysFirstPurchase) {
    enter();
    open(PAY_BY_DAYS);
    EXPECT_EQ(player.read("btnGet"), "充值");
    // The payment is made on the server alone; the client has to learn of it without asking for it
    // in this test.
    player.server.role().recharge(60);
    player.pass(1.5);
    EXPECT_EQ(player.read("btnGet"), "可领取");
    player.tap("btnGet");
    player.pass(0.3);
    EXPECT_EQ(player.read("btnGet"), "已领取");
    takeThings();
    player.pass(2);
    // By now the gate is open again, so it is the claimed state and not the gate that keeps a
    // second request from being sent.
    player.tap("btnGet");
    player.pass(0.3);
    EXPECT_EQ(asked("20.5"), 1u);

    player.tap(PAY_BY_USERS);
    player.pass(0.5);
    EXPECT_TRUE(player.reads("累计充值100人可领取(61/100)"));
    EXPECT_FALSE(player.sees("btnPay"));
    player.tap("btnSecond");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnPay"));
    EXPECT_FALSE(player.sees("btnGet")) << "those are for VIPs of the fourth level";
}

// --- Exchanges and codes

TEST_F(ActivitiesTest, ExchangesRunOut) {
    enter();
    player.server.give("1:1:1000");
    open(EXCHANGE);
    // Two exchanges are allowed. Each round taps twice, but the second tap falls while the first
    // is under way, so the number left goes down by one a round.
    for (int left : {1, 0}) {
        tapIn("1000", "btnChange");
        tapIn("1000", "btnChange");
        takeThings();
        EXPECT_TRUE(player.reads("剩余次数:" + std::to_string(left) + "/2"));
    }
    player.pass(1);
    tapIn("1000", "btnChange");
    player.pass(0.2);
    EXPECT_TRUE(player.reads("兑换次数已用完~"));
    // Five taps in all: two were exchanges, two came too early, and the last found nothing left
    // and was turned away without asking the server.
    EXPECT_EQ(asked("20.9"), 2u);
    EXPECT_FALSE(model<ModelChange>().getChangeDatas().empty());
    player.server.pass(7 * DAY);
    player.pass(11);
    EXPECT_TRUE(model<ModelChange>().getChangeDatas().empty()) << "the first offer ends all";
}

TEST_F(ActivitiesTest, AnExchangeWithoutAnAnswerIsLookedUp) {
    enter();
    open(EXCHANGE);
    player.server.hold("20.9");
    tapIn("1000", "btnChange");
    // The server has booked the exchange although its answer never arrives. After 13 seconds the
    // client has to show the server's count, not its own.
    player.server.role().own("exchanged").set("1000", 1);
    player.pass(13);
    EXPECT_TRUE(player.reads("剩余次数:1/2"));
}

TEST_F(ActivitiesTest, ACodeIsWorthSomethingOnce) {
    enter();
    open(CODE);
    auto send = [this](const std::string& code) {
        player.write("inputCode", code);
        player.tap("btnChange");
        player.pass(0.5);
    };
    send("");
    EXPECT_TRUE(player.reads("礼品码不能为空!"));
    // An empty code is turned away by the client itself.
    EXPECT_EQ(asked("5.2"), 0u);
    send("芝麻开门");
    EXPECT_TRUE(player.reads("没有这个礼品码，再对一对吧"));
    // This time the code is sent from the input field, without the button.
    player.confirm("inputCode", "江湖有礼");
    player.pass(0.5);
    EXPECT_EQ(model<ModelProp>().getPropNum(SWEEP_TICKET), 30);
    takeThings();
    send("江湖有礼");
    EXPECT_TRUE(player.reads("这个礼品码已经兑换过了"));
}

// --- A reason to look in every day

TEST_F(ActivitiesTest, WhatWasPaidForIsntPaidAgainInTheNextRound) {
    constexpr int PAYERS = 1005, USERS_TAB = 7;
    enter();
    auto& activity = model<ModelActivity>();
    activity.getActivityReward(PAYERS, 1);
    player.pass(0.5);
    // After ten days the tab has rows again, but the stage claimed in the first round must still
    // count as claimed.
    player.server.pass(10 * DAY);
    player.pass(15);
    EXPECT_FALSE(activity.getActivityDatas(USERS_TAB).empty());
    EXPECT_TRUE(activity.isClaimed(PAYERS, 1));
}

TEST_F(ActivitiesTest, EachOfTheFirstTenDaysHasSomethingNew) {
    enter();
    for (int day = 1; day <= 10; day++) {
        SCOPED_TRACE("day " + std::to_string(day));
        auto& activity = model<ModelActivity>();
        EXPECT_TRUE(activity.hasSomething());
        // Counted before the day's claims, so that the check below measures what this day alone
        // brings.
        const double tickets = model<ModelProp>().getPropNum(SWEEP_TICKET);
        int taken = 0;
        auto take = [&](auto ask) {
            // Opens the gate by hand: the rewards are never closed here, and without this the next
            // claim would be dropped.
            model<RewardGate>().open();
            ask();
            player.pass(0.1);
            taken++;
        };
        for (int prize = 1; prize <= ModelActivity::LOGIN_DAYS; prize++)
            if (activity.getLoginPrizeState(prize) == ClaimState::Claimable)
                take([&] { model<ModelUser>().sendLoginPrize(prize); });
        for (const ActivityTab& tab : ModelActivity::defineActivityBase())
            for (const ActivityRow& row : activity.getActivityDatas(tab.tabIndex))
                if (activity.getActivityItemState(row) == ClaimState::Claimable)
                    take([&] { activity.getActivityReward(row.baseKey, row.step); });
        EXPECT_GE(taken, 1);
        EXPECT_GE(model<ModelProp>().getPropNum(SWEEP_TICKET), tickets + 10);

        // The next day begins on the server, then the connection is cut, and 15 seconds let the
        // client come back and load the new day's state.
        player.server.pass(DAY);
        player.server.cut();
        player.pass(15);
    }
}
