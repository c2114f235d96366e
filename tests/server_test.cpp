#include "game/account/model_user.h"
#include "game/link/model.h"
#include "game/start/def_modules.h"
#include "game/text/texts.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <filesystem>

class ServerTest : public testing::Test {
protected:
    struct Asking : Model {
        using Model::send;
    };

    Value ask(const std::string& service, const Value& fields = {}) {
        Value heard;
        model<Asking>().send(service, fields, [&](const Value& answer) { heard = answer; });
        player.passUntil(service + " is answered", [&] { return !heard.isNothing(); });
        return heard;
    }
    Role& role() { return player.server.role(); }
    static double amount(int resource) { return model<ModelUser>().getRoleResource(resource); }

    Player player;
};

TEST_F(ServerTest, ACostIsTakenWholeOrNotAtAll) {
    player.enterTown();
    const Value cost = "1:2:300#2:7000:4";
    player.server.on("5.2", [=](Role& role, const Value& fields) {
        role.pay(cost, fields["giftCode"].number());
        return Record();
    });
    const double gold = amount(RESOURCE_YOU_XI_BI);
    EXPECT_EQ(ask("5.2", Record{{"giftCode", 1}})["message"], DONE);
    EXPECT_EQ(amount(RESOURCE_YOU_XI_BI), gold - 300);
    EXPECT_EQ(role().itemCount(7000), 1);
    EXPECT_EQ(ask("5.2", Record{{"giftCode", 1}})["message"], TOO_LITTLE);
    EXPECT_EQ(ask("5.2", Record{{"giftCode", 1000}})["message"], TOO_LITTLE + RESOURCE_YOU_XI_BI);
    EXPECT_EQ(amount(RESOURCE_YOU_XI_BI), gold - 300);
}

TEST_F(ServerTest, AnAwardBringsWhateverItNames) {
    player.enterTown();
    std::string pushed;
    for (const char* push : {"2.101", "2.108", "7.100", "11.100", "11.101", "24.100"})
        model<SocketController>().socket.listenServiceEvent(
            push, [&, push](const Value&) { pushed += std::string(push) + " "; });
    role().show(role().give("1:2:800#2:7001:2#3:2:1#4:1001:1#5:1001:1#2:7002:5:0"));
    player.pass(0.1);
    EXPECT_EQ(pushed, "2.101 11.100 2.108 24.100 7.100 11.101 ");
    EXPECT_EQ(role().partner(2)["level"], 1);
    EXPECT_GT(role().partner(2)["combat"].number(), 1000);
    EXPECT_EQ(role().itemCount(7002), 0);
    EXPECT_EQ(role().give("3:2:1"), "2:5002:50");
    EXPECT_EQ(role().itemCount(5002), 50);
}

TEST_F(ServerTest, ExperienceMakesLevelsAndTheseOpenModules) {
    player.enterTown();
    auto& user = model<ModelUser>();
    EXPECT_FALSE(user.isModuleOpen(MODULE_ARENA));
    const double stamina = amount(RESOURCE_TI_LI);
    player.server.give("1:10:211");
    player.pass(0.1);
    EXPECT_EQ(user.getLevel(), 10);
    EXPECT_EQ(amount(RESOURCE_TI_LI), stamina + 9 * 25);
    EXPECT_TRUE(user.isModuleOpen(MODULE_ARENA));
    EXPECT_FALSE(user.isModuleOpen(MODULE_HAREM));
    role().set("storyIndex", 2);
    role().openModules();
    player.pass(0.1);
    EXPECT_TRUE(user.isModuleOpen(MODULE_HAREM));
}

TEST_F(ServerTest, PartnersGrowAsFarAsTheTeamLets) {
    player.enterTown();
    const double combat = role().partner(1)["combat"].number();
    EXPECT_EQ(role()["combat"], combat);
    player.server.give("1:3:1000000");
    player.pass(0.1);
    EXPECT_EQ(role().partner(1)["level"], 8);
    role().partnerChanged(1, Record{{"realm", 11}, {"quality", 2}});
    player.pass(0.1);
    EXPECT_GT(role().partner(1)["combat"].number(), combat);
    EXPECT_EQ(model<ModelUser>().getRoleValue("combat"), role().partner(1)["combat"]);
}

TEST_F(ServerTest, ARechargeRaisesTheVipLevel) {
    player.enterTown();
    auto& user = model<ModelUser>();
    const double diamonds = amount(RESOURCE_CHONG_ZHI_BI);
    player.server.give("1:16:300", 1);
    player.server.give("1:16:300", 1);
    player.pass(0.1);
    EXPECT_EQ(amount(RESOURCE_CHONG_ZHI_BI), diamonds + 900);
    EXPECT_EQ(user.getVipLevel(), 2);
    EXPECT_EQ(user.getFirstPayRewardState(), ModelUser::RewardWaits);
    EXPECT_EQ(user.getRoleValue("firstString"), "30");
}

TEST_F(ServerTest, WhatWasSpentComesBackWithTime) {
    player.enterTown();
    role().change(RESOURCE_TI_LI, -10);
    player.server.pass(3 * 360 + 1);
    player.pass(0.1);
    EXPECT_EQ(amount(RESOURCE_TI_LI), 53);
    player.server.pass(24 * 3600);
    player.pass(0.1);
    EXPECT_EQ(amount(RESOURCE_TI_LI), 60);
}

TEST_F(ServerTest, EverythingIsThereAtTheNextStart) {
    const std::string folder = testing::TempDir() + "zq-players/";
    player.server.keepIn(folder);
    player.enterTown();
    player.server.give("1:2:800#3:2:1");
    ask("2.17", Record{{"guideString", "7:1"}});
    LocalServer next;
    next.keepIn(folder);
    EXPECT_EQ(next.role(Player::ACCOUNT)["guideString"], "7:1");
    EXPECT_EQ(next.role(Player::ACCOUNT).amount(RESOURCE_YOU_XI_BI), 50800);
    EXPECT_FALSE(next.role(Player::ACCOUNT).partner(2).isNothing());
    EXPECT_TRUE(next.centre.getAccounts().has(Player::ACCOUNT));
    std::filesystem::remove_all(folder);
}
