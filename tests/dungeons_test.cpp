/*
 * Plays the dungeon map through its screen against a local server: a test taps points and buttons,
 * lets time pass and then compares what is shown, what the client's records hold and which
 * requests the server received. The fixture puts a strong role behind a chosen point, and its
 * helpers carry a fight from the tap to the closed result. Many tests hold, slow or cut the line
 * at a chosen moment, to see that a victory, a payment or a caught flower counts once. The last
 * tests build dungeon records by hand and feed them answers, without opening the map.
 */
#include "engine/base/random.h"
#include "engine/draw/picture_loader.h"
#include "game/battle/model_fight.h"
#include "game/data/table_meta_helper.h"
#include "game/dungeons/copy_view.h"
#include "game/dungeons/dungeon.h"
#include "game/dungeons/model_copy.h"
#include "game/items/fastget_view.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "game/story/model_story.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

// Points are named by chapter and number on the map, but by running ids in the records. In chapter
// 1 the ids 4 and 8 are chests without such a name, so "1-3" is point 3, "1-5" is point 6 and
// "1-6" is point 7.
class Dungeons : public testing::Test {
protected:
    // Somebody strong, who stands behind that point. `change` may give the tables other rows.
    void open(
        int lastPoint, const std::function<void()>& change = [] {}) {
        // The order matters: the tables are changed before the map is opened, and the role's
        // progress is set on the server before the client asks for it. Emptying `points` keeps
        // earlier stars and used fights out of the test.
        player.enterTown(Player::VETERAN);
        change();
        player.server.role().set("duplicateIndex", lastPoint);
        player.server.role().own("dungeons").set("points", Record());
        dungeons().reqCopyData(DungeonKind::Normal);
        player.pass(0.1);
        app().rooms.find(MODULE_COPY)->open();
        player.pass(2);
    }
    ModelCopy& dungeons() { return model<ModelCopy>(); }
    const Dungeon& normal() { return dungeons().get(DungeonKind::Normal); }
    // Dereferences what the lookup finds, so the id has to exist in the tables.
    const CopyPoint& point(int id) { return *dungeons().getCopyPointDataByCopyPointId(id); }

    // Ends right with the tap on the button and lets no time pass after it, so a test can still
    // step in before the battle arrives.
    void challenge(const std::string& name) {
        player.tap(name);
        player.pass(1);
        player.tap("btnChallenge");
    }
    // Fights the point of that name and closes the result.
    void fight(const std::string& name) {
        challenge(name);
        closeResult();
    }
    // The result counts as there when both labels are seen. The pauses around the tap let it
    // settle first and leave the screen afterwards; the flowers come only after that.
    void closeResult() {
        player.passUntil("the fight is won",
                         [&] { return player.sees("moneyLabel") && player.sees("lvLabel"); });
        player.pass(2);
        player.tap("Panel_ui");
        player.pass(2);
    }
    // They always fly the same way: once in a thousand times none would be free before it is gone.
    void awaitBubbles() {
        player.passUntil("bubbles fly", [this] {
            repeatRandom(1);
            return player.sees("bubble");
        });
    }
    // One of the flowers of 1-5.
    void catchOne() {
        awaitBubbles();
        player.pass(3);
        // A bomb may fly before it.
        player.passUntil("one flies free", [this] {
            // A bubble is free when a touch on its middle finds the bubble itself and nothing that
            // lies over it. It is looked up anew at each check, since the one seen before may be
            // gone.
            Node& bubble = player.look("bubble");
            const Size size = bubble.getSize();
            return engine().stage.findTouched(bubble.toScreen()({size.width / 2, size.height / 2})) ==
                   &bubble;
        });
        player.tap("bubble");
    }
    // The letter with those that he couldn't catch.
    Value missed() { return player.server.role().own("3.4")["inboxs"].find("title", "替你收着的东西"); }
    // Compares what the server still owes for point 6 with the full row of the table. The two are
    // the same text until the server has taken a report of caught flowers. It doesn't tell which
    // flower was caught.
    bool hasCaught() {
        const Value all = LocalServer::row(DIC_COPY_POINT, 6)["flowerOutputs"];
        return !(player.server.role().own("owed")["flowers 6"] == all);
    }

    Player player;
};

// --- On the way

TEST_F(Dungeons, AVictoryOpensTheNextPointAndTheChestBeforeIt) {
    // With point 2 as the last one, 1-3 can be fought and 1-4 isn't named yet. Winning point 3
    // moves `lastPoint` to 4 at once, because point 4 is a chest and needs no fight.
    open(2);
    EXPECT_FALSE(player.reads("1-4"));
    fight("1-3");
    EXPECT_EQ(normal().lastPoint, 4);
    EXPECT_EQ(point(3).starNum, 3);
    // Five fights a day, less the one just won.
    EXPECT_EQ(point(3).fights, 4);
    EXPECT_TRUE(player.reads("1-4"));

    const double diamonds = player.server.role().amount(RESOURCE_CHONG_ZHI_BI);
    // Either of two signs shows that a window has come, so the same steps serve for the first
    // opening and for a later look.
    const auto tapChest = [&] {
        player.tap("point4");
        player.pass(3);
        EXPECT_TRUE(player.reads("点击任意处关闭") || player.sees("labelClose"));
        player.tap(Vec2{540, 60});
        player.pass(1);
    };
    tapChest();
    EXPECT_TRUE(point(4).isOpened());
    EXPECT_EQ(player.server.role().amount(RESOURCE_CHONG_ZHI_BI), diamonds + 50);
    // What was in it can be looked at again.
    const size_t asked = player.server.received("8.3").size();
    tapChest();
    EXPECT_EQ(player.server.received("8.3").size(), asked);
}

TEST_F(Dungeons, FlowersRainAfterAFirstVictoryAndWhatIsCaughtIsKept) {
    open(5);
    fight("1-5");
    awaitBubbles();
    player.pass(3);
    // Sixty taps 0.2 seconds apart are at most twelve seconds of catching. The bound ends the loop
    // should bubbles keep coming.
    for (int i = 0; i < 60 && player.sees("bubble"); i++) {
        player.tap("bubble");
        player.pass(0.2);
    }
    player.passUntil("the game is over", [&] { return !player.sees("sky"); });
    player.pass(0.2);
    // All that was caught goes out in a single 19.2, not in one for each flower. A wrong count
    // ends the test, since the lines after it read the first request.
    const auto kept = player.server.received("19.2");
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(kept[0].fields["itemKey"], 6);
    EXPECT_FALSE(kept[0].fields["flowerString"].text().empty());
    // The way back is free again, and nobody throws flowers twice.
    fight("1-5");
    EXPECT_FALSE(player.sees("sky"));
    player.tap("back");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("btnNormal"));
}

TEST_F(Dungeons, AFaceStandsInItsRimWhereItsRowSays) {
    // A white disc as large as the rim: from the corner of the area into its middle.
    open(2, [] {
        TableMetaHelper::getData(DIC_COPY_POINT)["3"].merge(
            Record{{"img", "../img/map/flagMask1.png"}, {"offsetX", 47}, {"offsetY", 44}});
    });
    const Vec2 middle = player.look("point3").find("face")->toScreen()({1, 1});
    const auto file = std::filesystem::temp_directory_path() / "face.png";
    player.save(file);
    const Pixels screen = readPicture(file);
    std::filesystem::remove(file);
    // Three spots, 30 units left of, right of and above the middle, have to lie on the disc. A
    // face that is shifted or cut too far would show something else at one of them.
    for (Vec2 aside : {Vec2{-30, 0}, Vec2{30, 0}, Vec2{0, 30}}) {
        // The stage counts y upwards while the rows of the picture run downwards, so y is turned
        // over. Each pixel takes four bytes.
        const auto x = static_cast<int>(middle.x + aside.x),
                   y = screen.height - static_cast<int>(middle.y + aside.y);
        const uint8_t* pixel = &screen.bytes[static_cast<size_t>(y * screen.width + x) * 4];
        // If the least of the three colours is 255, the pixel is pure white.
        EXPECT_EQ(std::min({pixel[0], pixel[1], pixel[2]}), 255) << aside.x << ", " << aside.y;
    }
}

// Things have numbers of five digits, too, and not all have a small picture.
TEST_F(Dungeons, WhateverIsWonIsShown) {
    open(5, [] {
        // The row is copied before it is changed, so 7002 keeps its own name and picture. The
        // empty `noBgIcon` is what leaves the new thing without a small picture.
        Value things = TableMetaHelper::getData(DIC_PROP_COST), gourd = things["7002"].copy();
        gourd.merge(Record{{"id", 10000}, {"name", "紫金葫芦"}, {"noBgIcon", {}}});
        things.set("10000", gourd);
        // Two flowers are listed, one of them the new thing, so the count at the end has to be
        // two.
        TableMetaHelper::getData(DIC_COPY_POINT)["6"].merge(
            Record{{"flowerOutputs", "2:10000:1#1:8:1"}, {"zhaDan", 0}});
    });
    player.server.sayOtherwise([](const Service& service, Value record) {
        // Awards are written as kind:key:amount and joined by #. The battle's report gets the new
        // thing among its awards, so the result has to name it.
        if (service.name == "9.100") record.set("something", "1:2:5#2:10000:1");
        return record;
    });
    challenge("1-5");
    player.passUntil("it is among the awards", [&] { return player.reads("紫金葫芦"); });
    closeResult();
    awaitBubbles();
    int seen = 0;
    for (const auto& flying : player.look("sky").getChildren()) {
        if (flying->getName() != "bubble") continue;
        const auto* inIt = dynamic_cast<const Sprite*>(flying->getChildren().front().get());
        // Adds one for a bubble whose first child is a sprite with a texture. A bubble without a
        // picture adds nothing, and the sum falls short of two.
        seen += inIt && inIt->getFrame().texture;
    }
    EXPECT_EQ(seen, 2);
}

// --- Whatever comes between the victory and the bag, the flowers are his

TEST_F(Dungeons, FlowersWaitForWhoClosesTheProgramBeforeTheyFly) {
    open(5);
    challenge("1-5");
    player.passUntil("the result is there", [this] { return player.sees("moneyLabel"); });
    // He has tea meanwhile, and the line breaks.
    player.server.pass(3600);
    // The result is still open at this moment, so no flower has flown yet.
    player.server.cut();
    player.pass(3);
    // A broken line alone brings no letter; coming back does.
    EXPECT_TRUE(missed().isNothing());
    player.comeBack();
    EXPECT_EQ(missed()["attach"], point(6).row["flowerOutputs"]);
    // They come once.
    std::erase(player.server.role().own("3.4")["inboxs"].list(), missed());
    // The letter is gone from the inbox now, so a second return would show it again if the flowers
    // were still owed.
    player.comeBack();
    EXPECT_TRUE(missed().isNothing());
}

TEST_F(Dungeons, WhatFallsComesByLetter) {
    open(5);
    fight("1-5");
    // Nobody taps a bubble here. After twenty seconds the flowers have fallen, no report goes out,
    // and the next return finds the whole row in a letter.
    player.pass(20);
    EXPECT_TRUE(player.server.received("19.2").empty()) << "there is nothing to keep";
    player.comeBack();
    EXPECT_EQ(missed()["attach"], point(6).row["flowerOutputs"]);
}

// What the player does goes before what the client still has to tell.
TEST_F(Dungeons, WhatIsCaughtIsKeptAlsoByWhoWinsAgainBeforeTheServerHearsOfIt) {
    constexpr int GIFT = 3000;
    open(5, [] {
        // With a single flower in the row it is certain which one `catchOne` gets.
        TableMetaHelper::getData(DIC_COPY_POINT)["6"].merge(
            Record{{"flowerOutputs", "2:3000:1"}, {"zhaDan", 0}});
    });
    const double before = player.server.role().itemCount(GIFT);
    fight("1-5");
    catchOne();
    // While 8.7 is unanswered the report of the caught flower stays in the client. The next
    // challenge is made in that time, and 19.2 reaches the server only after the release.
    player.server.hold("8.7");
    dungeons().reqCopyData(DungeonKind::Elite);
    player.passUntil("the game is over", [this] { return !player.sees("sky"); });
    player.pass(1);
    challenge("1-6");
    EXPECT_TRUE(player.server.received("19.2").empty());
    player.server.release("8.7");
    closeResult();
    EXPECT_TRUE(hasCaught());
    EXPECT_EQ(player.server.role().itemCount(GIFT), before + 1);
    player.comeBack();
    // The row of 1-5 was cut to one flower, so three of them in the letter must come from the
    // later victory at 1-6.
    EXPECT_EQ(missed()["attach"], "1:1:6#1:5:4#2:3000:1") << "and the others come by letter";
}

TEST_F(Dungeons, FlowersFlyAlsoWhenTheBattleWasLostWithTheLine) {
    open(5);
    // With a second of delay the line can be lost after the challenge was tapped and before its
    // battle has arrived.
    player.server.slowDown([] { return 1; });
    challenge("1-5");
    player.server.loseLines();
    player.server.slowDown([] { return 0; });
    catchOne();
    player.passUntil("it is kept", [this] { return hasCaught(); });
    // The client mustn't send the challenge again once the line is back, or the point would be
    // fought twice.
    EXPECT_EQ(player.server.received("8.3").size(), 1u);
}

TEST_F(Dungeons, FlowersFlyAlsoWhenTheLineIsAwayAsTheBattleIsGivenUp) {
    open(5);
    // So soon after the first cut there is a pause behind the second one.
    player.server.cut();
    player.pass(1);
    // The server agrees, but its battle gets stuck.
    player.server.sayOtherwise([this](const Service& service, const Value& record) {
        if (service.name == "9.100") player.server.stall(60);
        return record;
    });
    challenge("1-5");
    // For six seconds the battle is stuck. Then the stall ends and the line is cut in the same
    // moment, which leaves no time for the battle to arrive.
    player.pass(6);
    player.server.stall(0);
    player.server.cut();
    catchOne();
    player.passUntil("it is kept", [this] { return hasCaught(); });
}

TEST_F(Dungeons, WhatIsCaughtOnADeadLineIsKept) {
    open(5);
    challenge("1-5");
    closeResult();
    catchOne();
    // The server receives the 19.2 but stays silent, so the client can't know whether it was kept.
    // After the cut it has to settle that without another tap of the player.
    player.server.setQuiet(true);
    player.passUntil("the client tells of it", [&] { return !player.server.received("19.2").empty(); });
    player.server.setQuiet(false);
    player.server.cut();
    player.passUntil("it is kept", [this] { return hasCaught(); });
}

TEST_F(Dungeons, PointsWithAllStarsAreSweptUntilTheDayIsOver) {
    open(8);
    // A sweep uses up thing 7125. Ten of them are more than the fights of this test need, so the
    // tickets never set the limit.
    player.server.give("2:7125:10");
    player.tap("1-6");
    player.pass(1);
    EXPECT_EQ(player.read("canChanllengeNum"), "5/5");
    player.tap("btnSweep");
    player.pass(3);
    EXPECT_TRUE(player.reads("第1轮扫荡"));
    player.tap("back");
    player.pass(1);
    EXPECT_EQ(player.read("canChanllengeNum"), "4/5");
    // Only four are left of the five that are asked for.
    player.tap("btnSweepFive");
    player.pass(6);
    player.tap("back");
    player.pass(1);
    EXPECT_EQ(player.read("canChanllengeNum"), "0/5");
    // With no fight left the sweep is gone, and the way on is the reset.
    EXPECT_FALSE(player.sees("btnSweep"));
    player.tap("btnReset");
    player.pass(1);
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_EQ(player.read("canChanllengeNum"), "5/5");
    EXPECT_TRUE(player.sees("btnSweep"));
    // As after a lost answer: nothing is left to reset, and nothing is paid.
    const double diamonds = player.server.role().amount(1);
    // Called directly and not by a tap, since the fights are full again at this point.
    dungeons().reqRecoverData(7);
    player.pass(0.5);
    EXPECT_TRUE(player.reads("今天还有挑战次数，不必重置"));
    EXPECT_EQ(player.server.role().amount(1), diamonds);
}

TEST_F(Dungeons, WhatAnAnswerLeavesOutStaysAsItWas) {
    open(8);
    player.server.give("2:7125:10");
    dungeons().reqSweepData(7, 1);
    player.pass(2);
    EXPECT_EQ(point(7).fights, 4);
    // This answer names no count of fights, so the four left by the first sweep have to stay. Its
    // awards hold 1:2 with 10 and 5, and 2:7001 with 2 and 3, which the window adds up to 15 and
    // x5.
    player.server.answer("8.4", Record{{"results", List{"1:2:10#2:7001:2#1:2:5#2:7001:3"}}});
    dungeons().reqSweepData(7, 1);
    player.pass(2);
    EXPECT_EQ(point(7).fights, 4);
    // What is named twice was won twice.
    EXPECT_EQ(player.read("moneyLabel"), "15");
    EXPECT_TRUE(player.reads("x5"));

    const int story = model<ModelStory>().story;
    // If the story were 0, the comparison at the end couldn't tell a kept value from a cleared
    // one.
    EXPECT_GT(story, 0);
    // An empty list without a last point or a story: both have to stay as they were.
    player.server.answer("8.2", Record{{"duplicates", List()}});
    dungeons().reqCopyData(DungeonKind::Normal);
    player.pass(0.5);
    EXPECT_EQ(normal().lastPoint, 8);
    EXPECT_EQ(model<ModelStory>().story, story);
}

TEST_F(Dungeons, WhoWasFirstIsSaidOnceItIsKnownAndForgottenByNoNewDay) {
    constexpr const char* NOBODY = "还没有人通关，头名等你来拿";
    player.enterTown();
    app().rooms.find(MODULE_COPY)->open();
    player.pass(2);
    // The answer is prepared and then held back, so the window opens before anything is known.
    // Until the release it mustn't claim that nobody has won; the empty record then says so.
    player.server.answer("8.10", Record());
    player.server.hold("8.10");
    player.tap("1-1");
    player.pass(1);
    EXPECT_FALSE(player.reads(NOBODY));
    player.server.release("8.10");
    player.pass(0.5);
    EXPECT_TRUE(player.reads(NOBODY));

    player.server.push(
        "8.100",
        Record{{"duplicateType", 1}, {"duplicateKey", 1}, {"firstName", "段长亭"}, {"firstCombat", 900}});
    // New records of the points arrive here, and they mustn't wipe the name that the push brought.
    dungeons().reqCopyData(DungeonKind::Normal);
    player.pass(0.5);
    EXPECT_FALSE(player.reads(NOBODY));
    EXPECT_EQ(player.read("firstKillName"), "段长亭");
    EXPECT_EQ(player.read("battleLabel"), "通关战力：900");
}

TEST_F(Dungeons, WhatASweepOrAResetLacksIsSaid) {
    open(8);
    // Adds up the requests that ask how things stand. A sweep would go out as 8.4 and isn't among
    // them.
    auto asked = [this] {
        size_t all = 0;
        for (const char* service : {"8.2", "8.7", "8.8", "8.10"})
            all += player.server.received(service).size();
        return all;
    };
    Role& role = player.server.role();
    // Takes away exactly as many as there are, so none is left.
    role.changeItem(7125, -role.itemCount(7125));
    player.tap("1-6");
    player.pass(1);
    const size_t before = asked();
    player.tap("btnSweep");
    player.pass(1);
    EXPECT_EQ(asked(), before + 1) << "only how things stand in this kind of dungeon";
    EXPECT_TRUE(player.reads("扫荡券不足，寻宝、章节宝箱和每日补给都会送"));
    EXPECT_EQ(viewsManager().getCurrentModuleName().module, FastgetView::moduleName);
    player.tap("btnClose");
    player.pass(0.5);

    // The server counts the fights that are used up and the window those that are left, so 5 reads
    // as 0/5. The resets already stand at what `vipNum(4)` gives, so one more has to be refused.
    role.own("dungeons")["points"].set("7",
                                       Record{{"maxStar", 3}, {"fights", 5}, {"resets", role.vipNum(4)}});
    dungeons().reqCopyData(DungeonKind::Normal);
    player.pass(0.5);
    player.tap("btnReset");
    player.pass(1);
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_TRUE(player.reads("今天的重置次数已经用完，VIP等级越高次数越多"));
    EXPECT_EQ(player.read("canChanllengeNum"), "0/5");
}

TEST_F(Dungeons, AChaptersBoxIsClaimedOnceAndOthersLeadToTheirStars) {
    open(12);
    EXPECT_TRUE(player.sees("boxRed"));
    player.tap("box");
    player.pass(1);
    // The line breaks before the answer is there.
    player.server.slowDown([] { return 3; });
    // The answer would take three seconds and the line is cut at once, so the client has to find
    // out after reconnecting how the claim ended.
    player.tap("btnGet");
    player.server.cut();
    player.server.slowDown({});
    player.pass(5);
    EXPECT_FALSE(player.sees("btnGet"));
    EXPECT_FALSE(normal().hasWaitingBox());
    // The box of chapter 1 is done, so this leads on to chapter 2, where no box is waiting yet.
    player.tap("btnGo");
    player.pass(1);
    EXPECT_FALSE(player.sees("btnGo"));
    EXPECT_TRUE(player.reads("第2章  落霞渡"));
    EXPECT_FALSE(player.sees("boxRed"));
}

TEST_F(Dungeons, ElitePointsAreFewADayAndHeroPointsGrowHarder) {
    open(64);
    // Hero progress stands at 10002, which makes 10003 the next point to fight.
    player.server.role().own("dungeons").set("hero", 10002);
    dungeons().reqCopyData(DungeonKind::Hero);
    player.tap("btnEliteEnabled");
    player.pass(2);
    // Both numbers are taken before the fight, because the checks behind it compare with them.
    const int left = dungeons().getEliteFightsLeft(), next = dungeons().get(DungeonKind::Elite).lastPoint + 1;
    player.tap(point(next).name);
    player.pass(1);
    player.tap("btnChallenge");
    player.pass(3);
    // After that everything is asked for anew, and the fight is counted once all the same.
    player.server.cut();
    closeResult();
    EXPECT_EQ(dungeons().getEliteFightsLeft(), left - 1);
    EXPECT_EQ(player.read("lastNum"), std::to_string(left - 1));
    EXPECT_EQ(dungeons().get(DungeonKind::Elite).lastPoint, next);
    player.pass(1);
    player.tap("btnSure");
    player.pass(1);

    player.tap("btnHeroEnabled");
    player.pass(2);
    const int hero = dungeons().get(DungeonKind::Hero).lastPoint + 1;
    player.tap(point(hero).name);
    player.pass(1);
    // Before the first victory the second difficulty is locked. Winning opens it and leaves the
    // third one locked.
    EXPECT_TRUE(player.sees("lock2"));
    player.tap("btnChallenge");
    player.passUntil("the fight is won", [&] { return player.sees("lvLabel"); });
    player.pass(2);
    player.tap("Panel_ui");
    player.pass(2);
    EXPECT_EQ(point(hero).difficult, 1);
    EXPECT_EQ(point(hero).fights, 4);
    EXPECT_TRUE(dungeons().get(DungeonKind::Hero).isNewest(hero + 1));
    player.tap(point(hero).name);
    player.pass(1);
    EXPECT_FALSE(player.sees("lock2"));
    EXPECT_TRUE(player.sees("lock3"));
    // The window follows what the server tells later.
    player.server.role().own("dungeons")["points"][std::to_string(hero)].set("fights", 3);
    dungeons().reqCopyData(DungeonKind::Hero);
    player.pass(0.5);
    // Three of the five are used up.
    EXPECT_EQ(player.read("canChanllengeNum"), "2/5");
}

// The line takes the answer and the battle with it.
TEST_F(Dungeons, AFirstHeroVictoryThatNobodySawLeadsToDivineEquipment) {
    constexpr int FIRST = 10001;
    open(64);
    Value own = player.server.role().own("dungeons");
    // One below FIRST, so that the victory is the first one at a hero point.
    own.set("hero", FIRST - 1);
    dungeons().reqCopyData(DungeonKind::Hero);
    player.pass(0.1);
    int led = 0;
    // Declared after `led` and therefore destroyed before it, so the listener tied to it can't
    // count into a variable that is gone.
    const Lifetime test;
    model<MessagerCenter>().listen(Event::GUIDE_BRANCH_CHECK_MODULE_OPEN, test, [&](const Value& opened) {
        EXPECT_EQ(opened["moduleId"], MODULE_EQUIPMENT_SPECIAL);
        led++;
    });
    player.server.slowDown([] { return 1; });
    dungeons().reqChanllgeHeroData(FIRST, 1);
    // Half of the one second of delay is over, so neither the answer nor the battle has arrived
    // when the line is cut.
    player.pass(0.5);
    player.server.cut();
    player.server.slowDown({});
    player.pass(5);
    EXPECT_EQ(point(FIRST).difficult, 1);
    EXPECT_EQ(led, 1);
}

// The server agrees, and sends no battle. It was won all the same, and counts once.
TEST_F(Dungeons, AVictoryWhoseBattleNeverComesCountsOnce) {
    open(64);
    const int left = dungeons().getEliteFightsLeft(), next = dungeons().get(DungeonKind::Elite).lastPoint + 1;
    int fought = 0;
    const Lifetime test;
    dungeons().events.bind(ModelCopy::POINT_FOUGHT, test, [&] { fought++; });
    player.server.answer("8.3", Record{{"star", 3}, {"fights", 1}});
    dungeons().reqChallengeData(next);
    player.pass(1);
    // The prepared answer took the place of the server's own work, so the victory and the used
    // fight are noted in the role by hand.
    Value own = player.server.role().own("dungeons");
    own.set("elite", next);
    own.set("eliteFights", own["eliteFights"].number() + 1);
    // Twelve seconds outlast the client's wait for the battle. Then it counts the fight as over,
    // and does so once.
    player.pass(12);
    EXPECT_EQ(fought, 1);
    EXPECT_EQ(dungeons().get(DungeonKind::Elite).lastPoint, next);
    EXPECT_EQ(dungeons().getEliteFightsLeft(), left - 1);
}

TEST_F(Dungeons, PagesTurnEitherWay) {
    open(64);
    player.tap("btnEliteEnabled");
    player.pass(2);
    const Dungeon& elite = dungeons().get(DungeonKind::Elite);
    // Elite chapters have ids such as 501, while the title shows their place in the order, which
    // `ordinal` gives.
    const int newest = elite.ordinal(elite.newChapter);
    auto shows = [&](int chapter) {
        return player.read("labelChapter").starts_with("第" + std::to_string(chapter) + "章");
    };
    // A positive way turns back to the chapter before and a negative one on to the next. 300 units
    // turn the page; 100 are too short and leave it.
    auto swipe = [&](float way) {
        player.drag({540, 300}, {540 + way, 300});
        player.pass(0.5);
    };
    EXPECT_TRUE(shows(newest));
    swipe(300);
    EXPECT_TRUE(shows(newest - 1));
    swipe(-100);
    EXPECT_TRUE(shows(newest - 1));
    swipe(-300);
    EXPECT_TRUE(shows(newest));
}

// --- What can go wrong

TEST_F(Dungeons, NobodyIsInAnotherFightWhenTheFlowersCome) {
    open(5);
    // These steps stand here instead of `fight`, which waits two seconds after closing the result.
    // Just 0.6 seconds pass here, so the tap on 1-6 falls between the result and the flowers.
    player.tap("1-5");
    player.pass(1);
    player.tap("btnChallenge");
    player.passUntil("the fight is won", [&] { return player.sees("lvLabel"); });
    player.pass(2);
    player.tap("Panel_ui");
    player.pass(0.6);
    player.tap("1-6");
    player.pass(0.3);
    EXPECT_FALSE(player.sees("btnChallenge"));
    player.pass(1);
    EXPECT_TRUE(player.sees("sky"));
}

TEST_F(Dungeons, WhoIsLedBackToTheMapStandsBeforeIt) {
    open(2);
    for (int module : {MODULE_XUNLIAN, MODULE_BAG, MODULE_REWARD_HALL}) {
        // Several rooms are visited before the way back, so the map has to come to the front again
        // and take taps, not just lie open beneath them.
        goToModule(module);
        player.pass(1);
    }
    goToModule(MODULE_COPY);
    player.pass(1);
    EXPECT_EQ(viewsManager().getCurrentModuleName().module, CopyView::moduleName);
    player.tap("1-3");
    player.pass(1);
    EXPECT_TRUE(player.sees("btnChallenge"));
}

TEST_F(Dungeons, TheStoryHasToBeFarEnough) {
    // Point 8 is reached, so 2-1 is next in order. What keeps it shut is the story, which stands
    // at 3 instead of 4.
    player.enterTown(Record{{"level", 10}, {"storyIndex", 3}, {"duplicateIndex", 8}});
    app().rooms.find(MODULE_COPY)->open();
    player.pass(2);
    player.tap("2-1");
    player.pass(1);
    EXPECT_EQ(player.read("tipsLabel"), "游戏剧情达到第4节开启");
    player.tap("btnChallenge");
    player.pass(0.5);
    // The client refuses by itself: no 8.3 goes out, and the window stays open.
    EXPECT_TRUE(player.server.received("8.3").empty());
    EXPECT_TRUE(player.sees("btnChallenge"));

    // The town tells when it is.
    player.server.role().own("dungeons")["claimed"].set("1", 1);
    dungeons().reqCopyData(DungeonKind::Normal);
    player.pass(0.5);
    // With the box of chapter 1 claimed there is nothing to do yet. The story reaching 4 is what
    // changes the state below.
    EXPECT_FALSE(getModuleOperateState(MODULE_COPY));
    player.server.role().set("storyIndex", 4);
    model<ModelStory>().reqStoryInfo();
    player.pass(0.5);
    EXPECT_TRUE(getModuleOperateState(MODULE_COPY));
}

TEST_F(Dungeons, ReplaysAndRefusalsChangeNothing) {
    open(2);
    int ends = 0;
    dungeons().events.bind("POINT_FOUGHT", [&] { ends++; });
    // The answer carries a message and neither stars nor a battle.
    player.server.answer("8.3", Record{{"message", 2}});
    player.tap("1-3");
    player.pass(1);
    player.tap("btnChallenge");
    player.pass(3);
    EXPECT_EQ(normal().lastPoint, 2);
    // Another map is set first, so the path checked below can't be a leftover: the replay has to
    // bring the map of its own fight.
    model<ModelFight>().updateMapPath("fight_xuegu.jpg");
    player.tap("btnUp");
    player.passUntil("the old fight is over", [&] { return player.sees("lvLabel"); });
    EXPECT_EQ(model<ModelFight>().getMapPath(), "res/scene/fight_menghuancunluo.jpg")
        << "where it was fought";
    player.pass(2);
    player.tap("Panel_ui");
    player.pass(1);
    EXPECT_EQ(ends, 0);
    EXPECT_EQ(normal().lastPoint, 2);
    EXPECT_EQ(point(3).starNum, 0);
}

TEST_F(Dungeons, OneChallengeIsUnderWayAtATimeAndIsNeverPaidTwice) {
    open(2);
    player.tap("1-3");
    player.pass(1);
    player.server.hold("8.3");
    player.tap("btnChallenge");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("挑战中…"));
    // The first challenge is still unanswered, so this tap mustn't send another.
    player.tap("btnChallenge");
    // Taken before the cut, to show that the client asks for the points again after it. The
    // waiting challenge is then given up, and the button works anew.
    const size_t known = player.server.received("8.2").size();
    player.server.cut();
    player.pass(2);
    player.server.release("8.3");
    EXPECT_EQ(player.server.received("8.3").size(), 1u);
    EXPECT_GT(player.server.received("8.2").size(), known);
    EXPECT_FALSE(player.reads("挑战中…"));
    player.tap("btnChallenge");
    player.pass(3);
    EXPECT_EQ(point(3).starNum, 0) << "nobody knows before the first blow";
    closeResult();
    EXPECT_EQ(point(3).starNum, 3);
    EXPECT_EQ(normal().lastPoint, 4);
}

// An answer belongs to the point that it was asked for, whatever is open by then.
TEST_F(Dungeons, LateAnswersFindTheirPoint) {
    open(8);
    player.server.give("2:7125:10");
    // The answer for point 3 is held until the window of point 7 is open. It has to lower point 3
    // from 5 to 4 and leave point 7 and its window at 5.
    player.server.hold("8.4");
    dungeons().reqSweepData(3, 1);
    player.tap("1-6");
    player.pass(1);
    player.server.release("8.4");
    player.pass(0.5);
    EXPECT_EQ(point(3).fights, 4);
    EXPECT_EQ(point(7).fights, 5);
    EXPECT_EQ(player.read("canChanllengeNum"), "5/5");
}

TEST_F(Dungeons, ABattleThatNobodyWaitsForAnyLongerCounts) {
    open(2);
    player.server.hold("8.3");
    dungeons().reqChallengeData(3);
    // By now the client has stopped waiting for the challenge. The late answer still brings its
    // battle, and the victory moves the last point from 2 to 4, over the chest.
    player.pass(13);
    player.server.release("8.3");
    closeResult();
    EXPECT_EQ(normal().lastPoint, 4);
    EXPECT_TRUE(player.reads("1-4"));
}

// --- The records

class DungeonRecords : public testing::Test {
protected:
    // The records are built by hand in these tests, so the program is started but nobody enters a
    // town.
    DungeonRecords() { player.start(); }
    Player player;
};

TEST_F(DungeonRecords, TheNewestPointFollowsTheLast) {
    // `last` is what the server tells, `lastPoint` what the record makes of it. Normal 3 becomes 4
    // because a chest follows, and 7 becomes 8, which opens chapter 2. Behind 64 nothing follows,
    // so the chapter stays 8. For elite and hero points 0 becomes the number before the first id,
    // 4999 or 10000, so that `lastPoint + 1` is the next point there too.
    const struct {
        DungeonKind kind;
        int last, lastPoint, newChapter;
    } cases[] = {{DungeonKind::Normal, 0, 0, 1},         {DungeonKind::Normal, 3, 4, 1},
                 {DungeonKind::Normal, 7, 8, 2},         {DungeonKind::Normal, 63, 64, 8},
                 {DungeonKind::Normal, 64, 64, 8},       {DungeonKind::Elite, 0, 4999, 500},
                 {DungeonKind::Elite, 5005, 5005, 501},  {DungeonKind::Hero, 0, 10000, 1001},
                 {DungeonKind::Hero, 10018, 10018, 1003}};
    for (auto& [kind, last, lastPoint, newChapter] : cases) {
        SCOPED_TRACE(last);
        Dungeon dungeon(kind);
        dungeon.take(List(), last);
        EXPECT_EQ(dungeon.lastPoint, lastPoint);
        EXPECT_EQ(dungeon.newChapter, newChapter);
        EXPECT_TRUE(dungeon.findChapter(newChapter));
    }
}

TEST_F(DungeonRecords, PointsTakeWhatTheServerTells) {
    Dungeon dungeon(DungeonKind::Normal);
    // `fights` counts those used up, and a negative number takes nothing away: 2 leaves 3 of 5, -1
    // leaves all 5. Point 4 is a chest and counts as opened after one. Key 4711 belongs to no
    // point of this dungeon and has to be passed over.
    const Value items = List{Record{{"baseKey", 3}, {"maxStar", 2}, {"fights", 2}, {"resets", 1}},
                             Record{{"baseKey", 7}, {"maxStar", 0}, {"fights", -1}},
                             Record{{"baseKey", 4}, {"fights", 1}}, Record{{"baseKey", 4711}}};
    dungeon.take(List{Record{{"duplicate", 1}, {"total", 18}, {"receive", 0}, {"items", items}}}, 3);
    EXPECT_EQ(dungeon.find(3)->fights, 3);
    EXPECT_EQ(dungeon.find(3)->hasRecetNum, 1);
    EXPECT_EQ(dungeon.find(7)->fights, 5);
    EXPECT_EQ(dungeon.find(7)->hasfights, -1);
    EXPECT_TRUE(dungeon.find(4)->isOpened());
    // Chest 4 is open, so 8 is the next one. Point 1 isn't listed and so has no stars, which makes
    // it the first unfinished point.
    EXPECT_EQ(dungeon.findNextBoxData()->id, 8);
    EXPECT_EQ(dungeon.findNotCompleteStarCopyPoint(1)->id, 1);
    // The chapter is told to have 18 stars and nothing received, so its box waits until it is
    // marked as claimed.
    EXPECT_TRUE(dungeon.hasWaitingBox());
    dungeon.findChapter(1)->isClaimed = true;
    EXPECT_FALSE(dungeon.hasWaitingBox());
    // Defeats don't use up the day's fights, at hero points either.
    Dungeon hero(DungeonKind::Hero);
    const Value lost = List{Record{{"baseKey", 10001}, {"difficult", 0}, {"fights", -2}}};
    hero.take(List{Record{{"duplicate", 1001}, {"total", 0}, {"receive", 0}, {"items", lost}}}, 0);
    EXPECT_EQ(hero.find(10001)->fights, 5);
    // What the next answer doesn't mention was never played. Who has won there first is known from others,
    // too.
    const Value famous = Record{{"firstName", "段长亭"}, {"firstCombat", 900}, {"firstReportKey", "7"}};
    dungeon.find(3)->fame.take(famous);
    dungeon.take(List(), 0);
    EXPECT_EQ(dungeon.find(3)->starNum, 0);
    // The same name with 0 and an empty key brings nothing new, so 900 and "7" are kept.
    dungeon.find(3)->fame.take(Record{{"firstName", "段长亭"}, {"firstCombat", 0}, {"firstReportKey", ""}});
    EXPECT_EQ(dungeon.find(3)->fame.first.combat, 900);
    EXPECT_EQ(dungeon.find(3)->fame.first.reportKey, "7");
    dungeon.find(3)->fame.take(Record{{"firstName", "老江湖"}});
    EXPECT_EQ(dungeon.find(3)->fame.first.reportKey, "") << "that was another's fight";
}
