#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/guide/model_guide.h"
#include "game/guide/small_assistant.h"
#include "game/session/def_modules.h"
#include "game/story/model_story.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

class Guide : public testing::Test {
protected:
    void SetUp() override { player.startWith(installRooms()); }
    static ModelGuide& guide() { return model<ModelGuide>(); }
    // Comes back to the game with that record, when the story is at that chapter.
    void comeBack(const std::string& record, int chapter = 1) {
        model<ModelUser>().takeRole(Record{{"level", 1}, {"storyIndex", chapter}, {"storyStatus", 1}});
        guide().needGuide = true;
        guide().readRecord(record);
        guide().recoverGuide();
    }
    std::string due() const {
        const GuideStep* step = guide().getCurrentGuide();
        return step ? std::to_string(step->guide) + ":" + std::to_string(step->seq) : "none";
    }

    Player player;
};

TEST_F(Guide, leadsBackToWhereThePlayerWas) {
    const struct {
        const char* record;
        int chapter;
        const char *due, *kept;
    } players[] = {
        {"0:0", 1, "1:1", "0:0"},
        {"0:-4", 1, "1:1", "0:0"},
        {"1:1", 1, "1:1", "1:1"},
        // What was drawn is drawn.
        {"1:4", 1, "2:1", "1:6"},
        {"1:3", 4, "none", "1:3"},
        {"3:2", 1, "3:1", "3:1"},
        {"3:2", 2, "3:1", "3:2"},
        {"3:4", 2, "3:1", "3:2"},
        // He left after the second chapter.
        {"3:3", 3, "3:5", "3:4"},
        {"7:5", 9, "none", "7:5"},
        {"9:9", 9, "none", "9:9"},
        // Branches come first; one without steps is no branch.
        {"3:4#302:0,305:1", 3, "302:2", "3:4#302:1,305:1"},
        {"3:4#302:0,305:1", 2, "302:2", "3:2#302:1,305:1"},
        {"3:5#999:0", 3, "4:1", "3:5"},
    };
    for (auto& [record, chapter, expected, kept] : players) {
        SCOPED_TRACE(record);
        comeBack(record, chapter);
        EXPECT_EQ(due(), expected);
        EXPECT_EQ(guide().getRecord(), kept);
    }
}

TEST_F(Guide, repeatsTheWayBeforeItGoesOn) {
    comeBack("1:3");
    EXPECT_EQ(due(), "1:1");
    guide().complete(*guide().getCurrentGuide());
    EXPECT_EQ(due(), "1:4");
    EXPECT_EQ(guide().getRecord(), "1:3");
    guide().complete(*guide().getCurrentGuide());
    EXPECT_EQ(guide().getRecord(), "1:4");
}

TEST_F(Guide, showsWhatHasOpenedOneAfterTheOther) {
    comeBack("3:5", 3);
    guide().checkGuildModuleOpen(MODULE_ARENA, 1);
    guide().checkGuildModuleOpen(MODULE_TASK, 0);
    guide().checkGuildModuleOpen(MODULE_SHOP, 0);
    EXPECT_EQ(guide().getRecord(), "3:5#301:1,302:1");
    // Those wait for their turn, or come never.
    guide().checkGuildBranchCopyBox();
    guide().checkGuideCopyStoryLimited();
    guide().checkGuildFightFailS1(301);
    EXPECT_EQ(guide().getRecord(), "3:5#301:1,302:1");

    guide().passOver();
    EXPECT_EQ(guide().getRecord(), "3:5#302:1");
    // He isn't in the dungeon, so nobody leads him out of it.
    EXPECT_EQ(due(), "302:2");
    guide().passOver();
    EXPECT_EQ(guide().getRecord(), "3:5");

    constexpr int FOR_LEVEL_9 = 7;
    model<ModelStory>().story = FOR_LEVEL_9;
    guide().checkGuideCopyStoryLimited();
    EXPECT_EQ(guide().getRecord(), "3:5");
    model<ModelStory>().story = 3;
    guide().checkGuideCopyStoryLimited();
    EXPECT_EQ(due(), "317:1");
    EXPECT_EQ(guide().getRecord(), "3:5#317:0");
}

// What opens while the line is away is told when he enters again.
TEST_F(Guide, showsWhatHasOpenedBehindHisBack) {
    comeBack("3:5", 3);
    for (const Value& opened :
         {List{MODULE_EMAIL}, List{MODULE_EMAIL, MODULE_ARENA, MODULE_XIN_FA}, List{MODULE_ARENA}})
        model<ModelUser>().takeRole(Record{{"level", 10}, {"openSystems", opened}});
    EXPECT_EQ(guide().getRecord(), "3:5#301:1");
}

TEST_F(Guide, nobodyIsGuidedWhoNeedsNoGuide) {
    comeBack("3:5", 3);
    guide().needGuide = false;
    guide().checkGuildModuleOpen(MODULE_ARENA, 1);
    guide().checkGuildFightFailS1(306);
    guide().checkGuildBranchCopyBox();
    EXPECT_EQ(guide().getRecord(), "3:5");
}

// What follows a hard fight in the dungeon, and a chest that stands before one.
TEST(DungeonHints, leadToWhatHelps) {
    Player player;
    player.enterTown(Record{{"needGuide", 1}, {"guideString", "7:5"}});
    auto lose = [&](int point, int defeats) {
        raise(Event::FIGHT_END, Record{{"fightCause", FIGHT_REASON_FUBEN},
                                       {"asker", Record{{"point", point}, {"fights", -defeats}}},
                                       {"endType", 0}});
        player.pass(0.1);
        return model<ModelGuide>().getRecord();
    };
    // Nobody whom that guide is about practises.
    EXPECT_EQ(lose(19, 1), "7:5");
    EXPECT_EQ(lose(35, 2), "7:5");
    EXPECT_EQ(lose(35, 1), "7:5#316:0");
    raise(Event::COPY_CHANLLGE_BACK, Record{{"point", 16}});
    EXPECT_EQ(model<ModelGuide>().getRecord(), "7:5#316:0,306:0");

    // She speaks over the hand, which points at the way there already.
    player.passUntil("the hand points", [&] { return player.sees("guideLight"); });
    SmallAssistant::afterDefeat(39, 2);
    player.passUntil("she speaks", [&] { return player.sees("next"); });
    EXPECT_FALSE(player.sees("guideLight"));
    EXPECT_TRUE(player.reads("没关系，输了也是一种历练。去修炼那边喂几颗经验丹试试？"));
    player.tap(Vec2{540, 400});
    player.passUntil("the hand is back", [&] { return player.sees("guideLight"); });
}

TEST(SmallAssistant, saysEverythingBeforeSheLeaves) {
    Player player;
    player.enterTown();
    int followed = 0;
    auto tap = [&] {
        player.tap(Vec2{540, 400});
        player.pass(0.2);
    };
    // She has nothing to say about this one.
    SmallAssistant::beforeFight(12, [&] { followed++; });
    EXPECT_EQ(followed, 1);

    SmallAssistant::beforeFight(11, [&] { followed++; });
    player.pass(1);
    tap();
    EXPECT_EQ(followed, 1);
    player.passUntil("she waits", [&] { return player.sees("next"); });
    EXPECT_TRUE(player.reads("前面那位看着就不好惹"));
    player.pass(3);
    tap();
    tap();
    EXPECT_EQ(followed, 2);
    EXPECT_TRUE(player.sees("btnStory"));
}
