/*
 * Plays the game's shops by opening their windows, tapping buttons and reading labels, then
 * compares this with what the server received. The goods come either from the server's own shop,
 * whose state a test may edit, or from prepared answers that sell() puts in place of it. The
 * town's shop and its store are two windows on the same goods, while the shops of the arena and
 * the sect list their tables and hear only counts from the server. A purchase or a change of goods
 * costs something, so many tests hold answers back or cut the line and then count requests, to
 * prove that nothing is paid twice.
 */
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/arena/model_competition_room.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/session/config.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/shops/model_mall.h"
#include "game/shops/model_refresh_shop.h"
#include "game/shops/model_shop_guild.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <cmath>
#include <ranges>

namespace {
// These are keys of items, not of goods; keyOf finds the goods for them. sell() writes the token's
// 7111 into its text once more, so the two have to stay the same.
constexpr int TOWN_TOKEN = 7111, PILLS = 7102, STONES = 7127, GEAR = 1201, SHARDS = 5201;

// What the town's shop sells, by the thing.
int keyOf(int item) {
    // Other shops may sell the same item, so the row has to match both the item and the town's
    // kind of shop.
    return LocalServer::row(DIC_MALL_OUTFIT_CONFIG, item, "fatherKey", ModelMall::MainSceneMall,
                            "mallType")["id"]
        .integer();
}

std::string nameOf(int item) {
    return LocalServer::itemRow(item)["name"].text();
}

// The veteran has all modules open, so any shop can be entered without playing up to it.
class ShopsTest : public testing::Test {
protected:
    ShopsTest() { player.enterTown(Player::VETERAN); }

    // The second lets the window appear and the shop's answer arrive. With a server that is slowed
    // down or held, the window is there without its goods.
    void open(int module) {
        app().rooms.find(module)->open();
        player.pass(1);
    }
    // Counts from the start of the test. Where earlier steps may have sent some, a test keeps the
    // number from before and compares the difference.
    size_t asked(const char* service) const { return player.server.received(service).size(); }
    // The things that were obtained are shown until a tap.
    void takeThings() {
        player.pass(2);
        player.tap(Vec2{10, 400});
        player.pass(1);
    }
    void haveTokens(int count) {
        Role& role = player.server.role();
        // changeItem takes a difference, so the bag ends up with exactly this count, whatever it
        // held.
        role.changeItem(TOWN_TOKEN, count - role.itemCount(TOWN_TOKEN));
        player.pass(0.1);
    }
    // Lets a shop sell only these: goods, price and how many are left.
    struct Offered {
        // By default one thing of which one is left, with two hours until the goods change. A left
        // of -1 stands for no limit, and places says how often the same goods stand in the shop.
        int key, left = 1;
        double lastTime = 7200;
        int places = 1, bought = 0;
        // That of its row, if none is given.
        Value price{};
    };
    // Opening the shop asks 16.0 and changing its goods asks 16.2; both get this answer until the
    // next call. Calling it while a window is open therefore prepares what the window hears next.
    // The bag and the text about tokens are set together, so that they agree.
    void sell(Offered offered, int tokens = 0, int paid = 0) {
        haveTokens(tokens);
        const Value row = LocalServer::row(DIC_MALL_OUTFIT_CONFIG, offered.key);
        Value goods = List();
        for (int i = 0; i < offered.places; i++)
            goods.add(Record{{"baseMallKey", offered.key},
                             {"fatherKey", row["fatherKey"]},
                             {"limitCount", offered.left},
                             {"priceString", offered.price.isNothing() ? row["priceString"] : offered.price},
                             {"stime", 0},
                             {"etime", 0},
                             {"haveCount", offered.bought}});
        const Value shop = Record{{"mallOutfits", goods},
                                  {"lastTime", offered.lastTime},
                                  {"moenyCount", paid},
                                  {"depleteCount", "2:7111:" + std::to_string(tokens)}};
        for (const char* service : {"16.0", "16.2"}) player.server.answer(service, shop);
    }
    // Returns the client's own shop by reference, so a later look shows what has changed since.
    static const Shop& town() { return model<ModelMall>().getShop(ModelMall::MainSceneMall); }

    Player player;
};
} // namespace

// --- The town's shop and that for merit

TEST_F(ShopsTest, EachThingIsSoldOnceUntilTheGoodsChange) {
    // First the shop as the server fills it, then the same shop with one thing chosen by the test.
    // The choice is written into the server's state while the window is closed, since opening it
    // asks anew.
    open(MODULE_SHOP);
    EXPECT_EQ(town().goods.size(), 6u);
    player.tap("btnClose");
    Value state = player.server.role().own("shops")[std::to_string(ModelMall::MainSceneMall)];
    for (int item : {PILLS, STONES}) {
        // With a single thing offered, the one btnBuy on the screen and goods.at(0) are certain to
        // mean the same.
        state.set("offered", List{keyOf(item)});
        open(MODULE_SHOP);
        // A copy from before the purchase. Its price still names what is paid with, so getOwned
        // can be asked again afterwards and must be lower by the amount.
        const Goods goods = town().goods.at(0);
        const double held = model<ModelProp>().getPropNum(item), money = goods.price.getOwned();
        player.tap("btnBuy");
        player.pass(0.5);
        // Only diamonds are worth a question.
        EXPECT_EQ(player.sees("btnConfirm"), item == PILLS);
        if (item == PILLS) player.tap("btnConfirm");
        takeThings();
        EXPECT_EQ(model<ModelProp>().getPropNum(item), held + goods.each);
        EXPECT_EQ(goods.price.getOwned(), money - goods.price.amount);
        EXPECT_FALSE(player.sees("btnBuy"));
        player.tap("btnClose");
        player.pass(0.5);
    }

    // It stays so until the goods change: here for a token.
    const double tokens = model<ModelProp>().getPropNum(TOWN_TOKEN);
    open(MODULE_SHOP);
    EXPECT_FALSE(player.sees("btnBuy"));
    player.tap("btnRefresh");
    // The second tap comes before the first is answered. It must not cost another token, which the
    // two checks below prove: one request, one token less.
    player.tap("btnRefresh");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnBuy"));
    EXPECT_EQ(asked("16.2"), 1u);
    EXPECT_EQ(player.read("labelCost"), numberToString(tokens - 1));
}

// The goods last 7200 seconds. The server passes 7100 at once and the client 110 more, which
// together goes beyond the end, so the shop asks by itself and no token is taken.
TEST_F(ShopsTest, TheGoodsChangeByThemselvesForNothing) {
    open(MODULE_SHOP);
    const double tokens = model<ModelProp>().getPropNum(TOWN_TOKEN);
    EXPECT_TRUE(player.read("labelRereshTime").starts_with("1小时59分"));
    player.server.pass(7100);
    player.pass(110);
    EXPECT_EQ(asked("16.2"), 1u);
    EXPECT_EQ(model<ModelProp>().getPropNum(TOWN_TOKEN), tokens);
    EXPECT_TRUE(player.read("labelRereshTime").starts_with("1小时59分"));

    // Also when nobody was there.
    player.tap("btnClose");
    // 8000 seconds are more than the two hours, so the goods ran out while the window was closed.
    // Opening it must bring new ones, again for nothing.
    player.server.pass(8000);
    open(MODULE_SHOP);
    EXPECT_EQ(asked("16.2"), 2u);
    EXPECT_EQ(model<ModelProp>().getPropNum(TOWN_TOKEN), tokens);
}

// A change may cost something: a server that never says when its shop is due isn't asked on and on.
TEST_F(ShopsTest, AShopThatIsDueForEverChangesTwice) {
    for (bool isRefused : {false, true}) {
        // With a lastTime of 0 each answer says that the goods are due at once, so a client that
        // simply obeys would ask without end. Two requests in a minute are what is allowed,
        // whether they are answered or refused.
        sell({.key = 5, .lastTime = 0});
        if (isRefused) player.server.refuse("16.2", FAILED);
        const size_t before = asked("16.2");
        open(MODULE_SHOP);
        player.pass(60);
        EXPECT_EQ(asked("16.2"), before + 2) << isRefused;
        player.tap("btnClose");
        player.pass(0.5);
    }
}

// Who asks for new goods too early pays for them. The client's clock may have been told late.
TEST_F(ShopsTest, OnlyTheShopItselfKnowsThatItIsDue) {
    auto& user = model<ModelUser>();
    // Puts the client's clock 12 seconds back. It is read in seconds but set in milliseconds,
    // hence the factor.
    user.setServerTime((user.getServerTime() - 12) * 1000);
    open(MODULE_SHOP);
    const double tokens = model<ModelProp>().getPropNum(TOWN_TOKEN);
    player.server.pass(7100);
    // Since opening about 1 + 7100 + 95 = 7196 seconds have passed, 4 short of the 7200, so
    // nothing may be asked yet. The 20 seconds that follow go beyond it, and the change is free.
    player.pass(95);
    EXPECT_EQ(asked("16.2"), 0u);
    player.pass(20);
    EXPECT_EQ(asked("16.2"), 1u);
    EXPECT_EQ(model<ModelProp>().getPropNum(TOWN_TOKEN), tokens);
}

// A change may have been made although nobody heard of it: another would cost something.
TEST_F(ShopsTest, NothingIsPaidBeforeTheShopHasToldHowItStands) {
    sell({.key = 5}, 1);
    // Each answer now takes 12 seconds, so the window opens without knowing its goods. A tap on
    // the button in that time must send nothing.
    player.server.slowDown([] { return 12; });
    open(MODULE_SHOP);
    EXPECT_TRUE(player.reads("掌柜正在上货"));
    player.tap("btnRefresh");
    player.pass(12);
    EXPECT_EQ(asked("16.2"), 0u);
    EXPECT_TRUE(player.reads("进阶丹"));
    EXPECT_FALSE(player.reads("掌柜正在上货"));
    player.server.slowDown({});

    // Now the change is sent but its answer doesn't come, and neither does the shop's state. The
    // second tap, 25 seconds later, must still send nothing, since the first may have been carried
    // out.
    for (const char* service : {"16.0", "16.2"}) player.server.hold(service);
    player.tap("btnRefresh");
    player.pass(25);
    player.tap("btnRefresh");
    EXPECT_EQ(asked("16.2"), 1u);
    // Prepares what the shop tells once it is asked: other goods and no token left, so the change
    // did happen. After that the button works again, and as the token is gone it asks for diamonds
    // first.
    sell({.key = 9}, 0);
    player.server.release("16.0");
    player.pass(1);
    player.tap("btnRefresh");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("是否花费10立即刷新?"));
    EXPECT_EQ(asked("16.2"), 1u);
}

// The price of a change rises with those already paid for: 10 at first, 15 after two, 30 after
// eight, and it stays there after 25. The question alone must not send anything.
TEST_F(ShopsTest, WithoutATokenAChangeHasItsPrice) {
    const struct {
        int paid;
        const char* price;
    } cases[] = {{0, "10"}, {2, "15"}, {8, "30"}, {25, "30"}};
    for (auto& [paid, price] : cases) {
        sell({.key = 5}, 0, paid);
        open(MODULE_SHOP);
        player.tap("btnRefresh");
        player.pass(0.5);
        EXPECT_TRUE(player.reads(std::string("是否花费") + price + "立即刷新?")) << paid;
        EXPECT_EQ(asked("16.2"), 0u);
        player.tap("btnCancel");
        player.pass(0.5);
        player.tap("btnClose");
        player.pass(0.5);
    }
    // He was asked about goods that are gone by themselves meanwhile.
    sell({.key = 5, .lastTime = 20});
    open(MODULE_SHOP);
    player.tap("btnRefresh");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnConfirm"));
    // While the question stands, the goods run out after 20 seconds. It was about goods that are
    // gone, so it must close by itself.
    sell({.key = 9, .lastTime = 0});
    player.pass(22);
    EXPECT_FALSE(player.sees("btnConfirm"));
    // One request when the first goods ended, and one more because the prepared answer is due
    // again at once.
    EXPECT_EQ(asked("16.2"), 2u);
}

// The question names goods 5, and behind it the shop changes to goods 9. What is confirmed must be
// what was read, so the request has to name 5, and its refusal must not mark the goods that stand
// there now.
TEST_F(ShopsTest, WhatWasNamedIsBought) {
    sell({.key = 5, .lastTime = 20});
    open(MODULE_SHOP);
    player.tap("btnBuy");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("是否花费50购买进阶丹x50"));
    sell({.key = 9});
    player.pass(22);
    EXPECT_TRUE(player.reads(nameOf(LocalServer::row(DIC_MALL_OUTFIT_CONFIG, 9)["fatherKey"].integer())));
    player.server.refuse("16.1", 116002);
    player.tap("btnConfirm");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("16.1").back().fields["baseMallKey"], 5);
    EXPECT_FALSE(town().goods[0].isSoldOut());

    // A refusal frees the button. A purchase that got no answer is never repeated; the shop tells what became
    // of it.
    for (int i = 0; i < 2; i++) {
        player.tap("btnBuy");
        player.pass(0.5);
        player.tap("btnConfirm");
        player.pass(0.5);
    }
    // The refused purchase from before and the two of the loop, each of which needed the button to
    // work again.
    EXPECT_EQ(asked("16.1"), 3u);
    player.server.hold("16.1");
    player.tap("btnBuy");
    player.pass(0.5);
    player.tap("btnConfirm");
    // Prepared after the purchase was sent: the shop will say that one has been bought. Within the
    // 13 seconds the client gives up waiting and asks the shop, which is why the count stays at 4
    // and the button goes.
    sell({.key = 9, .left = 4, .bought = 1});
    player.pass(13);
    EXPECT_EQ(asked("16.1"), 4u);
    EXPECT_FALSE(player.sees("btnBuy"));
}

// One thing for each tab of the store. They are put together by hand, as sell() offers a single
// kind of goods.
TEST_F(ShopsTest, TheStoreSortsTheGoodsOfTheSameShop) {
    Value goods = List();
    for (int item : {GEAR, PILLS, SHARDS}) {
        const int key = keyOf(item);
        const Value row = LocalServer::row(DIC_MALL_OUTFIT_CONFIG, key);
        goods.add(Record{{"baseMallKey", key},
                         {"fatherKey", row["fatherKey"]},
                         {"limitCount", item == GEAR ? 3 : -1},
                         {"priceString", row["priceString"]},
                         {"haveCount", 0}});
    }
    player.server.answer("16.0", Record{{"mallOutfits", goods}, {"lastTime", 7200}, {"depleteCount", ""}});
    // An empty record is enough for a purchase to succeed; what was bought the client then counts
    // for itself.
    player.server.answer("16.1", Record());
    open(MODULE_SHOP);
    player.tap("btnStore");
    player.pass(1);
    EXPECT_EQ(player.read("labName"), "祝红绫(星墨石)");
    EXPECT_TRUE(player.sees("btnGetMoney") && player.sees("btnAddD")) << "his purse";
    player.tap("btn_tab_2");
    player.pass(0.5);
    EXPECT_EQ(player.read("labName"), nameOf(GEAR));
    player.tap("cellLayer");
    player.pass(0.5);
    // Raises the number from 1 to 2. Of the 3 allowed 2 are then bought, which the label shows
    // without the shop being asked again.
    player.tap("btnJia");
    player.tap("btnBuy");
    player.pass(1);
    EXPECT_EQ(player.server.received("16.1").back().fields["buyNnum"], 2);
    EXPECT_EQ(player.read("labRate"), "2/3");
    player.tap("btn_tab_3");
    player.pass(0.5);
    EXPECT_EQ(player.read("labRate"), "2/3");
}

// The store sells as many as the server allows, the shop each thing once.
TEST_F(ShopsTest, TheShopAndItsStoreCountForThemselves) {
    // The goods have no limit, so after the purchase they aren't sold out and the store may sell
    // more. The shop must nevertheless remember by itself that it has sold its one piece, even
    // when the window is opened again.
    sell({.key = 12, .left = -1});
    player.server.answer("16.1", Record());
    open(MODULE_SHOP);
    player.tap("btnBuy");
    player.pass(1);
    EXPECT_FALSE(player.sees("btnBuy"));
    EXPECT_FALSE(town().goods.at(0).isSoldOut());
    player.tap("btnClose");
    player.pass(0.5);
    open(MODULE_SHOP);
    EXPECT_FALSE(player.sees("btnBuy")) << "not before the goods change";
    // The last answer of the shop said that there are no tokens. The label has to follow the bag
    // instead.
    haveTokens(1);
    EXPECT_EQ(player.read("labelCost"), "1") << "the bag knows";
    player.tap("btnRefresh");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnBuy"));

    // Once the server counts the purchase, it also knows when they can be bought again.
    auto lookAgain = [&] {
        player.tap("btnClose");
        player.pass(0.5);
        open(MODULE_SHOP);
    };
    // The purchase is answered the first time and lost the second time. Either way the shop's
    // count decides in the end whether the button is there.
    for (bool isLost : {false, true}) {
        if (isLost) player.server.hold("16.1");
        player.tap("btnBuy");
        sell({.key = 12, .left = 0, .bought = 1});
        player.pass(13);
        // After an answer the client has no reason to ask the shop, so the window is opened anew.
        // When the answer was lost, it asks by itself within the 13 seconds.
        if (!isLost) lookAgain();
        EXPECT_FALSE(player.sees("btnBuy"));
        // Nothing bought and one left again, as after a change of goods, so the button must
        // return.
        sell({.key = 12});
        lookAgain();
        EXPECT_TRUE(player.sees("btnBuy")) << isLost;
    }
}

// The server's count says only whether the shop has sold them already, and may change.
TEST_F(ShopsTest, GoodsWithoutALimitHaveNone) {
    const int key = keyOf(SHARDS);
    // Takes the limit out of the loaded table itself. Now left says only whether the shop's piece
    // is still there: with 0 the shop has no button, but the store still sells more than one.
    TableMetaHelper::getData(DIC_MALL_OUTFIT_CONFIG)[std::to_string(key)].set("limitString", {});
    for (int left : {0, 1}) {
        SCOPED_TRACE(left);
        sell({.key = key, .left = left});
        open(MODULE_SHOP);
        EXPECT_EQ(player.sees("btnBuy"), left > 0);
        player.tap("btnStore");
        player.pass(1);
        EXPECT_FALSE(player.sees("soldOut"));
        player.tap("cellLayer");
        player.pass(0.5);
        player.tap("btnMax");
        EXPECT_GT(Value(player.read("labNum")).number(), 1);
        // Closes the window for the number, then the store, then the shop, so that the next round
        // starts from the town.
        for (const char* button : {"btnCancel", "btnClose", "btnClose"}) {
            player.tap(button);
            player.pass(0.5);
        }
    }
}

TEST_F(ShopsTest, TheTableNamesThePriceWhereTheServerDoesNot) {
    for (auto& [told, shown] : {std::pair{"", "60"}, {"1:45", "45"}}) {
        // A price told by the server wins over that of the row: 1:45 is shown as 45 in the shop
        // and in the store alike.
        sell({.key = keyOf(SHARDS), .price = told});
        open(MODULE_SHOP);
        EXPECT_EQ(player.read("labelPrice"), shown);
        player.tap("btnStore");
        player.pass(1);
        EXPECT_EQ(player.read("labPayNum"), shown);
        for (int windows = 0; windows < 2; windows++) {
            player.tap("btnClose");
            player.pass(0.5);
        }
    }
}

TEST_F(ShopsTest, WhatStandsThereTwiceIsSoldTogether) {
    sell({.key = 12, .places = 2});
    player.server.answer("16.1", Record());
    open(MODULE_SHOP);
    // The list's first place, as a number. If buying removed or moved an item, the list would be
    // laid out anew and this would change.
    const auto place = [&] {
        return dynamic_cast<ListView&>(player.look("layerContent")).getItem(0)->getPosition().x;
    };
    const float before = place();
    player.tap("btnBuy");
    EXPECT_FALSE(player.sees("btnBuy"));
    EXPECT_EQ(place(), before) << "both stay where they are";
}

TEST_F(ShopsTest, DevelopersMaySendCommands) {
    open(MODULE_SHOP);
    EXPECT_FALSE(player.sees("btnConsole"));
    player.tap("btnClose");
    player.pass(0.5);
    // Keeps the channel's name while another is set. It is put back as soon as the window is open,
    // since the window decides on opening whether it has the button.
    const std::string channel = std::exchange(config().SDK_NAME, "nosdk");
    open(MODULE_SHOP);
    config().SDK_NAME = channel;
    player.tap("btnConsole");
    player.pass(0.5);
    player.write("inputCommand", "add 1 100");
    player.tap("btnSend");
    // Unlike a purchase, the same command may be sent twice in a row, so two taps make two
    // requests.
    player.tap("btnSend");
    player.pass(0.5);
    // Stops the test here if it fails, as the next line reads the first request.
    ASSERT_EQ(asked("3.3"), 2u);
    EXPECT_EQ(player.server.received("3.3")[0].fields["cmdString"], "add 1 100");
    player.tap("btnExit");
}

// The light needs a token and more than 200 diamonds: 200 with tokens is too little, 201 is
// enough, and 500 without a token is not.
TEST_F(ShopsTest, ATokenAndDiamondsLightTheTownsShop) {
    auto light = [&](int diamonds, int tokens) {
        Role& role = player.server.role();
        role.change(RESOURCE_CHONG_ZHI_BI, diamonds - role.amount(RESOURCE_CHONG_ZHI_BI));
        haveTokens(tokens);
        player.pass(0.5);
        // Changed amounts alone don't have to move the light; this call works it out again from
        // what the client knows now.
        model<ModelRefreshShop>().refreshMainsceneShopstate();
        return getModuleOperateState(MODULE_SHOP);
    };
    EXPECT_FALSE(light(200, 3));
    EXPECT_TRUE(light(201, 3));
    EXPECT_FALSE(light(500, 0));
}

// --- The shops of the arena and the sect

TEST_F(ShopsTest, PurchasesCountInTheirOwnShop) {
    player.server.role().own("12.0").set("location", 80);
    // The rank was written on the server alone. Entering the arena tells it to the client, which
    // needs it to decide about rewards.
    model<ModelCompetitionRoom>().getEnter_REQ();
    player.pass(1);
    EXPECT_TRUE(getModuleOperateState(MODULE_SHOP_ARENA));
    open(MODULE_SHOP_ARENA);
    EXPECT_EQ(player.read("labelNum"), "20000");

    // The first that a day limits.
    player.look("武学心得");
    player.tap("btnAward");
    player.pass(0.5);
    for (const char* text : {"等级10 可购买", "排名1000 可购买", "排名200 可购买", "排名50 可购买"})
        EXPECT_TRUE(player.reads(text)) << text;

    // Bought while another tab is there: it counts where it belongs, and only once.
    player.server.hold("16.1");
    const int key = 211;
    // Sent twice while the answer is held back. The second has to be dropped, because the first
    // may already have been paid for.
    model<ModelMall>().getbuyMallOutfit_REQ(key, 1);
    model<ModelMall>().getbuyMallOutfit_REQ(key, 1);
    // The answer now finds another tab. It must be counted by the key of its goods, not by what is
    // on the screen, so the props keep a count of 0.
    player.tap("btnDaoJu");
    player.server.release("16.1");
    takeThings();
    EXPECT_EQ(asked("16.1"), 1u);
    const auto& shop = model<ModelShopGuild>();
    const auto rewards = shop.getGoods(ModelMall::ArenaMall, ModelShopGuild::Rewards);
    EXPECT_EQ(rewards.back().key, key);
    EXPECT_TRUE(rewards.back().isSoldOut());
    for (const Goods& goods : shop.getGoods(ModelMall::ArenaMall, ModelShopGuild::Props))
        EXPECT_EQ(goods.bought, 0);
}

// The server only counts, and what it leaves out stays as it was.
TEST_F(ShopsTest, AnExchangeShopSellsWhatTheTablesList) {
    const int limited = 203;
    // A reference to the client's list, so size and contents are those after the latest answer.
    const auto& goods = model<ModelMall>().getShop(ModelMall::ArenaMall).goods;
    const auto left = [&] { return std::ranges::find(goods, limited, &Goods::key)->left; };
    // Key and count come as texts here and must be understood as numbers. With 2 bought 3 are
    // left, and the empty list that follows must leave it at 3 instead of starting anew.
    const Value told = List{Record{{"baseMallKey", std::to_string(limited)}, {"haveCount", "2"}}};
    open(MODULE_SHOP_ARENA);
    const size_t all = goods.size();
    for (const Value& counts : {told, Value(List())}) {
        player.server.answer("16.0", Record{{"mallOutfits", counts}});
        model<ModelMall>().getOpen_REQ(ModelMall::ArenaMall);
        player.pass(0.5);
        EXPECT_EQ(goods.size(), all);
        EXPECT_EQ(left(), 3);
    }
}

// The greatest number is what he owns divided by the price, rounded down. With 9 tokens at 2 each
// that is 4, and with nothing owned it is 0.
TEST_F(ShopsTest, AnExchangeShopTakesWhatItsPricesName) {
    Role& role = player.server.role();
    role.change(RESOURCE_RONG_YU, -role.amount(RESOURCE_RONG_YU));
    const struct {
        const char* price;
        double owned;
    } cases[] = {{"1:3000", role.amount(RESOURCE_CHONG_ZHI_BI)}, {"2:7111:2", 9}, {"7:50", 0}};
    haveTokens(9);
    for (auto& [price, owned] : cases) {
        SCOPED_TRACE(price);
        TableMetaHelper::getData(DIC_MALL_OUTFIT_CONFIG)["201"].set("priceString", price);
        open(MODULE_SHOP_ARENA);
        // Several goods have a button of this name, so the first item's own is looked up and
        // tapped by its place on the screen.
        Node* first = dynamic_cast<ListView&>(player.look("daoJuPanel")).getItem(0)->find("btnBuy");
        player.tap(first->toScreen()({20, 20}));
        player.pass(0.5);
        player.tap("btnMax");
        EXPECT_EQ(player.read("labNum"), numberToString(std::floor(owned / Price::of(price).amount)));
        for (const char* button : {"btnCancel", "btnClose"}) {
            player.tap(button);
            player.pass(0.5);
        }
    }
}

TEST_F(ShopsTest, RewardsFollowTheRankWhileTheShopIsOpen) {
    player.server.role().own("12.0").set("location", 80);
    model<ModelCompetitionRoom>().getEnter_REQ();
    open(MODULE_SHOP_ARENA);
    // A tab's red point stands for a reward that can be had.
    auto isLit = [&] {
        const Node* red = player.look("btnAward").find("red");
        return red && red->isVisible();
    };
    EXPECT_TRUE(isLit());
    for (auto [before, current] : {std::pair{80, 5000}, {5000, 80}}) {
        // push only sends the message. The server's own state is set as well, so that both agree
        // if the client asks.
        player.server.role().own("12.0").set("location", current);
        player.server.push("12.100", Record{{"message", 1}, {"before", before}, {"current", current}});
        player.pass(0.5);
        // Rank 80 has rewards waiting and 5000 has none. Falling must put the tab's and the
        // module's light out, and rising again must light them, with the window open all the time.
        EXPECT_EQ(isLit(), current == 80);
        EXPECT_EQ(getModuleOperateState(MODULE_SHOP_ARENA), current == 80);
    }
}

// Each room has its own way into its shop. Closing the shop has to lead back to that room, where
// the same door is seen again, and not to the town.
TEST_F(ShopsTest, EveryDoorLeadsToItsShop) {
    const struct {
        int module;
        const char *door, *shop, *owned;
    } doors[] = {{MODULE_ARENA, "btnMall", "荣誉商店", "labelNum"},
                 {MODULE_HIDDENFAMILY, "Button_11", "功勋商店", "labelResource"},
                 {MODULE_GUILD, "building4", "宗门秘宝", "labelNum"}};
    for (auto& [module, door, shop, owned] : doors) {
        open(module);
        player.tap(door);
        player.pass(1);
        EXPECT_EQ(player.read("labelTitle"), shop);
        EXPECT_EQ(player.read(owned), "20000") << shop;
        EXPECT_TRUE(player.sees("btnBuy")) << shop;
        // More of what is paid with is earned in the room below.
        player.tap(player.sees("btnAdd") ? "btnAdd" : "btnClose");
        player.pass(1);
        EXPECT_FALSE(player.sees("btnBuy")) << shop;
        EXPECT_TRUE(player.sees(door)) << shop;
    }
}

// Who is told that a purchase failed tries again, and would pay twice.
TEST_F(ShopsTest, APurchaseWhoseAnswerWasLostIsKnownAllTheSame) {
    open(MODULE_SHOP_ARENA);
    const int pills = 201;
    for (bool isLineCut : {false, true}) {
        // The outcome is the index: answers[1] counts successes and answers[0] failures. Exactly
        // one success is expected, so a failure reported first would show as well.
        int answers[2] = {};
        player.server.hold("16.1");
        model<ModelMall>().getbuyMallOutfit_REQ(pills, 1, [&](bool succeeded) { answers[succeeded]++; });
        player.pass(1);
        // It was sold, but nobody hears so.
        Value shop = player.server.role().own("shops")["1"];
        // Writes the sale into the server's count, as if it had been carried out. The count is 1
        // the first time and 2 the second, so the client can tell by the rise that its purchase
        // went through.
        shop["bought"].set(std::to_string(pills), isLineCut ? 2 : 1);
        if (isLineCut) player.server.cut();
        player.pass(20);
        EXPECT_EQ(answers[true], 1) << isLineCut;
        EXPECT_EQ(answers[false], 0) << isLineCut;
    }
    // One request for each of the two purchases: neither the wait nor the cut line made the client
    // send it again.
    EXPECT_EQ(asked("16.1"), 2u);
}

TEST_F(ShopsTest, ADayAllowsSoMany) {
    const int book =
        LocalServer::row(DIC_MALL_OUTFIT_CONFIG, 7108, "fatherKey", ModelMall::ArenaMall, "mallType")["id"]
            .integer();
    open(MODULE_SHOP_ARENA);
    // Searches again at each call, since an answer may have replaced the list's contents.
    auto left = [&] {
        return std::ranges::find(model<ModelMall>().getShop(ModelMall::ArenaMall).goods, book, &Goods::key)
            ->left;
    };
    model<ModelMall>().getbuyMallOutfit_REQ(book, 3);
    takeThings();
    // A day allows 5, so after buying 3 there are 2 left. With the new day the full 5 are back,
    // without the window being opened again.
    EXPECT_EQ(left(), 2);
    EXPECT_TRUE(player.reads("今日可购买2次"));
    player.server.pass(24 * 3600);
    player.pass(15);
    EXPECT_EQ(left(), 5);
}

// The keys are sent past the window, which wouldn't offer them, so the server has to refuse by
// itself. Rank 80 is good enough for 200 but not for 50.
TEST_F(ShopsTest, TheServerSellsRewardsOnlyToThoseWhoEarnedThem) {
    // The arena's for a rank of 200 and 50, the sect's for its levels 4 and 6.
    const struct { int key, isSold; } cases[] = {{212, 1}, {213, 0}, {308, 1}, {309, 0}};
    player.server.role().own("12.0").set("location", 80);
    for (auto& [key, isSold] : cases) {
        int answers[2] = {};
        model<ModelMall>().getbuyMallOutfit_REQ(key, 1, [&](bool succeeded) { answers[succeeded]++; });
        takeThings();
        // isSold is the index of the outcome that must have come, and it must have come once.
        EXPECT_EQ(answers[isSold], 1) << key;
    }
}

TEST_F(ShopsTest, SomethingStandsOnEveryShelfOfTheStore) {
    open(MODULE_SHOP);
    player.tap("btnStore");
    player.pass(0.5);
    // The goods are drawn anew each time, so one look would prove little. Twenty rounds through
    // the three tabs make a shelf that is sometimes empty likely to show.
    for (int i = 0; i < 20; i++) {
        for (const char* tab : {"btn_tab_2", "btn_tab_3", "btn_tab_1"}) {
            player.tap(tab);
            player.pass(0.1);
            EXPECT_FALSE(player.sees("labelNothing")) << tab;
        }
        model<ModelMall>().refresh_REQ(ModelMall::MainSceneMall);
        player.pass(0.2);
    }
}
