/*
 * Drags partners between the list and the places of a stronghold's line-up window, and starts
 * attacks from it. The fixture turns a partner or a place into a point on the screen, the drag
 * becomes a 22.1 request, and the tests compare where the model has him afterwards with what the
 * server received. Attacks go out as 22.2, after a question if they would open a gap behind the
 * one who leaves. The window closes when an attack is answered or its own stronghold is lost.
 */
#include "engine/widgets/list_view.h"
#include "game/raid/line_up/sekkoku_attack_battle_view.h"
#include "game/stage/views_manager.h"
#include "tests/support/valley.h"

#include <gtest/gtest.h>

namespace {
class RaidLineUp : public testing::Test {
protected:
    void open(int stronghold, RaidTeam team) {
        SekkokuAttackBattleView::show(Holder::at(stronghold), team);
        player.pass(1);
    }
    Vec2 place(int number) { return middleOf(player.look("Panel_" + std::to_string(number))); }
    static Vec2 middleOf(const Node& node) {
        return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
    }
    // Where the list has him; the list is sorted, so he is found by what the model says.
    Vec2 inList(RaidTeam team, double partner) {
        // find gives the end when he isn't listed, and the index then lies past the last item, so
        // he must be in the team's list.
        const auto all = model<ModelRaidTeams>().getAllBattlePartner(team);
        const auto at = std::ranges::find(all, partner, &RaidPartner::heroKey) - all.begin();
        auto& list = dynamic_cast<ListView&>(player.look("scroll"));
        return middleOf(*list.getItem(static_cast<int>(at)));
    }
    static bool isOpen() { return viewsManager().isOpen(SekkokuAttackBattleView::moduleName); }

    Holder player{2};
};
} // namespace

TEST_F(RaidLineUp, DefendersComeAndGo) {
    open(1, RaidTeam::Defense);
    EXPECT_FALSE(player.sees("btnFight"));
    EXPECT_EQ(player.read("labBattleRate"), "0/5");
    player.drag(inList(RaidTeam::Defense, Holder::partner(0).id), place(2));
    player.pass(1);
    EXPECT_EQ(Holder::standing(0).fatherKey, 1);
    EXPECT_EQ(Holder::standing(0).position, 2);
    EXPECT_EQ(player.read("labBattleRate"), "1/5");
    // A tap on somebody who stands there moves nobody.
    player.tap(place(2));
    player.pass(1);

    // labHoldRate lies outside the places, so the drop sends position 0 and takes him out. The two
    // requests counted below are this and the first drag; the tap between sent none.
    player.drag(place(2), player.look("labHoldRate").toScreen()({5, 5}));
    player.pass(1);
    EXPECT_EQ(Holder::standing(0).fatherKey, 0);
    const auto sent = player.server.received("22.1");
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0].fields["position"], 2);
    EXPECT_EQ(sent[1].fields["position"], 0);
}

TEST_F(RaidLineUp, WhoIsRefusedGoesBack) {
    open(1, RaidTeam::Defense);
    player.server.refuse("22.1", 3);
    player.drag(inList(RaidTeam::Defense, Holder::partner(0).id), place(2));
    player.pass(1);
    EXPECT_EQ(Holder::standing(0).fatherKey, 0);
    EXPECT_EQ(player.read("labBattleRate"), "0/5");
}

TEST_F(RaidLineUp, ExplorersStayWhereTheyAre) {
    model<ModelSekkokuAttack>().explore_REQ(2, 4, Holder::partner(0).id);
    player.pass(1);
    open(1, RaidTeam::Defense);
    // They stand at the end of the list.
    dynamic_cast<ListView&>(player.look("scroll")).scrollTo(100);
    player.pass(1);
    player.drag(inList(RaidTeam::Defense, Holder::partner(0).id), place(2));
    player.pass(1);
    EXPECT_TRUE(player.server.received("22.1").empty());
}

TEST_F(RaidLineUp, AnAttackIsOneRequestAndClosesTheWindow) {
    open(3, RaidTeam::Attack);
    player.server.hold("22.2");
    // The window stays open until the answer, so the second tap still meets the button and must
    // not send a second attack.
    player.tap("btnFight");
    player.tap(middleOf(player.look("btnFight")));
    player.pass(0.5);
    EXPECT_TRUE(isOpen());
    player.server.release("22.2");
    player.pass(1);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(player.server.received("22.2").size(), 1u);
}

// Behind the third stronghold lie two: who leaves it for one of them opens the way to all that it covered.
TEST(RaidGaps, AreAskedAboutBeforeTheyOpen) {
    Holder player(3);
    auto& raid = model<ModelSekkokuAttack>();
    // The first partner defends 3 and is set for the attack on 4 as well. As long as the second
    // stands in 3, it stays covered. Position 0 takes him out, and then the first one's leaving
    // would lose 1, 2 and 3.
    model<ModelRaidTeams>().formation_REQ(Holder::partner(0).id, 1, RaidTeam::Defense, 3);
    model<ModelRaidTeams>().formation_REQ(Holder::partner(0).id, 1, RaidTeam::Attack, 4);
    model<ModelRaidTeams>().formation_REQ(Holder::partner(1).id, 2, RaidTeam::Defense, 3);
    player.pass(1);
    EXPECT_TRUE(raid.getLostByAttack(4).empty()) << "somebody stays";
    model<ModelRaidTeams>().formation_REQ(Holder::partner(1).id, 0, RaidTeam::Defense, 3);
    player.pass(1);
    EXPECT_EQ(raid.getLostByExploring(Holder::partner(0).id).size(), 3u);
    SekkokuAttackBattleView::show(Holder::at(4), RaidTeam::Attack);
    player.pass(1);
    player.tap("btnFight");
    player.pass(1);
    EXPECT_TRUE(player.reads("迎客亭、冰溪渡、寒梅驿"));
    player.tap("btnCancel");
    player.pass(0.5);
    EXPECT_TRUE(player.server.received("22.2").empty());
    player.tap("btnFight");
    player.pass(1);
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_EQ(player.server.received("22.2").size(), 1u);
}

TEST_F(RaidLineUp, ALostStrongholdHasNoTeam) {
    open(2, RaidTeam::Defense);
    // The loss of another stronghold comes first, to show that the window heeds which one fell.
    player.server.push("22.100", Record{{"message", 1}, {"fatherKey", 1}});
    player.pass(1);
    EXPECT_TRUE(isOpen());
    player.server.push("22.100", Record{{"message", 1}, {"fatherKey", 2}});
    player.pass(1);
    EXPECT_FALSE(isOpen());
}
