#include "game/data/table_meta_helper.h"
#include "game/guide/model_guide.h"
#include "game/items/prop_item.h"
#include "game/partners/model_role.h"
#include "game/practice/exercise_room_medicine_cell_render.h"
#include "game/practice/model_practices.h"
#include "game/session/def_modules.h"
#include "game/session/rooms.h"
#include "game/stage/alert_view.h"
#include "game/stage/views_manager.h"
#include "game/story/model_story.h"
#include "tests/support/newcomer.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <atomic>
#include <random>
#include <set>

static constexpr const char* END_OF_TUTORIAL = Newcomer::END_OF_TUTORIAL;

// The road of a newcomer.
class Road : public testing::Test {
protected:
    void goOn() {
        if (player.isPointing() && !player.sees("btnConfirm")) {
            seen.insert(player.progress());
            // The line breaks whenever he does something for the first time.
            if (isLineBad && hurt.insert(player.progress()).second) player.server.cut();
        }
        player.goOn();
    }

    // Until the tutorial has come that far.
    void walkTo(const std::string& end) {
        for (int steps = 0; steps < 2000 && player.progress() != end; steps++) {
            player.pass(0.5);
            goOn();
        }
        EXPECT_EQ(player.progress(), end) << "left at " << player.top();
    }

    Newcomer player;
    bool isLineBad = false;
    // What the tutorial had reached each time the hand pointed.
    std::set<std::string> seen, hurt;
};

TEST_F(Road, fromTheAccountToTheEndOfTheTutorial) {
    player.enterServer();
    player.pass(3);
    player.tap("btnEnter");
    walkTo(END_OF_TUTORIAL);
    player.pass(0.5);

    for (const GuideStep& step : GuideStep::all(false)) {
        const std::string done = std::to_string(step.guide) + ":" + std::to_string(step.seq);
        // Only for those who have lost the fight.
        const bool isSecondTry = done == "3:3";
        EXPECT_EQ(seen.contains(done), !isSecondTry && done != END_OF_TUTORIAL) << "behind " << done;
    }
    EXPECT_EQ(model<ModelStory>().story, 3);
    EXPECT_EQ(model<ModelRole>().getPlacedCharacters().size(), 2u);
    EXPECT_EQ(player.server.role()["guideString"], END_OF_TUTORIAL);
    // He had something to give when he was shown how partners take elixirs.
    constexpr int FIRST_ELIXIR = 1101;
    EXPECT_EQ(player.server.role().itemCount(FIRST_ELIXIR), 0);
}

TEST_F(Road, goesOnWhereverTheLineBreaks) {
    player.enterTown(Record{{"needGuide", 1}});
    isLineBad = true;
    walkTo(END_OF_TUTORIAL);
}

TEST_F(Road, goesOnHoweverLongTheServerTakes) {
    player.enterTown(Record{{"needGuide", 1}});
    player.server.slowDown([] { return 12; });
    walkTo(END_OF_TUTORIAL);
}

// The draw and the line-up count when they have happened. Whatever the line does when he taps, he gets his
// second partner, pays nothing twice, and is shown nothing that he has done.
TEST(BadLineAtTheFirstHands, costsNobodyHisSecondPartner) {
    enum Trouble { CutBefore, CutBehind, Lost, LostTwice, Stalled, TROUBLES };
    for (int trouble = 0; trouble < TROUBLES; trouble++) {
        SCOPED_TRACE(trouble);
        // The server's thread reads it.
        std::atomic<double> late = 0;
        Newcomer player;
        auto& server = player.server;
        server.slowDown([&] { return late.load(); });
        player.enterTown(Record{{"needGuide", 1}});
        std::map<std::string, int> hurt;
        for (int steps = 0; steps < 1000 && !player.progress().starts_with("3:"); steps++) {
            player.pass(0.5);
            if (!player.isPointing() || hurt[player.progress()]++ >= (trouble == LostTwice ? 2 : 1)) {
                player.goOn();
                continue;
            }
            if (trouble == CutBefore) server.cut();
            if (trouble == Lost || trouble == LostTwice) server.setQuiet(true);
            if (trouble == Stalled) late = 10;
            player.followHand();
            player.pass(0.2);
            if (trouble == CutBehind) server.cut();
            server.setQuiet(false);
            late = 0;
        }
        EXPECT_EQ(model<ModelRole>().getPlacedCharacters().size(), 2u);
        EXPECT_EQ(server.role().own("15.0")["supers"].integer(), 1);
        EXPECT_EQ(server.role().own("15.0")["generals"].integer(), 1);
    }
}

// Everybody gets on, whatever the server says.
TEST_F(Road, goesOnWhenEverythingIsRefused) {
    player.enterTown(Record{{"needGuide", 1}});
    for (const char* service : {"15.1", "3.2", "8.3", "14.1", "2.12"}) player.server.refuse(service, 3);
    walkTo("2:3");
}

TEST_F(Road, theHandStepsAsideForWhatLiesOverIt) {
    player.enterTown(Record{{"needGuide", 1}, {"guideString", "1:6"}});
    player.passUntil("the hand points", [this] { return player.isPointing(); });
    // It lets nothing else through.
    player.tap("btnStory");
    player.pass(1);
    EXPECT_FALSE(player.isIn("StoryBookView"));

    player.server.push("2.103",
                       Record{{"level", 2}, {"levelup", 1}, {"maxPhysical", 62}, {"changeType", 1001}});
    player.pass(1);
    EXPECT_FALSE(player.isPointing());
    player.tap("btnClose");
    player.pass(1.5);
    EXPECT_TRUE(player.isPointing());
}

TEST_F(Road, theHandWaitsForWhatIsGreyed) {
    player.enterTown(Record{{"needGuide", 1}, {"guideString", "1:1"}});
    player.server.hold("15.1");
    auto follow = [&] {
        player.passUntil("the hand points", [this] { return player.isPointing(); });
        player.followHand();
        player.pass(1);
    };
    follow();
    follow();
    // The cards are still to come.
    player.pass(5);
    EXPECT_FALSE(player.isPointing());
    player.server.release("15.1");
    follow();
    EXPECT_EQ(player.progress(), "1:3");
    // A partner takes longer to be revealed. The back of his card is no way back.
    follow();
    player.passUntil("the hand points", [this] { return player.isPointing(); });
    EXPECT_TRUE(model<GuideManager>().currentGuideView);
}

// She has to be met before she can be visited: the hand points at the button for that, too.
TEST_F(Road, aStepThatHasNotLedOnIsShownAgain) {
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", "7:5#313:1"}, {"level", 13}, {"storyIndex", 4}});
    for (const char* screen : {"MainScene", "HaremView", "HaremView"}) {
        player.passUntil("the hand points", [this] {
            // She has presents for him.
            if (player.isIn("PropShow")) player.goOn();
            return player.isPointing();
        });
        EXPECT_TRUE(player.isIn(screen)) << player.top();
        player.sees("btnLock") ? player.tap("btnLock") : player.followHand();
        player.pass(1);
    }
    EXPECT_TRUE(player.isIn("HaremTask")) << player.top();
}

// One trial has the first, and another the second.
TEST_F(Road, aStepThatNamesTwoKeysMeansWhatFitsBoth) {
    player.chooseServer(
        Record{{"needGuide", 1}, {"guideString", "7:5#304:1"}, {"storyIndex", 8}, {"level", 45}});
    Value step = TableMetaHelper::getData(DIC_GUIDE)["30403"];
    step.set("key", "config.moduleId#config.icon");
    step.set("value", "18000#icon2");
    player.tap("btnEnterGame");
    player.passUntil("the hand points", [this] { return player.isPointing(); });
    player.followHand();
    player.pass(1.5);
    EXPECT_TRUE(player.isIn("TrialMenu")) << player.top();
    EXPECT_FALSE(player.isPointing());
}

// The next one is near, too, but behind a boss.
TEST_F(Road, theHandPointsAtNoChestThatCannotBeOpened) {
    constexpr int BEFORE_THE_BOSS = 6;
    player.enterTown(Record{{"needGuide", 1},
                            {"guideString", END_OF_TUTORIAL},
                            {"storyIndex", 4},
                            {"level", 8},
                            {"duplicateIndex", BEFORE_THE_BOSS}});
    app().rooms.find(MODULE_COPY)->open();
    player.pass(2);
    raise(Event::GUIDE_BRANCH_CHECK_COPY_BOX);
    for (int seconds = 0; seconds < 5; seconds++) {
        player.pass(1);
        EXPECT_FALSE(player.isPointing());
    }
}

// On the map the newest point has a finger of its own for a moment.
TEST_F(Road, onlyOneHandPoints) {
    constexpr int PRACTICE_GUIDE = 306, LAST_WON = 18;
    player.enterTown(Record{{"needGuide", 1},
                            {"guideString", END_OF_TUTORIAL},
                            {"storyIndex", 6},
                            {"level", 6},
                            {"duplicateIndex", LAST_WON}});
    app().rooms.find(MODULE_COPY)->open();
    player.passUntil("the point is shown", [this] { return player.sees("finger"); });
    model<ModelGuide>().checkGuildFightFailS1(PRACTICE_GUIDE);
    player.passUntil("the hand points", [this] { return player.isPointing(); });
    player.pass(0.1);
    EXPECT_FALSE(player.sees("finger"));
}

// He has seated everybody by himself.
TEST_F(Road, nobodyIsSentToPractiseTwice) {
    constexpr int PRACTICE_GUIDE = 306;
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", END_OF_TUTORIAL}, {"storyIndex", 4}, {"level", 6}});
    auto& practices = model<ModelPractices>();
    const auto& partners = model<ModelRole>().listCharacters();
    for (size_t i = 0; i < partners.size(); i++)
        practices.beaginPractice_REQ(partners[i]->id, practices.getRooms().at(i).siteId);
    player.pass(1);
    model<ModelGuide>().checkGuildFightFailS1(PRACTICE_GUIDE);
    while (model<ModelGuide>().getRecord() != END_OF_TUTORIAL) {
        player.passUntil("the hand points", [this] { return player.isPointing(); });
        player.followHand();
        player.pass(1);
        EXPECT_FALSE(player.isIn("Choose")) << player.top();
    }
}

// He has closed the program after he had sent the partner there, whom the list doesn't offer any more.
TEST_F(Road, whoeverIsAtPracticeIsFedAfterANewStart) {
    constexpr int TRAINEE = 205;
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", END_OF_TUTORIAL}, {"storyIndex", 4}, {"level", 16}});
    player.server.give("3:" + std::to_string(TRAINEE) + ":1#2:7001:1");
    player.pass(1);
    auto& practices = model<ModelPractices>();
    practices.beaginPractice_REQ(model<ModelRole>().getCharacterByBaseId(TRAINEE)->id,
                                 practices.getRooms().front().siteId);
    player.pass(1);
    player.server.role().set("guideString", std::string(END_OF_TUTORIAL) + "#308:3");
    player.comeBack();
    while (player.server.received("14.6").empty()) {
        player.passUntil("the hand points", [this] { return player.isPointing(); });
        player.followHand();
        player.pass(0.5);
    }
}

// Finger down and up within one frame.
TEST_F(Road, aQuickFingerDoesAStepOnce) {
    player.enterTown(Record{{"needGuide", 1}, {"guideString", "3:1"}});
    player.passUntil("the hand points", [this] { return player.isPointing(); });
    player.followHand();
    player.passUntil("it points at the page", [this] { return player.isPointing(); });
    const size_t saved = player.server.received("2.17").size();
    const Vec2 at = player.middleOf(player.look("guideLight"));
    engine().stage.touchBegan(at);
    engine().stage.touchEnded(at);
    player.pass(1);
    EXPECT_EQ(player.server.received("2.17").size(), saved + 1);
    EXPECT_TRUE(player.isIn("story."));
}

// At each of these steps he does something else before the hand has come, or beside it. It is back soon, in
// the first two chapters at once, and nothing counts that he hasn't done.
TEST_F(Road, whoeverDoesSomethingElseFirstIsLedBack) {
    player.enterTown(Record{{"needGuide", 1}});
    auto tap = [this](const char* name) {
        return [this, name] { player.tap(player.middleOf(player.look(name))); };
    };
    auto awaitHand = [this] {
        for (; !player.isPointing(); player.pass(0.5)) player.goOn();
    };
    const std::pair<const char*, std::function<void()>> troubles[] = {
        {"1:4", tap("btnBack")},
        {"3:2",
         [&] {
             awaitHand();
             player.followHand();
             while (!player.sees("btnExit")) {
                 player.tap(Vec2{540, 430});
                 player.pass(0.5);
             }
             player.tap("btnExit");
         }},
        {"4:2",
         [&] {
             player.passUntil("he sees what he may get", [this] { return player.sees("awards"); });
             const Node& awards = player.look("awards");
             player.tap(awards.toScreen()({PropItem::SIDE / 2, awards.getSize().height / 2}));
             EXPECT_TRUE(player.reads("拥有"));
             player.passUntil("the hand points", [this] { return player.isPointing(); });
             player.followHand();
         }},
        {"5:2", tap("c_label_2")},
        {"5:3", tap("btnBack")},
        {"6:3",
         [&] {
             constexpr const char* PILL = ExerciseRoomMedicineCellRender::moduleName;
             player.tap(
                 player.middleOf(*model<GuideManager>().getInstance(PILL, "config.BaseOutfitDic.id", 7001)));
         }},
        {"6:4",
         [&] {
             awaitHand();
             const Vec2 at = player.middleOf(player.look("guideLight"));
             player.drag(at, at + Vec2{0, 45});
         }},
        {"7:3", tap("c_label_1")},
    };
    for (const auto& [step, goAstray] : troubles) {
        SCOPED_TRACE(step);
        for (int looks = 1; player.progress() != step; looks++) {
            player.pass(0.1);
            if (player.progress() != step && looks % 5 == 0) goOn();
        }
        goAstray();
        const double longest = model<ModelGuide>().isBeginning() ? 5 : 8;
        double alone = 0;
        for (; !player.isPointing() && alone <= longest; alone += 0.1) player.pass(0.1);
        EXPECT_LE(alone, longest) << player.top();
        EXPECT_FALSE(player.reads("别灰心"));
    }
    walkTo(END_OF_TUTORIAL);
    for (const char* service : {"8.3", "7.1", "14.1", "14.6", "6.1"})
        EXPECT_FALSE(player.server.received(service).empty()) << service;
}

// Whoever looks around while another guide waits has time to read and to write.
TEST_F(Road, noHandDisturbsWhoReadsOrWrites) {
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", "7:5#302:1"}, {"storyIndex", 8}, {"level", 45}});
    app().rooms.behind("btnChat")->open();
    player.pass(6);
    EXPECT_FALSE(player.isPointing());
    player.tap("writeLabel");
    for (int keys = 0; keys < 4; keys++) {
        player.pass(5);
        SDL_Event key{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_LEFT}}};
        SDL_PushEvent(&key);
        EXPECT_FALSE(player.isPointing());
    }
    // The field is still open.
    player.passUntil("the hand shows the way out", [this] { return player.isPointing(); });
    EXPECT_TRUE(engine().stage.getWriter());
}

// What juts into the light of the first hand isn't meant.
TEST_F(Road, onlyWhatTheHandPointsAtHearsATap) {
    player.enterTown(Record{{"needGuide", 1}});
    for (int steps = 0; steps < 100 && !player.isPointing(); steps++) {
        player.pass(0.5);
        player.goOn();
    }
    const Node& light = player.look("guideLight");
    player.tap(light.toScreen()({light.getSize().width / 2, light.getSize().height - 8}));
    player.pass(1);
    EXPECT_TRUE(player.isIn("MainScene")) << player.top();
}

TEST_F(Road, aQuestionLeftOpenCostsNoStep) {
    player.enterTown(Record{{"needGuide", 1}, {"guideString", "5:5"}, {"storyIndex", 3}, {"level", 8}});
    walkTo("6:4");
    player.pass(2);
    const std::string before = player.progress();
    AlertView::confirm("?");
    player.pass(15);
    EXPECT_EQ(player.progress(), before);
}

TEST_F(Road, whatNeverShowsIsGivenUp) {
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", "7:5#302:1"}, {"storyIndex", 8}, {"level", 45}});
    auto& town = dynamic_cast<Guided&>(*model<GuideManager>().getInstance(TOWN));
    town.guideTarget("btnTask")->setVisible(false);
    player.pass(15);
    EXPECT_EQ(model<ModelGuide>().getRecord(), "7:5");
}

// He follows the hand out of that window and into it again.
TEST_F(Road, whatCannotBeDoneHoldsNobodyForLong) {
    player.enterTown(Record{{"needGuide", 1}, {"guideString", "7:1"}, {"storyIndex", 8}, {"level", 45}});
    double held = 0;
    for (; model<ModelGuide>().getRecord() != END_OF_TUTORIAL && held < 10; held += 0.1) {
        if (player.isPointing()) player.followHand();
        player.pass(0.1);
        if (player.sees("c_label_3")) player.look("c_label_3").setVisible(false);
    }
    EXPECT_LT(held, 10);
}

// He is shown the way out of the book, and reads on.
TEST_F(Road, noHandStaysOverAStory) {
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", "7:5#302:1"}, {"storyIndex", 4}, {"level", 20}});
    app().rooms.find(MODULE_STORY)->open();
    player.pass(2);
    player.passUntil("the hand points", [this] { return player.isPointing(); });
    player.tap("intoBtn");
    player.pass(1);
    EXPECT_TRUE(player.isIn("story.")) << player.top();
    EXPECT_FALSE(player.isPointing());
}

// One guide ends in that window, and the next begins in the town.
TEST_F(Road, aGuideIsLedOutOfWhereTheLastOneEnds) {
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", "7:5#303:1,302:1"}, {"storyIndex", 8}, {"level", 45}});
    while (model<ModelGuide>().getRecord() != "7:5#302:2") {
        player.passUntil("the hand points", [this] { return player.isPointing(); });
        player.followHand();
        player.pass(0.5);
    }
}

// What has to be made first costs gold, which a window asks about. Another one of its name belongs to a later
// step.
TEST_F(Road, aQuestionBetweenTwoStepsIsNone) {
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", "7:5#316:0"}, {"storyIndex", 8}, {"level", 45}});
    const Value gear = List{"1101:6", "1104:4", "1108:1", "1110:1", "1120:1", "1124:1"};
    player.server.push(
        "2.106", Record{{"changes", List{Record{{"heroKey", model<ModelRole>().listCharacters().front()->id},
                                                {"equips", gear}}}}});
    while (!player.sees("btnConfirm")) {
        player.passUntil("the hand points", [this] { return player.isPointing(); });
        player.followHand();
        player.pass(0.5);
    }
    player.pass(3);
    EXPECT_EQ(model<ModelGuide>().getRecord(), "7:5#316:3");
    player.tap("btnCancel");
    player.pass(1);
    EXPECT_TRUE(player.isPointing());
}

// He taps anywhere, opens and closes whatever he meets, and the line breaks now and then. When he has had
// enough of that, he still gets to the end.
class Wanderer : public Road, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Some, Wanderer, testing::Range(1, 5));

TEST_P(Wanderer, findsBack) {
    std::mt19937 chance(static_cast<unsigned>(GetParam()));
    auto below = [&](unsigned end) { return static_cast<float>(chance() % end); };
    static constexpr struct {
        const char* record;
        int chapter, level;
    } STARTS[] = {{"0:0", 1, 1}, {"4:2", 3, 3}, {"6:2", 3, 8}, {"3:5#306:0,316:0", 3, 12}};
    const auto& [record, chapter, level] = STARTS[GetParam() - 1];
    player.enterTown(
        Record{{"needGuide", 1}, {"guideString", record}, {"storyIndex", chapter}, {"level", level}});
    for (int i = 0; i < 200; i++) {
        if (player.isPointing() && chance() % 3 == 0)
            player.followHand();
        else
            player.tap(Vec2{below(1080), below(720)});
        if (chance() % 40 == 0) player.server.cut();
        player.pass(below(10) / 10);
    }
    walkTo(END_OF_TUTORIAL);
}
