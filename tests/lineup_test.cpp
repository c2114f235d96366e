#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/lineup/jban_check.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

class Lineup : public testing::Test {
protected:
    Player player;
};

TEST_F(Lineup, PreviewShowsPartnersAndNpcTeams) {
    player.enterTown(Player::VETERAN);
    CompetitionRoomBattlePreView::show(
        Record{{"formations", List{"1:4:30:5", "9:2:28:0", "5:2", "0:3:1:1",
                                   Record{{"position", 5}, {"fatherId", 7}, {"level", 3}, {"quality", 2}}}}});
    player.pass(1);
    EXPECT_TRUE(player.reads("Lv30"));
    player.tap(Vec2{540, 360});
    player.pass(1);
    EXPECT_TRUE(player.reads("Lv28"));
    player.tap(Vec2{60, 360});
    player.pass(1);
    EXPECT_FALSE(player.reads("Lv28"));
    CompetitionRoomBattlePreView::showTeam(1);
    player.pass(1);
}
