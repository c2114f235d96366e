/*
 * Drives a simulated player from the first purchase button through a payment to the claimed gift.
 * Readings that depend on a window or an answer follow a pass, which gives both time to settle.
 */
#include "game/partners/model_role.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

TEST(FirstPay, LeadsFromThePurchaseToTheGift) {
    Player player;
    player.enterTown();
    EXPECT_FALSE(player.sees("btnFPayRed"));
    player.tap("btnFPay");
    player.pass(0.5);
    EXPECT_EQ(player.read("btnOperate"), "充值");

    player.server.give("1:16:60");
    player.pass(0.5);
    EXPECT_EQ(player.read("btnOperate"), "领取");
    // What was refused can be tried again.
    player.server.refuse("20.6", 3);
    // The refused claim must leave the button usable: the second tap sends 20.6 again, so two
    // requests are counted, and its accepted answer removes the button.
    player.tap("btnOperate");
    player.pass(0.5);
    player.server.answer("20.6", Record());
    player.tap("btnOperate");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("20.6").size(), 2);
    EXPECT_FALSE(player.sees("btnOperate"));
    player.tap("btnClose");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("btnFPay"));
}

// The local server gives what the window shows, once.
TEST(FirstPay, BringsAPartner) {
    Player player;
    player.enterTown();
    player.server.give("1:16:60");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnFPayRed"));
    player.tap("btnFPay");
    player.pass(0.5);
    player.tap("btnOperate");
    player.pass(2);
    EXPECT_TRUE(model<ModelRole>().getCharacterByBaseId(116));
}
