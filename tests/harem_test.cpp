/*
 * Plays the harem's list, homes, requests, question game, evenings and visits through a simulated
 * player, then compares the screen, the models and what the server has received or stored. The
 * fixture's helpers build on one another: the list is opened first, a home from the list, and
 * gifts, the game and visits from that home. Answers and changes of view need time, so checks of
 * them follow a wait. A test can hold, delay, refuse or replace a service's answer, or cut the
 * line, and so fixes the moment at which an answer arrives or is lost.
 */
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/guide/reach.h"
#include "game/harem/capture/harem_capture.h"
#include "game/harem/game/harem_ask_game.h"
#include "game/harem/harem_girl.h"
#include "game/harem/harem_rules.h"
#include "game/harem/home/harem_home.h"
#include "game/harem/model_capture.h"
#include "game/harem/model_harem.h"
#include "game/items/model_prop.h"
#include "game/items/prop_show_view.h"
#include "game/stage/guide_manager.h"
#include "game/stage/rich_text_ex.h"
#include "game/stage/views_manager.h"
#include "game/tasks/model_task.h"
#include "game/town/task_prompt.h"
#include "tests/support/other_player.h"
#include "tests/support/player.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace {
// YE_ZHIQIU is the one girl() looks up by default; LU_JINGHONG is the one whose home
// enterSecondHome() reaches.
constexpr int YE_ZHIQIU = 3, LU_JINGHONG = 2, GIFT = 3001;

class Harem : public testing::Test {
protected:
    // Who has read so many chapters of the story.
    void enter(int chapter, Value more = Record()) {
        Value role = Record{{"guideString", "99:1"},
                            {"needGuide", 0},
                            {"storyIndex", chapter},
                            {"storyStatus", 1},
                            {"level", 7}};
        // The caller's fields are laid over the defaults, so a test can replace the level 7 with
        // its own, such as 14, or add fields like duplicateIndex.
        role.merge(more);
        player.enterTown(role);
        openList();
    }
    void enterAsVeteran() {
        player.enterTown(Player::VETERAN);
        openList();
    }
    void openList() {
        app().rooms.find(MODULE_HAREM)->open();
        player.pass(1);
    }
    // Whoever stands in the row's middle.
    void enterHome() {
        // The tap goes to a fixed point, not to a named button. Whose home opens depends on how
        // the row has been dragged before.
        player.tap(Vec2{540, 400});
        player.pass(1);
    }
    // Reads on until the girl has said everything, and takes the first answer.
    void hearHerOut() {
        // Ends when the button of the request shows or the talk's panel is gone. The limit of 40
        // steps keeps a talk that never ends from hanging the test.
        for (int i = 0; i < 40 && !player.sees("btnOk") && player.sees("Panel_20"); i++) {
            const bool mayChoose = player.sees("btnUp");
            // A choice is left standing for a second before it is tapped; plain lines are tapped
            // on after 0.2 seconds.
            if (mayChoose) player.pass(1);
            player.tap(mayChoose ? "btnUp" : "Panel_20");
            player.pass(0.2);
        }
    }
    // Hers has no requests that would come first.
    void enterSecondHome() {
        // Drags the row 400 to the left, which brings the neighbour under the point that
        // enterHome() taps.
        player.drag({700, 600}, {300, 600});
        player.pass(1);
        enterHome();
    }
    void meetHer() {
        player.tap("btnLock");
        takePresents();
    }
    // Reads what he has got, when it is told.
    void takePresents() {
        // Waits for the window itself and not for a fixed time, since it opens after the server
        // has answered. The tap in the corner then closes it; while it is open it would lie over
        // whatever the test taps next.
        player.passUntil("presents are told of",
                         [] { return viewsManager().isOpen(PropShowView::moduleName); });
        player.pass(2);
        player.tap(Vec2{10, 10});
        player.pass(1);
    }
    void enterHomeWithTask() {
        enterHome();
        hearHerOut();
        player.tap("btnOk");
        player.pass(1);
    }
    // Gives that many right answers.
    void answer(int count, double pause = 4.2) {
        // Finds the shown question in the table by its text and compares the first button with
        // that row's right answer, so it works on whichever side the answer stands. The pause must
        // last until the next question is there, because the next round reads it from the screen.
        for (int i = 0; i < count; i++) {
            const Value row =
                TableMetaHelper::filterRows(DIC_HAREMQUESTION, player.read("question"), "content")[0];
            // Its words may stand in the question and in the other answer as well.
            player.tap(player.read("answerText1") == row["right"].text() ? "answer1" : "answer2");
            player.pass(pause);
        }
    }
    void hold(const char* button, double seconds) {
        // A drag that starts and ends at one point is a press without movement. The middle is
        // computed in the button's own coordinates and then turned into those of the screen.
        const Node& node = player.look(button);
        const Vec2 at = node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
        player.drag(at, at, seconds);
    }
    static const Girl& girl(int key = YE_ZHIQIU) { return *model<ModelHarem>().getGirl(key); }
    static int gifts() { return model<ModelProp>().getPropNum(GIFT); }
    static double diamonds() { return model<ModelUser>().getRoleResource(RESOURCE_CHONG_ZHI_BI); }
    size_t asked(const char* service) { return player.server.received(service).size(); }

    // The test framework builds a new fixture for each test, so requests counted by asked() are
    // those of the running test.
    Player player;
};
} // namespace

TEST_F(Harem, WhateverSheSaysFitsHerBubble) {
    enterAsVeteran();
    enterSecondHome();
    const Size room = player.look("contentLabel").getSize();
    for (const Value::Entry& line : TableMetaHelper::getData(DIC_HAREM_DUIBAI).fields()) {
        // Each line is laid out at the width of the real label and with a name of six characters
        // filled in, because the name lengthens the text and may add a row.
        RichTextEX words(line.value["content"], 24, room, {.lineSize = 0});
        words.fillIn("{self}", "一二三四五六");
        EXPECT_LE(words.getTextSize().height, room.height) << words.getText();
    }
}

TEST_F(Harem, WhatCompanionsGiveCountsFromTheBeginning) {
    enterAsVeteran();
    const double strength = player.server.role()["combat"].number();
    // Makes the server work out the partners anew. The strength must stay exactly the same, so a
    // share of the companions that was missing at the start, or counted twice, would show here.
    player.server.role().refreshPartners();
    EXPECT_EQ(player.server.role()["combat"].number(), strength);
}

// --- A new player

TEST_F(Harem, TheFirstCompanionIsMetGetsAGiftAndAsksHerQuestions) {
    enter(4);
    EXPECT_EQ(player.read("labelStory"), "达到第4节剧情(4/4)");
    meetHer();
    EXPECT_TRUE(girl().isUnlocked());
    EXPECT_TRUE(player.reads("轻点她，去她家坐坐"));
    // The check for null has to be an ASSERT, which ends the test, because the next line
    // dereferences the pointer.
    const Node* shown = session().get<GuideManager>().getInstance(HaremGirl::moduleName);
    ASSERT_TRUE(shown);
    EXPECT_EQ(reachOf(*shown), Reach::Free) << "the guide can point at her";

    enterHomeWithTask();
    EXPECT_EQ(player.read("taskRoleName"), "渡口怪声");
    ASSERT_EQ(gifts(), 5);
    player.tap("upIntymacyBtn");
    player.pass(1);
    EXPECT_EQ(gifts(), 4);
    // The label and the model count differently: after one gift the label reads 1 of 20 while the
    // model holds 11.
    EXPECT_EQ(player.read("intimacyLabel"), "1/20");
    EXPECT_EQ(girl().intimate, 11) << "the server says the same";

    const double before = diamonds();
    player.tap("btnAsk");
    player.pass(1);
    player.tap("btnBuyOrSong");
    player.pass(0.5);
    answer(HaremRules::QUESTIONS);
    player.pass(9);
    player.tap("Panel_2");
    player.pass(6);
    // The card that is drawn decides how much it is, so only the lower bound can be checked: 1.5
    // times 50 is 75.
    EXPECT_GE(diamonds(), before + 75) << "one and a half times the reward of a whole game at least";
    EXPECT_TRUE(player.sees("upIntymacyBtn")) << "back in her home";
}

TEST_F(Harem, WhoIsNotMetYetStaysAway) {
    enter(2);
    EXPECT_EQ(player.read("labelStory"), "达到第4节剧情(2/4)");
    player.tap("btnLock");
    player.pass(1);
    EXPECT_FALSE(girl().isUnlocked());
    enterHome();
    EXPECT_FALSE(viewsManager().isOpen(HaremHome::moduleName));
    // A message from the server about a companion who isn't met yet mustn't change her state.
    player.server.push("10.100", Record{{"message", 3}, {"beautyKey", girl().beautyKey}});
    player.pass(0.5);
    EXPECT_EQ(girl().unlockStatus, Girl::LOCKED);
    // The next chapter brings her nearer while the list is open.
    player.server.role().set("storyIndex", 4);
    player.pass(2);
    EXPECT_EQ(girl().unlockStatus, Girl::UNLOCKABLE);
    EXPECT_TRUE(player.sees("glow")) << "her button calls";
    player.drag({700, 600}, {300, 600});
    player.pass(1);
    // With the answer to 10.0 held back, no fresh list can arrive and hide a glow that was left on
    // the wrong button.
    player.server.hold("10.0");
    player.tap("btnLock");
    player.pass(1);
    EXPECT_FALSE(player.sees("glow")) << "the next one's doesn't, nor after it has rested";
}

// --- Gifts

TEST_F(Harem, GiftsAreCountedWhileTheButtonIsHeld) {
    enterAsVeteran();
    enterSecondHome();
    EXPECT_EQ(asked("10.16"), 1u);
    // What she takes is named in her own row, so it need not be the GIFT of the first companion.
    const int item = girl(LU_JINGHONG).row["intyId"].integer(), had = model<ModelProp>().getPropNum(item);
    // The test gives away up to 7: at most 4 while the button is held, 2 by single taps and 1 that
    // is refused.
    ASSERT_GT(had, 6);
    hold("upIntymacyBtn", 0.38);
    EXPECT_EQ(player.look("hearts").getChildren().size(), 1u) << "one word counts them";
    player.pass(0.5);
    // The whole hold is sent as one request with a count. How many fit into 0.38 seconds depends
    // on the frames, hence 3 give or take 1; the sums below use the number that was really sent.
    const Value sent = player.server.received("10.7").back().fields["count"];
    EXPECT_NEAR(sent.number(), 3, 1);
    EXPECT_EQ(player.read("intymacyLabel"), std::to_string(had - sent.integer()));
    // Each tap is one, however long the server thinks about the last.
    player.server.hold("10.7");
    for (int i = 0; i < 2; i++) {
        player.tap("upIntymacyBtn");
        player.pass(0.3);
    }
    player.server.release("10.7");
    player.pass(1);
    // If 20 were there and 3 were sent by holding, 15 are left after the two taps. Both taps must
    // count although neither had an answer when it was made.
    const int left = had - sent.integer() - 2;
    EXPECT_EQ(model<ModelProp>().getPropNum(item), left);
    // Refused ones are in the bag all the same.
    player.server.refuse("10.7", 3);
    player.tap("upIntymacyBtn");
    player.pass(1);
    // The refused gift was taken off the label when it was tapped or shortly after, so this shows
    // that the label agrees with the bag again.
    EXPECT_EQ(player.read("intymacyLabel"), std::to_string(left));
}

// --- Her requests

TEST_F(Harem, ARequestIsTakenFulfilledAndToldOf) {
    enter(4);
    meetHer();
    enterHomeWithTask();
    EXPECT_EQ(player.read("taskCount"), "(0/1)");
    // The request she has made is offered to other rooms as a Wish, which they can read without
    // knowing her home.
    EXPECT_EQ(app().rooms.offered<Wish>()->get()["taskKey"], 1);
    player.server.role().set("duplicateIndex", 10);
    // The progress was changed on the server, so the client needs time to hear of it before the
    // count reads 1 of 1.
    player.pass(2);
    EXPECT_EQ(player.read("taskCount"), "(1/1)");
    EXPECT_TRUE(girl().taskIsCom());

    // The town tells of it, too.
    player.tap("btnBack");
    player.pass(0.5);
    player.tap("btnBack");
    player.pass(4);
    player.tap("layerTask");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("通关普通副本2-2"));
    player.tap("btnOk");
    player.pass(0.5);
    player.tap("等会再去");
    // 10.18 takes a request. Reading of it in the town mustn't take it a second time.
    EXPECT_EQ(asked("10.18"), 1u);

    openList();
    enterHome();
    hearHerOut();
    // Entering her home with the request fulfilled starts her thanks, and hearing them out sends
    // 10.19, which hands it in and leaves her without a task.
    EXPECT_EQ(asked("10.19"), 1u);
    EXPECT_EQ(girl().taskComplete, Girl::NO_TASK);
}

TEST_F(Harem, WhatIsDoneIsToldWithoutLeaving) {
    // The progress is there before the request is taken, so it is fulfilled as soon as she has
    // made it, and the panel in her home can hand it in.
    enter(4, Record{{"duplicateIndex", 10}});
    meetHer();
    enterHomeWithTask();
    player.pass(2);
    ASSERT_TRUE(girl().taskIsCom());
    player.server.refuse("10.19", 3);
    player.tap("Panel_Task");
    player.pass(0.5);
    hearHerOut();
    // After the refusal the request stays taken and can be handed in later, but the talk is
    // closed.
    EXPECT_EQ(girl().taskComplete, Girl::TASK_TAKEN);
    EXPECT_FALSE(player.sees("Panel_20")) << "nobody is held up by a refusal";
}

TEST_F(Harem, HerThanksMayNameTheSameTwice) {
    player.enterTown(Player::VETERAN);
    // The same thing stands in both parts, so the windows must add them up: 20 + 10000 = 10020,
    // shown once in the task list and once among the presents.
    constexpr const char* TWICE = "1:1:20#1:1:10000";
    TableMetaHelper::getData(DIC_HAREM_TASK)["500"].set("something", TWICE);
    const Record request{{"baseKey", 500}, {"value", 0}, {"section", 0}, {"beautyKey", YE_ZHIQIU}};
    // Answers for the task service with this one request, so the row changed above is the one the
    // list shows.
    player.server.answer("17.4", Record{{"systems", List()}, {"beautys", List{request}}});
    model<ModelTask>().reqTaskData();
    player.pass(0.5);
    app().rooms.find(MODULE_TASK)->open();
    player.pass(1);
    EXPECT_TRUE(player.reads("x10020"));
    player.tap("btnClose");
    player.server.role().show(TWICE);
    player.pass(2);
    EXPECT_TRUE(player.reads("x10020"));
}

TEST_F(Harem, WhatSheAsksForWithoutAWordTakesOneTap) {
    enter(4);
    meetHer();
    // Her sixth request has no words.
    player.server.role().own("10.0")["beautys"].find("beautyKey", YE_ZHIQIU).set("taskKey", 5);
    // The task was changed in the server's record alone; the client learns of it by asking for the
    // data again.
    model<ModelHarem>().reqHaremData();
    player.pass(0.5);
    enterHome();
    EXPECT_TRUE(player.reads("天机灯会"));
    player.tap("btnOk");
    player.pass(1);
    EXPECT_EQ(asked("10.18"), 1u);
    EXPECT_FALSE(player.sees("Panel_20"));
}

TEST_F(Harem, AClosedWayNamesTheLevelThatOpensIt) {
    enter(4);
    meetHer();
    enterHomeWithTask();
    // enter() leaves the role at level 7, below the 13 that the notice names.
    player.tap("btnCatpure");
    EXPECT_TRUE(player.reads("13级以后开放"));
    // One may open by the story, too.
    TableMetaHelper::getData(DIC_MODULES)[std::to_string(MODULE_EXPLORE)].set("conditions", "1:6");
    player.pass(3);
    player.tap("btnExplore");
    EXPECT_TRUE(player.reads("暂未开放"));
}

// --- Questions

TEST_F(Harem, WhoLeavesTheQuestionsKeepsWhatHeHasWon) {
    enterAsVeteran();
    open<HaremAskGame>(Record{{"beautyKey", YE_ZHIQIU}});
    player.pass(0.5);
    player.tap("btnBuyOrSong");
    player.pass(0.5);
    player.tap("btnSureRight");
    player.pass(0.5);
    player.tap("btnSureRight");
    // The second tap falls between two questions and is turned away. That is why the result sent
    // below has 1 in supers and not 2.
    EXPECT_TRUE(player.reads("还未出题"));
    const double before = diamonds();
    player.tap("btnExit");
    player.pass(0.5);
    EXPECT_EQ(player.read("dropoutLabelMoney"), "10");
    player.tap("btnSure");
    player.pass(1);
    EXPECT_EQ(diamonds(), before + 10);
    EXPECT_EQ(player.server.received("10.3").back().fields["supers"], 1);
    // Nothing goes on behind the window with the reward.
    player.pass(60);
    // A clock left running would answer or end the game during these 60 seconds and send its
    // result again.
    EXPECT_EQ(asked("10.3"), 1u);
}

// Whoever thinks about leaving until the questions are over hasn't left.
TEST_F(Harem, AGameEndsOnceAndItsCardsCanBeAskedForAgain) {
    enterAsVeteran();
    open<HaremAskGame>(Record{{"beautyKey", YE_ZHIQIU}});
    player.pass(0.5);
    player.tap("btnBuyOrSong");
    player.pass(0.5);
    answer(HaremRules::QUESTIONS - 1);
    // The last answer gets a short pause, so that the window about leaving is opened before the
    // game has ended by itself.
    answer(1, 0.5);
    player.tap("btnExit");
    EXPECT_TRUE(player.reads("不再答了吗？"));
    player.server.hold("10.3");
    player.pass(7);
    EXPECT_FALSE(player.reads("不再答了吗？"));
    // Set before 10.3 is released, because the answer to 10.3 leads straight on to the request for
    // the cards.
    player.server.refuse("10.5", 3);
    player.server.release("10.3");
    player.pass(1);
    ASSERT_TRUE(player.reads("奖励还没有领到，再试一次？"));
    player.server.answer("10.5", Record{{"doubles", List{2, 3, 4}}, {"selected", 3}});
    player.tap("btnConfirm");
    player.pass(8);
    player.tap("Panel_1");
    player.pass(6);
    // Trying again repeats just 10.5, the cards. The result of the game was accepted the first
    // time and mustn't be sent twice.
    EXPECT_EQ(asked("10.3"), 1u);
    EXPECT_FALSE(viewsManager().isOpen(HaremAskGame::moduleName));
}

TEST_F(Harem, ARefusedGameCanBeBegunAgain) {
    enterAsVeteran();
    player.server.refuse("10.2", 3);
    open<HaremAskGame>(Record{{"beautyKey", YE_ZHIQIU}});
    player.pass(0.5);
    player.tap("btnBuyOrSong");
    player.pass(1);
    player.tap("btnBuyOrSong");
    player.pass(1);
    EXPECT_EQ(asked("10.2"), 2u);

    // Paid for, but never heard: the same questions come, and cost nothing more.
    player.server.answer("10.2", {});
    // Counts on the server's side, since the client can't know of a ticket whose answer it never
    // got.
    const auto tickets = [this] { return player.server.role().itemCount(HaremRules::ticket()); };
    const double before = tickets();
    player.server.slowDown([] { return 3; });
    // The answer takes 3 seconds and the line is cut at once: the server has taken the ticket, but
    // the client never hears of it. The second start must then find the game already paid for.
    player.tap("btnBuyOrSong");
    player.server.cut();
    player.server.slowDown({});
    player.pass(5);
    player.tap("btnBuyOrSong");
    player.pass(1);
    EXPECT_TRUE(player.reads("秒选择答案"));
    EXPECT_EQ(tickets(), before - 1);
}

// Without a ticket it is paid for; nobody meets a question again soon.
TEST_F(Harem, AGameWithoutATicketCostsDiamonds) {
    enterAsVeteran();
    Role& role = player.server.role();
    // Takes away as many as there are, which leaves none whatever the veteran starts with.
    role.changeItem(HaremRules::ticket(), -role.itemCount(HaremRules::ticket()));
    // Another shop has it for less.
    Value goods = TableMetaHelper::getData(DIC_MALL_OUTFIT_CONFIG), hers = goods["1"];
    // The copy has to be made before the merge. It keeps the real offer under 999, while row 1
    // turns into the cheaper one of another shop; whoever took the first row with the ticket would
    // show 45 and not 50.
    goods.set("999", hers.copy());
    hers.merge(Record{{"mallType", 3}, {"priceString", "1:45"}});
    player.pass(1);
    open<HaremAskGame>(Record{{"beautyKey", YE_ZHIQIU}});
    player.pass(0.5);
    EXPECT_EQ(player.read("ticksPayLabel"), "x50");
    const double before = diamonds();
    player.tap("btnBuyOrSong");
    player.pass(1);
    EXPECT_EQ(diamonds(), before - 50);

    constexpr int GAMES = 8;
    OtherPlayer other(player.server, "阿月");
    other.role().changeItem(HaremRules::ticket(), GAMES);
    std::set<std::string> met;
    for (int i = 0; i < GAMES; i++) {
        // A set drops repeated questions, so a single one that came twice would make it smaller
        // than games times questions.
        for (const Value& topic : other.ask("10.2")["topics"].items()) met.insert(topic.text());
        // Each game is ended before the next begins; an unfinished one would be given again with
        // the same questions.
        other.ask("10.3", Record{{"rights", 0}, {"supers", 0}});
    }
    EXPECT_EQ(met.size(), static_cast<size_t>(GAMES * HaremRules::QUESTIONS));
}

// Paid for, the answer lost, the program closed, and midnight behind him; then everything right, and the
// program closed before the cards: it is his until he has it, and is paid for once.
TEST_F(Harem, AGameBelongsToWhoHasPaidForIt) {
    enterAsVeteran();
    Role& role = player.server.role();
    role.changeItem(HaremRules::ticket(), -role.itemCount(HaremRules::ticket()));
    // Each question is answered with btnSureRight, which uses up one of these, so there is one for
    // each question.
    role.changeItem(HaremRules::SWEETS, HaremRules::QUESTIONS);
    // Nobody invites her out meanwhile.
    role.record.set("waiting", List());
    const auto purse = [&] { return role.amount(RESOURCE_CHONG_ZHI_BI); };
    const double before = purse();
    // Goes the whole way from the list, as after a new start: the red point must call, and the
    // button must offer to go on and not to buy.
    const auto enterGame = [this] {
        openList();
        enterSecondHome();
        EXPECT_TRUE(player.sees("btnAskRed")) << "her game waits";
        player.tap("btnAsk");
        player.pass(1);
        player.tap("继续谈心");
        player.pass(1);
    };
    enterSecondHome();
    player.tap("btnAsk");
    player.pass(1);
    player.server.slowDown([] { return 3; });
    player.tap("购买并开始");
    player.server.cut();
    player.server.slowDown({});
    player.pass(5);
    EXPECT_TRUE(player.reads("继续谈心")) << "the button doesn't rest until midnight";
    EXPECT_EQ(purse(), before - 50);

    player.passUntilHour(24);
    player.comeBack();
    enterGame();
    // Held until the program has been closed, so that the game is won while its cards haven't
    // reached the player.
    player.server.hold("10.5");
    for (int i = 0; i < HaremRules::QUESTIONS; i++) {
        player.tap("btnSureRight");
        player.pass(3);
        // What a new line asks for doesn't disturb the game.
        if (i == 1) player.server.cut();
    }
    player.pass(3);
    EXPECT_EQ(asked("10.5"), 1u);

    // The order matters: the program starts anew first and 10.5 is released afterwards, so the new
    // run has to ask for the cards itself.
    player.comeBack();
    player.server.release("10.5");
    enterGame();
    // No question is answered here. The game goes on where it stood, with the cards.
    player.pass(9);
    player.tap("Panel_2");
    player.pass(6);
    EXPECT_GE(purse(), before - 50 + 75);
    const double won = purse();
    EXPECT_FALSE(player.sees("btnAskRed"));
    player.tap("btnAsk");
    player.pass(1);
    EXPECT_TRUE(player.reads("购买并开始"));
    // Looking at the offer of a new game costs nothing until it is bought.
    EXPECT_EQ(purse(), won);
}

// --- Evenings

TEST_F(Harem, AnEveningBringsStaminaAndTakesEveryTouch) {
    enterAsVeteran();
    enterSecondHome();
    const double before = model<ModelUser>().getRoleResource(RESOURCE_TI_LI);
    player.tap("btnIntimate");
    player.pass(1);
    // During the evening a touch on this spot mustn't lead out of her home; once it is over,
    // btnBack works again.
    player.tap(Vec2{50, 670});
    EXPECT_TRUE(viewsManager().isOpen(HaremHome::moduleName)) << "the way back is closed";
    player.pass(8);
    EXPECT_GE(model<ModelUser>().getRoleResource(RESOURCE_TI_LI), before + 15);
    player.tap("btnBack");
    player.pass(1);
    EXPECT_FALSE(viewsManager().isOpen(HaremHome::moduleName));
}

// The invitation is paid, and the line breaks: he isn't left alone with an empty hand.
TEST_F(Harem, AnEveningWhoseAnswerWasLostIsSpentAllTheSame) {
    enterAsVeteran();
    enterSecondHome();
    player.server.slowDown([] { return 3; });
    player.tap("btnIntimate");
    player.server.cut();
    player.server.slowDown({});
    player.passUntil("the evening has begun", [this] { return player.sees("lanterns"); });
    player.passUntil("it is over", [this] { return player.sees("btnIntimate"); });
    // The client must begin the evening without the lost answer, and without inviting her a second
    // time, which would be paid for again.
    EXPECT_EQ(asked("10.1"), 1u);
}

TEST_F(Harem, AnEveningMayBringNothingElse) {
    enterAsVeteran();
    enterSecondHome();
    // This answer holds the time and no presents at all. The evening must still run to its end and
    // her time must be noted.
    player.server.answer("10.1", Record{{"makeloveTime", model<ModelUser>().getServerMilliseconds()}});
    player.tap("btnIntimate");
    player.passUntil("the evening has begun", [this] { return player.sees("lanterns"); });
    player.passUntil("it is over", [this] { return player.sees("btnIntimate"); });
    EXPECT_GT(girl(LU_JINGHONG).eveningTime, 0);
}

// What is answered late lands nowhere else.
TEST_F(Harem, LateAnswersFindNobodyAtHome) {
    enterAsVeteran();
    enterSecondHome();
    const char* services[] = {"10.1", "10.2", "10.7", "10.9", "10.16"};
    // Held before the first tap, so that each of these requests is still open when its view is
    // left.
    for (const char* service : services) player.server.hold(service);
    player.tap("upIntymacyBtn");
    player.tap("btnIntimate");
    player.tap("btnCatpure");
    player.pass(1);
    player.tap("btnFight");
    player.tap("btnBack");
    player.pass(0.5);
    player.tap("btnAsk");
    player.pass(0.5);
    player.tap("btnBuyOrSong");
    player.tap("btnExit");
    player.pass(0.5);
    player.tap("btnBack");
    player.pass(1);
    // The answers arrive together while the list is on the screen. They may change the models but
    // mustn't open or touch a view that is gone.
    for (const char* service : services) player.server.release(service);
    player.pass(5);
    EXPECT_TRUE(player.reads("轻点她，去她家坐坐"));
    EXPECT_GT(girl(LU_JINGHONG).eveningTime, 0) << "she remembers it all the same";
    // Her game waits: it is paid for.
    open<HaremAskGame>(Record{{"beautyKey", LU_JINGHONG}});
    player.pass(1);
    EXPECT_TRUE(player.reads("秒选择答案"));
    EXPECT_EQ(asked("10.2"), 1u);
}

// --- Visits

TEST_F(Harem, AVisitLeadsThereAndBack) {
    enterAsVeteran();
    enterSecondHome();
    player.tap("btnCatpure");
    player.pass(1);
    // A copy, so the names can still be compared after the visit even if the model's list changes
    // meanwhile.
    const auto rivals = model<ModelCapture>().getRivals();
    ASSERT_EQ(rivals.size(), 2u);
    // The second one has no guards.
    player.tap("btnFight");
    takePresents();
    EXPECT_EQ(player.read("ownerLabel"), rivals[1].playerName + "的家");
    player.tap("btnSign");
    player.pass(1);
    player.tap("btnSign1");
    player.pass(1);
    EXPECT_TRUE(player.reads(model<ModelUser>().getName() + "来过，\n茶很香。"));
    player.tap("btnSign");
    EXPECT_TRUE(player.reads("已经留过名了"));
    player.tap("btnBack");
    player.pass(3);
    EXPECT_TRUE(viewsManager().isOpen(HaremCapture::moduleName));
    player.tap("btnBack");
    player.pass(1);
    EXPECT_TRUE(player.sees("upIntymacyBtn"));
    // She needn't speak at the first touch, so she is tapped until she does, 40 times at most.
    for (int i = 0; i < 40 && !player.sees("bubble"); i++) player.tap("roleLayer");
    EXPECT_TRUE(player.sees("bubble")) << "she speaks as before";
}

TEST_F(Harem, AnEveningThatIsAnsweredOnTheWayHomeIsOver) {
    enterAsVeteran();
    enterSecondHome();
    player.tap("btnCatpure");
    player.pass(1);
    player.tap("btnFight");
    takePresents();
    // The evening's answer is released 0.1 seconds after the way back has been taken, while the
    // views are changing. The player must end at the list of rivals and not in an evening with
    // nobody there.
    player.server.hold("10.10");
    player.tap("btnIntimate");
    player.tap("btnBack");
    player.pass(0.1);
    player.server.release("10.10");
    player.pass(10);
    EXPECT_TRUE(viewsManager().isOpen(HaremCapture::moduleName));
}

// However long the owner takes to open, there is one visit at a time.
TEST_F(Harem, ALateWelcomeIsOneVisit) {
    enterAsVeteran();
    enterSecondHome();
    player.tap("btnCatpure");
    player.pass(1);
    // The welcome takes 12 seconds. The three taps come about 3 seconds apart, so the later two
    // fall while the first is still unanswered and mustn't send 10.9 again; the 8 seconds after
    // them bring the answer.
    player.server.slowDown([] { return 12; });
    for (int i = 0; i < 3; i++) {
        player.tap("btnFight");
        player.pass(3);
    }
    player.pass(8);
    EXPECT_EQ(asked("10.9"), 1u);
    EXPECT_TRUE(player.sees("ownerLabel"));

    // The red point tells of a guest only as long as she is there.
    player.server.slowDown({});
    EXPECT_TRUE(model<ModelCapture>().checkIntimateSceneRed());
    // Moves the server's time on by a whole stay, turned from minutes into seconds. The client
    // then needs a while to see that the guest has gone.
    player.server.pass(HaremRules::detentionMinutes() * 60);
    player.pass(15);
    EXPECT_FALSE(model<ModelCapture>().checkIntimateSceneRed());
}

// The battle is played first.
TEST_F(Harem, GuardsAreFoughtBeforeTheVisit) {
    enterAsVeteran();
    const auto& capture = model<ModelCapture>();
    ASSERT_FALSE(capture.getRivals().empty());
    bool hasWon = false;
    model<ModelCapture>().reqCaptureFight(
        capture.getRivals()[0], [&](const ModelCapture::Visit&, bool wasGuarded) { hasWon = wasGuarded; });
    // The server has answered by now, but the callback must wait for the end of the battle with
    // fightCause 8; one with another cause mustn't set it off.
    player.pass(1);
    EXPECT_FALSE(hasWon);
    raise(Event::FIGHT_END, Record{{"fightCause", 4}, {"endType", 1}});
    EXPECT_FALSE(hasWon) << "another battle";
    raise(Event::FIGHT_END, Record{{"fightCause", 8}, {"endType", 1}});
    EXPECT_TRUE(hasWon);
}

// What was to follow a victory whose battle never came doesn't follow another one.
TEST_F(Harem, ALostChallengeLeadsNowhere) {
    enterAsVeteran();
    auto& capture = model<ModelCapture>();
    int visits = 0;
    // Neither of these results starts a battle, so the callback must be forgotten with the answer.
    // If it were kept, the victory raised below would count a visit.
    for (int result : {2, 3}) {
        player.server.answer("10.9", Record{{"secretlyResult", result}, {"objects", List()}});
        capture.reqCaptureFight({.beautyKey = 61001}, [&](auto&, bool) { visits++; });
        player.pass(1);
    }
    raise(Event::FIGHT_END, Record{{"fightCause", 8}, {"endType", 2}});
    raise(Event::FIGHT_END, Record{{"fightCause", 8}, {"endType", 1}});
    EXPECT_EQ(visits, 0);
}

// One of the cast calls every few hours.
TEST_F(Harem, NewcomersAreCalledOn) {
    enter(4, Record{{"level", 14}});
    meetHer();
    player.server.pass(0);
    player.server.pass(6 * 3600);
    player.pass(1);
    const Value visits = player.server.role().own("10.0")["secretlies"];
    // An ASSERT, because the first visit is read below.
    ASSERT_FALSE(visits.empty()) << "nobody keeps her company";
    openList();
    player.pass(1);
    // There may have been several.
    EXPECT_GT(std::ranges::count(model<ModelCapture>().getLog(), visits[0]["complyName"].text(),
                                 &ModelCapture::Absence::complyName),
              0);
}

// Two who play on this machine invite each other's companions.
TEST_F(Harem, PlayersCallOnEachOther) {
    OtherPlayer other(player.server, "阿月", Record{{"level", 20}, {"storyIndex", 4}, {"storyStatus", 1}});
    // The other player must have her companion before this player enters, so that she can be found
    // among his rivals.
    other.ask("10.0");
    other.ask("10.6", Record{{"beautyKey", YE_ZHIQIU}});
    enter(4, Record{{"level", 20}});
    // Two roles live on this server now, so his own is fetched by its account.
    Role& own = player.server.role(Player::ACCOUNT);
    auto& capture = model<ModelCapture>();
    ASSERT_EQ(capture.getRivals().at(0).playerName, "阿月");
    own.change(RESOURCE_JING_LI, 100);
    // Filled by the callback alone, so an empty value after the wait means that the visit never
    // came about; the ASSERT guards the uses below.
    std::optional<ModelCapture::Visit> where;
    capture.reqCaptureFight(capture.getRivals()[0], [&](auto& visit, bool) { where = visit; });
    player.pass(1);
    ASSERT_TRUE(where);
    capture.reqCaptureSignFight(where->beautyKey, 1);
    player.pass(1);
    EXPECT_EQ(capture.getGuests().size(), 1u);
    EXPECT_NE(capture.getRivals().at(0).playerName, "阿月") << "she is out";

    // The owner reads of both, and fetches her.
    const Value home = other.ask("10.0"), visit = home["secretlies"][0];
    EXPECT_EQ(visit["complyName"], own["name"]);
    const Value marks = other.ask("10.16", Record{{"beautyKey", home["beautys"][0]["id"]}})["marks"];
    EXPECT_EQ(marks[0]["markName"], own["name"]);
    // With 1000000 against 1 the outcome of the fight for her return is certain, and rescueTime
    // can be checked.
    other.role().own("2.4")["partners"][0].set("hp", 1e6);
    own.own("2.4")["partners"][0].set("hp", 1);
    EXPECT_GT(other.ask("10.12", Record{{"secretlyKey", visit["secretlyKey"]}})["rescueTime"].number(), 0);
    // His client still believes that she is his guest. The refusal must tell him that she has gone
    // home.
    capture.reqOtherHaremIntimateScene(where->beautyKey, [](const Value&) {});
    player.pass(0.5);
    EXPECT_TRUE(player.reads("她已经回家了"));
}

// Who stays with one companion isn't there for another.
TEST_F(Harem, GuardsStayWithOneOfThem) {
    enterAsVeteran();
    enterSecondHome();
    player.tap("btnDefend");
    player.pass(1);
    // The cast to a reference throws when the node is another kind of widget, so the test fails
    // here and not at the drag.
    const auto& list = dynamic_cast<ListView&>(player.look("scrollList"));
    const Rect first = list.placeOf(0);
    // The place of the first entry is given in the coordinates of the list's content, so its
    // middle is turned into screen coordinates; the drag ends on the fifth place.
    player.drag(list.getContent().toScreen()({first.x + first.width / 2, first.y + first.height / 2}),
                player.look("Panel_5").toScreen()({40, 40}));
    player.pass(1);
    // The server has kept it.
    model<ModelHarem>().reqHaremData();
    player.pass(1);
    const auto guards = model<ModelHarem>().getGirl(LU_JINGHONG)->formations;
    ASSERT_EQ(guards.size(), 1u);
    // The map leads from the partner to the place, and 5 is the panel the drag ended on.
    EXPECT_EQ(guards.begin()->second, 5);
    EXPECT_TRUE(model<ModelHarem>().isFreeFor(LU_JINGHONG, guards.begin()->first));
    EXPECT_FALSE(model<ModelHarem>().isFreeFor(YE_ZHIQIU, guards.begin()->first));
}

// After some changes of the list the next one has to wait, or costs diamonds.
TEST_F(Harem, ImpatienceCostsDiamonds) {
    enterAsVeteran();
    enterSecondHome();
    player.tap("btnCatpure");
    player.pass(1);
    // How many free changes there are isn't fixed here: it taps until the button makes way for the
    // waiting time, and gives up after 10.
    for (int i = 0; i < 10 && player.sees("btnUpdate"); i++) {
        player.tap("btnUpdate");
        player.pass(1);
    }
    // Read after the changes, so the difference of 100 below is the price of ending the wait and
    // nothing else.
    const double diamonds = model<ModelUser>().getRoleResource(RESOURCE_CHONG_ZHI_BI);
    player.tap("btnClearTime");
    player.pass(1);
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_TRUE(player.sees("btnUpdate"));
    EXPECT_FALSE(player.sees("Label_cdTime"));
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_CHONG_ZHI_BI), diamonds - 100);
}

// --- The rules

TEST_F(Harem, TheAbsenceThatEndsFirstCounts) {
    player.start();
    auto& capture = model<ModelCapture>();
    const double now = engine().wallClock() * 1000, minute = 60000;
    // Makes one entry of the log that began so many minutes ago, in milliseconds like the server's
    // times; a rescueTime of 0 means she hasn't been fetched.
    const auto absence = [&](const char* key, double ago, double rescued) {
        return Record{{"secretlyKey", key},
                      {"fatherKey", 3},
                      {"complyName", key},
                      {"complyTime", now - ago * minute},
                      {"rescueTime", rescued ? now : 0}};
    };
    // A stay lasts 20 minutes here, so one that began 20.02 minutes ago is just over and must not
    // be found.
    capture.takeLog(List{absence("over", 20.02, 0)});
    EXPECT_EQ(capture.searchBeCaptureGirl(3), nullptr);
    // "late" has 15 minutes left and "early" half a minute, which is shown as 1, so "early" ends
    // first. "back" has been fetched and doesn't count, though its 20 minutes aren't over.
    capture.takeLog(List{absence("late", 5, 0), absence("early", 19.5, 0), absence("back", 1, 1)});
    ASSERT_TRUE(capture.searchBeCaptureGirl(3));
    EXPECT_EQ(capture.searchBeCaptureGirl(3)->secretlyKey, "early");
    EXPECT_EQ(capture.searchBeCaptureGirl(3)->stay.minutesLeft(), 1);
    EXPECT_EQ(capture.searchBeCaptureGirl(2), nullptr);
}
