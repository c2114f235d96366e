/*
 * Plays the exploration of areas through a simulated player and a test server that can refuse,
 * delay or lose answers, or start a new day. A test opens the list of areas, enters one, and each
 * step there brings a find, a fight or cards; the model's progress is then compared with the
 * screen and the server's record. To start from a chosen point, tests write the server's 25.0
 * record or answer and have the model fetch it with reqExporleData before entering. The waits
 * matter, since walking, cards and reconnecting each take their time.
 */
#include "engine/base/random.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/exploration/model_exporle.h"
#include "game/items/prop_show_view.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// The test framework builds a new fixture for each test, so nobody inherits another's progress.
class Exploration : public testing::Test {
protected:
    // Opens the room directly instead of tapping through the town, and stops at the list of areas,
    // before any is entered.
    void openAreas() {
        player.enterTown(Player::VETERAN);
        app().rooms.find(MODULE_EXPLORE)->open();
        player.pass(1);
    }
    // Goes into the chosen area and hears what there is to hear.
    void enter() {
        player.tap("intoBtn");
        player.pass(1);
        listen();
    }
    void listen() {
        // Talk has no fixed length, so it is tapped away until the panel is gone. The limit of 30
        // taps, nine seconds in all, keeps a panel that never closes from hanging the test.
        for (int taps = 0; taps < 30 && player.sees("role_panel"); taps++) {
            player.tap(Vec2{540, 100});
            player.pass(0.3);
        }
    }
    // One step, with all that may come of it.
    void step() {
        player.tap("btnExplore");
        // The walk has to end before it shows what was met. A fight comes first, then the talk is
        // cleared, and only then are cards looked for.
        player.pass(3.2);
        if (player.sees("btnChallenge")) fight();
        listen();
        if (player.sees("pleaseChooseLabel")) turnCard();
    }
    // The optional callback runs while the battle is on the screen, so a test can break the line
    // or change the day before the player sees the end.
    void fight(const std::function<void()>& meanwhile = {}) {
        player.tap("btnChallenge");
        player.passUntil("they fight", [&] { return player.sees("btnSkip"); });
        if (meanwhile) meanwhile();
        // It may be over by now.
        if (player.sees("btnSkip") && !player.sees("rolePanel")) player.tap("btnSkip");
        player.passUntil("it is won", [&] { return player.sees("rolePanel"); });
        player.pass(3);
        // Closes the result. The way back is then awaited and not timed.
        player.tap(Vec2{540, 60});
        player.passUntil("the player is back", [&] { return player.sees("btnBack"); });
        player.pass(1);
    }
    void turnCard() {
        // Cards can't be turned at once; an earlier tap sends nothing.
        player.pass(7);
        player.tap("card2");
        player.pass(1);
        player.tap("btnBack");
        player.pass(1);
    }
    // Returns the model's current entry, so call it again after news. The id must exist.
    const Area& area(int id) { return *model<ModelExporle>().getExporleDataById(id); }

    Player player;
};

TEST_F(Exploration, anAreaIsExploredToItsEndAndOpensTheNext) {
    openAreas();
    EXPECT_FALSE(model<ModelExporle>().isOpen(area(2)));
    const double energy = model<ModelUser>().getRoleResource(RESOURCE_JING_LI);
    enter();
    // HasFailure ends the loop at the first wrong step; otherwise each further step would fail for
    // the same reason.
    for (int i = 1; i <= Area::STEPS && !HasFailure(); i++) {
        SCOPED_TRACE(i);
        step();
        EXPECT_EQ(area(1).value, i);
    }
    EXPECT_LT(model<ModelUser>().getRoleResource(RESOURCE_JING_LI), energy);
    EXPECT_TRUE(player.reads("首次通关奖励"));
    player.tap("btnSure");
    player.pass(1);
    EXPECT_TRUE(player.reads("二、白猿泉"));
    EXPECT_TRUE(player.reads("进入"));
    EXPECT_TRUE(model<ModelExporle>().isOpen(area(2)));

    // The one before may begin anew today.
    player.drag({540, 380}, {790, 380});
    player.pass(1);
    ASSERT_TRUE(player.reads("重置"));
    player.tap("intoBtn");
    player.pass(1);
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_EQ(area(1).value, 0);
    // Beginning anew clears the steps and is counted in rcount.
    EXPECT_EQ(area(1).rcount, 1);
    EXPECT_TRUE(player.reads("进入"));
}

// Cards that lie on the table are picked in peace: one for nothing, the next for diamonds, and a refusal
// costs nothing.
TEST_F(Exploration, cardsKeepWhatTheServerHasPutOnThem) {
    openAreas();
    enter();
    auto& exploration = model<ModelExporle>();
    bool hasCards = false;
    // Asks the model for cards directly, since a real step would bring them only by chance. No
    // view handles this answer, so the cards show when the area is entered again.
    exploration.reqExporle(1, exploration.getEvent(1, ExploreEvent::Cards),
                           [&](const Value&) { hasCards = true; });
    player.passUntil("cards are dealt", [&] { return hasCards; });
    // They wait also for who leaves the area before.
    player.tap("btnBack");
    player.pass(1);
    enter();
    ASSERT_TRUE(player.sees("pleaseChooseLabel"));
    player.tap("card1");
    // Tapped too early, the card must not cost a request.
    EXPECT_TRUE(player.server.received("25.3").empty());
    player.pass(7);

    player.server.refuse("25.3", 3);
    player.tap("card1");
    player.pass(1);
    EXPECT_TRUE(player.sees("pleaseChooseLabel"));
    // The refusal leaves the free turn unspent, so the next tap asks no question.
    EXPECT_TRUE(exploration.cards->isFree);
    player.server.answer("25.3", Record{{"something", "1:2:777#1:2:100"}});
    player.tap("card1");
    player.pass(1);
    EXPECT_TRUE(player.reads("x777"));
    EXPECT_FALSE(player.sees("pleaseChooseLabel"));

    player.server.answer("25.3", Record{{"something", "1:2:555"}});
    // The free card is gone, so this tap only opens the question. The reward may not show before
    // btnConfirm.
    player.tap("card3");
    player.pass(1);
    EXPECT_FALSE(player.reads("x555"));
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_TRUE(player.reads("x555"));
    EXPECT_TRUE(player.reads("x777"));

    // Who doesn't wait for the third is told what it was, and nothing else.
    player.server.answer("25.3", Record{{"something", "1:2:333#1:2:100"}});
    // With the answer held back, the player is out of the area when it comes. The reward must
    // still be shown to him, now without the cards.
    player.server.hold("25.3");
    player.tap("card2");
    player.tap("btnConfirm");
    player.pass(0.5);
    player.tap("btnBack");
    player.server.release("25.3");
    player.pass(2);
    EXPECT_TRUE(player.reads("x333"));
}

TEST_F(Exploration, theSameThingMayLieOnTwoCards) {
    openAreas();
    enter();
    // The first and third entries are equal. A view that told cards apart by content would leave
    // one of them bare, so each is checked for a picture of its own.
    player.server.answer("25.2", Record{{"something", "1:2:777#1:2:888#1:2:777"}});
    auto& exploration = model<ModelExporle>();
    exploration.reqExporle(1, exploration.getEvent(1, ExploreEvent::Cards), [](const Value&) {});
    player.passUntil("cards are dealt", [&] { return exploration.cards.has_value(); });
    player.tap("btnBack");
    player.pass(1);
    enter();
    for (const char* thing : {"thing1", "thing2", "thing3"})
        EXPECT_FALSE(player.look(thing).getChildren().empty()) << thing;
}

// Nobody is in the way there: what the last step brings is seen before the areas are.
TEST_F(Exploration, anAreaMayEndWithoutAFight) {
    // One step in ten has cards; it is the first one after such a seed.
    constexpr int CARDS = 1, FIND = 3;
    openAreas();
    // Moves the fight away from the last step, which otherwise ends the area with a battle.
    TableMetaHelper::getData(DIC_EXPLORE)["1"].set("fightPoint", "5");
    player.server.answer("25.2", Record{{"something", "1:2:777#2:7001:1#2:7002:1"}});
    for (int outcome : {FIND, CARDS}) {
        const bool isFirst = outcome == FIND;
        // One step short of the end, so a single tap finishes the area. In the second round area 1
        // is already among the completes, and so the first-time reward must stay away.
        const Record area{{"baseKey", 1}, {"value", Area::STEPS - 1}, {"rcount", 0}};
        player.server.answer("25.0",
                             Record{{"explores", List{area}}, {"completes", isFirst ? List() : List{1}}});
        model<ModelExporle>().reqExporleData();
        player.pass(0.5);
        enter();
        // Seeded right before the tap, after entering, so that nothing else draws a number in
        // between.
        repeatRandom(outcome);
        player.tap("btnExplore");
        player.pass(2.3);
        // The find has come but isn't closed yet; the list of areas may not jump ahead of it.
        EXPECT_FALSE(player.reads("二、白猿泉"));
        if (outcome == CARDS) {
            listen();
            player.pass(7);
            player.server.answer("25.3", Record{{"something", "1:2:777"}});
            player.tap("card2");
            player.pass(1);
        }
        EXPECT_TRUE(player.reads("x777"));
        if (outcome == CARDS) player.tap("btnBack");
        player.passUntil("the next area is there", [this] { return player.reads("二、白猿泉"); });
        player.pass(1);
        EXPECT_EQ(player.reads("首次通关奖励"), isFirst);
        if (isFirst) player.tap("btnSure");
        player.pass(1);
        // Back to area 1 for the next round, since the list now shows the second.
        player.drag({540, 380}, {790, 380});
        player.pass(1);
    }
}

// The free card is his, and the next one isn't paid without a question.
TEST_F(Exploration, aCardWithoutAnAnswerMayHaveBeenTurned) {
    openAreas();
    enter();
    auto& exploration = model<ModelExporle>();
    exploration.reqExporle(1, exploration.getEvent(1, ExploreEvent::Cards), [](const Value&) {});
    player.pass(0.5);
    player.tap("btnBack");
    player.pass(1);
    enter();
    player.pass(7);
    // The answer takes a second and the line is cut after half of it: the server has turned the
    // card, but the client never hears so.
    player.server.slowDown([] { return 1; });
    player.tap("card1");
    player.pass(0.5);
    player.server.cut();
    player.server.slowDown({});
    // Long enough for the client to connect again and learn what became of the card.
    player.pass(13);
    EXPECT_TRUE(player.reads("已收进背包"));
    player.tap("card2");
    player.pass(1);
    EXPECT_TRUE(player.reads("额外翻牌一次？"));
    // The one request is the lost one. The tap on card2 led to a question and sent nothing.
    EXPECT_EQ(player.server.received("25.3").size(), 1u);
    // Nor is he asked whether he gives up a chance that may be gone.
    player.tap("btnCancel");
    player.pass(0.5);
    player.tap("btnBack");
    player.pass(1);
    EXPECT_FALSE(player.sees("card2"));
}

// Whatever becomes of the line or the program before he has turned it.
TEST_F(Exploration, theFreeCardOfAFindIsNeverLost) {
    openAreas();
    enter();
    auto deal = [] {
        auto& exploration = model<ModelExporle>();
        exploration.reqExporle(1, exploration.getEvent(1, ExploreEvent::Cards), [](const Value&) {});
    };
    // The cases run one after another on the same player, so each has to end outside the area for
    // the next to deal afresh.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"the answer is lost",
         [&] {
             // Here the deal itself goes unanswered, so the client doesn't even know that cards
             // lie there.
             player.server.slowDown([] { return 1; });
             deal();
             player.pass(0.5);
             player.server.cut();
             player.server.slowDown({});
             player.pass(13);
         }},
        {"he taps on a dead line",
         [&] {
             deal();
             player.pass(0.5);
             player.tap("btnBack");
             player.pass(1);
             enter();
             player.pass(7);
             // Unlike above, the cards are known and the line fails before the tap.
             player.server.loseLines();
             player.tap("card1");
             player.pass(30);
         }},
        {"the program closes",
         [&] {
             deal();
             player.pass(0.5);
             // A restart empties the client's memory; what it shows afterwards comes from the
             // server.
             player.comeBack();
             app().rooms.find(MODULE_EXPLORE)->open();
             player.pass(1);
             enter();
         }},
    };
    for (const auto& [what, happens] : cases) {
        SCOPED_TRACE(what);
        happens();
        EXPECT_TRUE(viewsManager().isOpen(PropShowView::moduleName));
        // One card was turned, neither none nor two, and the open window above tells him what it
        // held.
        EXPECT_EQ(player.server.role().own("exploration")["turned"], 1);
        for (int taps = 0; taps < 2; taps++) {
            player.tap(Vec2{540, 60});
            player.pass(1);
        }
        EXPECT_FALSE(viewsManager().isOpen(PropShowView::moduleName));
        if (player.sees("card1")) player.tap("btnBack");
        player.pass(1);
    }
}

TEST_F(Exploration, whoHasLostMayTryAgain) {
    openAreas();
    Value today = Record{{"baseKey", 1}, {"value", 4}, {"rcount", 0}};
    // Written into the server's own record, so the fetch below and later requests agree on it.
    // After four steps the next one meets a fight.
    player.server.role().own("25.0")["explores"].add(today);
    model<ModelExporle>().reqExporleData();
    player.pass(0.5);
    player.tap("intoBtn");
    player.pass(1);
    // Whoever turns back on the way meets nobody.
    player.tap("btnExplore");
    // Half a second into the walk. Its end must not bring up the challenge in the area entered
    // anew.
    player.pass(0.5);
    player.tap("btnBack");
    player.tap("intoBtn");
    player.pass(3);
    EXPECT_FALSE(player.sees("btnChallenge"));
    player.tap("btnExplore");
    player.pass(3.2);
    // The server agrees, and no battle comes.
    player.server.answer("25.2", Record());
    player.tap("btnChallenge");
    player.pass(0.5);
    // The first request is still awaited, so this tap must be ignored.
    player.tap("btnChallenge");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("25.2").size(), 1u) << "one at a time";
    // After this wait the button works again, although no battle ever came; the next tap makes the
    // second request.
    player.pass(11);
    player.tap("btnChallenge");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("25.2").size(), 2u);
}

// The server has counted a battle before the player has seen its end, and tells so if it is asked meanwhile.
TEST_F(Exploration, newsThatComesDuringABattleCountsItAlready) {
    openAreas();
    // So far he has come today.
    auto setOut = [&](int id, int value) {
        player.server.role().own("25.0").set("explores",
                                             List{Record{{"baseKey", id}, {"value", value}, {"rcount", 0}}});
        model<ModelExporle>().reqExporleData();
        player.pass(0.5);
        enter();
        player.tap("btnExplore");
        player.pass(3.2);
    };
    auto breakLine = [&] {
        player.server.cut();
        // Time to connect again and receive the news while the battle is still on.
        player.pass(11);
    };
    auto passMidnight = [&] {
        // Moves the server's clock by 86400 seconds, one whole day. The wait after it lets the
        // client notice.
        player.server.pass(24 * 3600);
        player.pass(12);
    };
    setOut(1, 4);
    EXPECT_FALSE(player.sees("layerTopResource"));
    fight(breakLine);
    // The news already said 5 when the battle ended. Counting the victory once more would give 6.
    EXPECT_EQ(area(1).value, 5);
    EXPECT_TRUE(player.sees("btnExplore"));
    EXPECT_TRUE(player.sees("layerTopResource"));
    player.tap("btnBack");
    player.pass(1);

    // The last one opens what lies behind, also when a new day has begun.
    int artsTold = 0;
    const Lifetime test;
    session().get<MessagerCenter>().listen(
        Event::GUIDE_BRANCH_CHECK_MODULE_OPEN, test,
        [&](const Value& news) { artsTold += news["moduleId"] == MODULE_XIN_FA; });
    const struct {
        int id, value;
        std::function<void()> news;
        // With the line broken, the finished area keeps all its steps. After midnight its value is
        // 0, yet the victory still opens the third area.
        const char* next;
    } cases[] = {{1, Area::STEPS, breakLine, "二、白猿泉"}, {2, 0, passMidnight, "三、石狮桥"}};
    for (const auto& [id, value, news, next] : cases) {
        SCOPED_TRACE(id);
        setOut(id, Area::STEPS - 1);
        fight(news);
        EXPECT_EQ(area(id).value, value);
        EXPECT_TRUE(player.reads("首次通关奖励"));
        EXPECT_EQ(artsTold, 1);
        player.tap("btnSure");
        player.pass(1);
        EXPECT_TRUE(player.reads(next));
        EXPECT_TRUE(player.sees("layerTopResource"));
    }
}

// The line takes the answer and the battle with it. The area is explored to its end all the same.
TEST_F(Exploration, aLastFightThatNobodySawOpensTheNextArea) {
    openAreas();
    player.server.role().own("25.0")["explores"].add(
        Record{{"baseKey", 1}, {"value", Area::STEPS - 1}, {"rcount", 0}});
    model<ModelExporle>().reqExporleData();
    player.pass(0.5);
    enter();
    player.tap("btnExplore");
    player.pass(3.2);
    // The server counts the victory, but the cut after half a second takes the answer away, so no
    // battle is shown. The reward and the next area must follow from the news after reconnecting.
    player.server.slowDown([] { return 1; });
    player.tap("btnChallenge");
    player.pass(0.5);
    player.server.cut();
    player.server.slowDown({});
    player.pass(5);
    EXPECT_TRUE(player.reads("首次通关奖励"));
    player.tap("btnSure");
    player.pass(1);
    EXPECT_TRUE(player.reads("二、白猿泉"));
    EXPECT_TRUE(player.sees("layerTopResource"));
}

TEST_F(Exploration, noAnswerStrandsNobody) {
    openAreas();
    // Refused at the door, the player stays at the list with the button still usable.
    player.server.refuse("25.1", 3);
    player.tap("intoBtn");
    player.pass(1);
    EXPECT_TRUE(player.sees("intoBtn"));
    player.server.answer("25.1", Record());
    enter();
    player.server.refuse("25.2", 3);
    player.tap("btnExplore");
    player.pass(4);
    // A refused step counts nothing and gives the button back. The first tap on btnBack then
    // leaves the area and the second the list, down to the town.
    EXPECT_EQ(area(1).value, 0);
    EXPECT_TRUE(player.sees("btnExplore"));
    player.tap("btnBack");
    player.pass(1);
    player.tap("btnBack");
    player.pass(1);
    EXPECT_TRUE(player.sees("layerRoleInfo"));
}

// At midnight nobody pays for beginning anew.
TEST_F(Exploration, aNewDayFindsTheAreasOpen) {
    openAreas();
    // An area with all its steps done offers 重置. After the server's day has passed, the same
    // button must read 进入 with no tap from the player.
    player.server.role().own("25.0")["explores"].add(
        Record{{"baseKey", 1}, {"value", Area::STEPS}, {"rcount", 0}});
    model<ModelExporle>().reqExporleData();
    player.pass(0.5);
    EXPECT_TRUE(player.reads("重置"));
    player.server.pass(24 * 3600);
    player.pass(12);
    EXPECT_TRUE(player.reads("进入"));
}
