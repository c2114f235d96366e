/*
 * Plays the window for drawing cards as a player would: taps its buttons, lets time pass and reads
 * what is on the screen, while the test decides what the server answers. Service 15.0 tells the
 * counts and the wait for the free draw when the window opens, and 15.1 carries a draw and its
 * cards. An answer has to be prepared before the tap that asks for it. From the doors a draw leads
 * to the revealed cards; btnBack returns from there to the doors, and from the doors it closes the
 * window. During a reveal that button is locked, which is how the tests see when one ends.
 */
#include "engine/widgets/digits.h"
#include "game/draws/model_pop_card.h"
#include "game/draws/pop_cards_view.h"
#include "game/partners/model_role.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
class Draws : public testing::Test {
protected:
    void enter() {
        player.enterTown();
        player.tap("build_6");
        player.pass(1);
    }
    // The server's next draws bring these cards, some of them of partners whom the player has.
    void bring(const Value& cards, const Value& converts = List()) {
        player.server.answer("15.1", Record{{"supers", 3},
                                            {"generals", 14},
                                            {"coolTime", 100},
                                            {"selectCards", cards},
                                            {"converts", converts}});
    }
    // The cast is to a reference, so a button that isn't a widget throws instead of passing for a
    // locked one.
    bool canGoBack() { return dynamic_cast<Widget&>(player.look("btnBack")).isTouchEnabled(); }
    std::string digits(const char* name) { return dynamic_cast<Digits&>(player.look(name)).getNumber(); }
    // Seconds until the player can go on.
    double waitForButtons() {
        double waited = 0;
        for (; !canGoBack() && waited < 30; waited += 0.1) player.pass(0.1);
        return waited;
    }
    static bool isOpen() { return viewsManager().isOpen(PopCardsView::moduleName); }

    Player player;
};
} // namespace

TEST_F(Draws, ANewPlayerFindsHisFirstPartner) {
    enter();
    EXPECT_EQ(player.read("oneNMoneyLabel"), "x1(剩2个)");
    EXPECT_TRUE(player.sees("freeImg"));
    EXPECT_EQ(model<ModelRole>().getCharacterByBaseId(201), nullptr);

    player.tap("btnOnePig");
    player.pass(1);
    EXPECT_EQ(player.read("tipsNameLabel"), "祝红绫");
    // The name is there before the reveal has ended, and until then nobody gets out.
    EXPECT_FALSE(canGoBack());
    player.pass(2);
    EXPECT_TRUE(player.reads("祝红绫"));
    EXPECT_TRUE(player.reads("再寻"));
    EXPECT_EQ(player.read("moreLabel"), "300");
    EXPECT_NE(model<ModelRole>().getCharacterByBaseId(201), nullptr);

    // Three hundred diamonds are more than he has.
    player.tap("btnMore");
    EXPECT_TRUE(player.reads("钻石不足"));
    // The draw is refused on the player's side: the server has still seen only the first one.
    EXPECT_EQ(player.server.received("15.1").size(), 1u);

    player.tap("btnBack");
    player.pass(1);
    EXPECT_FALSE(player.sees("btnMore"));
    // One draw has been counted, so 10 - 1 are left.
    EXPECT_EQ(digits("digitsSuper"), "9");
    EXPECT_FALSE(player.sees("freeImg"));
    EXPECT_TRUE(player.read("cdLabel").ends_with(" 后免费"));
    player.tap("btnBack");
    player.pass(1);
    EXPECT_FALSE(isOpen());
}

// What the doors say of what the server counts.
TEST_F(Draws, TheDoorsTellWhatIsSure) {
    player.enterTown();
    // The doors count down to each tenth draw: 79 leaves 10 - 9 = 1, and 80 starts again at 10,
    // never showing 0. The waits of 3690 and 172830 seconds are 1:01:30 and 48:00:30; the spare 30
    // seconds keep the minutes steady while the window opens, and hours go on past 24.
    const struct {
        int supers, generals, coolTime;
        const char *superLeft, *normalLeft, *free;
        int words;
    } cases[] = {{0, 25, 3690, "10", "5", "01:01:", 2},
                 {79, 30, 172830, "1", "10", "48:00:", 1},
                 {80, 0, 9, "10", "10", "00:00:", 2},
                 {95, 0, 9, "5", "10", "00:00:", 1},
                 {100, 9, 9, "10", "1", "00:00:", 2}};
    for (auto& [supers, generals, coolTime, superLeft, normalLeft, free, words] : cases) {
        SCOPED_TRACE(supers);
        player.server.answer("15.0",
                             Record{{"supers", supers}, {"generals", generals}, {"coolTime", coolTime}});
        player.tap("build_6");
        player.pass(0.1);
        EXPECT_EQ(digits("digitsSuper"), superLeft);
        EXPECT_EQ(digits("digitsNormal"), normalLeft);
        EXPECT_TRUE(player.read("cdLabel").starts_with(free));
        EXPECT_EQ(model<ModelPopCard>().getWordType(), words);
        if (coolTime == 9) {
            // Only the server knows: the clock may have been told late, and who draws too early pays.
            player.pass(12);
            EXPECT_FALSE(player.sees("freeImg"));
            player.server.answer("15.0", Record{{"coolTime", 0}});
            // Nothing is tapped, so the window has to ask the server again by itself.
            player.passUntil("the free draw", [&] { return player.sees("freeImg"); });
        }
        player.tap("btnBack");
        player.pass(0.5);
    }
}

// Whatever comes, the last card ends the reveal.
TEST_F(Draws, TheLastCardGivesTheButtonsBack) {
    enter();
    // The seconds run from the tap until the way back is open. A partner who is turned into shards
    // takes longer than a plain card, 2.3 against 1.4, and a draw without cards must not lock
    // anything.
    const struct {
        const char* button;
        Value cards, converts;
        double seconds;
    } cases[] = {{"btnNOne", List{5101}, List(), 1.4},
                 {"btnNOne", List{201}, List{0}, 2.3},
                 {"btnNTen", List{5101, 5102, 2, 5103, 5104, 5105, 3, 5106, 5107, 5108}, List(), 7.1},
                 {"btnNTen", List{5101, 5102, 2}, List(), 2.9},
                 {"btnNTen", List(), List(), 0}};
    for (auto& [button, cards, converts, seconds] : cases) {
        SCOPED_TRACE(cards.size());
        bring(cards, converts);
        player.tap(button);
        // The tolerance covers the steps of 0.1 in which the wait is measured.
        EXPECT_NEAR(waitForButtons(), seconds, 0.25);
        if (!converts.empty()) {
            EXPECT_TRUE(player.reads("已有伙伴，自动转换成15个星墨石"));
            EXPECT_TRUE(player.reads("祝红绫(星墨石)"));
            EXPECT_TRUE(player.reads("x15"));
        }
        // Back to the doors, where the next case finds its button.
        player.tap("btnBack");
        player.pass(0.5);
    }
}

// What the server doesn't say stays as it was, and cards that aren't there are nobody's shards.
TEST_F(Draws, AnAnswerMaySayLittle) {
    // Prepared before entering, since the window asks for the counts as it opens.
    player.server.answer("15.0", Record{{"supers", 7}, {"generals", 4}, {"coolTime", 5000}});
    enter();
    player.server.answer("15.1",
                         Record{{"generals", 5}, {"selectCards", List{5101}}, {"converts", List{-1, 1}}});
    player.tap("btnNOne");
    waitForButtons();
    EXPECT_FALSE(model<ModelPopCard>().selectCards.at(0).isConverted);
    player.tap("btnBack");
    player.pass(0.5);
    // The answer left out the supers, so 10 - 7 = 3 still stands, while the generals went from 4
    // to 5. The wait wasn't named either, so the draw hasn't become free.
    EXPECT_EQ(digits("digitsSuper"), "3");
    EXPECT_EQ(digits("digitsNormal"), "5");
    EXPECT_FALSE(player.sees("freeImg"));
}

// The message doesn't lie across whoever comes next.
TEST_F(Draws, ShardsAreToldWhenEverybodyHasStoodThere) {
    enter();
    // Two of the three are converted. The message comes once with the sum, 45, and only after the
    // third card has had its turn.
    bring(List{201, 102, 5101}, List{0, 1});
    player.tap("btnNTen");
    player.pass(3.5);
    EXPECT_FALSE(player.reads("已有伙伴，自动转换成15个星墨石"));
    player.pass(0.8);
    EXPECT_TRUE(player.reads("已有伙伴，自动转换成45个星墨石"));
}

TEST_F(Draws, AnotherDrawDoesWithoutTheDoor) {
    enter();
    bring(List{5101});
    player.tap("btnNOne");
    player.pass(2);
    player.tap("btnMore");
    // Less than the 1.4 seconds that the same single card takes when drawn from the doors.
    EXPECT_NEAR(waitForButtons(), 0.8, 0.25);

    // Refused, nothing lies there, and the way back is open.
    player.server.refuse("15.1", 102);
    player.tap("btnMore");
    player.pass(0.5);
    // The card of the draw before must be gone too, or it would look like the result of the
    // refused one.
    EXPECT_FALSE(player.reads("小还丹"));
    player.tap("btnBack");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnNOne"));
}

TEST_F(Draws, AnUnansweredDrawGivesTheButtonsBack) {
    enter();
    player.server.hold("15.1");
    player.tap("btnNOne");
    player.pass(1);
    EXPECT_FALSE(canGoBack());
    // With the second already passed, the wait for an answer is given up after about 12 seconds.
    EXPECT_NEAR(waitForButtons(), 11, 1);
    // Only the draw was held and 15.0 answered as usual. The late answer leaves the doors
    // standing; in the next test both are held, and there the late draw is revealed.
    player.server.release("15.1");
    player.pass(2);
    EXPECT_TRUE(player.sees("btnNOne"));
    EXPECT_TRUE(canGoBack());
}

TEST_F(Draws, NobodyIsLockedInByADrawThatWasGivenUp) {
    enter();
    bring(List{5101});
    // Holds both services, so that not even the counts can be asked for again, and waits 13
    // seconds, past the point where the draw is given up.
    const auto lose = [this](const char* button) {
        for (const char* service : {"15.0", "15.1"}) player.server.hold(service);
        player.tap(button);
        player.pass(13);
        EXPECT_TRUE(canGoBack());
    };
    // It comes after all, and is revealed to its end.
    lose("btnNOne");
    for (const char* service : {"15.1", "15.0"}) player.server.release(service);
    player.pass(0.5);
    // The late answer starts a reveal, which locks the button anew and has to open it again by its
    // end.
    EXPECT_FALSE(canGoBack());
    EXPECT_LT(waitForButtons(), 5);
    EXPECT_TRUE(player.reads("小还丹"));

    // Whoever turns back to the doors can leave there, too.
    lose("btnMore");
    // Both services are still held, so neither step of the way out may wait for an answer.
    player.tap("btnBack");
    player.pass(1.5);
    player.tap("btnBack");
    player.pass(1);
    EXPECT_FALSE(isOpen());
}

TEST_F(Draws, TheWindowOpensOnlyForWhoAskedForIt) {
    player.server.refuse("15.0", 3);
    player.enterTown();
    player.tap("build_6");
    player.pass(1);
    player.server.answer("15.0", Record{{"coolTime", 0}});
    // The same data, asked for by something other than a tap. The tap that was refused must not be
    // remembered and open the window now.
    model<ModelPopCard>().reqCardData();
    player.pass(1);
    EXPECT_FALSE(isOpen());
    player.tap("build_6");
    player.pass(1);
    EXPECT_TRUE(isOpen());
}
