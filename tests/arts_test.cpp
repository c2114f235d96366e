/*
 * Plays the arts through their windows and through ModelXinfa, against the local server. enter()
 * gives the player his arts by the server's 24.0 record; the tests then pour true qi into them,
 * raise them, equip them or send them back to their beginning. Many hold, refuse or delay an
 * answer, to see that the window and the model agree with the server afterwards. The last test
 * checks the strength formula alone, without a player.
 */
#include "game/account/model_user.h"
#include "game/arts/model_xinfa.h"
#include "game/arts/xinfa_equip_item.h"
#include "game/arts/xinfa_grow_view.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/items/xinfa_strength.h"
#include "game/partners/model_role.h"
#include "game/session/def_resource.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {

// These are kinds of art, sent as fatherKey. The numbers that art() and pour() take are wakeKeys,
// which enter() counts from 1 in the order of its list.
constexpr int METAL = 1001, WOOD = 1002, METAL_GUARD = 1006, COMMON_METAL = 2001, POWER_METAL = 3001;
constexpr int HERO = 1;

// A player of level 60 with these arts, numbered from 1, 1000 true qi and gold for a level or two.
class Arts : public testing::Test {
protected:
    // With an owner and position of 0 the arts are carried by nobody. They are part of the role
    // before it enters, so the login can already tell of them.
    void enter(const std::vector<int>& arts, int level = 60) {
        Value awakes = List();
        for (int id : arts)
            awakes.add(Record{{"wakeKey", awakes.size() + 1},
                              {"fatherKey", id},
                              {"level", 1},
                              {"stage", 1},
                              {"vitality", 0},
                              {"ownerKey", 0},
                              {"position", 0}});
        player.enterTown(Record{{"guideString", "99:1"},
                                {"needGuide", 0},
                                {"level", level},
                                {"24.0", Record{{"awakes", awakes}}}});
        player.server.give("1:14:1000");
        player.pass(0.5);
    }
    static const Art& art(int number) { return *model<ModelXinfa>().getXinfaInstance(number); }
    static double owned(int resource) { return model<ModelUser>().getRoleResource(resource); }
    static int attack() { return model<ModelRole>().getCharacterByBaseId(HERO)->attack; }
    // A drag from the middle to the same middle is a finger that stays down for the given time.
    void hold(const std::string& button, double seconds) {
        const Node& node = player.look(button);
        const Vec2 middle = node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
        player.drag(middle, middle, seconds);
    }
    void pour(int number) {
        XinfaGrowView::open(number);
        player.pass(0.5);
    }

    Player player;
};

} // namespace

// Whoever reaches the level sees what he has owned since before.
TEST_F(Arts, AreThereWhenTheirModuleOpens) {
    // Level 27 is below what the module needs, so the art is on the server but not in the model.
    // The experience lifts him over that level, and the model has to fetch the art without a
    // login.
    enter({METAL}, 27);
    EXPECT_TRUE(model<ModelXinfa>().getArts().empty());
    player.server.role().gainExperience(100000);
    player.pass(1);
    EXPECT_EQ(model<ModelXinfa>().getArts().size(), 1);
}

// A finger that stays fills the ring, and a full one rises for gold.
TEST_F(Arts, ArePouredFullAndRise) {
    enter({METAL});
    // The art has to be carried, or its level wouldn't show in the partner's attack.
    model<ModelXinfa>().equipXinfa_REQ({HERO, 1}, 1);
    player.pass(0.5);
    const double gold = owned(RESOURCE_YOU_XI_BI);
    const int before = attack();
    pour(1);
    EXPECT_TRUE(player.reads("使技能额外提升70点金属性攻击"));
    hold("btnOperate", 1);
    player.pass(0.4);
    // About 30 flow in a second. The allowance of 3 is there because the exact amount depends on
    // when the finger goes up.
    EXPECT_NEAR(art(1).vitality, 30, 3);
    EXPECT_EQ(player.read("labelProgress"), numberToString(art(1).vitality) + "/60");

    hold("btnOperate", 3);
    player.pass(0.5);
    // Three seconds would bring 90, but only 30 are missing: pouring stops at the full ring and
    // the art rises. Exactly 60 of the 1000 true qi are gone.
    EXPECT_EQ(art(1).level, 2);
    // The vitality isn't set back when the art rises. The window shows only what lies above the 60
    // of the first level, so 60 reads as 0/70.
    EXPECT_EQ(art(1).vitality, 60);
    EXPECT_EQ(owned(RESOURCE_ZHEN_QI), 940);
    EXPECT_EQ(owned(RESOURCE_YOU_XI_BI), gold - 2600);
    EXPECT_EQ(player.read("labelProgress"), "0/70");
    EXPECT_EQ(attack(), before + 20);
}

// Whatever the server does, what flows is either in the art or still there, and the button works again.
TEST_F(Arts, LoseNothingWhileTheyArePoured) {
    enter({METAL});
    pour(1);
    const Node& button = player.look("btnOperate");
    const Vec2 on = button.toScreen()({40, 30});
    // The finger slides off the button before it goes up. That takes back what has flowed, so
    // nothing is sent and all 1000 are still there.
    player.drag(on, on + Vec2{0, -150}, 1);
    player.pass(0.2);
    EXPECT_TRUE(player.server.received("24.2").empty());
    EXPECT_EQ(player.read("labelQi"), "真气:1000");

    // Now the request goes out and is refused. Ring and true qi have to return to what the server
    // knows.
    player.server.refuse("24.2", FAILED);
    hold("btnOperate", 0.5);
    player.pass(0.5);
    EXPECT_EQ(player.read("labelProgress"), "0/60");
    EXPECT_EQ(player.read("labelQi"), "真气:1000");

    // Closed before the answer comes.
    player.server.answer("24.2", {});
    // Held until the window is closed, so that the answer finds no window to change.
    player.server.hold("24.2");
    hold("btnOperate", 0.5);
    // Other news doesn't take it out of the ring again.
    player.server.give("1:2:1");
    player.pass(0.1);
    // What was poured stays visible while its answer is missing, even when news of something else
    // redraws the window.
    EXPECT_NE(player.read("labelProgress"), "0/60");
    player.tap("btnClose");
    player.server.release("24.2");
    player.pass(0.5);
    // The late answer must not open the window again.
    EXPECT_FALSE(viewsManager().isOpen(XinfaGrowView::moduleName));
}

// What grows may have become another art in the server's eyes.
TEST_F(Arts, ShowWhatTheyHaveBecome) {
    enter({METAL});
    // The wakeKey stays 1 and only the fatherKey changes, so the window still belongs to this art
    // but has to show the new name.
    player.server.answer("24.2", Record{{"message", 1}, {"wakeKey", 1}, {"fatherKey", WOOD}});
    pour(1);
    hold("btnOperate", 0.2);
    player.pass(0.5);
    EXPECT_TRUE(player.reads(ArtTables::getXinfaBaseData(WOOD)->name));
}

TEST_F(Arts, WithoutTrueQiTheWayToItOpens) {
    enter({METAL});
    // Takes away exactly what enter() gave, so nothing is left to pour.
    player.server.give("1:14:-1000");
    player.pass(0.2);
    pour(1);
    player.tap("btnOperate");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("真气"));
    EXPECT_TRUE(viewsManager().isOpen("game.views.fastget.FastgetView"));
}

TEST_F(Arts, AreMadeOfPiecesAndRiseByThem) {
    enter({});
    player.server.give("2:6101:12#2:7126:85");
    player.tap("btnXinfa");
    player.pass(0.5);
    player.tap("碎片");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("数量:12/10"));
    player.tap("btnCompose");
    player.pass(3);
    // Ten of the twelve pieces are used for the new art, and two remain.
    EXPECT_TRUE(player.reads("数量:2/10"));
    ASSERT_EQ(model<ModelXinfa>().getArts().size(), 1);
    // Taps at the edge of the screen, to take away what the composing has brought up.
    for (int i = 0; i < 2; i++) player.tap(Vec2{10, 300});
    player.pass(1);

    player.tap("未使用");
    player.pass(0.5);
    player.tap("btnOperate");
    player.tap("btnStepup");
    player.pass(0.5);
    // As long as nobody knows whether it has risen, he pays for no other stage.
    for (const char* service : {"24.0", "24.4"}) player.server.hold(service);
    player.tap("btnOperate");
    // The line breaks after the request was sent, so it is open whether the server has raised the
    // art. With 24.0 held too, the client can't find out yet.
    player.server.cut();
    player.pass(0.5);
    player.tap("btnOperate");
    player.pass(0.1);
    // The second tap came in that uncertain time and must not send, and pay for, another request.
    EXPECT_EQ(player.server.received("24.4").size(), 1u);
    for (const char* service : {"24.0", "24.4"}) player.server.release(service);
    player.pass(0.5);
    player.tap("btnOperate");
    player.pass(1);
    EXPECT_EQ(model<ModelXinfa>().getArts()[0].stage, 2);
    // The next stage takes ten pieces, of which two are left.
    EXPECT_TRUE(player.reads("2/10"));
    // What comes in changes only the page that is there.
    player.tap("btnLevel");
    // News that redraws the window while the level page is open: it must not jump back to the page
    // of the stages.
    player.server.give("1:2:1");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("等级:1/"));
    // Back on the page of the stages, two of ten pieces are too few, so the button opens the way
    // to get more instead of asking the server.
    player.tap("btnStep");
    player.tap("btnOperate");
    player.pass(0.5);
    EXPECT_TRUE(viewsManager().isOpen("game.views.fastget.FastgetView"));
}

TEST_F(Arts, MayRiseForNothing) {
    enter({METAL});
    // A fixed answer, so the test depends only on how the client deals with a row without a price.
    player.server.answer("24.4", Record{{"wakeKey", 1}, {"stage", 2}});
    // Without a price there are no pieces to count: the window must not show 0/0, and the button
    // has to work all the same.
    TableMetaHelper::getData(DIC_XIN_FA_STEP_CONFIG)["1"].set("something", {});
    XinfaGrowView::open(1, XinfaGrowView::STEP);
    player.pass(0.5);
    EXPECT_FALSE(player.reads("0/0"));
    player.tap("btnOperate");
    player.pass(0.5);
    EXPECT_EQ(art(1).stage, 2);
}

// Which of five arts may go where, by what is there already.
TEST_F(Arts, ShareAnElementWhereTheyServeOneSkill) {
    // By number: 1 and 6 are METAL, 2 and 7 WOOD, 3 the guard, 4 the common and 5 the power metal.
    // The lists of fitting arts below use these numbers.
    enter({METAL, WOOD, METAL_GUARD, COMMON_METAL, POWER_METAL, METAL, WOOD});
    // Slots 1 and 2 are neighbours, and so are 3 and 4. With wood in slot 2, slot 1 takes only
    // wood, and 7 is the one still free. isChange asks what may replace the art in the slot, which
    // then no longer counts as a neighbour itself; used arts are left out.
    const struct {
        const char* what;
        std::vector<std::pair<int, int>> used; // art and slot
        int slot;
        bool isChange;
        std::string fitting;
    } cases[] = {{"the best first, and nothing of another skill", {}, 1, false, "4 1 2 6 7 "},
                 {"a passive skill takes guards", {}, 5, false, "1 2 3 6 7 "},
                 {"the neighbour's element counts", {{2, 2}}, 1, false, "7 "},
                 {"alone it can be replaced by any", {{1, 3}}, 3, true, "5 2 6 7 "},
                 {"beside another only by its like", {{1, 3}, {6, 4}}, 3, true, "5 "}};
    auto& arts = model<ModelXinfa>();
    for (auto& [what, used, slot, isChange, fitting] : cases) {
        for (auto [number, place] : used) arts.equipXinfa_REQ({HERO, place}, number);
        player.pass(0.2);
        std::string found;
        // The order counts too, as the better arts have to come first.
        for (const Art& art : arts.getFitting({HERO, slot}, isChange).arts)
            found += numberToString(art.wakeKey) + " ";
        EXPECT_EQ(found, fitting) << what;
        // Each case starts with empty slots, so what was put on for this one has to come off
        // again.
        for (auto [number, place] : used) arts.unEquip_REQ(number, place);
        player.pass(0.2);
    }
}

// Given to a partner beside his skill, exchanged, and taken off.
TEST_F(Arts, AreCarriedByPartners) {
    enter({METAL, COMMON_METAL});
    const int before = attack();
    // The slot is shown by itself on top of everything, without the window it usually belongs to.
    auto slot = std::make_shared<XinfaEquipItem>();
    slot->show({HERO, 1});
    slot->setPosition(500, 300);
    viewsManager().addToTop(slot);
    // The slot is empty and there are arts that fit, so it is marked.
    EXPECT_TRUE(player.sees("red"));
    player.tap("slot");
    player.pass(0.5);
    player.tap("btnUse");
    player.pass(0.5);
    EXPECT_GT(attack(), before);
    EXPECT_EQ(player.read("labelLevel"), "1");

    // Which of the two was offered first doesn't matter, so its number is read here and compared
    // after the exchange.
    const double first = model<ModelXinfa>().getXinfaInstance(ArtSlot{HERO, 1})->wakeKey;
    player.tap("slot");
    player.pass(0.5);
    player.tap("btnChange");
    player.pass(0.5);
    player.tap("btnUse");
    player.pass(0.5);
    EXPECT_NE(model<ModelXinfa>().getXinfaInstance(ArtSlot{HERO, 1})->wakeKey, first);
    // An exchange has to free the old art, or it could never be chosen again.
    EXPECT_FALSE(model<ModelXinfa>().getXinfaInstance(first)->isUsed());
    player.tap("btnUnequip");
    player.pass(0.5);
    EXPECT_FALSE(viewsManager().isOpen(XinfaGrowView::moduleName));
    // Exactly the attack from the beginning: nothing of either art may remain.
    EXPECT_EQ(attack(), before);
}

// What is heard late of another slot leaves the window that is open by then.
TEST_F(Arts, KeepTheirWindowWhateverBecomesOfOthers) {
    enter({METAL, WOOD});
    auto& arts = model<ModelXinfa>();
    player.server.slowDown([] { return 12; });
    // The answer takes twelve seconds and so arrives when the window of art 2 is already open.
    // That window must neither close nor turn to art 1.
    arts.equipXinfa_REQ({HERO, 1}, 1);
    pour(2);
    player.pass(13);
    EXPECT_TRUE(art(1).isUsed());
    EXPECT_EQ(player.read("labelName"), art(2).base->name);
    arts.unEquip_REQ(1, 1);
    player.pass(13);
    EXPECT_FALSE(art(1).isUsed());
    // Taking off the art that the window shows does close it, as in the test before. This one was
    // art 1, while the window shows art 2.
    EXPECT_TRUE(viewsManager().isOpen(XinfaGrowView::moduleName));
}

TEST_F(Arts, GoBackToTheirBeginning) {
    enter({METAL, WOOD, METAL_GUARD});
    auto& arts = model<ModelXinfa>();
    // Arts 1 and 2 get the 60 they need and rise. Art 3 stays as it was, so there is nothing in it
    // to give back.
    for (int number : {1, 2}) {
        arts.injectZQ_REQ(number, 60);
        arts.levelup_REQ(number);
    }
    player.pass(0.5);
    player.tap("btnXinfa");
    player.tap("还原");
    player.tap("btnRecover");
    EXPECT_TRUE(player.reads("没有选择心法哦~"));

    // What was ticked counts only when it is confirmed.
    player.tap("btnAdd1");
    player.pass(0.5);
    player.tap("check");
    player.tap("btnClose");
    player.pass(0.5);
    EXPECT_TRUE(arts.tempXinfaRecover.empty());
    // Chooses by itself those that have grown, which are two of the three.
    player.tap("btnAuto");
    EXPECT_EQ(arts.tempXinfaRecover.size(), 2);
    player.tap("btnRecover");
    player.pass(1);
    // The request has numbered places for the arts, and one that isn't used is sent as 0.
    EXPECT_EQ(player.server.received("24.7").at(0).fields["awakeKey3"], 0);
    EXPECT_FALSE(art(1).hasGrown() || art(2).hasGrown());
    // Two arts took 60 each, 120 in all. Nine tenths of that, 108, come back, which leaves 988.
    EXPECT_EQ(owned(RESOURCE_ZHEN_QI), 1000 - 120 + 108);

    player.pass(3);
    for (int i = 0; i < 2; i++) player.tap(Vec2{10, 300});
    player.pass(1);
    player.tap("btnAuto");
    EXPECT_TRUE(player.reads("没有可以还原的心法"));
    // What the server tells while he chooses can be chosen.
    player.tap("btnAdd1");
    player.pass(0.5);
    // All arts are at their beginning, so the window has nothing to tick.
    EXPECT_FALSE(player.sees("check"));
    // With a vitality of 30 the new art counts as grown even at its first level, and the open
    // window has to add it by itself.
    arts.addNewXinfaInstance(List{Record{{"wakeKey", 9}, {"fatherKey", WOOD}, {"vitality", 30}}});
    player.pass(0.5);
    EXPECT_TRUE(player.sees("check"));
}

// Six go back at once; who chose more decides anew about the rest.
TEST_F(Arts, GoBackOnlyWhenTheyWereChosen) {
    enter({METAL, METAL, METAL, METAL, METAL, METAL, METAL});
    auto& arts = model<ModelXinfa>();
    for (int number = 1; number <= 7; number++) {
        // Five true qi are enough to make an art count as grown, without a new level.
        arts.injectZQ_REQ(number, 5);
        arts.tempXinfaRecover.push_back(number);
    }
    player.pass(0.5);
    arts.recoverXinfa_REQ();
    player.pass(0.5);
    EXPECT_FALSE(art(6).hasGrown());
    // The seventh was chosen but not sent, so it keeps what it has. The choice is emptied all the
    // same.
    EXPECT_TRUE(art(7).hasGrown());
    EXPECT_TRUE(arts.tempXinfaRecover.empty());
}

TEST(ArtStrength, GrowsWithLevelAndStage) {
    // Each level after the first adds a tenth of levelUp: 50 and 200 give 70 at level 2, and 5
    // percent more, 73.5, become 74. Without levelUp neither level nor percentage counts, and 5
    // stays 5 at level 9.
    const struct {
        Value first, levelUp;
        int level, percentage;
        double strength;
    } cases[] = {
        {50, 200, 1, 0, 50}, {50, 200, 2, 0, 70}, {50, 200, 2, 5, 74}, {5, 50, 20, 9, 110}, {5, {}, 9, 9, 5}};
    for (auto& [first, levelUp, level, percentage, strength] : cases)
        EXPECT_EQ(xinfaStrength(Record{{"initValue", first}, {"levelUp", levelUp}},
                                Record{{"percentage", percentage}}, level),
                  strength);
}
