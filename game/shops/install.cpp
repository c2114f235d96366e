/*
 * Ties the shops to the rest of the game: first their requests, then the windows that open them,
 * then what is asked for or refreshed at certain turns. Two window classes serve four shops, told
 * apart by the shopType they are given. What is registered are functions that look up the models
 * when they run, so installing reads nothing of the player's state.
 */
#include "game/account/model_user.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/shops/big_store_main_view.h"
#include "game/shops/model_mall.h"
#include "game/shops/model_refresh_shop.h"
#include "game/shops/model_shop_guild.h"
#include "game/shops/refresh_shop_view.h"
#include "game/shops/shop_guild_view.h"

static void addServices() {
    using ServiceMeta::add;
    // Opening and changing a shop share this list of answer fields, since ModelMall puts both
    // answers through the same take().
    const std::vector<AnswerField> shop{"message",
                                        listOf("mallOutfits", {"baseMallKey", "fatherKey", "limitCount",
                                                               "priceString", "stime", "etime", "haveCount"}),
                                        "lastTime", "moenyCount", "depleteCount"};
    add("16.0", "进入商店", {"mallType"}, shop);
    add("16.1", "购买商品", {"baseMallKey", "buyNnum"}, {"message"});
    add("16.2", "刷新商店", {"mallType"}, shop);
    add("3.3", "发送游戏命令", {"cmdString"}, {"message"});
}

template <class View>
static std::function<void()> openShop(int mallType) {
    // The type is captured by value because the function outlives this call. RefreshShopView reads
    // it back from its config under the same name, "shopType".
    return [mallType] { popup<View>(Record{{"shopType", mallType}}); };
}

void installShops(Rooms& rooms) {
    addServices();
    rooms.add({.number = MODULE_SHOP,
               .open = openShop<RefreshShopView>(ModelMall::MainSceneMall),
               .building = 4,
               .redPoint = "hao_4"});
    rooms.showBars(BigStoreMainView::moduleName, {.resource = {1, 2}});
    rooms.add({.number = MODULE_SHOP_FAMILY, .open = openShop<RefreshShopView>(ModelMall::HiddenFamilyMall)});
    // What waits in the arena's shop also shows over the arena.
    rooms.add({.number = MODULE_SHOP_ARENA,
               .open = openShop<ShopGuildView>(ModelMall::ArenaMall),
               .redPoint = "hao_9"});
    rooms.add({.number = MODULE_SHOP_GUILD, .open = openShop<ShopGuildView>(ModelMall::SectMall)});

    rooms.onEnterGame(DataTurn::ArenaShop, MODULE_ARENA,
                      [] { model<ModelMall>().getOpen_REQ(ModelMall::ArenaMall); });
    rooms.onEnterGame(DataTurn::Sect, MODULE_GUILD, [] {
        // Whether there is a sect is tested when this runs, not at installation, as the player may
        // join or leave one in between.
        if (model<ModelUser>().getSect()) model<ModelMall>().getOpen_REQ(ModelMall::SectMall);
    });
    // Whoever stands in a shop at midnight sees what its changes cost today.
    for (int shop : {ModelMall::HiddenFamilyMall, ModelMall::MainSceneMall})
        rooms.onEnterGame(DataTurn::ArenaShop, [shop] {
            // A shop that has had no successful answer yet isn't asked for here. Each of the two
            // functions holds its own shop number.
            if (model<ModelMall>().getShop(shop).isKnown) model<ModelMall>().getOpen_REQ(shop);
        });
    // This one call sets the points of both the arena's and the sect's shop.
    rooms.onRefreshRedPoints(RedPointTurn::ArenaShop, [] { model<ModelShopGuild>().updateRed(); });
    rooms.onRefreshRedPoints(RedPointTurn::Shops,
                             [] { model<ModelRefreshShop>().refreshMainsceneShopstate(); });
}
