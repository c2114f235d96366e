/*
 * Follows what held strongholds bring in: a partner explores for some hours, a defence gathers for
 * up to twelve, and friends help each other. The first fixture opens the income window, picks a
 * partner and starts him, while wait moves the server's clock and lets the client catch up. Tests
 * prepare answers, refusals or pushes, or edit the server's own 22.0 records and have the client
 * told, then compare texts, models and sent requests. The second fixture adds the friends, whose
 * list and valley must be fetched before the same window can be opened on them.
 */
#include "engine/widgets/list_view.h"
#include "game/account/levelup_view.h"
#include "game/account/model_user.h"
#include "game/data/tables.h"
#include "game/raid/income/sekkoku_attack_reward_view.h"
#include "game/raid/model_raid_friends.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"
#include "tests/support/other_player.h"
#include "tests/support/valley.h"

#include <gtest/gtest.h>

namespace {
constexpr double HOUR = 3600;

class RaidIncomes : public testing::Test {
protected:
    void open(int stronghold, bool isFriends = false) {
        SekkokuAttackRewardView::show(Holder::at(stronghold), isFriends);
        player.pass(1);
    }
    void choose(size_t partner) {
        player.tap("camp");
        player.pass(1);
        player.tap("战力: " + std::to_string(Holder::partner(partner).combat));
        player.pass(1);
    }
    void start() {
        player.tap("btnStart");
        player.pass(1);
        player.tap("确定");
        player.pass(1);
    }
    // Server time jumps first, then the client runs 15 seconds to learn of it. Countdowns
    // therefore stand a little below the full figure afterwards, and tests compare just their
    // beginning.
    void wait(double hours) {
        player.server.pass(hours * HOUR);
        // The client's clock follows the heartbeat.
        player.pass(15);
    }
    static bool isOpen() { return viewsManager().isOpen(SekkokuAttackRewardView::moduleName); }

    Holder player{2};
};
} // namespace

TEST_F(RaidIncomes, AnExplorerBringsHomeAChest) {
    open(1);
    EXPECT_TRUE(player.reads("迎客亭特产"));
    choose(0);
    EXPECT_TRUE(player.reads("普通探索"));
    start();
    EXPECT_EQ(player.server.received("22.3").at(0).fields["hours"], 4);
    EXPECT_TRUE(player.read("labelEnd").starts_with("探索中   0"));
    // There is nothing to claim yet.
    player.tap("btnGet");
    player.pass(1);
    EXPECT_TRUE(player.server.received("22.5").empty());

    // What he finds on the way is told, and asked for once.
    wait(0.5);
    // One 22.6 went out for the start and one for the first find, so each income asks for the next
    // a single time.
    EXPECT_EQ(player.server.received("22.6").size(), 2u);
    EXPECT_EQ(model<ModelSekkokuAttack>().getStrongHoldSocketDataById(1)->captureNotes.size(), 1u);
    EXPECT_TRUE(player.read("labelNext").starts_with("下次收益时间00:29:"));

    wait(3.6);
    EXPECT_EQ(player.read("labelEnd"), "");
    player.tap("btnGet");
    player.pass(1);
    EXPECT_EQ(player.server.received("22.5").size(), 1u);
    EXPECT_FALSE(model<ModelSekkokuAttack>().getStrongHoldSocketDataById(1)->isExplored);
}

// Not because it was refused, but when there is news of the valley anyway.
TEST_F(RaidIncomes, ANextIncomeThatWasNotToldIsAskedForAgain) {
    model<ModelSekkokuAttack>().explore_REQ(1, 4, Holder::partner(0).id);
    player.pass(1);
    open(1);
    player.server.refuse("22.6", 3);
    const size_t before = player.server.received("22.6").size();
    wait(0.5);
    EXPECT_EQ(player.server.received("22.6").size(), before + 1);
    EXPECT_FALSE(player.reads("非法参数"));
    // The time left comes in milliseconds: 3600000 is an hour, shown as 00:59: a second later.
    // Both answers must be in place before tell, as the 22.0 news is what sets off the new 22.6.
    player.server.answer("22.6", Record{{"lastExploreTime", HOUR * 1000}});
    player.server.answer("22.0", Record{{"captures", List{Record{{"fatherKey", 1}, {"fettle", 3}}}}});
    player.tell();
    EXPECT_EQ(player.server.received("22.6").size(), before + 2);
    EXPECT_TRUE(player.read("labelNext").starts_with("下次收益时间00:59:"));
}

// He brings shards of his own, and what the first try has done isn't refused to the second.
TEST_F(RaidIncomes, WhatIsDoneAlreadyCountsAsDone) {
    auto& raid = model<ModelSekkokuAttack>();
    const Partner &explorer = Holder::partner(0), &other = Holder::partner(1);
    Role& role = player.server.role(Player::ACCOUNT);
    raid.explore_REQ(1, 4, explorer.id);
    player.pass(1);
    // A second explorer for a stronghold that already has one: the first stays, the second is free
    // again, and no error text is shown.
    raid.explore_REQ(1, 8, other.id);
    player.pass(1);
    EXPECT_EQ(raid.getStrongHoldSocketDataById(1)->heroKey, explorer.id);
    EXPECT_FALSE(model<ModelRaidTeams>().getPartners().get(other.id).isExploring());
    EXPECT_FALSE(player.reads("非法参数"));

    wait(4.1);
    const int shard = 5000 + explorer.fatherid;
    const double shards = role.itemCount(shard);
    raid.receive_REQ(1, RaidIncome::Exploring);
    player.pass(1);
    EXPECT_GT(role.itemCount(shard), shards);
    RaidReply told{};
    // The chest was emptied by the first request, so the second is told Late instead of being
    // treated as a failure.
    raid.receive_REQ(1, RaidIncome::Exploring, [&](RaidReply reply) { told = reply; });
    player.pass(1);
    EXPECT_EQ(told, RaidReply::Late);
}

TEST_F(RaidIncomes, TheLongerWaysOpenWithVip) {
    open(1);
    choose(0);
    // The veteran is VIP 6: 8 hours are open to him, 12 aren't.
    player.tap("探索12小时");
    EXPECT_TRUE(player.reads("普通探索"));
    EXPECT_EQ(player.read("labelPrice"), "8");
    player.tap("探索8小时");
    EXPECT_TRUE(player.reads("中级探索"));
    EXPECT_EQ(player.read("labelPrice"), "16");
    EXPECT_TRUE(player.reads("x(1~2)"));

    player.tap("btnSelect");
    player.pass(1);
    player.tap("30分钟");
    player.pass(1);
    // The choice in btnSelect takes the price from 16 back to 8. The tap on 8 hours below raises
    // it again, so the last 8 is a reset by the new partner and not a leftover.
    EXPECT_EQ(player.read("labelPrice"), "8");

    // Another partner begins anew.
    player.tap("探索8小时");
    player.tap("card");
    player.pass(1);
    player.tap("战力: " + std::to_string(Holder::partner(1).combat));
    player.pass(1);
    EXPECT_EQ(player.read("labelPrice"), "8");
    player.tap("btnBack");
    player.pass(1);
    EXPECT_TRUE(player.reads("迎客亭特产"));
}

TEST_F(RaidIncomes, WhoIsRefusedMayTryAgain) {
    open(1);
    choose(0);
    player.server.refuse("22.3", 3);
    start();
    EXPECT_TRUE(player.reads("普通探索"));
    start();
    EXPECT_EQ(player.server.received("22.3").size(), 2u);
}

TEST_F(RaidIncomes, ADefenceBringsSomethingForTwelveHours) {
    model<ModelRaidTeams>().formation_REQ(Holder::partner(0).id, 1, RaidTeam::Defense, 2);
    player.pass(1);
    open(2);
    player.tap("btnDefend");
    player.pass(1);
    EXPECT_TRUE(player.read("labelEnd").starts_with("收集中 11:59:"));
    // There is nothing yet, which the server says.
    player.tap("btnGet");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("这份收益已经领过了"));
    EXPECT_TRUE(player.read("labelEnd").starts_with("收集中 11:59:"));
    wait(12);
    EXPECT_EQ(player.read("labelEnd"), "12小时后，奖励不再累积，请领取！");
    player.server.refuse("22.5", 3);
    // The refusal is held so that both taps fall before it. They make one request, which with the
    // early one above gives two.
    player.server.hold("22.5");
    player.tap("btnGet");
    player.tap("btnGet");
    player.server.release("22.5");
    player.pass(1);
    EXPECT_TRUE(player.reads("领取奖励失败!"));
    EXPECT_EQ(player.server.received("22.5").size(), 2u);

    // The enemy can't get to what lies behind another stronghold.
    player.tap("btnBack");
    player.pass(1);
    open(1);
    player.tap("btnDefend");
    player.pass(1);
    EXPECT_EQ(player.read("labelNext"), "本据点敌人不可到达");
}

TEST_F(RaidIncomes, WhatAnAnswerLeavesOutStaysAsItWas) {
    auto& raid = model<ModelSekkokuAttack>();
    const double explorer = Holder::partner(0).id, now = model<ModelUser>().getServerTime();
    // An empty answer to 22.3: the model has to keep the partner and the end it worked out from
    // the request, 8 hours from now. The later 22.0 news names neither, and must not wipe them.
    player.server.answer("22.3", Record());
    raid.explore_REQ(1, 8, explorer);
    player.pass(1);
    player.server.answer("22.0", Record{{"captures", List{Record{{"fatherKey", 1}, {"fettle", "3"}}}}});
    player.tell();
    ASSERT_TRUE(raid.isMine(1));
    const Capture& capture = *raid.getStrongHoldSocketDataById(1);
    EXPECT_EQ(capture.heroKey, explorer);
    EXPECT_NEAR(capture.endTimeXB, now + 8 * HOUR, 5);
    EXPECT_FALSE(raid.isShowFSRewardByFatherKey(1));
}

TEST_F(RaidIncomes, ADefenceFollowsWhatTheServerSays) {
    // find has to give the server's own entry and not a copy, because bring changes it in place.
    // Each call puts a single new note there, so x70 after x50 shows the note replaced and not
    // added up, which would be 120.
    Value capture = player.server.role().own("22.0")["captures"].find("fatherKey", 2);
    auto bring = [&](int coins) {
        capture.set("captureNotes", List{Record{{"eventType", 2},
                                                {"eventKey", 1},
                                                {"noteTime", player.server.now()},
                                                {"something", "1:2:" + std::to_string(coins)}}});
        player.tell();
    };
    open(2);
    player.tap("btnDefend");
    bring(50);
    EXPECT_TRUE(player.reads("x50"));
    bring(70);
    EXPECT_TRUE(player.reads("x70"));
    // When the enemy comes isn't known yet: that is asked for now and then.
    const size_t before = player.server.received("22.6").size();
    player.pass(31);
    const size_t asked = player.server.received("22.6").size() - before;
    EXPECT_GE(asked, 2u);
    EXPECT_LE(asked, 3u);
}

TEST_F(RaidIncomes, AnAnswersNotesAreAllThereAre) {
    auto& raid = model<ModelSekkokuAttack>();
    const Value note = Record{{"eventType", 2}, {"eventKey", 1}, {"something", "1:2:50"}};
    // Two equal notes must count as two, then one, then none, so a new list takes the old one's
    // place and is neither joined to it nor cleared of duplicates.
    for (const Value& notes : {List{note, note}, List{note}, List{}}) {
        player.server.answer("22.6", Record{{"captureNotes", notes}});
        raid.refreshCapture_REQ(2);
        player.pass(1);
        EXPECT_EQ(raid.getStrongHoldSocketDataById(2)->captureNotes.size(), notes.size());
    }
}

// Twelve hours bring something every ten minutes. The first note is told in one line, most others in two.
TEST_F(RaidIncomes, NoNoteIsCutHoweverManyThereAre) {
    constexpr int NOTES = 72, SHORT_STORY = 10, LONG_STORY = 1;
    Value notes = List();
    // Every seventh note, from the first on, is the short one, so heights differ along the list.
    // The times run from 12 hours ago to 10 minutes ago, oldest first.
    for (int i = 0; i < NOTES; i++)
        notes.add(Record{{"eventType", 2},
                         {"eventKey", i % 7 ? LONG_STORY : SHORT_STORY},
                         {"noteTime", player.server.now() - (NOTES - i) * 600000.},
                         {"something", "1:2:50"}});
    player.server.role().own("22.0")["captures"].find("fatherKey", 2).set("captureNotes", notes);
    player.tell();
    open(2);
    player.tap("btnDefend");
    player.pass(1);
    const auto& list = dynamic_cast<ListView&>(player.look("scrollTips"));
    // This is the height within the content at which the visible part begins. Scrolled to the end,
    // some entry's own upper edge must lie within 1 of it, or the topmost entry would be cut.
    const float top = list.getSize().height - list.getContent().getPosition().y;
    bool isWhole = false;
    for (int i = 0; i < NOTES; i++) isWhole |= std::abs(list.placeOf(i).y + list.placeOf(i).height - top) < 1;
    EXPECT_TRUE(isWhole);
    EXPECT_EQ(list.getPercent().y, 100);
}

TEST_F(RaidIncomes, WhereNoEnemyCameTheTwelveHoursBeginAnew) {
    open(2);
    player.tap("btnDefend");
    wait(13);
    EXPECT_EQ(player.read("labelEnd"), "12小时后，奖励不再累积，请领取！");
    player.tap("btnGet");
    player.pass(1);
    EXPECT_TRUE(player.read("labelEnd").starts_with("收集中 11:59:"));
}

// A chest waits in one that falls, and from the other somebody has paid for hours that are left.
TEST_F(RaidIncomes, WhatWasWonAndPaidOutlivesTheStronghold) {
    Role& role = player.server.role(Player::ACCOUNT);
    model<ModelSekkokuAttack>().explore_REQ(1, 4, Holder::partner(0).id);
    player.pass(1);
    wait(5);
    model<ModelSekkokuAttack>().explore_REQ(2, 8, Holder::partner(1).id);
    player.pass(1);
    const Value captures = role.own("22.0")["captures"];
    const Value chest = captures[0]["captureNotes"].copy(),
                price = splitText(LocalServer::row(DIC_SEKKOKUATTACK_STRONGHOLD, 2)["depletes"], ':');
    EXPECT_EQ(chest.size(), 9u);
    // The second stronghold falls one second before the first, so its letter comes first:
    // brought[0] is about stronghold 2 and brought[1] about stronghold 1. The checks below depend
    // on this order.
    for (int i : {1, 0}) role.later(2 * HOUR - i, "valleyAttacked", captures[i]["captureKey"]);
    wait(2);
    std::vector<Value> brought;
    for (const Value& letter : role.own("3.4")["inboxs"].items())
        if (letter["title"] == "据点失守") brought.push_back(awardSplit(letter["attach"]));
    ASSERT_EQ(brought.size(), 2u);
    std::string awards;
    for (const Value& note : chest.items()) awards += note["something"].text() + "#";
    EXPECT_EQ(brought[1].size(), sumAwards(awards).size());
    bool isPaidBack = false;
    // 8 hours were paid and 2 have passed, so at least 6 are owed at the hourly price: price[1]
    // names what was paid with, price[2] how much.
    for (const Value& one : brought[0].items())
        isPaidBack |= one[1] == price[1] && one[2].number() >= 6 * price[2].number();
    EXPECT_TRUE(isPaidBack);
}

TEST_F(RaidIncomes, ALostStrongholdClosesItsWindow) {
    open(2);
    player.tap("camp");
    player.pass(1);
    player.server.push("22.100", Record{{"message", 1}, {"fatherKey", 1}});
    player.pass(1);
    EXPECT_TRUE(isOpen());
    // The level-up window opens above the others just before the loss, so closing must pick out
    // the stronghold's windows and not simply whatever is on top.
    player.server.push("2.103", Record{{"level", 90}, {"exps", 1}, {"levelup", 1}, {"maxPhysical", 200}});
    player.pass(1);
    player.server.push("22.100", Record{{"message", 1}, {"fatherKey", 2}});
    player.pass(1);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(viewsManager().isOpen(LevelupView::moduleName)) << "is no business of the stronghold";
    EXPECT_TRUE(player.reads("冰溪渡被敌人夺回了"));
    EXPECT_FALSE(player.reads("选择伙伴"));
}

// The rules of an exploration, and what it costs.
TEST_F(RaidIncomes, WhatIsAskedAboutAStrongholdFallsWithIt) {
    const std::pair<int, const char*> cases[] = {{2, "btnSelect"}, {1, "btnStart"}};
    for (auto [stronghold, button] : cases) {
        SCOPED_TRACE(button);
        open(stronghold);
        choose(0);
        player.tap(button);
        player.pass(1);
        // Makes sure that the question is really open; without this the check after the loss would
        // pass with nothing to close.
        EXPECT_NE(viewsManager().getCurrentModuleName().module, SekkokuAttackRewardView::moduleName);
        player.server.push("22.100", Record{{"message", 1}, {"fatherKey", stronghold}});
        player.pass(1);
        EXPECT_FALSE(viewsManager().getCurrentModuleName().isPopup);
    }
}

// --- Friends

namespace {
class FriendsIncome : public RaidIncomes {
protected:
    // The order matters: the friends have to be fetched before one can be picked, and his valley
    // looked at before its window opens. at throws when there are fewer friends.
    void visit(size_t number) {
        // The local name model hides the function already in its own initialiser, so the global
        // one is named with ::.
        auto& model = ::model<ModelRaidFriends>();
        model.friendDetails_REQ();
        player.pass(1);
        model.lookFriends_REQ(model.getFriends().at(number).friendKey);
        player.pass(1);
        open(1, true);
    }
};
} // namespace

TEST_F(FriendsIncome, AFriendIsHelpedOnce) {
    visit(0);
    const int left = model<ModelRaidFriends>().getCanHelpingCount();
    player.server.hold("22.4");
    player.tap("btnHelp");
    player.pass(0.2);
    // The second tap goes to a point on the button while the first request waits for its answer,
    // so it must not send another or use up another help.
    player.tap(player.look("btnHelp").toScreen()({30, 30}));
    player.server.release("22.4");
    player.pass(1);
    EXPECT_EQ(player.server.received("22.4").size(), 1u);
    EXPECT_EQ(model<ModelRaidFriends>().getCanHelpingCount(), left - 1);
    EXPECT_FALSE(player.sees("btnHelp"));
    EXPECT_TRUE(isOpen());
}

TEST_F(FriendsIncome, SomebodyElseWasFaster) {
    visit(1);
    player.server.refuse("22.4", 3);
    player.tap("btnHelp");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("鼓舞士气失败") || player.reads("镇压劫宝失败"));
    EXPECT_TRUE(isOpen());
    // Code 3 is an ordinary refusal and leaves the window open for another try. 400004 says that
    // help has been given already, so the window has no more use and closes.
    player.server.refuse("22.4", 400004);
    player.tap("btnHelp");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("已经获得帮助了"));
    player.pass(1);
    EXPECT_FALSE(isOpen());
}

// Somebody who plays on this machine, too: what is done for him reaches him, and what he has lost is gone.
TEST_F(FriendsIncome, FriendsOfThisMachineHelpEachOther) {
    OtherPlayer other(player.server, "阿月", Record{{"level", 40}});
    Role &friends = other.role(), &own = player.server.role(Player::ACCOUNT);
    // The list is replaced, so that visit(0) is sure to find him. His capture needs help because
    // negative is 1, and the help sets it to 0 and leaves a note.
    own.own("21.0").set("friends", List{Record{{"roleKey", other.id()}}});
    const Value partner = friends.own("2.4")["partners"][0]["id"];
    friends.own("22.0")["captures"].add(Record{{"captureKey", friends.newKey()},
                                               {"roleKey", other.id()},
                                               {"fatherKey", 1},
                                               {"fettle", 3},
                                               {"heroKey", partner},
                                               {"occupyTime", player.server.now()},
                                               {"negative", 1},
                                               {"captureNotes", List()}});
    visit(0);
    ASSERT_TRUE(model<ModelRaidFriends>().getFriends().at(0).needsHelp());
    player.tap("btnHelp");
    player.pass(1);
    const Value capture = other.ask("22.0")["captures"][0];
    EXPECT_EQ(capture["negative"], 0);
    EXPECT_EQ(capture["captureNotes"].size(), 1u);

    // He loses the stronghold without a push to the visitor, who learns of it by looking again;
    // that must close the window and say why.
    friends.own("22.0").set("captures", List());
    model<ModelRaidFriends>().lookAgain_REQ();
    player.pass(1);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(player.reads("这座据点已经失守"));
}

TEST_F(FriendsIncome, HelpEndsForToday) {
    // Set before the visit, so that the client knows the day's help is used up and says so without
    // sending 22.4.
    player.server.role().own("22.0").set("helpCount", 20);
    visit(0);
    player.tap("btnHelp");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("今日帮助次数已经用完"));
    EXPECT_TRUE(player.server.received("22.4").empty());
}
