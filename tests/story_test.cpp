#include "game/story/play_story.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// Reads on until something has come about, choosing the first way wherever there is a choice.
static void readUntil(Player& player, const std::function<bool()>& happened) {
    for (int taps = 0; taps < 400 && !happened(); taps++) {
        player.tap(Vec2{540, 430});
        player.pass(0.3);
    }
    EXPECT_TRUE(happened());
}

TEST(Story, theOpeningLeadsToWhatFollows) {
    Player player;
    player.enterTown();
    int ended = 0;
    playStory(OPENING_STORY, [&] { ended++; });
    player.pass(3);
    EXPECT_TRUE(player.reads("云起大陆，青崖山。师父下山打酒的第三年。"));
    EXPECT_FALSE(player.sees("Button_Skip"));
    readUntil(player, [&] { return ended > 0; });
    player.pass(1);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(player.sees("Panel_Bottom"));
    EXPECT_TRUE(player.server.received("2.9").empty());
}
