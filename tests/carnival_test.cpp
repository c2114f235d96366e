/*
 * Drives the carnival window through a simulated player whose server the tests script: they
 * refuse, answer, hold or release numbered requests and move its clock. Each test enters the town,
 * opens the carnival or asks its static functions, and compares what the screen reads with what
 * the server received. Time passes just when a test says so, so each wait is part of what is
 * tested. The last test skips the window and checks how raw progress becomes the text and numbers
 * of a goal.
 */
#include "game/account/model_user.h"
#include "game/account/reward_gate.h"
#include "game/activities/carnival/carnival.h"
#include "game/activities/carnival/carnival_view.h"
#include "game/activities/model_activity.h"
#include "game/rewards/reward_hall_main_view.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// In seconds, as the server's clock takes it; role times are in milliseconds, hence the factor
// 1000 below.
static constexpr double DAY = 24 * 3600;

namespace {
class CarnivalTest : public testing::Test {
protected:
    void enter() {
        player.enterTown();
        player.tap("btnCarnival");
        player.pass(1);
    }
    // The text must match with its counter, so a row has to be looked up by its current progress.
    float heightOf(const std::string& text) { return player.look(text).toScreen()({0, 0}).y; }

    Player player;
};
} // namespace

TEST_F(CarnivalTest, ATasksAwardsAreTakenOnceAndItsRowMovesToTheEnd) {
    enter();
    EXPECT_TRUE(player.reads("累计充值60钻(0/60)"));
    // One gift moves several goals: this row goes to 60/60, and the next one reads 60/300 at the
    // end.
    player.server.give("1:16:60");
    player.pass(1.5);
    EXPECT_TRUE(player.sees("btnCarnivalRed"));
    const float first = heightOf("累计充值60钻(60/60)");
    // The first request is refused, so the second tap works only if the button has survived the
    // refusal. Both requests count in the 2 below.
    player.server.refuse("20.5", 3);
    player.tap("btnGet");
    player.pass(0.5);
    player.server.answer("20.5", Record());
    player.tap("btnGet");
    player.pass(0.1);
    EXPECT_EQ(player.server.received("20.5").size(), 2u);
    EXPECT_FALSE(player.sees("btnGet"));
    EXPECT_FALSE(player.sees("btnCarnivalRed"));
    // The rewards' closing starts the row's move. It is still running after 1 second and done
    // after 1.2; then the 300 row stands at the height the finished one had.
    raise(Event::PROSHOWCLOSE);
    player.pass(1);
    EXPECT_FALSE(model<RewardGate>().isActivityRewardAnimDone());
    player.pass(0.2);
    EXPECT_TRUE(model<RewardGate>().isActivityRewardAnimDone());
    player.pass(0.8);
    EXPECT_FLOAT_EQ(heightOf("累计充值300钻(60/300)"), first);
}

// Nobody can pay here, but the innkeeper's present counts as that.
TEST_F(CarnivalTest, ATaskLeadsToWhereItIsDone) {
    enter();
    // Beside the first row's words.
    player.tap(Vec2{905, heightOf("累计充值60钻(0/60)") - 50});
    player.pass(1);
    EXPECT_FALSE(viewsManager().isOpen(CarnivalView::moduleName));
    EXPECT_TRUE(viewsManager().isOpen(RewardHallMainView::moduleName));
}

TEST_F(CarnivalTest, TheDaysOpenOneAfterTheOther) {
    enter();
    player.tap("btnDay2");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("暂未开放"));
    EXPECT_FALSE(player.reads("八方来客"));
    // The server's clock jumps a day, and the client gets eleven seconds to follow before the same
    // tap must open the page.
    player.server.pass(DAY);
    player.pass(11);
    player.tap("btnDay2");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("八方来客"));
}

TEST_F(CarnivalTest, ADayMayBringManyGroups) {
    player.enterTown();
    auto& groups = const_cast<std::vector<Carnival::Group>&>(Carnival::getGroups(1));
    // A shared_ptr calls its deleter even for a null pointer, so the copy taken here is put back
    // however the test ends. Without it the added groups would stay in the shared table for later
    // tests.
    const std::shared_ptr<void> restored(nullptr, [&groups, before = groups](void*) { groups = before; });
    for (const char* name : {"第三组", "第四组", "第五组", "第六组"})
        groups.push_back({name, groups[0].rows});
    player.tap("btnCarnival");
    player.pass(1);
    // The tabs are dragged 400 to the left to bring the last one within reach.
    player.drag(Vec2{900, 586}, Vec2{500, 586});
    player.pass(1);
    player.tap("第六组");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("累计充值60钻(0/60)"));
    player.tap("限时换购");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnBuy"));
}

TEST_F(CarnivalTest, ItEndsWithTheDateThatItTells) {
    player.enterTown();
    const double now = model<ModelUser>().getServerMilliseconds();
    // Days since the role was created: the seventh still counts as open, the eighth doesn't. That
    // must agree with the disableDays of 8 in each row, checked below.
    const std::pair<int, bool> cases[] = {{0, true}, {7, true}, {8, false}};
    for (auto [days, isOpen] : cases) {
        model<ModelUser>().setRoleValue("createTime", now - days * DAY * 1000);
        EXPECT_EQ(Carnival::getCarnivalOpenState(), isOpen) << days;
        showRedPoint(MODULE_CARNIVAL, false);
        EXPECT_EQ(player.sees("btnCarnival"), isOpen) << days;
    }
    for (int day = 1; day <= Carnival::DAYS; day++)
        for (const Carnival::Group& group : Carnival::getGroups(day))
            for (const ActivityRow& row : group.rows) EXPECT_EQ(row.dic["disableDays"], 8) << row.key();
}

TEST_F(CarnivalTest, WhatIsOnSaleIsBoughtOnce) {
    enter();
    player.tap("限时换购");
    player.pass(0.5);
    player.server.refuse("20.9", 3);
    player.tap("btnBuy");
    player.pass(0.5);
    player.server.answer("20.9", Record());
    // While the answer is held back, the second tap must send nothing: the 2 requests below are
    // the refused one and a single purchase.
    player.server.hold("20.9");
    player.tap("btnBuy");
    player.tap("btnBuy");
    player.server.release("20.9");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("20.9").size(), 2u);
    EXPECT_TRUE(player.sees("stamp"));

    // The other one's answer is lost, but it was bought.
    player.server.hold("20.9");
    player.tap("btnBuy");
    // The purchase stays unanswered, so the button can vanish only through these counts, which
    // list both goods as bought once.
    player.server.answer("20.8", Record{{"converts", List()}, {"counts", List{"2000:1", "2001:1"}}});
    player.pass(13);
    EXPECT_FALSE(player.sees("btnBuy"));
    player.server.release("20.9");
}

// What the server counts is told as the player knows it.
TEST_F(CarnivalTest, GoalsAreToldInThePlayersNumbers) {
    player.enterTown();
    // Kind 220 tells ten times the raw numbers, 25 of 60 as 250/600. Kind 321 caps 40 at its
    // target of 25. With compareType 1 less is better: 120 against 100 has reached nothing, 80 all
    // of it. Where an id has no data, the text says so and names it.
    const struct {
        int kind, target, complete;
        Value fields;
        const char* told;
    } cases[] = {{220, 60, 25, {}, "600 250/600"},
                 {331, 25, 17, {}, "4 3/4"},
                 {390, 10, 7, {}, "3 2/3"},
                 {321, 25, 40, {}, "25 25/25"},
                 {430, 100, 120, Record{{"compareType", 1}}, "100 0/100"},
                 {430, 100, 80, Record{{"compareType", 1}}, "100 100/100"},
                 {380, 203, 0, {}, "惊雷雷家通关第3关 0/1"},
                 {380, 9903, 0, {}, "取不到对应世家数据9903 0/1"},
                 {400, 2, 2, Record{{"someKey", 1}}, "世俗世家通关英雄难度 1/1"},
                 {400, 2, 2, Record{{"someKey", 99}}, "取英雄试炼数据:id = 99 1/1"}};
    constexpr int KEY = 1;
    for (auto& [kind, target, complete, fields, told] : cases) {
        SCOPED_TRACE(told);
        // The description is just the placeholder, so the goal's text is exactly the value that
        // was filled in.
        Value task = Record{{"actionType", kind}, {"desc", "{0}"}};
        task.merge(fields.isNothing() ? Record() : fields);
        // Progress goes in as key:count, for example 1:25, and goalOf finds it again by the same
        // baseKey.
        model<ModelActivity>().updateActivityComplete(
            List{std::to_string(KEY) + ":" + std::to_string(complete)});
        const Carnival::Goal goal =
            Carnival::goalOf({.baseKey = KEY, .target = static_cast<double>(target), .dic = task});
        EXPECT_EQ(goal.text + " " + numberToString(goal.reached) + "/" + numberToString(goal.target), told);
    }
}
