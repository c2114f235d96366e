#include "game/shops/refresh_shop_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/account/model_user.h"
#include "game/common/countdown.h"
#include "game/session/config.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/shops/big_store_main_view.h"
#include "game/shops/model_mall.h"
#include "game/shops/model_refresh_shop.h"
#include "game/shops/offer.h"
#include "game/shops/questions.h"
#include "game/shops/shop_view.h"
#include "game/stage/display.h"
#include "game/text/texts.h"

// A change may cost something, so a shop that is due again at once is changed no more than this.
static constexpr int MOST_CHANGES = 2;
// The clocks may differ a little.
static constexpr double LATE = 1;

RefreshShopView::RefreshShopView(Value given)
    : BaseView(moduleName, std::move(given)),
      shopType(config["shopType"].integer()),
      currency{shopType == ModelMall::MainSceneMall ? RESOURCE_CHONG_ZHI_BI : RESOURCE_GONG_XUN} {
    const bool isTown = shopType == ModelMall::MainSceneMall;
    loadLayout("refreshShop");
    setText("labelTitle", isTown ? "商店" : "功勋商店");
    setPicture("imgResource", currency.getIcon());
    setPicture("imgCost", ModelRefreshShop::getToken(shopType).getIcon());
    setVisible("btnResourceAdd", isTown);
    setVisible("btnStore", isTown);
    setVisible("btnConsole", isTown && ::config().SDK_NAME == "nosdk");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnResourceAdd", [] { goToModule(MODULE_PAY); });
    setHandle("btnStore", [] { createWithMask<BigStoreMainView>(); });
    setHandle("btnConsole", [] { popup<ShopView>(); });
    setHandle("btnRefresh", [this] { askToRefresh(); });
    // What that costs is known when the shop has told how it stands.
    display::setBtnEnabled(getWidget("btnRefresh"), false);

    auto& mall = model<ModelMall>();
    listen(mall, isTown ? ModelMall::OPEN_MAINSCENE_MALL : ModelMall::OPEN_HIDEFAMILY_MALL,
           [this](const Value& answer) {
               if (answer["message"] != 1) return;
               if (!std::exchange(isTold, true))
                   restWhile({"btnRefresh"}, model<ModelMall>(),
                             [this] { return model<ModelMall>().isChanging(shopType); });
               showNewGoods();
           });
    listen(mall, ModelMall::REFRESH_HIDEFAMILY_MALL, [this] {
        engine().audio->playSound("res/sound/normalSound/dakaijiemian.mp3");
        showNewGoods();
    });
    listen(mall, ModelMall::BUY_MALL_OUTFIT, [this] { showGoods(); });
    listen({Event::NOTIFY_RESOURCE_UPDATE, Event::NOTIFY_PROP_UPDATE}, [this] { showOwned(); });
    showOwned();
    showGoods();
    mall.getOpen_REQ(shopType);
}

void RefreshShopView::showOwned() {
    setText("labelResource", numStringFormat(currency.getOwned(), SEVEN_DIGITS));
    setText("labelCost", numStringFormat(ModelRefreshShop::getToken(shopType).getOwned()));
}

// --- The goods

void RefreshShopView::showGoods() {
    const Shop& shop = model<ModelMall>().getShop(shopType);
    std::vector<Goods> all = shop.goods;
    for (Goods& goods : all)
        if (goods.isGone || goods.isTaken) goods.left = 0;
    setVisible("labelWaiting", !shop.isKnown);
    // A shop may use its numbers again for other goods, and sell the same in two places.
    auto tell = [place = 0](const Goods& goods) mutable {
        return std::to_string(place++) + " " + Value(goods.key).key() + " " + goods.thing["id"].key();
    };
    fillList(
        "layerContent", all, [this](Cell& cell, const Goods& goods) { showOne(cell, goods); }, tell);
}

void RefreshShopView::showOne(Cell& cell, const Goods& goods) {
    showOffer(cell, goods);
    cell.setVisible("tag", goods.isBargain);
    auto& mall = model<ModelMall>();
    cell.restWhile({"btnBuy"}, mall, [&mall, key = goods.key] { return mall.isBuying(key); });
    cell.setHandle("btnBuy", [goods] { buy(goods); });
}

// Buys what the player saw when he tapped, whatever stands in its place by then. Coins are spent without a
// question.
void RefreshShopView::buy(const Goods& goods) {
    auto pay = [key = goods.key] { model<ModelMall>().buyOnce_REQ(key); };
    goods.price.currency == RESOURCE_YOU_XI_BI ? pay() : askToBuy(goods, pay);
}

// --- Other goods

void RefreshShopView::showNewGoods() {
    if (question) question->close();
    showGoods();
    showTimeLeft();
}

// Whoever stands in the shop when it is due sees it change. Who asks for that too early pays, so the shop
// itself has to say that it is due.
void RefreshShopView::showTimeLeft() {
    const double due = model<ModelMall>().getShop(shopType).changesAt;
    if (due <= model<ModelUser>().getServerTime()) {
        if (dueInARow++ < MOST_CHANGES) refresh();
        return;
    }
    dueInARow = 0;
    countDown(
        getWidget("labelRereshTime"), due + LATE,
        [](double seconds) { return TimeUtil::formatWordTime(std::max(0., seconds - LATE)); },
        [this] { model<ModelMall>().getOpen_REQ(shopType); });
}

void RefreshShopView::askToRefresh() {
    if (ModelRefreshShop::getToken(shopType).getOwned() > 0) return refresh();
    question = askToRefreshShop(model<ModelRefreshShop>().getRefreshPrice(shopType),
                                lifetime().guard([this] { refresh(); }));
}

void RefreshShopView::refresh() {
    model<ModelMall>().refresh_REQ(shopType);
}
