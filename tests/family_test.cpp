#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/session/def_resource.h"
#include "game/stage/views_manager.h"
#include "game/trials/family/hidden_families.h"
#include "game/trials/family/hidden_family_addition.h"
#include "game/trials/family/model_hidden_family.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

using namespace HiddenFamilies;

namespace {
// Somebody who has played for long, before the gates of the hidden families.
class Family : public testing::Test {
protected:
    void enter() {
        player.enterTown(Player::VETERAN);
        open();
    }
    // The same with the run somewhere else.
    void enterWith(const Value& run) {
        player.enterTown(Player::VETERAN);
        player.server.role().own("13.0").merge(run);
        open();
    }
    void open() {
        app().rooms.find(MODULE_HIDDENFAMILY)->open();
        player.pass(2);
    }
    static const FamilyRun& run() { return *model<ModelHiddenFamily>().getRun(); }
    Vec2 middleOf(const std::string& name) const {
        const Node& node = player.look(name);
        return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
    }

    // The best who are left take the free places.
    void fillLineUp() {
        player.tap("Button_21");
        player.pass(1);
        for (int place = 1; place <= 5; place++) {
            const auto& members = model<ModelEmbattle>().listCharacters();
            const int placed = model<ModelEmbattle>().numEmbattleCharacter();
            if (placed == 5 || !members.at(static_cast<size_t>(placed)).canJoin) break;
            if (std::ranges::count(members, place, &LineUpMember::position)) continue;
            const auto& list = dynamic_cast<const ListView&>(player.look("scrollList"));
            const Rect cell = list.placeOf(placed);
            player.drag(list.getContent().toScreen()({cell.x + cell.width / 2, cell.y + cell.height / 2}),
                        middleOf("Panel_" + std::to_string(place)));
            player.pass(0.5);
        }
    }
    // Fights the next host and comes back; true when he was beaten.
    bool fight() {
        fillLineUp();
        const int host = run().host;
        player.tap("btnFight");
        player.passUntil("they fight", [&] { return player.sees("btnSkip"); });
        player.tap("btnSkip");
        player.passUntil("it is over", [&] { return player.sees("Panel_ui") || player.sees("Button_ck"); });
        player.pass(3);
        player.tap(Vec2{540, 40});
        player.passUntil("the player is back",
                         [&] { return viewsManager().getCurrentSceneName() == "MainScene"; });
        player.pass(1);
        return run().host > host || run().schedule == FamilyRun::Complete;
    }
    void openChest() {
        player.tap("Panel_close");
        player.pass(1.5);
        player.tap(Vec2{540, 40});
        player.pass(0.5);
        player.tap(Vec2{540, 40});
        player.pass(1);
    }

    Player player;
};
} // namespace

TEST_F(Family, IsPlayedToItsEnd) {
    enter();
    const double merit = model<ModelUser>().getRoleResource(RESOURCE_GONG_XUN);
    for (int host = 101; host < 109; host++) {
        ASSERT_TRUE(fight()) << host;
        openChest();
        EXPECT_EQ(run().host, host + 1);
    }
    ASSERT_TRUE(fight());
    EXPECT_TRUE(player.reads("桃源陶家的馈赠"));
    player.tap("btnGet");
    player.pass(1);
    player.tap("btnContinueFight");
    EXPECT_TRUE(player.reads("请选择一种加成属性"));
    player.tap("layPhoto");
    player.tap("btnContinueFight");
    player.pass(2);
    openChest();
    EXPECT_EQ(run().host, 201);
    ASSERT_EQ(run().additions.size(), 1u);
    EXPECT_TRUE(player.reads(run().additions[0].getText()));
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_GONG_XUN), merit + 8 * 10 + 20 + 50);
}
