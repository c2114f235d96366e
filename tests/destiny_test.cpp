/*
 * Plays the destiny map from the player's side: lighting stars, turning pages, and the entrance in
 * the story book. The fixture enters a town with a given number of lit stars and stones and opens
 * the room; the tests then tap, and compare the buttons and texts with the models behind them.
 * Lighting is a request to the server, whose answer decides the new count, so some tests replace
 * or refuse that answer before they tap.
 */
#include "engine/base/log.h"
#include "engine/motion/frame_animation.h"
#include "game/account/model_user.h"
#include "game/destiny/destiny_map.h"
#include "game/destiny/model_destiny.h"
#include "game/items/model_prop.h"
#include "game/partners/model_role.h"
#include "game/session/def_modules.h"
#include "game/start/app.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {

constexpr int STONE = 7106;

class DestinyMap : public testing::Test {
protected:
    // The number lit belongs to the data the player enters with, while the stones are given
    // afterwards by the server, which is why 0 stones means that nothing is sent. The waits let
    // them arrive before the room opens, and the room settle before the first look.
    void enter(int lit, int stones) {
        player.enterTown(Record{{"guideString", "99:1"},
                                {"needGuide", 0},
                                {"storyIndex", 12},
                                {"skyfateIndex", lit},
                                {"11.0", Record{{"size", 200}, {"objects", List()}}}});
        if (stones) player.server.give("2:7106:" + std::to_string(stones));
        player.pass(0.5);
        app().rooms.find(MODULE_DESTINY)->open();
        player.pass(1.5);
    }
    int lit() { return model<ModelDestiny>().getSkyfateIndex(); }
    // The button has to be on the page; where it may be missing, ask sees() first.
    bool canLight() { return dynamic_cast<Widget&>(player.look("btnLight")).isTouchEnabled(); }
    void light() {
        player.tap("btnLight");
        player.pass(1);
    }

    Player player;
};

} // namespace

// Three stones, and the first two stars cost one each: 3/1 at the start, and 1 left when the next
// page asks for 2.
TEST_F(DestinyMap, LightsUpStarByStar) {
    enter(4, 3);
    const int health = model<ModelRole>().listCharacters()[0]->hp;
    EXPECT_TRUE(player.reads("消耗命星石: 3/1"));
    light();
    EXPECT_EQ(lit(), 5);
    EXPECT_EQ(model<ModelRole>().listCharacters()[0]->hp, health + 36);
    EXPECT_TRUE(player.reads("+72"));
    EXPECT_TRUE(player.reads("谢沉舟的星墨石×40"));

    // The last star of a destiny brings something, and the next one stands on the next page.
    light();
    EXPECT_EQ(model<ModelProp>().getPropNum(5111), 40);
    player.pass(3);
    // Taps near the edge, away from the buttons, before the finished page is looked at.
    for (int i = 0; i < 2; i++) player.tap(Vec2{10, 500});
    player.pass(1);
    EXPECT_FALSE(canLight());
    player.tap("rightBtnLayer");
    player.pass(1);
    EXPECT_TRUE(player.reads("消耗命星石: 1/2"));
    EXPECT_FALSE(canLight());
    player.tap("btnMore");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("获得途径"));
    player.tap("btnClose");
    player.pass(0.5);
    // The second stone arrives while the map is open, and the button must wake up without the page
    // being turned or reopened.
    player.server.give("2:7106:1");
    player.pass(0.5);
    EXPECT_TRUE(canLight());
}

// Counts the frame animations in a whole tree, the given node included.
static int countEffects(const Node& node) {
    int count = dynamic_cast<const FrameAnimation*>(&node) != nullptr;
    for (auto& child : node.getChildren()) count += countEffects(*child);
    return count;
}

// As after an answer that was lost: the server counts two.
TEST_F(DestinyMap, RaysStandAroundTheNextStarAlone) {
    enter(0, 5);
    player.server.answer("2.18", Record{{"skyfateIndex", 2}});
    light();
    // One star was lit here, but the server's count wins over adding one to the old 0.
    EXPECT_EQ(lit(), 2);
    player.pass(3);
    EXPECT_EQ(countEffects(player.look("layRoles")), 1);
}

TEST_F(DestinyMap, MayShowNobody) {
    enter(0, 0);
    Destiny destiny = model<ModelDestiny>().getCatchDestinyList().front();
    // Only this copy loses its picture; the page is built from it directly, without the map.
    destiny.avatar = "";
    takeLog();
    const DestinyMainCell page(destiny);
    EXPECT_EQ(takeLog(), "destiny 1 has no picture\n");
}

TEST_F(DestinyMap, TheButtonComesBackWhenNothingWasLit) {
    enter(0, 5);
    player.server.refuse("2.18", FAILED);
    light();
    EXPECT_EQ(lit(), 0);
    EXPECT_TRUE(canLight());
    // The stones may only go when the server has agreed, so all five are still there.
    EXPECT_EQ(model<ModelProp>().getPropNum(STONE), 5);
}

// A page is turned by a quarter of its width, and none leaves the map.
TEST_F(DestinyMap, AlwaysRestsOnAPage) {
    enter(0, 1);
    // The single stone pays for a star on the first page but not on the second, so canLight()
    // tells which page is showing. Drags of 100 and 200 fall short of the quarter and one of 400
    // exceeds it: the first two rows stay on page one, the third turns, the fourth stays, the last
    // turns back.
    const struct {
        float from, to;
        bool isFirst;
    } drags[] = {{600, 900, true}, {600, 400, true}, {900, 500, false}, {500, 600, false}, {500, 900, true}};
    for (auto& [from, to, isFirst] : drags) {
        player.drag({from, 610}, {to, 610});
        player.pass(0.6);
        EXPECT_EQ(canLight(), isFirst) << from << " to " << to;
        EXPECT_EQ(player.sees("leftBtnLayer"), !isFirst);
    }
}

TEST_F(DestinyMap, EndsWithTheLastStar) {
    // With 100 stones in hand, the missing red point can only be due to there being no star left.
    enter(71, 100);
    EXPECT_TRUE(player.reads("星辰已全部点亮！"));
    EXPECT_FALSE(player.sees("btnLight"));
    EXPECT_FALSE(player.sees("rightBtnLayer"));
    EXPECT_FALSE(model<ModelDestiny>().isPromptRedPoint());
}

// The book shows what opens the map, and leads there from then on.
TEST(DestinyEntrance, OpensWithTheStory) {
    // Each chapter gets a player of its own, made anew. The stone gives the open map something to
    // show a red point for; in chapter 2 the same stone must show none, and tapping the entry must
    // lead nowhere.
    for (int chapter : {2, 12}) {
        Player player;
        player.enterTown(
            Record{{"guideString", "99:1"}, {"needGuide", 0}, {"storyIndex", chapter}, {"storyStatus", 1}});
        player.server.give("2:7106:1");
        player.tap("btnStory");
        player.pass(1);
        const bool isOpen = chapter == 12;
        EXPECT_EQ(player.reads("剧情达到第6节开放"), !isOpen);
        EXPECT_EQ(player.sees("red"), isOpen);
        player.tap("btnTianming");
        player.pass(1);
        EXPECT_EQ(player.sees("btnLight"), isOpen);
    }
}
