/*
 * Plays friendships from both ends: the player works through windows and the friend model, while a
 * second player on the same server sends raw requests and listens for pushes. Tests check the
 * windows, the model and the server's own role, since a friendship or a present has to agree in
 * all of them. Other tests replace the server's answers by prepared ones, to refuse, delay or
 * shape what the window gets. After an action time has to pass before its effect is read.
 */
#include "game/account/model_user.h"
#include "game/chat/chat_view.h"
#include "game/friends/friend_option_panel.h"
#include "game/friends/friend_view.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "game/text/time_util.h"
#include "tests/support/other_player.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace {
// Somebody with two friends, and one who would like to be.
class FriendsTest : public testing::Test {
protected:
    FriendsTest() { player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"name", "小满"}}); }
    // Can be called again while the window is open: it then skips the town button, which is tapped
    // just to open the window, and changes the tab.
    void open(const char* tab = nullptr) {
        if (!viewsManager().isOpen(FriendView::moduleName)) player.tap("btnFriend");
        player.pass(1);
        if (tab) player.tap(tab);
        player.pass(0.5);
    }
    static ModelFriend& friends() { return model<ModelFriend>(); }
    static bool isFriend(const std::string& name) {
        return std::ranges::count(friends().getFriends(), name, &Friend::name) > 0;
    }
    // Counts all requests since the start of the test, refused ones included, so the expected
    // numbers grow from step to step.
    size_t asked(const char* service) const { return player.server.received(service).size(); }
    // The role as the server keeps it, so amounts read here don't depend on what the client has
    // heard.
    Role& role() { return player.server.role(Player::ACCOUNT); }

    Player player;
};
} // namespace

TEST_F(FriendsTest, TwoWindowsBefriendAndGiveEachOtherPresents) {
    OtherPlayer other(player.server, "阿月", Record{{"level", 20}});
    open();
    player.tap("btnAdd");
    player.pass(1);
    player.confirm("nameLabel", "阿月");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("申请已提交，等待对方确认"));
    EXPECT_EQ(other.heard("21.101")["name"], "小满");

    // She accepts by the applicant's key, and the answer already carries her new friend. The
    // player's side learns of it by itself in the time that passes next.
    const Value agreed = other.ask("21.2", Record{{"applyKey", role()["id"]}, {"accept", 1}});
    EXPECT_EQ(agreed["friends"][0]["name"], "小满");
    player.pass(2.5);
    EXPECT_TRUE(isFriend("阿月"));

    // The newest friend has no present yet.
    const double before = other.role().amount(RESOURCE_TI_LI), own = role().amount(RESOURCE_TI_LI);
    // A present adds 2 to the receiver. The player's own amount was read before he gave, so
    // finding it exactly 2 higher after her present also shows that giving cost him nothing.
    friends().givePresent(other.id().number());
    player.pass(0.5);
    EXPECT_EQ(friends().findGiveData(other.id().number()), 1);
    EXPECT_EQ(other.heard("21.102")["fromName"], "小满");
    EXPECT_EQ(other.role().amount(RESOURCE_TI_LI), before + 2);
    other.ask("21.4", Record{{"friendKey", role()["id"]}});
    player.pass(0.5);
    // Presents given and presents received are recorded apart: findGiveData told of his to her,
    // this tells of hers to him.
    EXPECT_EQ(friends().findBGiveData(other.id().number()), 1);
    EXPECT_EQ(role().amount(RESOURCE_TI_LI), own + 2);
    open("btnDiary");
    EXPECT_TRUE(player.reads("阿月赠送给你2体力"));
}

// Each asks the other; one answer settles both.
TEST_F(FriendsTest, ANewFriendAsksNoMoreAndCanBeTalkedWith) {
    OtherPlayer other(player.server, "阿月");
    other.ask("21.1", Record{{"toRoleKey", role()["id"]}, {"toName", ""}});
    open("btnApply");
    EXPECT_TRUE(player.reads("阿月"));
    // Now two applications cross. When she accepts his, hers must vanish from his list and his
    // from hers, or one of them could still answer a settled question.
    friends().applyFriend(other.id().number());
    player.pass(0.2);
    other.ask("21.2", Record{{"applyKey", role()["id"]}, {"accept", 1}});
    player.pass(0.5);
    EXPECT_TRUE(isFriend("阿月"));
    EXPECT_EQ(std::ranges::count(friends().getApplys(), "阿月", &Friend::name), 0);
    // Exactly one, as the new friend must neither be missing from the chat nor stand there twice.
    EXPECT_EQ(std::ranges::count(model<ModelChat>().getPartners(), "阿月", &ModelChat::Partner::name), 1);
    EXPECT_TRUE(other.ask("21.0")["applys"].find("name", "小满").isNothing());
}

TEST_F(FriendsTest, AFriendshipBeginsAndEndsForBoth) {
    OtherPlayer other(player.server, "阿月");
    const Value self = role()["id"], key = other.id();
    // She applies by request and he accepts through the model. The time between lets her
    // application arrive, without which there would be nothing to accept.
    auto befriend = [&] {
        other.ask("21.1", Record{{"toRoleKey", self}, {"toName", ""}});
        player.pass(0.2);
        friends().handlerApply(key.number(), true);
        player.pass(0.2);
    };
    // Counts the player in a list of hers. A 1 therefore also rules out a double entry.
    auto count = [&](const Value& list) {
        return std::ranges::count_if(list.items(), [&](const Value& one) { return one["roleKey"] == self; });
    };
    befriend();
    EXPECT_EQ(count(other.ask("21.0")["friends"]), 1);

    // Who is blocked is no friend, and neither his presents nor his applications arrive.
    const double before = role().amount(RESOURCE_TI_LI);
    open();
    friends().addBlackFriend(key.number());
    player.pass(0.2);
    EXPECT_EQ(count(other.ask("21.0")["friends"]), 0);
    // Her present is refused with a message of its own, whereas her application is checked by its
    // effect: it must not show up among his.
    EXPECT_EQ(other.ask("21.4", Record{{"friendKey", self}})["message"], 121007);
    other.ask("21.1", Record{{"toRoleKey", self}, {"toName", ""}});
    player.pass(0.2);
    EXPECT_EQ(role().amount(RESOURCE_TI_LI), before);
    EXPECT_EQ(std::ranges::count(friends().getApplys(), "阿月", &Friend::name), 0);

    // The block has to go first, since her next application would otherwise not arrive.
    friends().removeBlackFriend(key.number());
    player.pass(0.2);
    befriend();
    EXPECT_EQ(count(other.ask("21.0")["friends"]), 1);

    // She leaves him while he looks at her card.
    player.tap("阿月");
    player.pass(1);
    // Both the row in the list and the open card must be gone afterwards, as the card would offer
    // actions on somebody who is no friend any more.
    other.ask("21.5", Record{{"friendKey", self}});
    player.pass(16);
    EXPECT_FALSE(player.reads("阿月"));
    EXPECT_FALSE(viewsManager().isOpen(FriendOptionPanel::moduleName));
}

TEST_F(FriendsTest, AFullListMakesNoHalfFriendship) {
    OtherPlayer other(player.server, "阿月");
    other.ask("21.1", Record{{"toRoleKey", role()["id"]}, {"toName", ""}});
    // Nothing writes this list back, so the test relies on it sharing its entries with her stored
    // record. It is filled up to 20, however many she has at first.
    Value list = other.role().own("21.0")["friends"];
    for (int key = 20013; list.size() < 20; key++) list.add(Record{{"roleKey", key}});
    open("btnApply");
    friends().handlerApply(other.id().number(), true);
    player.pass(0.2);
    EXPECT_TRUE(player.reads("对方的好友人数已满"));
    EXPECT_FALSE(isFriend("阿月"));
    EXPECT_TRUE(player.reads("阿月")) << "she can still be accepted later";
}

TEST_F(FriendsTest, ALatePaymentMakesRoomInTheOpenWindow) {
    open();
    EXPECT_EQ(player.read("LabelFriendNum"), "好友数量：2/20");
    // The limit rises from 20 to 30 with this push, and the label has to follow without the window
    // being opened again.
    player.server.push("5.100", Record{{"vipLv", 12}, {"vipExp", 0}});
    player.pass(0.1);
    EXPECT_EQ(player.read("LabelFriendNum"), "好友数量：2/30");
}

TEST_F(FriendsTest, ANewDayBringsNewPresents) {
    open();
    player.tap("btnGive");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnGiven"));
    const double now = player.server.now() / 1000;
    // Jumps to 15 seconds before the end of the day; the server's clock is in milliseconds, hence
    // the divisions. After 14 seconds one is still left and the present counts as given, after 14
    // more the new day is 13 seconds old.
    player.server.pass(TimeUtil::getSecTime(24, now) / 1000 - now - 15);
    player.pass(14);
    EXPECT_TRUE(player.sees("btnGiven"));
    player.pass(14);
    EXPECT_FALSE(player.sees("btnGiven"));
}

TEST_F(FriendsTest, ButtonsAnswerAgainWhateverTheServerSays) {
    open();
    // The same course for giving a present and accepting an application. Two refused taps make two
    // requests. A third is held back, and tapping meanwhile adds none. Once it is released, a tap
    // makes the fourth, which succeeds.
    for (const char* service : {"21.4", "21.2"}) {
        SCOPED_TRACE(service);
        const bool isGift = std::string(service) == "21.4";
        const char* button = isGift ? "btnGive" : "btnAccept";
        if (!isGift) open("btnApply");
        player.server.refuse(service, FAILED);
        player.tap(button);
        player.pass(0.4);
        player.tap(button);
        player.pass(0.2);
        EXPECT_EQ(asked(service), 2u);
        player.server.hold(service);
        player.tap(button);
        player.pass(1);
        player.tap(button);
        EXPECT_EQ(asked(service), 3u) << "while it is under way";
        EXPECT_FALSE(viewsManager().isOpen(FriendOptionPanel::moduleName)) << "the row lies below";
        player.pass(13);
        player.server.release(service);
        player.server.answer(service, {});
        player.tap(button);
        player.pass(0.5);
        EXPECT_EQ(asked(service), 4u);
    }
    EXPECT_TRUE(isFriend("段长亭"));
    EXPECT_TRUE(friends().getApplys().empty());
    EXPECT_FALSE(getModuleOperateState(MODULE_FRIEND));
}

TEST_F(FriendsTest, ARefusedApplicationRemovesNobody) {
    open();
    player.tap("btnAddAll");
    player.pass(1);
    // A copy, for the model's own list gets shorter below and is compared with this one.
    const auto recommended = friends().getRecommends();
    // Stops the test on failure, because the first two entries are used next.
    ASSERT_EQ(recommended.size(), 6u);
    player.server.refuse("21.1", FAILED);
    friends().applyFriend(recommended[0].roleKey);
    player.pass(0.2);
    player.server.answer("21.1", {});
    friends().applyFriend(recommended[1].roleKey);
    player.pass(0.2);
    // Of six, just the one whose application was accepted is gone. The refused one keeps its place
    // at the front.
    EXPECT_EQ(friends().getRecommends().size(), 5u);
    EXPECT_EQ(friends().getRecommends()[0].name, recommended[0].name);

    // One of the cast agrees after a moment.
    player.pass(7);
    EXPECT_TRUE(isFriend(recommended[1].name));
}

// As they read row by row: the last on top.
TEST_F(FriendsTest, TheRecommendedStandUpsideDown) {
    open();
    player.tap("btnAddAll");
    player.pass(1);
    // The digits are the persons' numbers in reading order: of four, 3 and 4 stand in a row above
    // 1 and 2.
    const std::pair<int, const char*> batches[] = {{5, "54321"}, {4, "3412"}, {1, "1"}};
    for (auto& [count, order] : batches) {
        Value persons = List();
        for (int i = 1; i <= count; i++)
            persons.add(Record{{"roleKey", i}, {"name", "荐" + std::to_string(i)}});
        player.server.answer("21.3", Record{{"recommends", persons}});
        friends().reqRecommendData();
        player.pass(0.5);
        std::vector<std::tuple<int, int, char>> places;
        for (int i = 1; i <= count; i++) {
            // Height comes first and negated, because y grows upwards and sorting puts the
            // smallest in front; then x from left to right. Rounding keeps tiny differences from
            // tearing a row apart. The digit holds for up to nine persons.
            const Vec2 at = player.look("荐" + std::to_string(i)).toScreen()({0, 0});
            places.emplace_back(-std::lround(at.y), std::lround(at.x), '0' + i);
        }
        std::ranges::sort(places);
        std::string read;
        for (auto& place : places) read += std::get<char>(place);
        EXPECT_EQ(read, order);
    }
}

TEST_F(FriendsTest, NamesAreAsLongAsNamesCanBe) {
    // The limit is no plain count of characters: seven Chinese ones are cut to six and twelve
    // letters to nine, yet five Chinese ones with two letters stay whole.
    const std::pair<const char*, const char*> names[] = {
        {"一二三四五六七", "一二三四五六"}, {"abcdefghijkl", "abcdefghi"}, {"一二三四五ab", "一二三四五ab"}};
    open();
    player.tap("btnAdd");
    player.pass(1);
    player.tap("btnAdd");
    EXPECT_TRUE(player.reads("名字不能为空"));
    for (auto& [typed, kept] : names) {
        player.write("nameLabel", typed);
        EXPECT_EQ(player.read("nameLabel"), kept);
    }
}

TEST_F(FriendsTest, TheCardOfAFriend) {
    open();
    player.tap("燕七");
    player.pass(1);
    player.tap("btnLineUp");
    player.pass(1);
    EXPECT_TRUE(viewsManager().isOpen(CompetitionRoomBattlePreView::moduleName));
    // The line-up has to be out of the way before the card's own buttons can be tapped.
    player.tap(Vec2{10, 400});
    player.pass(1);
    player.tap("btnDelete");
    player.pass(1);
    EXPECT_TRUE(player.reads("确定删除好友燕七？"));
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_FALSE(isFriend("燕七"));

    player.tap("林晚");
    player.pass(1);
    // Blocking ends the friendship at once, while deleting asks first. Taking the only blocked
    // person off the list must leave the text for an empty one.
    player.tap("btnBlack");
    player.pass(1);
    EXPECT_FALSE(isFriend("林晚"));
    open("btnBlackList");
    player.tap("btnRemove");
    player.pass(1);
    EXPECT_TRUE(player.reads("黑名单是空的"));
}

TEST_F(FriendsTest, AFriendCanBeTalkedWith) {
    open();
    player.tap("燕七");
    player.pass(1);
    player.tap("btnChat");
    player.pass(1);
    EXPECT_TRUE(viewsManager().isOpen(ChatView::moduleName));
    EXPECT_EQ(player.read("roleNameLabel"), "燕七");
    player.tap("Button_Back");
    player.pass(1);
    EXPECT_TRUE(player.sees("listFriends"));
}

// From the bottom up: who has his present, who is away, who is weaker.
TEST_F(FriendsTest, WhoHasNoPresentStandsOnTop) {
    auto person = [](int key, int online, int level) {
        return Record{
            {"roleKey", key}, {"name", "友" + std::to_string(key)}, {"online", online}, {"level", level}};
    };
    // Friend 4 has his present, so he comes first although he is online and the strongest. Friend
    // 2 is away and precedes 1 and 3 despite level 50. Those two are both online, so level 9 comes
    // before level 30.
    player.server.answer("21.0", Record{{"friends", List{person(1, 1, 9), person(2, 0, 50), person(3, 1, 30),
                                                         person(4, 1, 60)}},
                                        {"counts", List{"4:1"}}});
    friends().reqFriendData();
    player.pass(0.2);
    std::string order;
    for (const Friend& one : friends().getFriends()) order += one.name;
    EXPECT_EQ(order, "友4友2友1友3");

    // The pairs lie on both sides of each step: 20 up to level 3, 25 from 4 to 11, and 30 from 12
    // on.
    const std::pair<int, int> limits[] = {{0, 20}, {3, 20}, {4, 25}, {11, 25}, {12, 30}};
    for (auto& [vip, limit] : limits) {
        model<ModelUser>().setUserValue("vipLv", vip);
        EXPECT_EQ(ModelFriend::getFriendLimit(), limit) << vip;
    }
}
