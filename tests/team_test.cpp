/*
 * Opens the team's window from the town and checks that it follows the server: level, skill
 * points, experience and breakthrough on the card, and the choice of a face. The fixture leaves
 * the window open, so the tests start inside it. Server answers are replaced or held where a test
 * needs fixed faces or a request still under way.
 */
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/session/def_resource.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
class TeamTest : public testing::Test {
protected:
    TeamTest() {
        player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 26}});
        player.tap("layerHead");
        player.pass(1);
    }
    Player player;
};
} // namespace

TEST_F(TeamTest, TheCardFollowsWhatChanges) {
    EXPECT_EQ(player.read("labelLevel"), "26");
    EXPECT_EQ(player.read("labelNum"), "1/24");
    EXPECT_TRUE(player.reads("尚未突破"));
    EXPECT_EQ(player.read("labelSkill"), "10/10");
    EXPECT_EQ(player.read("labelSkillRecoverOne"), "00:00:00");

    player.server.role().change(RESOURCE_SKILL_POINT, -3);
    player.pass(0.5);
    EXPECT_EQ(player.read("labelSkill"), "7/10");
    EXPECT_NE(player.read("labelSkillRecoverAll"), "00:00:00");
    player.server.role().partnerChanged(player.server.role().own("2.4")["partners"][0]["id"],
                                        Record{{"realm", 21}});
    player.server.role().gainExperience(10);
    player.pass(1);
    EXPECT_EQ(player.read("labelExp").substr(0, 3), "10/");
    EXPECT_FALSE(player.reads("尚未突破"));
}

TEST_F(TeamTest, AFaceMayTakeThreeBillions) {
    const auto faceFor = [](int key, const char* progress) {
        return Record{{"baseKey", key}, {"conditions", List{progress}}};
    };
    // Both amounts exceed 2147483647, the most that a signed 32-bit number holds. Cut to that they
    // would be equal and the label would read 2/2, but 2.5 of 3 billions is not enough.
    player.server.answer("2.15", Record{{"avatarDetails", List{faceFor(4, "3000000000:3000000000"),
                                                               faceFor(5, "2500000000:3000000000")}}});
    player.tap("btnChange");
    player.pass(1);
    EXPECT_EQ(player.read("labelCurrent"), "1/2");
}

TEST_F(TeamTest, AFaceIsChosen) {
    player.tap("btnChange");
    player.pass(1);
    EXPECT_EQ(player.read("labelCurrent"), "2/17");
    EXPECT_FALSE(player.sees("btnUse"));
    auto choose = [&](int number) {
        // Faces are numbered from 1 here and from 0 in the list. The point 50, 50 inside the cell
        // is turned into a place on the screen for the tap.
        Node& cell = *dynamic_cast<ListView&>(player.look("layerScroll")).getItem(number - 1);
        player.tap(cell.toScreen()({50, 50}));
        player.pass(0.5);
    };
    choose(4);
    EXPECT_EQ(player.read("labelReached"), "(0/100)");
    player.tap("btnUse");
    EXPECT_TRUE(player.reads("该头像未解锁!"));
    EXPECT_TRUE(player.server.received("2.16").empty());

    choose(5);
    EXPECT_EQ(player.read("labelReached"), "(25/25)");
    // With the answer held, two taps must leave one request. Once it is released the button goes,
    // and client and server name the same face.
    player.server.hold("2.16");
    player.tap("btnUse");
    player.tap("btnUse");
    EXPECT_EQ(player.server.received("2.16").size(), 1u);
    player.server.release("2.16");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("btnUse"));
    EXPECT_EQ(model<ModelUser>().getAvatar(), 5);
    EXPECT_EQ(player.server.role()["avatar"], 5);
}
