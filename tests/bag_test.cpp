#include "game/bag/fastget_view.h"
#include "game/data/table_meta_helper.h"
#include "game/items/source.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// --- Where things can be had

namespace {
class FastgetTest : public testing::Test {
protected:
    FastgetTest() {
        player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 30}});
        const_cast<Rooms&>(app().rooms)
            .offer(DungeonPoints{.last = [] { return 14; },
                                 .find = [this](int point) -> std::optional<DungeonPoints::Point> {
                                     if (point == 14) return DungeonPoints::Point{fights, 5};
                                     return std::nullopt;
                                 },
                                 .challenge = [this](int point) { challenged = point; }});
    }
    void showSourcesOf(int item, const std::string& source) {
        Value row = TableMetaHelper::getPropData(item);
        row.set("source", source);
        FastgetView::show(row);
        player.pass(1);
    }

    Player player;
    int fights = 3, challenged = 0;
};
} // namespace

TEST_F(FastgetTest, PointsAreFoughtAtOnce) {
    showSourcesOf(5001, "1:2-14,13-64#2#5");
    EXPECT_TRUE(player.reads("第2章 "));
    EXPECT_TRUE(player.reads("通过寻宝可以获取"));
    EXPECT_TRUE(player.reads("未开启"));
    EXPECT_TRUE(player.reads("今日次数:3/5"));
    fights = 0;
    session().get<MessagerCenter>().send(Event::SWEEP_BACK);
    EXPECT_TRUE(player.reads("今日次数:0/5"));
    player.tap("点击获取");
    EXPECT_EQ(challenged, 14);
    EXPECT_TRUE(viewsManager().isOpen(FastgetView::moduleName));
}
