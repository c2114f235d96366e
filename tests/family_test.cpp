/*
 * Plays the hidden families through the screen, with taps, drags and passing time, against a
 * server whose records and answers the tests steer. The order is town, record, room: a test enters
 * the town, puts the run where it needs it in the record "13.0", and then opens the room; a later
 * change reaches the client by getDetails_REQ. A fight leads from the line-up through the battle
 * scene back to the room. There the chest waits, and after the last host of a family the gift and
 * the choice of a bonus come before it. Several tests hold, slow, refuse or cut an answer and then
 * count the requests, so that one wish of the player stays one step of the run.
 */
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_resource.h"
#include "game/stage/views_manager.h"
#include "game/trials/family/hidden_families.h"
#include "game/trials/family/hidden_family_addition.h"
#include "game/trials/family/model_hidden_family.h"
#include "game/trials/family/reward_windows.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

using namespace HiddenFamilies;

namespace {
// Somebody who has played for long, before the gates of the hidden families.
class Family : public testing::Test {
protected:
    void enter() {
        player.enterTown(Player::VETERAN);
        open();
    }
    // The same with the run somewhere else.
    void enterWith(const Value& run) {
        player.enterTown(Player::VETERAN);
        // Merging touches just the named fields, so a test that gives nothing but monsterIndex 9
        // stays in the family where the run was. It has to happen before the room opens and asks
        // for the record.
        player.server.role().own("13.0").merge(run);
        open();
    }
    // Opens the room by its module, without a way through the town, and leaves two seconds for the
    // answer and the windows that come with it. The player must be in town already.
    void open() {
        app().rooms.find(MODULE_HIDDENFAMILY)->open();
        player.pass(2);
    }
    // Leaves so many partners, each with that part of his hit points; the others have fallen.
    void wound(int standing, double part) {
        // The list is built from the partners the server knows, so the town must have been
        // entered. Its size, read before each addition, is the index of the partner: with standing
        // 3 the indices 0, 1 and 2 get their part and the rest get 0. As maxhp is 1, hp is itself
        // the share that is left.
        Value details = List();
        for (const Value& partner : player.server.role().own("2.4")["partners"].items())
            details.add(Record{{"sequence", partner["id"]},
                               {"hp", static_cast<int>(details.size()) < standing ? part : 0},
                               {"maxhp", 1}});
        player.server.role().own("13.0").set("details", details);
    }
    // Reads the run from the model at the moment of the call. The model must have one by then, so
    // the room is opened first.
    static const FamilyRun& run() { return *model<ModelHiddenFamily>().getRun(); }
    Vec2 middleOf(const std::string& name) const {
        const Node& node = player.look(name);
        // Half the size is a point in the node's own coordinates; toScreen turns it into the point
        // where a finger would touch.
        return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
    }

    // The best who are left take the free places.
    void fillLineUp() {
        // Starts from the room, since Button_21 stands there, and ends with the line-up still
        // open, which is where fight() finds btnFight.
        player.tap("Button_21");
        player.pass(1);
        for (int place = 1; place <= 5; place++) {
            // List and number are asked for anew in each round, because the drag before has
            // changed both.
            const auto& members = model<ModelEmbattle>().listCharacters();
            const int placed = model<ModelEmbattle>().numEmbattleCharacter();
            // Those who are placed stand at the head of the list, so their number is the index of
            // the best one still free: with two placed it is members[2]. Five placed, or a next
            // one who can't join, ends the filling.
            if (placed == 5 || !members.at(static_cast<size_t>(placed)).canJoin) break;
            // A place that somebody holds is passed over, so a line-up left from an earlier fight
            // is completed and not shuffled.
            if (std::ranges::count(members, place, &LineUpMember::position)) continue;
            const auto& list = dynamic_cast<const ListView&>(player.look("scrollList"));
            const Rect cell = list.placeOf(placed);
            player.drag(list.getContent().toScreen()({cell.x + cell.width / 2, cell.y + cell.height / 2}),
                        middleOf("Panel_" + std::to_string(place)));
            player.pass(0.5);
        }
    }
    // Fights the next host and comes back; true when he was beaten.
    bool fight() {
        fillLineUp();
        // Kept as a number, because the run has moved on by the time it is compared.
        const int host = run().host;
        player.tap("btnFight");
        watchFight();
        // A victory moves the run to a higher host, say from 101 to 102 or from 109 to 201. Behind
        // 709 there is no higher one, so there the schedule tells it.
        return run().host > host || run().schedule == FamilyRun::Complete;
    }
    // The second after the return lets the room show what the fight has brought. A test that wants
    // to step in before that calls endFight() itself.
    void watchFight() {
        endFight();
        player.pass(1);
    }
    void endFight() {
        player.passUntil("they fight", [&] { return player.sees("btnSkip"); });
        player.tap("btnSkip");
        // The battle can end in either of two windows, so whichever appears first is waited for.
        // The three seconds let it finish before the touch that leaves it.
        player.passUntil("it is over", [&] { return player.sees("Panel_ui") || player.sees("Button_ck"); });
        player.pass(3);
        player.tap(Vec2{540, 40});
        player.passUntil("the player is back",
                         [&] { return viewsManager().getCurrentSceneName() == "MainScene"; });
    }
    // Expects the chest to be waiting in the room. The first tap opens it, and the two touches
    // near the edge clear away what it showed, after which the room can be used again.
    void openChest() {
        player.tap("Panel_close");
        player.pass(1.5);
        player.tap(Vec2{540, 40});
        player.pass(0.5);
        player.tap(Vec2{540, 40});
        player.pass(1);
    }

    Player player;
};
} // namespace

TEST_F(Family, IsPlayedToItsEnd) {
    enter();
    const double merit = model<ModelUser>().getRoleResource(RESOURCE_GONG_XUN);
    // Eight hosts, 101 to 108, each move the run by one. The ninth is fought apart, because his
    // defeat ends the family and brings more windows.
    for (int host = 101; host < 109; host++) {
        ASSERT_TRUE(fight()) << host;
        openChest();
        EXPECT_EQ(run().host, host + 1);
    }
    ASSERT_TRUE(fight());
    EXPECT_TRUE(player.reads("桃源陶家的馈赠"));
    player.tap("btnGet");
    player.pass(1);
    // Tapped before anything is chosen, this must ask for a choice and leave the window open; the
    // same button works after layPhoto has been tapped.
    player.tap("btnContinueFight");
    EXPECT_TRUE(player.reads("请选择一种加成属性"));
    player.tap("layPhoto");
    player.tap("btnContinueFight");
    player.pass(2);
    openChest();
    EXPECT_EQ(run().host, 201);
    ASSERT_EQ(run().additions.size(), 1u);
    EXPECT_TRUE(player.reads(run().additions[0].getText()));
    // Eight hosts bring 10 each and the ninth 20; with the further 50 that makes 150 more than at
    // the start.
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_GONG_XUN), merit + 8 * 10 + 20 + 50);
}

// Three families remain for ever after, whatever becomes of the run.
TEST_F(Family, KnowsHowFarThePlayerHasEverBeen) {
    player.enterTown(Player::VETERAN);
    // The history is the furthest host ever beaten, and a family counts as passed with its ninth:
    // 305 gives 2, 309 gives 3. The furthest family is the greater of those passed and the one
    // where the run stands, so 309 with the run at 401 gives 4, and with the run back at 101 still
    // 3.
    const struct {
        int history, host, passed, furthest;
    } cases[] = {{0, 101, 0, 1},   {108, 109, 0, 1}, {109, 201, 1, 2}, {305, 306, 2, 3},
                 {309, 401, 3, 4}, {309, 101, 3, 3}, {709, 709, 7, 7}};
    auto& family = model<ModelHiddenFamily>();
    for (auto& [history, host, passed, furthest] : cases) {
        player.server.role().own("13.0").merge(
            Record{{"history", history}, {"practiceId", familyOf(host)}, {"monsterIndex", indexOf(host)}});
        family.getDetails_REQ();
        player.pass(0.2);
        EXPECT_EQ(family.getThroughedMaxDifficulty(), passed) << history;
        EXPECT_EQ(family.getFurthestFamily(), furthest) << history << " at " << host;
    }
    // Whoever doesn't speak of the chests hasn't taken any back.
    for (const Value& buys : {Value(List{2}), Value()}) {
        player.server.role().own("13.0").merge(Record{{"history", 309}, {"buys", buys}});
        family.getDetails_REQ();
        player.pass(0.2);
        // History 309 means three families passed and so three chests; the second is bought, which
        // leaves 1 and 3.
        EXPECT_EQ(family.getChests(), (std::vector{1, 3}));
    }
    player.server.refuse("13.0", 3);
    family.getDetails_REQ();
    player.pass(0.2);
    // A refused request leaves what the model knew before.
    EXPECT_EQ(family.getThroughedMaxDifficulty(), 3);
}

TEST_F(Family, BehindTheLastOneOnlyANewBeginningIsLeft) {
    enterWith(Record{{"practiceId", 7}, {"monsterIndex", 9}, {"additions", List{"1:900", "2:900"}}});
    ASSERT_TRUE(fight());
    // Unlike after the earlier families, no bonus is to be chosen here: the chest follows the gift
    // at once.
    player.tap("btnGet");
    player.pass(2);
    openChest();
    EXPECT_TRUE(player.sees("imgResetIcon"));
    EXPECT_FALSE(player.sees("Button_21"));
    EXPECT_EQ(model<ModelHiddenFamily>().getChests().size(), 7u);
    player.tap("Button_12");
    player.pass(1);
    EXPECT_EQ(run().host, 101);
    EXPECT_TRUE(run().additions.empty());
    EXPECT_TRUE(player.sees("Button_21"));
}

TEST_F(Family, WhoHasLostEverybodyBeginsAnewADayLater) {
    player.enterTown(Player::VETERAN);
    player.server.role().own("13.0").merge(Record{{"practiceId", 7}, {"monsterIndex", 9}, {"resetCount", 5}});
    // One partner with a thousandth of his hit points is enough to be allowed to fight and too
    // little to win.
    wound(1, 0.001);
    open();
    EXPECT_FALSE(fight());
    EXPECT_EQ(run().host, 709);
    EXPECT_TRUE(std::ranges::all_of(run().details, &FamilyMember::isFallen));
    player.tap("Button_21");
    player.pass(1);
    EXPECT_TRUE(player.reads("阵亡"));
    player.tap("btnFight");
    EXPECT_TRUE(player.reads("请先上阵伙伴"));
    player.tap("btnBack");
    player.pass(1);
    player.tap("Button_12");
    // With resetCount 5 the new beginnings of the day are used up, so the tap brings a message and
    // no new run.
    EXPECT_TRUE(player.reads("今日次数已用完"));

    // The new day finds him there.
    EXPECT_FALSE(player.sees("tagFree"));
    // The server's clock jumps by a day, then the player's own time runs on. The room stays open
    // meanwhile, so the mark has to appear without entering again.
    player.server.pass(24 * 3600);
    player.pass(12);
    EXPECT_TRUE(player.sees("tagFree"));
    // Two taps are one new beginning.
    player.server.hold("13.3");
    player.tap("Button_12");
    player.tap("Button_12");
    player.server.release("13.3");
    player.pass(1);
    EXPECT_EQ(player.server.received("13.3").size(), 1u);
    EXPECT_EQ(run().host, 101);
    EXPECT_FALSE(player.sees("tagFree"));
    // A victory also shows that the fallen partners are back.
    EXPECT_TRUE(fight());
}

TEST_F(Family, ATapOnTheQuestionMarkOpensTheRulesUntilTheNextTouch) {
    player.enterTown(Player::VETERAN);
    open();
    player.tap("Button_15");
    player.pass(1);
    EXPECT_TRUE(player.sees("Panel_help"));
    player.tap("Button_5");
    player.pass(1);
    EXPECT_FALSE(player.sees("Panel_help"));
    EXPECT_TRUE(player.sees("Button_5")) << "the touch was meant for the rules";
}

TEST_F(Family, ABonusIsOwedUntilItIsChosen) {
    // The run already points to host 301 while the bonus for the family before is still owed, so
    // the window of choice has to come up on entering.
    enterWith(Record{{"practiceId", 3}, {"monsterIndex", 1}, {"schedule", FamilyRun::BonusOwed}});
    player.tap("layPhoto");
    player.server.refuse("13.4", 3);
    player.tap("btnContinueFight");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("选择失败,请重试"));
    // It arrives, but the answer doesn't: the way goes on all the same.
    player.server.role().own("13.0").merge(
        Record{{"schedule", FamilyRun::GoesOn}, {"additions", List{"1:5"}}});
    player.tap("btnContinueFight");
    player.pass(0.5);
    EXPECT_FALSE(viewsManager().isOpen(HiddenFamilyAddition::moduleName));
    player.pass(1.5);
    player.tap("Panel_close");
    player.pass(1.5);
    // The last host's chest holds more than the others.
    EXPECT_TRUE(player.reads("x20"));
}

// Whoever waits for it can't do anything else.
TEST_F(Family, TheChoiceOfABonusEndsWhateverBecomesOfItsAnswer) {
    enter();
    Value told = player.server.role().own("13.0");
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"it is lost",
         [&] {
             // The answer takes a second and the line is cut after half of one, so the request has
             // gone out and its answer gets lost on the way.
             player.server.slowDown([] { return 1; });
             player.tap("btnContinueFight");
             player.pass(0.5);
             player.server.cut();
             player.server.slowDown({});
         }},
        {"it is late",
         [&] {
             player.server.hold("13.4");
             player.tap("btnContinueFight");
             // Thirteen seconds are longer than the client waits, so the answer comes when it has
             // already given up.
             player.pass(13);
             player.server.release("13.4");
         }},
        {"the run has begun anew elsewhere",
         [&] {
             // The choice reaches a server that has no bonus owed any more, since the run stands
             // at 101 and goes on.
             told.merge(Record{{"practiceId", 1}, {"monsterIndex", 1}, {"schedule", FamilyRun::GoesOn}});
             player.tap("btnContinueFight");
         }},
    };
    for (const auto& [what, happens] : cases) {
        SCOPED_TRACE(what);
        // Each case starts at host 109 with nobody wounded and no bonus, whatever the case before
        // left behind. The request tells the client, whose room stays open.
        told.merge(Record{{"practiceId", 1},
                          {"monsterIndex", 9},
                          {"schedule", FamilyRun::GoesOn},
                          {"details", List()},
                          {"additions", List()}});
        model<ModelHiddenFamily>().getDetails_REQ();
        player.pass(1);
        ASSERT_TRUE(fight());
        player.tap("btnGet");
        player.pass(1);
        player.tap("layPhoto");
        happens();
        player.pass(13);
        EXPECT_FALSE(viewsManager().isOpen(HiddenFamilyAddition::moduleName));
        openChest();
        EXPECT_TRUE(player.sees("Button_21"));
    }
}

// What it brings isn't told before it is over.
TEST_F(Family, TwoTapsAreOneFight) {
    enterWith(Record{{"monsterIndex", 9}});
    fillLineUp();
    player.server.hold("13.2");
    player.tap("btnFight");
    player.tap("btnFight");
    player.server.release("13.2");
    player.passUntil("they fight", [&] { return player.sees("btnSkip"); });
    // The server has already counted the victory, so this answer speaks of an owed bonus while the
    // battle is still being shown. The window must not open over it.
    model<ModelHiddenFamily>().getDetails_REQ();
    player.pass(1);
    EXPECT_EQ(player.server.received("13.2").size(), 1u);
    EXPECT_FALSE(viewsManager().isOpen(HiddenFamilyAddition::moduleName));
    watchFight();
    EXPECT_TRUE(player.reads("桃源陶家的馈赠"));
}

TEST_F(Family, WhatIsToldBetweenABattleAndItsRewardsWaits) {
    enterWith(Record{{"monsterIndex", 9}});
    fillLineUp();
    player.tap("btnFight");
    // endFight() and not watchFight(), so that the request goes out before the room has had its
    // second to show the gift.
    endFight();
    model<ModelHiddenFamily>().getDetails_REQ();
    player.pass(1);
    EXPECT_TRUE(player.reads("桃源陶家的馈赠"));
    EXPECT_FALSE(viewsManager().isOpen(HiddenFamilyAddition::moduleName));
}

TEST_F(Family, ASlowFightIsRewardedOnceWhereverThePlayerIs) {
    enterWith(Record{{"monsterIndex", 9}});
    fillLineUp();
    player.server.slowDown([] { return 12; });
    player.tap("btnFight");
    player.tap("btnFight");
    player.tap("btnBack");
    player.pass(1);
    model<ModelHiddenFamily>().getDetails_REQ();
    watchFight();
    EXPECT_TRUE(player.reads("桃源陶家的馈赠"));
    // Longer than the twelve seconds an answer takes, so that a second battle or a late window
    // would have shown itself by now.
    player.pass(13);
    EXPECT_FALSE(viewsManager().isOpen(HiddenFamilyAddition::moduleName));
    EXPECT_EQ(player.server.received("13.2").size(), 1u);
}

TEST_F(Family, ALateBattleCountsAllTheSame) {
    enter();
    fillLineUp();
    player.server.hold("13.2");
    player.tap("btnFight");
    player.pass(13);
    EXPECT_TRUE(player.sees("btnFight"));
    // One request was made on entering, the other when the wait for the battle was given up and
    // the client asked where the run stands.
    EXPECT_EQ(player.server.received("13.0").size(), 2u);

    // Now nobody waits for the answer any more, but the battle comes, and counts.
    player.server.release("13.2");
    watchFight();
    openChest();
    EXPECT_EQ(run().host, 102);
    EXPECT_TRUE(player.sees("Button_21"));
}

TEST_F(Family, ANewcomerTakesThePlaceOfTheFallen) {
    player.enterTown(Player::VETERAN);
    wound(3, 1);
    Value details = player.server.role().own("13.0")["details"];
    // Index 3 is the first of the fallen, as three are standing. He holds place 1, yet the line-up
    // must count 0 of 5.
    details[3].merge(Record{{"position", 1}});
    open();
    player.tap("Button_21");
    player.pass(1);
    EXPECT_EQ(player.read("labelNum1"), "0/5");
    player.tap("btnBack");
    player.pass(1);
    fillLineUp();
    EXPECT_EQ(player.read("labelNum1"), "3/5");
    // Nobody shares his place.
    EXPECT_EQ(std::ranges::count(run().details, 1, &FamilyMember::position), 1);
    // A refusal leaves them where they are.
    player.server.refuse("13.2", 3);
    player.tap("btnFight");
    player.pass(1);
    EXPECT_EQ(player.read("labelNum1"), "3/5");
}

TEST_F(Family, WhatTheTablesLeaveOutIsNotShownAndWhatTheySayTwiceIsShownTwice) {
    player.enterTown(Player::VETERAN);
    player.server.role().own("13.0").merge(Record{{"practiceId", 1}, {"monsterIndex", 1}});
    // The same reward stands twice with different amounts, 20 and 30, so adding them up or keeping
    // one would be noticed.
    TableMetaHelper::getData(DIC_HIDDEN_FAMILY)["1"].merge(
        Record{{"clearSomething", "1:1:20#1:1:30"}, {"additions", "3:5#4:7"}});
    TableMetaHelper::getData(DIC_BASE_NPC)[getNpcDic(101)["id"].text()].set("nameIcon", {});
    open();
    EXPECT_TRUE(player.sees("Panel_role"));
    EXPECT_FALSE(player.sees("imgName"));
    createWithMask<HiddenStromView>(109);
    player.pass(1);
    EXPECT_TRUE(player.reads("x20") && player.reads("x30"));
    // There are pictures for some attributes only. The place where he taps is there for all.
    createWithMask<HiddenFamilyAddition>(109);
    player.pass(1);
    player.tap("layPhoto");
    EXPECT_TRUE(player.sees("imgSelectedIcon"));
}

TEST_F(Family, TheChestThatIsSeenIsBought) {
    enterWith(Record{{"history", 309}, {"buys", List{2}}});
    player.tap("btnChest");
    player.pass(1);
    // The chests are 1 and 3, and the last is shown first: there is a page to the left and none to
    // the right.
    EXPECT_FALSE(player.sees("rightBtnLayer"));
    // A little isn't enough to turn the page.
    const Vec2 middle = middleOf("layCon");
    player.drag(middle, middle + Vec2{100, 0});
    player.pass(1);
    EXPECT_TRUE(player.sees("leftBtnLayer"));
    player.drag(middle, middle + Vec2{200, 0});
    player.pass(1);
    EXPECT_FALSE(player.sees("leftBtnLayer"));
    player.server.refuse("13.6", 3);
    player.tap("btnBuy");
    player.pass(1);
    // After the turn chest 1 is on view, and it is the one that must be asked for. The refusal
    // leaves both chests there.
    EXPECT_EQ(player.server.received("13.6")[0].fields["familyKey"], 1);
    EXPECT_EQ(model<ModelHiddenFamily>().getChests(), (std::vector{1, 3}));

    // The next one comes by itself, and isn't bought by going on to tap, also where the answer was lost.
    player.server.answer("13.6", {});
    player.server.slowDown([] { return 1; });
    player.tap("btnBuy");
    player.pass(0.5);
    player.server.cut();
    player.server.slowDown({});
    player.pass(1);
    EXPECT_EQ(model<ModelHiddenFamily>().getChests(), std::vector{3});
    player.tap("btnBuy");
    player.pass(0.5);
    // The refused purchase and the one whose answer was lost make two. The tap after them must
    // bring the question and not a third request.
    EXPECT_EQ(player.server.received("13.6").size(), 2u);
    EXPECT_TRUE(player.reads("再买一只宝箱？"));
}
