/*
 * Opens the boards from the town and checks what the player reads there, above all when the client
 * asks the server for a board and when it uses the one it has. Each test enters, changes tabs and
 * counts the requests for service 19.1, while the server refuses, holds back or releases its
 * answers. A board is looked up both on the screen and in ModelRank, which keeps the rows behind
 * it. The last test follows a tap on a name to that player's line-up.
 */
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/rankings/model_rank.h"
#include "game/stage/views_manager.h"
#include "tests/support/other_player.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {
class Rankings : public testing::Test {
protected:
    // The default role has level 25, which several tests rely on for the text and for the order of
    // the rows. The pass covers both the opening of the window and the first board's answer.
    void enter(const Value& role = Record{{"level", 25}, {"guideString", "99:1"}, {"needGuide", 0}}) {
        player.enterTown(role);
        player.tap("btnRank");
        player.pass(1.5);
    }
    // The tabs are named by the number of their board, so the constants of ModelRank can be used
    // here.
    void choose(int board) {
        player.tap("lay_tab_" + std::to_string(board));
        player.pass(0.5);
    }
    size_t asked() const { return player.server.received("19.1").size(); }

    Player player;
};
} // namespace

TEST_F(Rankings, ThePlayerFindsHimselfOnTheBoards) {
    enter();
    const auto& levels = *model<ModelRank>().getDataByIndex(ModelRank::Level);
    // Sorted downwards with equal values allowed, since several players may have the same level.
    EXPECT_TRUE(std::ranges::is_sorted(levels, std::greater(), &RankRow::current));
    const RankRow* own = model<ModelRank>().getMySelfRank(ModelRank::Level);
    ASSERT_TRUE(own);
    EXPECT_EQ(player.read("labMyRank"), "我的排名：" + std::to_string(own->rankIndex));
    EXPECT_EQ(player.read("labRankValue"), "等级：Lv.25");
    EXPECT_TRUE(player.reads("等级 Lv.68"));

    choose(ModelRank::Family);
    EXPECT_EQ(player.read("labRankValue"), "关卡：0关-0轮");
    // Each board writes the player's value in its own way, and where he isn't listed the value
    // stays empty.
    choose(ModelRank::Arena);
    EXPECT_EQ(player.read("labMyRank"), "我的排名：未上榜");
    EXPECT_EQ(player.read("labRankValue"), "");

    // Neighbours differ by little.
    const Record strong{{"rankIndex", 1}, {"roleKey", 7},       {"roleName", "林晚"},
                        {"avatar", 1},    {"current", 1234567}, {"future", 0}};
    // Has to be set before the tab is chosen for the first time, as that is when the board is
    // asked for. The value must be shown in full and not shortened, or close neighbours would look
    // alike.
    player.server.answer("19.1", Record{{"ranks", List{strong}}});
    choose(ModelRank::Combat);
    EXPECT_TRUE(player.reads("1234567"));
}

TEST_F(Rankings, TheBoardsAreFoundByNumberToo) {
    player.enterTown();
    raise(Event::MODULE_GOTO, Record{{"moduleId", MODULE_VIP}});
    player.pass(1.5);
    EXPECT_EQ(player.read("labRankValue"), "等级：Lv." + std::to_string(model<ModelUser>().getLevel()));
}

TEST_F(Rankings, TheFirstHundredOfTheArenaStandOnItsBoard) {
    // The record for "12.0" puts him at place 88 in the arena, inside the hundred that the board
    // holds.
    enter(Record{
        {"level", 35},
        {"guideString", "99:1"},
        {"needGuide", 0},
        {"12.0", Record{{"location", 88}, {"history", 88}, {"lastBuyFights", 0}, {"matchs", List()}}}});
    choose(ModelRank::Arena);
    EXPECT_EQ(player.read("labMyRank"), "我的排名：88");
    EXPECT_EQ(player.read("labRankValue"), "");
    const auto& rows = *model<ModelRank>().getDataByIndex(ModelRank::Arena);
    EXPECT_EQ(rows.size(), 100u);
    // Places count from 1 and rows from 0, so place 88 is row 87.
    EXPECT_EQ(rows[87].roleKey, model<ModelUser>().getId());
    EXPECT_TRUE(player.reads(model<ModelUser>().getName())) << "he sees himself at once";
    for (const RankRow& row : rows)
        EXPECT_FALSE(TableMetaHelper::getRow(DIC_HEAD_ICON, row.avatar).isNothing()) << row.roleName;
}

TEST_F(Rankings, ABoardIsAskedForOnceUntilItIsMadeAnew) {
    enter();
    choose(2);
    choose(1);
    // Entering asks for one board and tab 2 for another; going back to tab 1 costs nothing. After
    // 61 seconds tab 2 brings the third request.
    EXPECT_EQ(asked(), 2u);
    player.pass(61);
    choose(2);
    EXPECT_EQ(asked(), 3u);

    // Whoever is refused sees no board, and may ask again.
    player.server.refuse("19.1", 3);
    // This refused request is the fourth. Tab 2 is still at hand, and only the return to tab 5
    // makes the fifth: a refusal isn't kept as if it were an empty board.
    choose(5);
    EXPECT_TRUE(player.reads("榜单还没有送到"));
    choose(2);
    EXPECT_FALSE(player.reads("榜单还没有送到"));
    choose(5);
    EXPECT_EQ(asked(), 5u);
}

TEST_F(Rankings, AnOldBoardStaysUntilThereIsANewerOne) {
    enter();
    // Hits the renewal and not the first request, so there is an old board to keep. That makes two
    // requests within the 100 seconds, and opening the window again makes the third.
    player.server.refuse("19.1", 3);
    player.pass(100);
    EXPECT_FALSE(player.reads("榜单还没有送到"));
    EXPECT_EQ(asked(), 2u) << "a refusal isn't asked again by itself";
    player.tap("btnClose");
    player.pass(1);
    player.tap("btnRank");
    player.pass(1);
    EXPECT_EQ(asked(), 3u) << "and whoever comes back asks once";
}

TEST_F(Rankings, ALateBoardComesByItself) {
    enter();
    player.server.hold("19.1");
    choose(2);
    player.pass(10);
    EXPECT_TRUE(player.reads("榜单还没有送到"));
    player.server.release("19.1");
    player.pass(1);
    EXPECT_FALSE(player.reads("榜单还没有送到"));
    EXPECT_TRUE(player.read("labRankValue").starts_with("战斗力："));
}

TEST_F(Rankings, ABoardWhoseAnswerWasLostIsAskedForAgain) {
    enter();
    player.server.hold("19.1");
    choose(2);
    player.pass(60);
    // Entering made one request and tab 2 another, so a third means that the client has repeated
    // the one left unanswered.
    EXPECT_GE(asked(), 3u);
    player.server.release("19.1");
    player.pass(1);
    EXPECT_FALSE(player.reads("榜单还没有送到"));
    // Once the board is there, the repeating has to stop. Forty quiet seconds show that it does.
    const size_t before = asked();
    player.pass(40);
    EXPECT_EQ(asked(), before);
}

TEST_F(Rankings, ThePlayersOfThisMachineMeet) {
    // He joins the same server before the boards are asked for. With level 26 against 25 he must
    // stand above the player, that is at a smaller rank.
    OtherPlayer other(player.server, "阿月", Record{{"level", 26}});
    enter();
    const auto& levels = *model<ModelRank>().getDataByIndex(ModelRank::Level);
    const auto above = std::ranges::find(levels, "阿月", &RankRow::roleName);
    ASSERT_NE(above, levels.end());
    EXPECT_LT(above->rankIndex, model<ModelRank>().getMySelfRank(ModelRank::Level)->rankIndex);
}

TEST_F(Rankings, AnAnswerForATabThatWasLeftChangesNothing) {
    enter();
    player.server.hold("19.1");
    choose(2);
    // Tab 1 is shown again while the answer for tab 2 is still held back. When it arrives it must
    // not write its value over that of tab 1.
    choose(1);
    const std::string own = player.read("labRankValue");
    player.server.release("19.1");
    player.pass(0.5);
    EXPECT_EQ(player.read("labRankValue"), own);
}

TEST_F(Rankings, SomebodysLineUpIsLookedUpOnce) {
    enter();
    // The one who stands right above him.
    const std::string next = std::prev(model<ModelRank>().getMySelfRank(ModelRank::Level))->roleName;
    player.server.hold("2.19");
    player.tap(next);
    player.tap(next);
    // The second tap falls into the time in which the first is still waiting, and sends nothing.
    EXPECT_EQ(player.server.received("2.19").size(), 1u);
    player.pass(4);
    // Another tap after four seconds must not leave a second window behind: one tap outside closes
    // everything that the answers opened.
    player.tap(next);
    player.server.release("2.19");
    player.pass(1);
    EXPECT_TRUE(viewsManager().isOpen("game.views.competition.CompetitionRoomBattlePreView"));
    player.tap(Vec2{20, 400});
    player.pass(1);
    EXPECT_FALSE(viewsManager().isOpen("game.views.competition.CompetitionRoomBattlePreView"));
    player.server.refuse("2.19", 3);
    player.tap(next);
    player.pass(0.5);
    EXPECT_FALSE(viewsManager().isOpen("game.views.competition.CompetitionRoomBattlePreView"));
    EXPECT_TRUE(player.reads("获取数据失败,请重试"));
}
