/*
 * Works the bag, the gear window and the window of sources through a player's taps, with a test
 * server keeping the goods, and checks labels, stock and the requests sent. Each fixture enters
 * the town with just the goods or fights its tests need, so the numbers expected below follow from
 * its constructor. Changes reach the windows through the server's answers and pushes or through
 * events, so time is passed before the screen is read.
 */
#include "game/account/model_user.h"
#include "game/bag/bag_windows.h"
#include "game/data/table_meta_helper.h"
#include "game/items/fastget_view.h"
#include "game/items/model_prop.h"
#include "game/items/recipe.h"
#include "game/items/source.h"
#include "game/partners/gear/equip_operate_view.h"
#include "game/partners/model_role.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {
// Two stacks of a pill, an elixir, a voucher that can only be sold, and treasure boxes.
class BagTest : public testing::Test {
protected:
    BagTest() {
        // In each entry the second number is the item and the last is how many lie in the stack,
        // which the bag shows as x40, x7 and so on. Item 7000 has two stacks, 47 pieces together,
        // so tests can tell a stack from an item. Tests tap stacks by their count, so the counts
        // differ within a tab.
        player.enterTown(
            Record{{"guideString", "99:1"},
                   {"needGuide", 0},
                   {"11.0", Record{{"size", 200},
                                   {"objects", List{"1:7000:1:40", "2:7000:2:7", "3:1101:3:2", "4:7125:4:9",
                                                    "5:7107:5:2", "6:7108:6:3"}}}}});
        player.tap("btnBag");
        player.pass(1);
    }
    static int countOf(int item) { return model<ModelProp>().getPropNum(item); }
    static double gold() { return model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI); }

    Player player;
};
} // namespace

TEST_F(BagTest, SellsHalfOfTheChosenStack) {
    const double before = gold();
    player.tap("消耗品");
    player.pass(0.5);
    player.tap("x7");
    EXPECT_EQ(player.read("labelName"), "小还丹");
    player.tap("出售");
    player.pass(0.5);
    player.tap("btnMax");
    EXPECT_EQ(player.read("labNum"), "7");
    // A tap beside the window closes it, and nothing is sold.
    player.tap(Vec2{20, 600});
    player.pass(0.5);
    EXPECT_FALSE(player.sees("labNum"));
    player.tap("出售");
    player.pass(0.5);
    // The maximum is the chosen stack's 7, not the 47 owned. One less makes 6, at 100 each the
    // price is 600, and 40 + 7 - 6 leaves 41.
    player.tap("btnMax");
    player.tap("btnJian");
    EXPECT_EQ(player.read("labPrice"), "600");
    player.tap("btnBuy");
    player.pass(1);
    EXPECT_EQ(countOf(7000), 41);
    EXPECT_EQ(gold(), before + 600);
}

TEST_F(BagTest, TheChosenStackStaysChosenWhenBetterThingsCome) {
    player.tap("消耗品");
    player.pass(0.5);
    player.tap("x7");
    // The bag changes while a stack is chosen. The choice has to stay with the stack and not with
    // its place in the list.
    player.server.give("2:7003:2");
    player.pass(0.5);
    EXPECT_EQ(player.read("labelName"), "小还丹");
    EXPECT_TRUE(player.reads("x7"));
}

// Nobody taps a hundred and fifty times.
TEST_F(BagTest, CountsOnWhileTheButtonIsHeld) {
    // The gift joins the stack of 40, which makes the x300 tapped below.
    player.server.give("2:7000:260");
    player.pass(0.5);
    player.tap("消耗品");
    player.pass(0.5);
    player.tap("x300");
    player.tap("btnSell");
    player.pass(0.5);
    const Vec2 more = player.look("btnJia").toScreen()({20, 20});
    // A drag from a point to the same point is a press held for three seconds. The count may end
    // anywhere from 100 to 200, as its exact speed isn't the matter here.
    player.drag(more, more, 3);
    EXPECT_NEAR(Value(player.read("labNum")).number(), 150, 50);
}

TEST_F(BagTest, TheNextTakesThePlaceOfWhatIsGone) {
    player.tap("宝箱");
    player.pass(0.5);
    player.tap("btnUse");
    player.pass(0.5);
    // The stack of 7107 holds two, so the maximum uses it up and its entry goes while it is the
    // chosen one.
    player.tap("btnMax");
    player.tap("btnBuy");
    player.pass(3);
    EXPECT_EQ(countOf(7107), 0);
    EXPECT_TRUE(player.reads("金币"));
    player.tap(Vec2{10, 300});
    player.tap(Vec2{10, 300});
    player.pass(1);
    EXPECT_FALSE(player.sees("details"));
    player.tap("丹药");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("攻击:"));
}

// What each kind of thing offers: words of the buttons, and the price of one.
TEST_F(BagTest, EveryKindHasItsWays) {
    const struct {
        // The words of the buttons seen, each followed by a space, sell before use, then the price
        // if one is shown. That is why "使用 " ends in a space: this thing can be used but has no
        // price.
        const char *thing, *name, *ways;
    } cases[] = {
        {"x40", "小还丹", "出售 使用 100"}, {"x9", "扫荡券", "出售 200"}, {"x3", "武学心得", "使用 "}};
    player.tap("消耗品");
    player.pass(0.5);
    for (auto& [thing, name, ways] : cases) {
        player.tap(thing);
        EXPECT_EQ(player.read("labelName"), name);
        std::string all;
        for (const char* button : {"btnSell", "btnUse"})
            if (player.sees(button)) all += player.read(button) + " ";
        EXPECT_EQ(all + (player.sees("price") ? player.read("labelPrice") : ""), ways);
    }
}

// The bag holds things up to 10000. What has no price can't be sold.
TEST_F(BagTest, EveryThingThatLiesThereCanBeUsedUp) {
    // The value shares its contents with the game's own table, so the rows set below are found by
    // the bag. The row of 7000 is copied first, or the merge would change the pill itself.
    Value things = TableMetaHelper::getData(DIC_PROP_COST);
    for (int id : {9999, 10000}) {
        Value thing = things["7000"].copy();
        thing.merge(Record{{"id", id}, {"name", id == 10000 ? "万年灵芝" : "野草"}, {"useType", 1}});
        if (id == 9999) thing.set("priceString", {});
        things.set(std::to_string(id), thing);
    }
    // Five of the thing without a price and four of the one with id 10000, hence the taps on x5
    // and x4.
    player.server.push("11.100", Record{{"changes", List{"98:9999:98:5", "99:10000:99:4"}}});
    player.pass(0.5);
    player.tap("x5");
    EXPECT_EQ(player.read("labelName"), "野草");
    EXPECT_FALSE(player.sees("btnSell"));
    EXPECT_FALSE(player.sees("price"));
    player.tap("x4");
    for (auto [button, service] : {std::pair{"btnSell", "11.3"}, {"btnUse", "11.4"}}) {
        player.tap(button);
        player.pass(0.5);
        EXPECT_EQ(player.read("labName"), "万年灵芝");
        // An empty answer changes nothing in the bag, so the stack is still chosen when the second
        // round taps the other button. What counts is the id in the request.
        player.server.answer(service, Record());
        player.tap("btnBuy");
        player.pass(0.5);
        EXPECT_EQ(player.server.received(service).back().fields["baseOutfitId"], 10000);
    }
}

// --- The elixirs a partner takes

namespace {
// A partner who needs an elixir that can be made, and nothing else that is there.
class GearTest : public testing::Test {
protected:
    GearTest() {
        player.enterTown();
        // Quality 5 without any gear on leaves the places open that the tests fill. The gift is
        // two of 1204 and three of 1104, which the counts below build on.
        player.server.role().partnerChanged(partner().id,
                                            Record{{"quality", 5}, {"equips", List()}, {"level", 60}});
        player.server.give("2:1204:2#2:1104:3");
        player.pass(0.5);
    }
    static const Partner& partner() { return *model<ModelRole>().listCharacters().front(); }
    // Looked up at each call, so a test sees the gear's present state after the server's answers.
    // It needs 1304 to be among the partner's gear, as the result of find is used unchecked.
    static const Gear& thunder() { return *std::ranges::find(partner().equips, 1304, &Gear::id); }

    Player player;
};
} // namespace

// Also what is only an ingredient of what somebody takes.
TEST_F(GearTest, MaterialsSayWhomTheyAreFor) {
    BagDetail::open(TableMetaHelper::getPropData(1104));
    player.pass(0.5);
    EXPECT_TRUE(player.reads(partner().base->name));
    EXPECT_FALSE(player.reads("暂无伙伴需要"));
}

TEST_F(GearTest, IsMadeAndTaken) {
    EquipOperateView::open(partner(), thunder());
    player.pass(1);
    // A material tells where it is found, and the trail leads back.
    player.tap("3/3");
    EXPECT_TRUE(player.reads("薄荷露(拥有3个)"));
    EXPECT_TRUE(player.reads("第1章 1-2"));
    player.tap("btnBack");
    EXPECT_TRUE(player.reads("惊雷露(拥有0个)"));

    // While something is made the window stays.
    player.server.hold("11.2");
    player.tap("btnCompound");
    player.tap(Vec2{540, 700});
    player.pass(1);
    EXPECT_TRUE(viewsManager().isOpen(EquipOperateView::moduleName));
    player.server.release("11.2");
    player.pass(2);
    EXPECT_TRUE(player.reads("惊雷露(拥有1个)"));
    // Making took all three of the material, so the next tap can only tell that there isn't
    // enough.
    EXPECT_TRUE(player.reads("0/3"));
    player.tap("btnCompound");
    EXPECT_TRUE(player.reads("需求的合成材料不足!"));

    player.tap("btnEquip");
    player.pass(1);
    EXPECT_FALSE(viewsManager().isOpen(EquipOperateView::moduleName));
    EXPECT_EQ(thunder().state, Gear::Worn);
}

TEST_F(GearTest, ARefusalLeavesTheMaterials) {
    player.server.refuse("11.2", 3);
    EquipOperateView::open(partner(), thunder());
    player.pass(1);
    // Twice, because a refusal has to free the button again: two requests must arrive, and the
    // three pieces must still be there after both.
    for (int i = 0; i < 2; i++) {
        player.tap("btnCompound");
        player.pass(1);
    }
    EXPECT_EQ(player.server.received("11.2").size(), 2);
    EXPECT_TRUE(player.reads("3/3"));
}

TEST_F(GearTest, AllOfItIsPutOnForItsPrice) {
    EquipOperateView::openAll(partner());
    player.pass(1);
    EXPECT_EQ(player.read("labelCost"), "3000");
    EXPECT_TRUE(session().get<GuideManager>().getInstance(EquipOperateView::moduleName))
        << "the tutorial may point at its buttons";
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_EQ(thunder().state, Gear::Worn);
}

TEST_F(GearTest, OneThingServesOnePlace) {
    const struct {
        // With two of 1204 in the bag, a recipe naming it twice may not count both pieces for each
        // place. One place shows 2 and the other what that leaves: 2 - 1 = 1 in the first case, 2
        // - 2 = 0 in the second. 1104 shows the 3 that are there, though 4 are needed.
        const char *materials, *held;
    } cases[] = {{"1204:1#1204:1", "1 2 "}, {"1204:2#1204:1#1104:4", "0 2 3 "}};
    for (auto& [materials, held] : cases) {
        std::string all;
        for (const Material& material : Material::of(Record{{"materials", materials}}))
            all += std::to_string(material.held) + " ";
        EXPECT_EQ(all, held);
    }
}

// --- Where things can be had

namespace {
class FastgetTest : public testing::Test {
protected:
    FastgetTest() {
        player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 30}});
        // Offers dungeon points of the test's own: 14 is the last and the only one that find
        // knows. The lambdas read and write the fixture's fields when called, so a test can change
        // the fights left while the window is open.
        const_cast<Rooms&>(app().rooms)
            .offer(DungeonPoints{.last = [] { return 14; },
                                 .find = [this](int point) -> std::optional<DungeonPoints::Point> {
                                     if (point == 14) return DungeonPoints::Point{fights, 5};
                                     return std::nullopt;
                                 },
                                 .challenge = [this](int point) { challenged = point; }});
    }
    // Puts the given text in place of the item's own sources, so a test decides itself which ways
    // the window lists.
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
    // Ways are parted by #. Way 1 carries points written as chapter and point: 14 of chapter 2 is
    // known here, while 64 of chapter 13 lies beyond the last one.
    showSourcesOf(5001, "1:2-14,13-64#2#5");
    EXPECT_TRUE(player.reads("第2章 "));
    EXPECT_TRUE(player.reads("通过寻宝可以获取"));
    EXPECT_TRUE(player.reads("未开启"));
    EXPECT_TRUE(player.reads("(3/5)"));
    fights = 0;
    // The window shows the fights left as they were when it last asked. The end of a fight has to
    // make it ask again, turning 3/5 into 0/5.
    raise(Event::FIGHT_END);
    EXPECT_TRUE(player.reads("(0/5)"));
    player.tap("点击获取");
    EXPECT_EQ(challenged, 14);
    EXPECT_TRUE(viewsManager().isOpen(FastgetView::moduleName));
}

TEST(Ways, NameWhatIsToBeHadThere) {
    constexpr int TEA = 7126;
    const auto ways = Source::of(LocalServer::itemRow(TEA));
    const auto shop = std::ranges::find(ways, MODULE_SHOP, &Source::module);
    // Ends the test if the shop is missing, since the next line reads through the iterator.
    ASSERT_NE(shop, ways.end());
    EXPECT_EQ(shop->detail, "有概率刷出悟道茶");
}

TEST(Ways, AreOpenToWhoeverHasSeenEverything) {
    Player player;
    player.enterTown(Player::VETERAN);
    // Way 1 isn't among them, as it comes with points of its own. The source is a plain number
    // here, which has to be read like a text with a single way.
    for (int way = 2; way <= 13; way++)
        EXPECT_TRUE(Source::of(Record{{"source", way}}).at(0).isOpen()) << way;
}
