/*
 * Plays equipment scenes through a simulated player: taps open the views, the views and the tests
 * call the equipment model, and the model talks to a test server that can hold, refuse or push
 * messages. A test puts pieces into the player's record, enters the town, and then compares what
 * the screen reads, what the model holds and what the server received. Answers and windows need
 * time, so checks follow a pass of the player's clock. Model and server log carry over within a
 * test, so later counts include earlier requests.
 */
#include "engine/widgets/digits.h"
#include "game/data/table_meta_helper.h"
#include "game/equipment/choose_view.h"
#include "game/equipment/equipment_view.h"
#include "game/equipment/grow_view.h"
#include "game/equipment/model_equipment.h"
#include "game/items/model_prop.h"
#include "game/partners/details/character_view.h"
#include "game/partners/model_role.h"
#include "game/session/def_modules.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {

// Kinds of equipment, as they stand in fatherKey. The tests below pair the swords with slot 6,
// HELMET with slot 1 and COAT with slot 2.
constexpr int HELMET = 1001, COAT = 1002, SWORD = 1006, BLUE_SWORD = 2006;

// The caller's fields replace the defaults in merge, so a test names only what matters to it: with
// stage 9 given, the piece still has level 1 and no owner. Enhancing raises stage and refining
// raises level, which is easy to mix up.
Value piece(double key, int kind, const Value& fields = Record()) {
    Value record = Record{{"panoplyKey", key}, {"fatherKey", kind}, {"level", 1},    {"stage", 1},
                          {"combat", 10},      {"vitality", 0},     {"ownerKey", 0}, {"attributes", ""}};
    record.merge(fields);
    return record;
}

class EquipmentTest : public testing::Test {
protected:
    // The pieces go in under 7.2, the service that lists equipment. The level is that of the team
    // and caps enhancing, hence the 60 in "6/60" further down.
    void enter(const Value& pieces, int level = 60) {
        player.enterTown(Record{{"guideString", "99:1"},
                                {"needGuide", 0},
                                {"level", level},
                                {"7.2", Record{{"panoplys", pieces}}}});
    }
    void open(const char* tab = "btnWhole") {
        player.tap("btnEquipment");
        player.pass(0.5);
        tap(tab);
    }
    // The half second lets an answer arrive and a window open before the next look. Tests that
    // need another rhythm call player.tap themselves.
    void tap(const std::string& name) {
        player.tap(name);
        player.pass(0.5);
    }
    void closeAwards() {
        for (int time = 0; time < 2; time++) player.tap(Vec2{10, 300});
        player.pass(1);
    }
    static const Partner& partner() { return *model<ModelRole>().listCharacters().front(); }
    // The key must be one the model knows, because the pointer is dereferenced at once. A salvaged
    // piece can still be asked for; its have is false then.
    static const Equipment& one(double key) { return *model<ModelEquipment>().getEquipmentInstance(key); }
    static std::vector<double> keysOf(const std::vector<const Equipment*>& equipment) {
        std::vector<double> keys;
        for (const Equipment* one : equipment) keys.push_back(one->panoplyKey);
        return keys;
    }
    size_t sent(const char* service) { return player.server.received(service).size(); }

    Player player;
};

} // namespace

TEST_F(EquipmentTest, MakesAPartnerStronger) {
    enter(List());
    // Nine of the ten parts that a sword needs, so the tap on 获取 leads to where more are found.
    // One more part below makes it 10/10.
    player.server.give("2:4106:9#2:7128:1");
    open("btnPieces");
    tap("获取");
    EXPECT_TRUE(player.reads("英雄副本"));
    tap("btnClose");
    player.server.give("2:4106:1");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("10/10"));
    tap("合成");
    player.pass(3);
    closeAwards();
    player.pass(1);
    EXPECT_FALSE(player.reads("10/10"));
    tap("btnWhole");
    EXPECT_TRUE(player.reads("灵猿剑"));
    tap("btnClose");

    // Kept as a number, since partner() refers to the living object whose combat changes with each
    // step. Taking the sword off at the end must lead back to exactly this value.
    const int before = partner().combat;
    CharacterView::show(partner());
    player.pass(1);
    tap("属性");
    tap("btnSlot"); // the last of them, for swords
    tap("btnOperate");
    const int worn = partner().combat;
    EXPECT_GT(worn, before);
    EXPECT_TRUE(player.reads("灵猿套装效果:"));
    // The slot is filled now, so the same tap leads to the worn piece and its buttons instead of a
    // choice.
    tap("btnSlot");
    tap("btnQH");
    EXPECT_TRUE(player.reads(partner().base->name + "使用中"));
    // Five levels at once: 1 + 5 = 6, below the team's 60.
    tap("btnQHFive");
    EXPECT_TRUE(player.reads("6/60"));
    EXPECT_GT(partner().combat, worn);
    tap("精炼");
    tap("btnStone2");
    EXPECT_TRUE(player.reads("精炼等级:3阶"));
    EXPECT_TRUE(player.reads("20/30"));
    // The player entered with no pieces, so the front of the list is the sword just made.
    const double key = model<ModelEquipment>().getEquipmenList().front()->panoplyKey;
    // The cast to a reference throws if the node is no Digits, so a changed layout fails here
    // rather than comparing nonsense.
    EXPECT_EQ(dynamic_cast<Digits&>(player.look("digitsCombat")).getNumber(),
              std::to_string(one(key).combat));
    // The stone was the last one.
    tap("btnStone2");
    EXPECT_TRUE(player.reads("获得途径"));
    // The second tap found no stone and was answered by the window of sources; only the first one
    // became a request.
    EXPECT_EQ(sent("7.3"), 1u);
    for (int window = 0; window < 2; window++) tap("btnClose");
    EXPECT_TRUE(player.reads("6级"));
    tap("卸下");
    EXPECT_EQ(partner().combat, before);
    EXPECT_FALSE(player.reads("灵猿套装效果:"));
}

// What everybody begins with grows from the first coin on.
TEST_F(EquipmentTest, NeverGetsWeakerAsItGrows) {
    player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 40}});
    auto& all = model<ModelEquipment>();
    // With an empty list the loop would check nothing and the test would pass.
    ASSERT_FALSE(all.getEquipmenList().empty());
    for (const Equipment* piece : all.getEquipmenList()) {
        // The old value is copied and the new one read through the same pointer, so the model has
        // to update a piece in place.
        const int before = piece->combat;
        all.levelup_REQ(piece->panoplyKey);
        player.pass(0.2);
        EXPECT_GT(piece->combat, before) << piece->kind->name;
    }
}

TEST_F(EquipmentTest, WhatIsPerfectTakesNoMoreStones) {
    constexpr int STONE = 7127, LAST = 40;
    enter(List{piece(1, SWORD, Record{{"level", LAST}, {"vitality", 40000}})}, 100);
    player.server.give("2:" + std::to_string(STONE) + ":5");
    player.pass(0.5);
    const int had = model<ModelProp>().getPropNum(STONE);
    // Proves that the stones have arrived. Otherwise an unchanged count of zero would look like a
    // success.
    ASSERT_GE(had, 5);
    model<ModelEquipment>().stepup_REQ(1, STONE);
    player.pass(0.5);
    EXPECT_EQ(model<ModelProp>().getPropNum(STONE), had);
}

TEST_F(EquipmentTest, ListsTheBestFirstAndForASlotWhatFitsAndIsIdle) {
    enter(List{piece(1, SWORD), piece(2, SWORD, Record{{"stage", 9}}),
               piece(3, SWORD, Record{{"vitality", 4}}), piece(4, BLUE_SWORD),
               piece(5, BLUE_SWORD, Record{{"ownerKey", 1}}), piece(6, HELMET), piece(7, 999)});
    const auto& all = model<ModelEquipment>();
    // A better kind comes first (4, 5), then higher vitality (3) before higher stage (2), and the
    // plain sword (1) before the helmet (6). Piece 7 is left out, as its kind 999 is not accepted.
    EXPECT_EQ(keysOf(all.getEquipmenList()), (std::vector<double>{4, 5, 3, 2, 1, 6}));
    // From the same order, 5 drops out because it is worn and 6 because it doesn't fit slot 6.
    EXPECT_EQ(keysOf(all.getEquipmentInstanceUnused(6)), (std::vector<double>{4, 3, 2, 1}));
    EXPECT_EQ(keysOf(all.getEquipmentInstanceUsed()), std::vector<double>{5});
    EXPECT_EQ(all.getEquipmentInstanceByOwnerkey(1)[6]->panoplyKey, 5);
    // Set number to pieces worn: the one blue sword counts as one piece of set 2.
    EXPECT_EQ(all.getEquipmentSetInfoByOwnerkey(1), (std::map{std::pair{2, 1}}));
    open();
    EXPECT_TRUE(player.reads(PartnerTables::getCharacterData(1).name + "使用中"));
    EXPECT_TRUE(player.reads("Lv.9"));
}

TEST_F(EquipmentTest, SaysWhatTheNextLevelBringsAndTakes) {
    const Value pieces = List{piece(1, HELMET, Record{{"stage", 8}, {"level", 8}, {"vitality", 420}}),
                              piece(2, HELMET, Record{{"stage", 10}, {"level", 6}, {"vitality", 900}}),
                              piece(3, HELMET, Record{{"stage", 80}, {"level", 40}, {"vitality", 99999}})};
    enter(pieces, 10);
    // At level 10 the client doesn't ask for the list itself, so the pieces are pushed to it.
    player.server.push("7.100", Record{{"panoplys", pieces}});
    // With stones at hand, a refusal to refine comes from the level and not from a lack of them.
    player.server.give("2:7127:2");
    player.pass(0.1);
    const struct {
        double key;
        EquipmentGrowView::Tab tab;
        std::vector<const char*> shown;
        const char* answer;
    } cases[] = {
        {1, EquipmentGrowView::Enhance, {"8/10", "9/10", "+7", "+14", "660"}, ""},
        {2, EquipmentGrowView::Enhance, {"10/10", "11/10"}, "需要队伍等级11级"},
        {3, EquipmentGrowView::Enhance, {"80/10", "已满级"}, "已强化至最高等级"},
        {1, EquipmentGrowView::Refine, {"8/6", "+2.8%", "+3.2%", "0/180"}, ""},
        {2, EquipmentGrowView::Refine, {"6/6", "7/6"}, "先提升队伍等级，神装才能继续提升"},
        {3, EquipmentGrowView::Refine, {"40/6", "已满级"}, "这件神装已经升到顶级"},
    };
    for (auto& [key, tab, shown, answer] : cases) {
        EquipmentGrowView::show(one(key), tab);
        player.pass(0.5);
        for (const char* text : shown) EXPECT_TRUE(player.reads(text)) << text << " of " << key;
        // Only a case with an answer is tapped; elsewhere a tap could really improve the piece.
        if (*answer) {
            tap(tab == EquipmentGrowView::Enhance ? "btnQH" : "btnStone1");
            EXPECT_TRUE(player.reads(answer)) << answer;
        }
        tap("btnClose");
    }
    // The refusals to enhance were given by the client alone.
    EXPECT_EQ(sent("7.4"), 0u);
}

// Each tap is a level, however long the server takes.
TEST_F(EquipmentTest, HearsEveryTapOnEnhancing) {
    enter(List{piece(1, HELMET)});
    player.server.give("1:2:100000");
    player.pass(0.5);
    EquipmentGrowView::show(one(1), EquipmentGrowView::Enhance);
    player.pass(1);
    player.server.hold("7.4");
    // All three taps fall into the time when no answer comes. None may be swallowed: stage 1 + 3 =
    // 4.
    for (int i = 0; i < 3; i++) {
        player.tap("btnQH");
        player.pass(0.3);
    }
    player.server.release("7.4");
    player.pass(1);
    EXPECT_EQ(one(1).stage, 4);
}

TEST_F(EquipmentTest, SalvagesWhatWasChosen) {
    Value pieces = List{piece(1, SWORD, Record{{"ownerKey", 1}})};
    // Six idle helmets with stages from 8 (key 2) down to 3 (key 7), beside the worn sword.
    for (int key = 2; key <= 7; key++) pieces.add(piece(key, HELMET, Record{{"stage", 10 - key}}));
    enter(pieces);
    open("btnSalvage");
    tap("btnRecover");
    EXPECT_TRUE(player.reads("没有选择装备哦~"));
    EXPECT_EQ(sent("7.5"), 0u);

    // What was ticked counts only when it is confirmed.
    for (const char* way : {"btnClose", "btnConfirm"}) {
        tap("btnAdd4");
        tap("check");
        tap(way);
    }
    player.server.hold("7.5");
    tap("btnRecover");
    // The preview is open and names what will be lost. Nothing has been sent until it is
    // confirmed.
    EXPECT_TRUE(player.reads("灵猿盔"));
    tap("btnConfirm");
    tap("btnRecover");
    EXPECT_FALSE(player.sees("btnConfirm")) << "it is under way";
    player.server.release("7.5");
    player.pass(3);
    closeAwards();
    ASSERT_EQ(sent("7.5"), 1u);
    const Value fields = player.server.received("7.5")[0].fields;
    // A single piece went out, so the tick made before btnClose was dropped and not added to the
    // confirmed one.
    EXPECT_EQ(fields["panoplyKey2"], 0);
    EXPECT_EQ(model<ModelEquipment>().getEquipmenList().size(), 6u);
    EXPECT_FALSE(one(fields["panoplyKey1"].number()).have);

    // As many as there are slots, and nothing that is worn.
    player.pass(1);
    tap("自动添加");
    // Five idle helmets are left after the first salvage, and they fill the slots up to the fifth.
    // The worn sword must not follow as a sixth, which panoplyKey6 shows below.
    EXPECT_FALSE(player.sees("btnAdd5"));
    player.server.refuse("7.5", FAILED);
    tap("btnRecover");
    tap("btnConfirm");
    // A refusal keeps the choice in its slots, so the player can try again without choosing anew.
    EXPECT_FALSE(player.sees("btnAdd5"));
    EXPECT_EQ(player.server.received("7.5")[1].fields["panoplyKey6"], 0);
    EXPECT_EQ(model<ModelEquipment>().getEquipmenList().size(), 6u);
    // Left and entered again, nothing is chosen.
    tap("btnWhole");
    tap("btnSalvage");
    EXPECT_TRUE(player.sees("btnAdd1"));
}

TEST_F(EquipmentTest, CanBeChosenAsSoonAsItIsThere) {
    enter(List());
    open("btnSalvage");
    tap("自动添加");
    EXPECT_TRUE(player.reads("没有闲置的装备"));
    tap("btnAdd1");
    EXPECT_FALSE(player.sees("check"));
    player.server.push("7.100", Record{{"panoplys", List{piece(1, HELMET)}}});
    player.pass(0.5);
    EXPECT_TRUE(player.sees("check"));

    // The idle helmet doesn't fit slot 2, so the list starts empty although a piece is free. The
    // coat pushed next must appear in the open window.
    EquipChooseView::show(2, 1);
    player.pass(0.5);
    EXPECT_TRUE(player.reads("没有适合的闲置装备"));
    player.server.push("7.100", Record{{"panoplys", List{piece(2, COAT)}}});
    player.pass(0.5);
    EXPECT_FALSE(player.reads("没有适合的闲置装备"));
    EXPECT_TRUE(player.reads("灵猿衣 1阶"));
}

TEST_F(EquipmentTest, FollowsWhatTheServerTells) {
    enter(List{piece(1, HELMET)}, 30);
    EXPECT_EQ(sent("7.2"), 0u);
    CharacterView::show(partner());
    player.pass(0.5);
    tap("属性");
    EXPECT_TRUE(player.reads("队伍等级40级开放"));
    tap("btnClose");
    // A module may open by the story, too.
    TableMetaHelper::getData(DIC_MODULES)[std::to_string(MODULE_EQUIPMENT_SPECIAL)].set("conditions", "1:6");
    tap("属性");
    EXPECT_TRUE(player.reads("暂未开放"));
    tap("btnBack");
    player.server.push("2.107", Record{{"systemKeys", List{MODULE_EQUIPMENT_SPECIAL}}});
    player.pass(0.5);
    // The opening of the module is what makes the client ask for the list, and it asks once.
    EXPECT_EQ(sent("7.2"), 1u);

    open();
    const Equipment& helmet = one(1);
    EquipmentGrowView::show(helmet, EquipmentGrowView::Enhance);
    player.pass(0.5);
    // Key 1 is known and must be updated, key 2 is new and must be added. The open window has to
    // follow the piece it shows to "5/30", with 30 being the team level.
    player.server.push("7.100",
                       Record{{"panoplys", List{piece(1, HELMET, Record{{"stage", 5}}), piece(2, COAT)}}});
    player.pass(0.5);
    EXPECT_EQ(keysOf(model<ModelEquipment>().getEquipmenList()), (std::vector<double>{1, 2}));
    EXPECT_TRUE(player.reads("5/30"));
    tap("btnClose");
    EXPECT_TRUE(player.reads("Lv.5"));
    EXPECT_TRUE(player.reads("灵猿衣"));
}

TEST_F(EquipmentTest, WhatIsRefusedChangesNothing) {
    const int who = 1;
    enter(List{piece(1, HELMET, Record{{"ownerKey", who}}), piece(2, HELMET), piece(3, COAT)});
    auto& all = model<ModelEquipment>();
    Value heard = List();
    // Declared after heard and so destroyed before it, because the listener bound under it writes
    // to heard by reference.
    const Lifetime life;
    for (News event : {ModelEquipment::EQUIPMENT_EQUIP_NOTIFY, ModelEquipment::EQUIPMENT_UNEQUIP_NOTIFY})
        all.events.bind(event, life, [&](const Value& news) { heard.add(news); });

    // A piece that takes another's place sets it free.
    all.equipEquipment_REQ(who, 2);
    player.pass(0.1);
    EXPECT_FALSE(one(1).isWorn());
    EXPECT_EQ(one(2).ownerKey, who);
    EXPECT_EQ(heard[0]["pos"], 1);
    for (const char* service : {"7.6", "7.7"}) player.server.refuse(service, FAILED);
    all.equipEquipment_REQ(who, 3);
    all.unEquip_REQ(2, who);
    player.pass(0.5);
    EXPECT_FALSE(one(3).isWorn());
    EXPECT_EQ(one(2).ownerKey, who);
    // Entry 0 was the success; 1 and 2 are the refused equip and unequip. Listeners are told of a
    // failure too, but with slot 0.
    for (int i : {1, 2}) EXPECT_TRUE(!heard[i]["success"].isYes() && heard[i]["pos"] == 0);
}
