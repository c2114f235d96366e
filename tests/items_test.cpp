/*
 * Plays a bag of things against a local server and checks what the player holds, hears and sees.
 * The fixture fills the bag, enters the town and writes the bag's events into one string, so that
 * a comparison covers their order and number as well as their content. Server answers and pushes
 * reach the models as time is passed, which is why requests are followed by a wait. Later tests
 * follow awards from their text to the window that shows them, and compare the tables of things
 * with the places said to yield them.
 */
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_kind.h"
#include "game/items/model_award_type.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/items/prop_show_view.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace {
class ItemsTest : public testing::Test {
protected:
    // The answer is laid down before he enters the town, so the bag is there from the start. A
    // stack reads as number, thing, a third field and count: "2:7001:92:5" is stack 2 with 5 of
    // the thing 7001.
    ItemsTest() {
        player.server.answer("11.0", Record{{"size", 200}, {"objects", List{"1:7001:91:3", "2:7001:92:5"}}});
        player.enterTown();
        for (Event event : {Event::BAG_USE_PROP, Event::BAG_SALE_PROP, Event::NOTIFY_PROP_UPDATE,
                            Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE})
            session().get<MessagerCenter>().listen(event, life, [=, this](const Value& news) {
                // A field the news lacks adds nothing, so an event without fields leaves just its
                // name and two spaces.
                heard += std::string(eventName(event)) + " " + news["id"].text() + news["baseId"].text() +
                         " " + news["num"].text() + "; ";
            });
    }
    // The stacks as "number:count", in their order.
    std::string bag() const {
        std::string all;
        for (const BagItem& item : model<ModelProp>().getItems())
            all += std::to_string(item.seq) + ":" + std::to_string(item.num) + " ";
        return all;
    }
    std::string tab(BagTab which) const {
        std::string all;
        for (const auto& entry : model<ModelProp>().getTab(which)) all += entry.row["id"].text() + " ";
        return all;
    }

    Player player;
    // Declared after the player and so destroyed before him; the listeners are registered with it.
    Lifetime life;
    std::string heard;
};
} // namespace

TEST_F(ItemsTest, StacksChangeInPlace) {
    auto& props = model<ModelProp>();
    EXPECT_EQ(props.getPropNum(7001), 8);
    EXPECT_EQ(props.getPropNum("7000"), 0);

    // Stack 1 grows from 3 to 5, stack 2 shrinks from 5 to 1, and stack 3 is new with 4. Growth
    // alone counts as added, by the difference: 2 and 4. All three are listed as changed, and
    // stack 2 keeps its place before 3 though it is named last.
    const auto changes = props.updateRolePropData(List{"1:7001:91:5", "3:5001:93:4", "2:7001:92:1"});
    EXPECT_EQ(bag(), "1:5 2:1 3:4 ");
    ASSERT_EQ(changes.added.size(), 2);
    EXPECT_EQ(changes.added[0].num, 2);
    EXPECT_EQ(changes.added[1].num, 4);
    EXPECT_EQ(changes.changed.size(), 3);
    // One update tells each event once, however many stacks it touched, and the one about pieces
    // comes first.
    EXPECT_EQ(heard, "NOTIFY_CHARACTER_NUM_PIECE_UPDATE 1 ; NOTIFY_PROP_UPDATE  ; ");

    // A count of 0 takes the stack out of the bag, but the change is still reported, so that
    // listeners learn of it.
    EXPECT_EQ(props.updateRolePropData(List{"1:7001:91:0"}).changed[0].num, 0);
    EXPECT_EQ(bag(), "2:1 3:4 ");
    EXPECT_EQ(props.getPropNum(7001), 1);
    EXPECT_TRUE(props.updateRolePropData({}).changed.empty());

    // The count is beyond 2,147,483,647, the most a 32-bit int holds. The stack has to keep it
    // whole, and the sum must not turn negative.
    props.updateRolePropData(List{"9:7000:1:3000000000"});
    EXPECT_EQ(props.getPropBySeq(9)->num, 3000000000);
    EXPECT_GT(props.getPropNum(7000), 0);
    props.removePropBySeq(9);
    EXPECT_EQ(props.getPropNum(7000), 0);
}

TEST_F(ItemsTest, TabsShowTheBestFirst) {
    auto& props = model<ModelProp>();
    props.updateRolePropData(List{"1:7000:1:1", "2:7003:2:1", "3:7107:3:1", "4:1101:4:1", "5:1401:5:1",
                                  "6:5001:6:1", "7:6101:7:1", "8:4101:8:1", "9:7106:9:1", "10:12000:1:1"});
    // Being in the bag doesn't mean being in a tab: 6101, 4101 and 12000 are missing here, though
    // 12000 is still counted below. The order belongs to the tab, too: 7000 stands before 7106
    // here and behind it among the consumables, where 7107 doesn't appear at all.
    EXPECT_EQ(tab(BagTab::All), "7107 5001 1401 1101 7003 7000 7106 ");
    EXPECT_EQ(tab(BagTab::Equipment), "1401 1101 ");
    EXPECT_EQ(tab(BagTab::Consumables), "7003 7106 7000 ");
    EXPECT_EQ(props.getPropXinfaPiece().size(), 1);
    EXPECT_EQ(props.getPropEquipmentPiece()[0].baseId, 4101);
    EXPECT_EQ(props.getPropNum(12000), 1);
    EXPECT_TRUE(getModuleOperateState(MODULE_BAG));
    // Taking away the one 7107 is enough to turn the bag's sign off, so none of the other things
    // keeps it on.
    props.updateRolePropData(List{"3:7107:3:0"});
    EXPECT_FALSE(getModuleOperateState(MODULE_BAG));
}

// Whoever hears of a shard finds the partners' red point up to date.
TEST_F(ItemsTest, WhatCanBeDoneIsKnownFirst) {
    std::string states;
    // Writes down the state at the moment of the call. The first call gives "- ", and the two
    // events and the model's own signal give one "waits " each, so a listener that ran before the
    // red point was reckoned would show up as another "- ".
    auto note = [&] { states += getModuleOperateState(MODULE_CHARACTER_LIST) ? "waits " : "- "; };
    note();
    for (Event event : {Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE, Event::NOTIFY_PROP_UPDATE})
        session().get<MessagerCenter>().listen(event, life, [=](const Value&) { note(); });
    model<ModelProp>().events.bind(ModelProp::UPDATE_PROP_INFO, note);
    model<ModelProp>().updateRolePropData(List{"3:5022:93:80"});
    EXPECT_EQ(states, "- waits waits waits ");
}

// However late they are, answers belong to what they were asked for.
TEST_F(ItemsTest, EveryUseHasItsOwnAnswer) {
    auto& props = model<ModelProp>();
    std::string answers;
    // Each callback carries its own copy of the name, since the string passed in is gone when the
    // answer comes.
    auto note = [&](const std::string& what) {
        return [&, what](bool succeeded) { answers += what + (succeeded ? "+ " : "- "); };
    };
    for (const char* service : {"11.2", "11.3", "11.4", "11.5"}) player.server.answer(service, Record());
    player.server.hold("11.4");
    // A count of 0 is told as 1 in the event, as the expected text shows.
    props.useSomething_REQ(7124, 0, note("ticket"));
    props.useSomething_REQ(7000, 2, note("pill"));
    player.pass(0.2);
    // While 11.4 is held, neither use may report success, nor may the second overtake the first.
    EXPECT_EQ(answers, "");
    player.server.release("11.4");
    player.passUntil("both answers", [&] { return answers == "ticket+ pill+ "; });
    EXPECT_EQ(heard, "BAG_USE_PROP 7124 1; BAG_USE_PROP 7000 2; ");
    EXPECT_TRUE(player.reads("战斗跳过券 -1"));
    EXPECT_TRUE(player.reads("使用成功"));

    heard = answers = "";
    props.compoundProp_REQ(8301, note("compound"));
    props.saleProp(7001, 3, note("sale"));
    // The refusal is set after the compound and the sale have been asked for, and only the box
    // meets it. Its callback gets false and no use is told, so the sale is the one event heard.
    player.server.refuse("11.5", 3);
    props.useSomething2_REQ(7107, 1, note("box"));
    player.passUntil("all three", [&] { return answers == "compound+ sale+ box- "; });
    EXPECT_EQ(heard, "BAG_SALE_PROP 7001 3; ");

    // Starts at a value no answer gives, so that 0 proves the callback ran although the price was
    // refused.
    double coins = -1;
    player.server.refuse("11.1", 3);
    props.lookProp_REQ(7001, [&](double price) { coins = price; });
    player.passUntil("the price", [&] { return coins == 0; });
}

// Against the local server as it is.
TEST(Bag, ChangesByWhatThePlayerDoes) {
    Player player;
    player.enterTown(
        Record{{"guideString", "99:1"},
               {"needGuide", 0},
               {"11.0", Record{{"size", 200},
                               {"objects", List{"1:7000:1:5", "2:7107:2:1", "3:1301:3:2", "4:8401:4:5"}}}}});
    auto& props = model<ModelProp>();
    auto gold = [] { return model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI); };
    int done = 0;
    // Only successes count, so a refused step leaves its wait unfulfilled.
    auto count = [&](bool succeeded) { done += succeeded; };
    const double before = gold();

    props.saleProp(7000, 2, count);
    player.passUntil("the sale", [&] { return done == 1; });
    EXPECT_EQ(props.getPropNum(7000), 3);
    // Two pills bring 200, which is 100 for each.
    EXPECT_EQ(gold(), before + 200);

    props.compoundProp_REQ(1401, count);
    player.passUntil("the elixir", [&] { return done == 2; });
    // All 5 of 8401 go into a single 1401, and the 12000 for it come off what the sale had raised.
    EXPECT_EQ(props.getPropNum(1401), 1);
    EXPECT_EQ(props.getPropNum(8401), 0);
    EXPECT_EQ(gold(), before + 200 - 12000);

    props.useSomething2_REQ(7107, 1, count);
    player.passUntil("the treasure", [&] { return done == 3; });
    player.pass(2);
    EXPECT_EQ(props.getPropNum(7107), 0);
    EXPECT_TRUE(player.reads("大还丹"));
}

TEST_F(ItemsTest, AnAwardNamesARow) {
    // The type has to be text: "2" finds 7000, the number 2 finds nothing. The id may be either.
    // An unknown type or an id without a row gives an empty name and no error.
    const struct {
        Value type, id;
        const char* name;
    } awards[] = {{"1", 2, "金币"},
                  {"2", 1101, "辣椒丹"},
                  {"2", "7000", "小还丹"},
                  {"3", 1, "沈青禾"},
                  {"4", 1001, "磨刀诀"},
                  {2, 7000, ""},
                  {"2", 1000, ""},
                  {"2", 20001, ""},
                  {"2", 1999, ""},
                  {"6", 1, ""},
                  {{}, 1, ""}};
    for (auto& [type, id, name] : awards)
        EXPECT_EQ(ModelAwardType::getAward(type, id)["name"].text(), name) << type.text() << ":" << id.text();
    EXPECT_EQ(ModelAwardType::getModelPropTypeIndex(20000), 4);

    // A row that was handed out can be changed without changing the table: the next caller must
    // not find the state set here.
    Value row = ModelAwardType::getAward("2", 7000);
    row.set("state", "6");
    EXPECT_FALSE(ModelAwardType::getAward("2", 7000).has("state"));
}

// --- What the player has just received

TEST_F(ItemsTest, AwardsArriveOneAfterTheOther) {
    int over = 0;
    session().get<MessagerCenter>().listen(Event::PROSHOWCLOSE, life,
                                           [&](const Value&) { heard += "closed; "; });
    auto isOpen = [] { return viewsManager().isOpen(PropShowView::moduleName); };
    const Vec2 aside{10, 10};

    // Awards are joined by "#", each as type, id and count. The last one has no row and is passed
    // over, so 7000 is the last to appear. At 0.45 seconds it isn't there yet; the first tap
    // brings everything at once, and only the next one closes.
    PropShowView::show("1:1:200#2:7001:5#2:7000:3#2:1999:1", [&] { over++; });
    player.pass(0.45);
    EXPECT_TRUE(player.reads("钻石"));
    EXPECT_FALSE(player.reads("小还丹"));
    player.tap(aside);
    EXPECT_TRUE(player.reads("小还丹"));
    EXPECT_TRUE(player.reads("x3"));
    EXPECT_TRUE(isOpen());

    // What comes meanwhile waits for its turn.
    PropShowView::show("1:2:800", [&] { over++; });
    player.tap(aside);
    player.pass(1);
    EXPECT_EQ(over, 1);
    EXPECT_TRUE(player.reads("金币"));
    player.tap(aside);
    player.pass(1);
    EXPECT_EQ(over, 2);
    EXPECT_FALSE(isOpen());

    // Nothing to show is over at once.
    for (const char* nothing : {"", "2:1999:1", "9:1:1"}) PropShowView::show(nothing, [&] { over++; });
    player.pass(0.1);
    EXPECT_EQ(over, 5);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(heard, "closed; closed; closed; closed; closed; ");
}

TEST_F(ItemsTest, ManyAwardsScroll) {
    constexpr const char* TWELVE =
        "1:1:1#1:2:1#1:3:1#1:4:1#1:5:1#1:7:1#1:8:1#1:9:1#1:10:1#1:11:1#1:12:1#1:13:1";
    PropShowView::showClaimed(TWELVE);
    player.pass(3);
    // The cast throws if the node is of another type. The reference belongs to the open window and
    // isn't used once that has been closed.
    auto& area = dynamic_cast<ScrollView&>(player.look("layerProps"));
    // He begins at the top, and sees where there is more.
    EXPECT_EQ(area.getPercent().y, 0);
    player.tap("moreBelow");
    player.pass(1);
    EXPECT_EQ(area.getPercent().y, 100);
    player.tap("moreAbove");
    player.pass(1);
    EXPECT_EQ(area.getPercent().y, 0);
    // A drag that starts on the list must scroll it and not count as the tap that closes the
    // window. Hence the check that the list is still seen.
    player.drag({540, 200}, {540, 500});
    player.drag({540, 200}, {540, 500});
    player.pass(1);
    ASSERT_TRUE(player.sees("layerProps"));
    EXPECT_EQ(area.getPercent().y, 100);
    EXPECT_FALSE(player.sees("moreBelow"));
    EXPECT_TRUE(player.sees("moreAbove"));
    player.tap(Vec2{540, 360});
    player.pass(0.1);
    EXPECT_FALSE(viewsManager().isOpen(PropShowView::moduleName));

    // Also who lets them come at once.
    player.pass(1);
    PropShowView::showClaimed(TWELVE);
    player.pass(0.6);
    // The tap cuts the arrival short. The sign for more below has to appear on this way too, not
    // only after the full wait.
    player.tap(Vec2{540, 360});
    player.pass(0.3);
    EXPECT_TRUE(player.sees("moreBelow"));
}

TEST_F(ItemsTest, AFingerThatSlipsShowsAThingAndOneThatThrowsTheListDoesNot) {
    auto* list = engine().stage.getScene()->add<ListView>();
    list->setOrder(9);
    list->setSize({PropItem::SIDE, 400});
    list->setPosition(540, 360);
    list->setItems(20, [](int) {
        auto thing = std::make_shared<PropItem>(TableMetaHelper::getPropData(7001));
        thing->setTipsEnabled(true);
        return thing;
    });
    // Both drags cover 60 units, so only the speed differs: 600 units a second throws the list, 30
    // a second is a finger that slips. Scrolling back first undoes what the throw moved.
    for (auto& [seconds, isShown] : {std::pair{0.1, false}, {2., true}}) {
        list->scrollTo(0);
        player.drag({540, 360}, {540, 420}, seconds);
        EXPECT_EQ(player.reads(TableMetaHelper::getPropData(7001)["name"].text()), isShown) << seconds;
    }
}

TEST_F(ItemsTest, SomeRewardsAreShownElsewhere) {
    const struct {
        int message, cause;
        bool isShown;
    } pushes[] = {{1, 1007, false}, {1, 1034, false}, {1, 2000, false}, {3, 1001, false}, {1, 1009, true}};
    // The one that is shown has to stay last: its window would still be open for the next, and
    // would make that look shown as well.
    for (auto& [message, cause, isShown] : pushes) {
        player.server.push("11.101",
                           Record{{"message", message}, {"changeType", cause}, {"something", "1:2:800"}});
        player.pass(0.5);
        EXPECT_EQ(viewsManager().isOpen(PropShowView::moduleName), isShown) << cause;
    }
}

// Who is sent somewhere for something can get it there.
TEST_F(ItemsTest, AreFoundWhereTheirWaysLead) {
    const struct {
        int way, table;
        std::vector<const char*> columns;
    } places[] = {{6, DIC_COPY_ELITE, {"outputs"}},
                  {7, DIC_SECTION_DETAIL, {"outputs"}},
                  {8, DIC_DAILY_CHANGE_PRIZE, {"something"}},
                  {9, DIC_SEKKOKUATTACK_STRONGHOLD, {"exploratouts", "occupyouts"}},
                  {10, DIC_COPY_POINT, {"outputs", "extraouts"}},
                  {11, DIC_COPY_HERO_UINT, {"outputs"}},
                  {12, DIC_EXPLORE_EVENT, {"award"}},
                  {13, DIC_HERO_TRIAL_DIFFICULTY, {"winSomething"}}};
    // Gathers the ids a place can yield. "#" and "$" both separate awards and ":" their fields, so
    // "2:7001:5$2:7002:1" gives 7001 and 7002.
    for (auto& [way, table, columns] : places) {
        std::set<int> found;
        for (const Value::Entry& row : TableMetaHelper::getData(table).fields())
            for (const char* column : columns)
                for (const Value& award : splitText(row.value[column], '#').items())
                    for (const Value& one : splitText(award, '$').items())
                        found.insert(splitText(one, ':')[1].integer());
        for (int things : {DIC_PROP_EQUIPMENT, DIC_PROP_PARTNER, DIC_PROP_COST, DIC_PROP_EQUIPMENT_PIECE})
            for (const Value::Entry& row : TableMetaHelper::getData(things).fields()) {
                const bool leadsThere =
                    std::ranges::count(splitText(row.value["source"], '#').items(), Value(way)) > 0;
                // The daily challenge has one kind of pill, which serves whoever lacks another.
                constexpr int DAILY = 8, PILL = 7001;
                const bool isPill = way == DAILY && itemKindOf(row.value) == ItemKind::Experience;
                // A thing that doesn't name this way passes at once; one that does must be among
                // the ids found.
                EXPECT_TRUE(!leadsThere || found.contains(isPill ? PILL : row.value["id"].integer()))
                    << row.value["name"].text() << " by the way " << way;
            }
    }
    // For pills the valley's words name exploring and defending.
    for (const char* column : {"exploratouts", "defenseouts"}) {
        std::string found;
        // The "$" put before each row lets its first award match as well, and the colon behind the
        // id keeps 7000 from matching a longer number.
        for (const Value::Entry& row : TableMetaHelper::getData(DIC_SEKKOKUATTACK_STRONGHOLD).fields())
            found += "$" + row.value[column].text();
        for (const char* pill : {"$2:7000:", "$2:7001:", "$2:7002:", "$2:7003:"})
            EXPECT_NE(found.find(pill), found.npos) << column << " " << pill;
    }
}
