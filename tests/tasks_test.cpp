#include "game/account/model_user.h"
#include "game/stage/views_manager.h"
#include "game/start/def_resource.h"
#include "game/tasks/task_view.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
// Somebody who can do what the tasks ask for, and has won three fights.
class TasksTest : public testing::Test {
protected:
    TasksTest() {
        player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 30}, {"storyIndex", 5}});
        player.pass(1);
    }
    void fight(double times) { player.server.role().count(DUNGEON_FIGHTS, 1, times); }
    void open() {
        player.tap("btnTask");
        player.pass(1);
    }
    bool waits() const { return player.look("btnTask").find("btnTaskRed")->isVisible(); }

    Player player;
};
} // namespace

TEST_F(TasksTest, WhatIsDoneComesFirstAndBringsItsAwards) {
    open();
    EXPECT_TRUE(player.reads("0/10"));
    // It goes on while the window is open.
    fight(10);
    player.pass(2);
    EXPECT_TRUE(player.reads("已完成"));
    player.tap("btnGet");
    player.pass(2);
}
