/*
 * Plays story chapters through the screen, by taps and passing time, and compares what is shown
 * with what ModelStory holds and what the server's role and received requests say. The fixture's
 * steps lead from town to book to chapter, and readUntil carries a chapter on to a choice, a fight
 * or its result. Many tests first bend the story tables or the server, and such a change has to
 * stand before the step that meets it. Four request numbers recur: 2.8 for the state of the story,
 * 2.9 for a chapter's end, 2.12 for its fight and 10.4 for a heart.
 */
#include "engine/base/json.h"
#include "engine/host/recording_host.h"
#include "engine/sound/audio.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/story/model_story.h"
#include "game/story/play_story.h"
#include "game/story/show_intimates.h"
#include "game/story/story_pre_loader.h"
#include "game/story/story_stage.h"
#include "tests/support/player.h"

#include <array>
#include <gtest/gtest.h>
#include <random>

// GoogleTest builds a new Story for each test, and a new Player with it, so no role and no list of
// received requests is carried from one test to the next.
class Story : public testing::Test {
protected:
    // Reads on until something has come about, and takes the first way wherever there is a choice.
    void readUntil(const std::function<bool()>& happened) {
        // The condition is asked before the first tap, so nothing is tapped if it holds already.
        // The bound is 400 taps of 0.3 seconds, two minutes of game time, after which a story that
        // hangs becomes a failure instead of an endless loop.
        for (int taps = 0; taps < 400 && !happened(); taps++) {
            player.tap(Vec2{540, 430});
            player.pass(0.3);
        }
        // Asks once more, so a condition with side effects runs again after it has come true. A
        // failure is noted here, but the test goes on.
        EXPECT_TRUE(happened());
    }
    // Reads the newest chapter from the book on.
    void enterChapter(const Value& role) {
        player.enterTown(role);
        openBook();
        player.tap("intoBtn");
        player.pass(1);
    }
    void openBook() {
        player.tap("btnStory");
        player.pass(1);
    }
    // Starts in the town, since it opens the book itself. The role must own a ticket (item 7123),
    // which the skip uses up, and the chapter must have a fight for the skip to stop at.
    void skipToFight() {
        openBook();
        player.tap("intoBtn");
        readUntil([&] { return player.sees("Button_Skip"); });
        player.tap("Button_Skip");
        player.pass(2);
        EXPECT_TRUE(player.sees("btnChallenge"));
    }
    // The panel gets two seconds before the tap that closes it, and the book three more before the
    // next step relies on it.
    void closeResult() {
        player.pass(2);
        player.tap("Panel_up");
        // A stone of destiny may fly to its place.
        player.pass(3);
    }
    ModelStory& progress() { return model<ModelStory>(); }

    Player player;
};

// A phone plays a film first.
TEST_F(Story, theOpeningLeadsToWhatFollows) {
    player.start();
    // A cast to a reference throws if the host is of another type, so the test can't run on
    // without the recorded films.
    auto& phone = dynamic_cast<RecordingHost&>(*engine().host);
    phone.playsVideos = true;
    app().enterScene("CreateScene");
    player.pass(3);
    static constexpr const char* INTRO = "发家致富偷小姐，奉旨泡妞偷小姐，牛X闪闪的人生即将开启";
    EXPECT_EQ(phone.videos, std::vector<std::string>{"res/video/piantou.mp4"});
    EXPECT_FALSE(player.reads(INTRO));
    // The recording host plays nothing, so the test itself has to report the end of the film.
    // Until then the introduction must not be on the screen.
    phone.raise("videoEnded");
    player.pass(1);
    EXPECT_TRUE(player.reads(INTRO));
    player.pass(2);
    // A counter and not a flag: the check a second after the end would also show a callback that
    // came twice.
    int ended = 0;
    model<ModelUser>().takeRole(Record{{"name", "云小满"}});
    playStory(OPENING_STORY, [&] { ended++; });
    player.pass(3);
    EXPECT_TRUE(player.reads("云起大陆，青崖山。师父下山打酒的第三年。"));
    EXPECT_FALSE(player.sees("Button_Skip"));
    readUntil([&] { return ended > 0; });
    player.pass(1);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(engine().audio->isMusicPlaying()) << "the town's";
    EXPECT_FALSE(player.sees("Panel_Bottom"));
    // The opening is told through playStory and isn't a chapter of the book, so no end may be
    // reported to the server.
    EXPECT_TRUE(player.server.received("2.9").empty());
}

// The first chapters, as a new player reads them.
TEST_F(Story, chaptersFollowEachOtherAndTheirFights) {
    player.enterTown();
    openBook();
    EXPECT_TRUE(player.reads("青石镇的二两银子"));
    player.tap("intoBtn");
    readUntil([&] { return player.sees("Panel_up"); });
    EXPECT_EQ(progress().story, 2);
    player.pass(1);
    EXPECT_EQ(player.read("lvLabel"), "1") << "as it stood before";
    closeResult();

    EXPECT_TRUE(player.reads("黑风寨请客"));
    player.tap("intoBtn");
    readUntil([&] { return player.sees("btnChallenge"); });
    // Leaves at the fight without fighting. The way back in is then followed by plain waiting
    // instead of readUntil, so a chapter that began again at its first line would not show the
    // fight.
    player.tap("btnExit");
    player.pass(1);
    // Who comes back goes straight to the fight, better prepared, so that luck can't decide it.
    player.server.role().partnerChanged(1, Record{{"level", 20}});
    player.tap("intoBtn");
    player.pass(3);
    player.tap("btnChallenge");
    readUntil([&] { return player.sees("Panel_up"); });
    EXPECT_EQ(progress().story, 3);
    closeResult();
    EXPECT_TRUE(player.reads("一盏茶的缘分"));
}

// What is passed in `more` wins over the defaults, because it is merged last: roleAt(12, level 60)
// gives chapter 12 with level 60 instead of 20.
static Value roleAt(int chapter, const Value& more = Record()) {
    Value role = Record{{"storyIndex", chapter}, {"level", 20}, {"guideString", "99:1"}, {"needGuide", 0}};
    role.merge(more);
    return role;
}

// The last point that he has beaten is one tap away.
TEST_F(Story, whoseTeamIsTooLowReadsHowItGrows) {
    enterChapter(roleAt(7, Record{{"level", 7}, {"exps", 110}, {"storyStatus", 1}, {"duplicateIndex", 24}}));
    EXPECT_TRUE(player.reads("等级未达到"));
    EXPECT_TRUE(player.reads("队伍经验"));
    EXPECT_EQ(player.read("labelCount"), "2/31");
    player.tap("点击获取");
    player.pass(1);
    EXPECT_TRUE(player.reads("第3章第5节"));
    EXPECT_TRUE(player.sees("btnChallenge"));
    // When he comes back with the level, the chapter no longer asks for it.
    EXPECT_TRUE(player.sees("levelNote"));
    // He stays on the page of the fight while the reward arrives, so the note has to go by itself,
    // without the page being opened again.
    player.server.give("1:10:100");
    player.pass(1);
    EXPECT_FALSE(player.sees("levelNote"));
}

// A skip leads to what the chapter is about, and the story goes on behind it. One ticket is enough for both.
TEST_F(Story, whoSkipsStillCuresAndReadsOn) {
    player.enterTown(roleAt(12, Record{{"level", 60}}));
    // The text reads kind, item, count: three of item 7123. One is used by the first skip and none
    // by the second, which leaves the 2 expected at the end.
    player.server.give("2:7123:3");
    player.pass(0.5);
    openBook();
    player.tap("intoBtn");
    player.pass(1);
    readUntil([&] { return player.sees("Button_Skip"); });
    player.tap("Button_Skip");
    player.pass(1);
    // Taps left and right in turn, beginning with the left, with no time passing in between.
    for (int i = 0; i < 6; i++) player.tap(i % 2 ? "rightBtn" : "leftBtn");
    player.passUntil("she has thanked", [&] { return player.reads("……好多了。我说过，我没病。"); });
    player.tap("Button_Skip");
    player.pass(1);
    EXPECT_TRUE(player.sees("Panel_up"));
    EXPECT_EQ(progress().story, 13);
    EXPECT_EQ(player.server.role().itemCount(7123), 2);
}

// The number of a fight may also stand at a line that brings none, and not at the one that does. A cure
// before it isn't meant.
TEST_F(Story, theWayToAFightIsFoundInItsChapter) {
    player.enterTown(roleAt(2));
    // The Value refers to the table itself and not to a copy. That is why set() works through a
    // const name and changes what the story reads afterwards.
    const Value lines = TableMetaHelper::getData(DIC_DUIBAI);
    lines["2"].set("fightId", lines["2022"]["fightId"]);
    lines["2022"].set("fightId", {});
    lines["2010"].set("event", 4);
    player.server.give("2:7123:1");
    player.pass(0.5);
    skipToFight();
    player.tap("btnExit");
    player.pass(1);
    player.tap("intoBtn");
    player.pass(3);
    EXPECT_TRUE(player.sees("btnChallenge"));
}

// Somebody may only act, and a story that tells itself goes on behind that.
TEST_F(Story, aLineNeedsNeitherWordsNorAPlaceForThem) {
    player.enterTown(roleAt(1));
    const Value lines = TableMetaHelper::getData(DIC_DUIBAI);
    const std::string before = lines["1004"]["content"].text();
    lines["1005"].set("content", {});
    lines["1006"].set("winType", {});
    openBook();
    player.tap("intoBtn");
    readUntil([&] { return player.reads(before); });
    readUntil([&] { return !player.reads(before); });
    EXPECT_FALSE(player.sees("nameLabel"));
    player.tap("Button_Auto");
    // No taps from here on: passUntil merely lets time pass, so the story has to get past the
    // altered lines by itself.
    player.passUntil("it has told itself", [&] { return player.sees("Panel_up"); });
}

TEST_F(Story, aTicketSkipsOnce) {
    player.chooseServer(roleAt(2));
    // Nobody has entered the game yet, so the role is named by its account. The tickets are there
    // from the first moment and aren't handed out in the town, as in the other tests.
    player.server.role(Player::ACCOUNT).give("2:7123:2");
    player.tap("btnEnterGame");
    player.passUntil("the town stands", [&] { return player.sees("btnStory"); });
    player.pass(1);
    skipToFight();
    EXPECT_EQ(player.server.role().itemCount(7123), 1);
}

// Nothing waits in this chapter to which it could lead, and the program closes before the end is told.
TEST_F(Story, aTicketThatHasSkippedNothingComesBack) {
    player.enterTown(roleAt(3));
    player.server.give("2:7123:1");
    player.pass(0.5);
    // The order matters. In the first round the end never reaches the server, so chapter 3 stays
    // open and the ticket that comes back pays for the second round. There the end gets through
    // and the chapter becomes 4.
    for (const bool isClosed : {true, false}) {
        openBook();
        player.tap("intoBtn");
        readUntil([&] { return player.sees("Button_Skip"); });
        // Must be held before the skip, because the skip is what sends the end of this chapter.
        if (isClosed) player.server.hold("2.9");
        player.tap("Button_Skip");
        player.pass(1);
        EXPECT_EQ(player.server.role().itemCount(7123), 0);
        player.comeBack();
        // Released only after he has come back, so that the closed program can't have had its
        // answer.
        player.server.release("2.9");
        Value letters = player.server.role().own("3.4")["inboxs"];
        const Value letter = letters.find("title", "替你收着的东西");
        EXPECT_EQ(letter["attach"].text(), isClosed ? "2:7123:1" : "");
        // Stands for taking what is attached to the letter. In the second round that is empty, and
        // nothing is given.
        player.server.give(letter["attach"]);
        // The letter is removed so that the second round can't find it again and take its ticket
        // for a new one.
        std::erase(letters.list(), letter);
        player.pass(0.5);
    }
    EXPECT_EQ(player.server.role()["storyIndex"], 4);
}

// The last ticket is used, and the program closed at the fight. He isn't sent back to the first line, neither
// then nor after a defeat.
TEST_F(Story, whoHasSkippedToTheFightFindsItAgain) {
    player.enterTown(roleAt(5));
    player.server.give("2:7123:1");
    player.pass(0.5);
    skipToFight();
    // The rest means nothing if a ticket is left, since he could then skip to the fight again.
    // Hence ASSERT, which ends the test here.
    ASSERT_EQ(player.server.role().itemCount(7123), 0);
    // The first round comes back after the skip, the second after the defeat that the first has
    // brought about.
    for (bool isDefeated : {false, true}) {
        player.comeBack();
        openBook();
        player.tap("intoBtn");
        player.pass(3);
        ASSERT_TRUE(player.sees("btnChallenge")) << isDefeated;
        // With one point of health left the first partner can't carry the fight, which gives the
        // next round its defeat.
        player.server.role().own("2.4")["partners"][0].set("hp", 1);
        player.tap("btnChallenge");
        player.pass(1);
    }
    // The next chapter is read from its beginning.
    player.server.role().set("storyStatus", int(ModelStory::WON));
    player.comeBack();
    openBook();
    player.tap("intoBtn");
    player.pass(1);
    closeResult();
    player.tap("intoBtn");
    player.pass(1);
    EXPECT_EQ(progress().story, 6);
    readUntil([&] { return player.sees("intyLeft"); });
}

// Every chapter, from the first line to the last. Fights are won beforehand.
TEST_F(Story, allOfItCanBeRead) {
    player.enterTown(roleAt(1, Record{{"level", 60}}));
    openBook();
    // HasFailure() is needed for the loop to end: a chapter that can't be finished leaves the
    // status as it is, and the loop would go round for good.
    while (progress().storyStatus != ModelStory::ALL_DONE && !HasFailure()) {
        SCOPED_TRACE(progress().story);
        player.tap("intoBtn");
        player.pass(1);
        // This condition also acts. It taps the two buttons of a cure whenever they show, since
        // the tap in the middle of the screen is all that readUntil does by itself.
        readUntil([&] {
            if (player.sees("leftBtn")) player.tap("leftBtn");
            if (player.sees("rightBtn")) player.tap("rightBtn");
            return player.sees("Panel_up") || player.sees("btnChallenge");
        });
        if (player.sees("btnChallenge")) {
            // The server is told of the victory behind the program's back. Going out to the town
            // and opening the book anew lets the program learn of it before the chapter is entered
            // again.
            player.server.role().set("storyStatus", int(ModelStory::WON));
            player.tap("btnExit");
            player.pass(1);
            player.tap("Button_Back");
            player.pass(1);
            openBook();
            player.tap("intoBtn");
            player.pass(1);
        }
        closeResult();
    }
    // The number stays at the last chapter, 17, when everything is done. That it is over is told
    // by the status alone.
    EXPECT_EQ(progress().story, 17);
    EXPECT_FALSE(player.sees("intoBtn"));
    EXPECT_TRUE(player.sees("replayBtn"));
}

// Whether the server had ended it before the line broke, or never heard of it.
TEST_F(Story, aChapterReadToItsEndIsDoneWhateverTheLineDoes) {
    enterChapter(roleAt(3));
    for (int chapter : {3, 4}) {
        SCOPED_TRACE(chapter);
        // The list of received requests grows over both chapters, so the count is taken relative
        // to where this chapter began.
        const size_t before = player.server.received("2.9").size();
        player.server.hold("2.9");
        // The end is sent, the line is cut, and the program has to send it again by itself; then
        // the line is cut a second time. In chapter 3 the server has moved on to 4 before that
        // second cut, in chapter 4 it has done nothing yet.
        for (size_t times = 1; times <= 2; times++) {
            readUntil([&] { return player.server.received("2.9").size() == before + times; });
            if (chapter == 3 && times == 2) player.server.role().set("storyIndex", 4);
            player.server.cut();
            player.pass(0.1);
        }
        player.server.release("2.9");
        player.passUntil("the server has said so", [&] { return !progress().isReadyForResult(); });
        player.pass(1);
        EXPECT_TRUE(player.sees("Panel_up")) << "he reads what it has brought";
        EXPECT_EQ(progress().story, chapter + 1);
        EXPECT_EQ(player.server.role()["storyIndex"].integer(), chapter + 1);
        closeResult();
        // Chapter 4 is entered from the book that chapter 3 leads back to. After the second round
        // there is nothing more to open.
        if (chapter == 3) player.tap("intoBtn");
    }
}

// Whatever the server says about the end, the player gets out, and his chapter is the server's.
TEST_F(Story, aRefusedEndLeadsBackToTheBook) {
    enterChapter(roleAt(1));
    player.server.refuse("2.9", 2);
    readUntil([&] { return !player.server.received("2.9").empty(); });
    player.pass(1);
    EXPECT_TRUE(player.sees("intoBtn"));
    EXPECT_EQ(progress().story, 1);
}

// While the answer is held, reading on must lead out to the book. The result isn't lost by that:
// it appears there once the answer comes.
TEST_F(Story, aSlowEndCanBeLeft) {
    enterChapter(roleAt(1));
    player.server.hold("2.9");
    readUntil([&] { return player.sees("intoBtn"); });
    player.server.release("2.9");
    player.pass(3);
    EXPECT_TRUE(player.sees("Panel_up"));
}

// The server has fought, and its report never arrives.
TEST_F(Story, aLostBattleLeadsBackToTheBook) {
    enterChapter(roleAt(2));
    readUntil([&] { return player.sees("btnChallenge"); });
    // The answer carries the state of the story but no report of a battle, so there is nothing to
    // show and he must be let out.
    player.server.answer("2.12", Record{{"story", 2}, {"storyStatus", int(ModelStory::BEGUN)}});
    player.tap("btnChallenge");
    player.pass(8);
    EXPECT_TRUE(player.sees("intoBtn"));
}

// The server has the victory and the program doesn't know it. After 13 seconds the button is
// tapped again, and this must bring the result without a second 2.12.
TEST_F(Story, aWonFightWithoutAnAnswerIsNotFoughtAgain) {
    enterChapter(roleAt(2));
    readUntil([&] { return player.sees("btnChallenge"); });
    player.server.hold("2.12");
    player.tap("btnChallenge");
    player.server.role().set("storyStatus", int(ModelStory::WON));
    player.pass(13);
    player.tap("btnChallenge");
    player.pass(1);
    EXPECT_TRUE(player.sees("Panel_up"));
    EXPECT_EQ(player.server.received("2.12").size(), 1u);
}

TEST_F(Story, aNewLevelLightsTheRedPoint) {
    int chapter = 2;
    // The column "power" holds the level that a chapter asks for. The search takes the first
    // chapter from 2 on that asks for 3 or more, and the role starts one level below it: for 3, at
    // level 2.
    const auto levelOf = [](int of) { return LocalServer::row(DIC_SECTION_DETAIL, of)["power"].integer(); };
    while (levelOf(chapter) < 3) chapter++;
    player.enterTown(roleAt(chapter, Record{{"level", levelOf(chapter) - 1}}));
    EXPECT_FALSE(getModuleOperateState(MODULE_STORY));
    player.server.role().gainExperience(100000);
    player.pass(1);
    EXPECT_TRUE(getModuleOperateState(MODULE_STORY));
}

TEST_F(Story, chaptersAreToldAgainWithoutAnyChange) {
    player.enterTown(roleAt(5));
    openBook();
    // A drag to the right turns back to an earlier chapter, which offers to be replayed.
    player.drag({300, 200}, {700, 200});
    player.pass(1);
    player.tap("replayBtn");
    readUntil([&] { return player.sees("Panel_up"); });
    closeResult();
    EXPECT_TRUE(player.sees("intoBtn")) << "the page was turned";
    for (const char* service : {"2.9", "2.12", "10.4"}) EXPECT_TRUE(player.server.received(service).empty());
}

// The next one begins beside it, and no page is turned.
TEST_F(Story, aChapterMayFillOnePage) {
    player.enterTown(roleAt(1));
    // Cleared before the book is opened, because the book is laid out from this table.
    TableMetaHelper::getData(DIC_SECTION_DETAIL)["1"].set("pages", {});
    openBook();
    player.tap("intoBtn");
    readUntil([&] { return player.sees("Panel_up"); });
    closeResult();
    EXPECT_TRUE(player.reads("黑风寨请客"));
}

TEST_F(Story, whoHasReadAllOfItFindsTheLastChapter) {
    // The server counts one past the last chapter, 18, when all is read. The book must show
    // chapter 17 and not look for a page that doesn't exist.
    player.server.answer("2.8", Record{{"story", 18}, {"storyStatus", int(ModelStory::ALL_DONE)}});
    player.enterTown(roleAt(17));
    openBook();
    EXPECT_TRUE(player.reads("七人小院"));
    EXPECT_TRUE(player.sees("replayBtn"));
}

TEST_F(Story, aLateAnswerTurnsNoPage) {
    player.enterTown(roleAt(5));
    // Held after the town has been entered, so that the request made by opening the book is the
    // one that waits. Its answer arrives when he has already turned to another page, and must
    // leave him there.
    player.server.hold("2.8");
    openBook();
    player.drag({300, 200}, {700, 200});
    player.pass(1);
    EXPECT_TRUE(player.reads("落霞渡口"));
    player.server.release("2.8");
    player.pass(1);
    EXPECT_TRUE(player.reads("落霞渡口"));
}

TEST_F(Story, anotherPartCanBeOpenedWhileAPageTurns) {
    player.enterTown(roleAt(9));
    openBook();
    player.drag({300, 200}, {700, 200});
    player.pass(1);
    player.tap("replayBtn");
    readUntil([&] { return player.sees("Panel_up"); });
    // Done by hand and not with closeResult(), whose three seconds at the end would let the page
    // finish turning before Button_A is tapped.
    player.pass(2);
    player.tap("Panel_up");
    player.pass(0.2);
    player.tap("Button_A");
    player.pass(1);
    EXPECT_TRUE(player.reads("一封酸溜溜的信"));
}

// Quick taps, without a pause.
TEST_F(Story, whoReadsQuicklyIsHeardBehindWhatIsToldOnBlack) {
    player.enterTown();
    playStory(201, {});
    // Eight taps, a quarter of a second apart, take two seconds in all. The line expected below
    // must be on the screen by then and not have been tapped away.
    for (int taps = 0; taps < 8; taps++) {
        player.tap(Vec2{540, 430});
        player.pass(0.25);
    }
    EXPECT_TRUE(player.reads("这包子真香。"));
}

// A heart is won where the story says so, once, and never holds the story up.
TEST_F(Story, heartsAreWonOnTheWay) {
    enterChapter(roleAt(3));
    // She may have nothing to say about it.
    TableMetaHelper::getData(DIC_DUIBAI)["3014"].set("intimates", "10011,10");
    player.server.push("10.101", Record{{"beautyKey", 3}, {"level", 2}, {"intimate", 30}, {"change", 5}});
    player.pass(1);
    EXPECT_FALSE(player.sees("intyLeft")) << "nobody asked";
    readUntil([&] { return player.sees("intyLeft"); });
    auto& stage = dynamic_cast<StoryStage&>(*player.look("bg").getChildren().back());
    // The reference is kept over the following waits, so she has to stay the same node while she
    // leaves her place and comes back to it.
    const Node& she = *stage.getRole(10011);
    // She is moved below her place as long as the panel of hearts shows her; a height of 0 is
    // where she stands otherwise.
    EXPECT_LT(she.getPosition().y, 0) << "she is there twice";
    player.pass(2.5);
    EXPECT_EQ(player.read("intyLeft"), "初遇");
    EXPECT_EQ(player.read("intyNumLabel"), "10/20");
    EXPECT_FALSE(player.sees("note"));
    player.passUntil("she is back", [&] { return she.getPosition().y == 0; });
    readUntil([&] { return player.sees("Panel_up"); });
    EXPECT_EQ(player.server.received("10.4").size(), 1u);
}

// She was glad, and the line was dead. It counts all the same, and once.
TEST_F(Story, aHeartWonOnADeadLineCounts) {
    enterChapter(roleAt(3));
    // Reads the server's number and not the program's, since the question is whether the heart has
    // counted there.
    const auto nearness = [this] {
        return player.server.role().own("10.0")["beautys"].find("beautyKey", 3)["intimate"].number();
    };
    const double before = nearness();
    player.server.loseLines();
    readUntil([&] { return player.sees("Panel_up"); });
    player.pass(3);
    EXPECT_GT(nearness(), before);
    const double after = nearness();
    // Asks for the story once more, which gives a request that was kept back the occasion to go
    // out a second time. The number must not rise again.
    progress().reqStoryInfo();
    player.pass(1);
    EXPECT_EQ(nearness(), after);
    EXPECT_EQ(player.server.role()["storyIndex"], 4);
}

// The one check is the one inside readUntil: the result has to come although the heart was
// refused.
TEST_F(Story, aHeartThatNobodyAnswersHoldsNothingUp) {
    player.server.refuse("10.4", 2);
    enterChapter(roleAt(3));
    readUntil([&] { return player.sees("Panel_up"); });
}

// The server knows that line already. She is glad all the same, and nothing has failed.
TEST_F(Story, aHeartThatWasWonBeforeIsNoFault) {
    player.server.refuse("10.4", 110001);
    enterChapter(roleAt(3));
    bool hasFailed = false;
    readUntil([&] {
        // Looked at on each round and remembered, because a message may have gone again by the
        // time the panel shows.
        hasFailed |= player.reads("操作失败");
        return player.sees("intyLeft");
    });
    EXPECT_FALSE(hasFailed);
    readUntil([&] { return player.sees("Panel_up"); });
}

// A line as others may write it, with anything that a line can bring. It may lead on to the next group.
static Value anyLine(std::mt19937& random, int id, int group) {
    // A value that is listed more than once is drawn more often: of {none, none, 0, 1}, half the
    // draws are none. The plain remainder of mt19937 gives the same lines for the same seed on any
    // platform, which the library's distributions would not promise.
    const auto pick = [&](std::initializer_list<Value> from) { return from.begin()[random() % from.size()]; };
    // Ways lead to the following group and never back, so no story can run in a circle. From the
    // last group they lead to one that has no lines, and the story must end there too.
    const Value none{}, next = group + 1;
    const std::vector<std::pair<Value, Value>> events = {
        {none, none}, {none, none}, {0, "10010,看招"}, {1, "1,car"},
        {2, "car"},   {3, "car"},   {4, "10011"},      {101, "10011,call_yezhiqiu"}};
    // Event and parameter are drawn as a pair, because the form of the parameter depends on the
    // event.
    const auto& [event, about] = events[random() % events.size()];
    return Record{{"id", id},
                  {"group", group},
                  {"seq", id},
                  {"content", pick({"风大，先进屋再说。", "风大，先进屋再说。", none})},
                  {"winType", pick({none, 1, 1, 2, 3, 4, 5})},
                  {"roleId", pick({none, 0, 10001, 10010, 10011})},
                  {"rolePos", pick({0, 1, 2})},
                  {"scene", pick({101, 101, 102, 103})},
                  {"roleBig", pick({none, none, 0, 1})},
                  {"shake", pick({none, none, 0, 1, 11})},
                  {"roleRemoved", pick({none, none, 10001, "10010,10011"})},
                  {"roleAdd", pick({none, none, "10001,0", "10010,2,1", "10011,1,2#10010,2,3", "10001,2,4"})},
                  {"intimates", pick({none, "10011,10,好", "10010,5,好", "10001,5,谁", ""})},
                  {"stepTo", pick({none, none, "左," + next.text() + ",1#右," + next.text() + ",1"})},
                  {"sign", pick({none, none, none, 2, next})},
                  {"event", event},
                  {"eventParam", about}};
}

// Hearts may come late, too late, or never.
TEST_F(Story, everyStoryEndsWhateverItsLinesBring) {
    constexpr int STORIES = 100, GROUPS = 3, LINES = 3;
    player.enterTown(roleAt(3));
    std::mt19937 random(1);
    Value table = TableMetaHelper::getData(DIC_DUIBAI);
    for (int story = 0, id = 100000; story < STORIES && !HasFailure(); story++) {
        // Groups begin 100 apart: story 0 has 90001 to 90003, story 1 begins at 90101. The step
        // beyond the last group, 90004, thus can't run into the next story.
        const int first = 90001 + 100 * story;
        std::string told;
        for (int i = 0; i < GROUPS * LINES; i++) {
            // Three lines to a group: i from 0 to 2 falls into the first, 3 to 5 into the second.
            // The ids run on through all stories, so no line replaces another.
            const Value line = anyLine(random, ++id, first + i / LINES);
            table.set(std::to_string(id), line);
            // Collected for the trace, so that a failure prints the very lines that caused it.
            told += writeJson(line) + "\n";
        }
        SCOPED_TRACE(told);
        // Answers take 0, 0, 1.5 or 4 seconds in turn, so that hearts arrive in time, late, or
        // when the story has moved on.
        player.server.slowDown([late = std::array{0., 0., 1.5, 4.}[story % 4]] { return late; });
        if (story == STORIES * 3 / 4) player.server.refuse("10.4", 2);
        progress().autoPlay = story % 3 == 0;
        bool hasEnded = false;
        playStory(first, [&] { hasEnded = true; });
        for (int taps = 0; taps < 300 && !hasEnded; taps++) {
            for (const char* button : {"leftBtn", "rightBtn", "btnExit"})
                if (player.sees(button)) player.tap(button);
            player.tap(Vec2{540, 430});
            // Every seventh wait lasts a second and the others 0.4, so the taps don't keep one
            // rhythm. Together the 300 taps allow about 146 seconds.
            player.pass(taps % 7 ? 0.4 : 1);
        }
        EXPECT_TRUE(hasEnded);
    }
    // Whom the lines name besides isn't anybody's companion.
    for (const auto& heart : player.server.received("10.4"))
        EXPECT_TRUE(heart.fields["beautyKey"] == 2 || heart.fields["beautyKey"] == 3);
}

TEST_F(Story, theEyeComesNearBeforeThePlaceTrembles) {
    player.enterTown();
    playStory(OPENING_STORY, [] {});
    // A stage of the test's own, set up beside the running story, so that the shake and the
    // approach can be started at the same moment.
    auto* stage = player.look("rootPanel").add<StoryStage>(Size{1080, 720});
    stage->showScene(103);
    ShowGirl& speaker = stage->addRole(10001, PLACE_LEFT);
    stage->playShake(0);
    stage->scaleRoleBig(StoryLine(Record{{"roleId", 10001}}), [] {});
    player.pass(0.6);
    const Node& picture = *stage->getChildren()[0]->getChildren()[0];
    const Vec2 shaken = picture.getPosition();
    player.pass(0.1);
    // The picture must still be moving between 0.6 and 0.7 seconds, although the shake was asked
    // for first: it has to wait for the approach.
    EXPECT_GT((picture.getPosition() - shaken).length(), 0);

    // Moods stand on the side that the line names, wherever the speaker came in.
    for (int place : {PLACE_LEFT, PLACE_RIGHT}) {
        // The speaker came in on the left and stays there, so in the second round the side can
        // come from the argument alone. The mood just shown is her newest child.
        speaker.showMood(4, place);
        EXPECT_EQ(speaker.getChildren().back()->getPosition().x > 0, place == PLACE_LEFT);
    }
}

TEST_F(Story, theBarOfHeartsRunsThroughEveryLevel) {
    player.start();
    // Level and hearts are those after the gain, and the hearts count from the very beginning.
    // With 35 after a gain of 10, he had 25: levels 1 and 2 take 10 and 20, so the bar runs from
    // 15 to 20 in level 2 and from 0 to 5 in level 3. Exactly 10 still belongs to level 1 as a
    // full bar, and at 9000 the bar stays full and doesn't move.
    struct Case {
        int level, intimate, change;
        std::string way;
    };
    for (const Case& one :
         {Case{1, 10, 10, "1: 0-10/10 "}, Case{2, 20, 5, "2: 5-10/20 "},
          Case{3, 35, 10, "2: 15-20/20 3: 0-5/120 "}, Case{3, 40, 35, "1: 5-10/10 2: 0-20/20 3: 0-10/120 "},
          Case{8, 9000, 10, "8: 900-900/900 "}}) {
        std::string way;
        for (const IntimacySegment& part : intimacySegments(one.level, one.intimate, one.change))
            way += std::to_string(part.level) + ": " + shortNumber(part.start) + "-" +
                   shortNumber(part.stop) + "/" + shortNumber(part.range) + " ";
        EXPECT_EQ(way, one.way);
    }
}

TEST_F(Story, picturesAreLoadedOnceAndTheLargestFirst) {
    player.start();
    const auto pictures = StoryPreLoader::gather(storyLines(201));
    // Ends the test if the count is wrong, because the next line reaches for the third picture.
    ASSERT_EQ(pictures.size(), 3u);
    EXPECT_GE(pictures[0].size, pictures[2].size);
}
