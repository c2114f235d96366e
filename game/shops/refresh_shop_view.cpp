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

// A shop that is still due after it was changed waits this long before it is asked again.
static constexpr double TRIES_AGAIN = 10;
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
    setPicture("imgCost", "res/icon/" + ModelRefreshShop::getToken(shopType)["noBgIcon"].text());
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
               if (!std::exchange(isTold, true)) display::setBtnEnabled(getWidget("btnRefresh"), true);
               showNewGoods();
           });
    listen(mall, ModelMall::REFRESH_HIDEFAMILY_MALL, [this] {
        engine().audio->playSound("res/sound/normalSound/dakaijiemian.mp3");
        showNewGoods();
    });
    listen(mall, ModelMall::BUY_MALL_OUTFIT, [this] { showGoods(); });
    listen(Event::NOTIFY_RESOURCE_UPDATE, [this] { showOwned(); });
    showOwned();
    showGoods();
    mall.getOpen_REQ(shopType);
}

void RefreshShopView::showOwned() {
    setText("labelResource", numStringFormat(currency.getOwned(), SEVEN_DIGITS));
}

// --- The goods

void RefreshShopView::showGoods() {
    const std::vector<Goods>& all = model<ModelMall>().getShop(shopType).goods;
    setVisible("labelWaiting", all.empty());
    fillList("layerContent", all, [this](Cell& cell, const Goods& goods) { showOne(cell, goods); });
}

void RefreshShopView::showOne(Cell& cell, const Goods& goods) {
    showOffer(cell, goods);
    cell.setVisible("tag", goods.isBargain);
    Widget& button = cell.getWidget("btnBuy");
    display::setBtnEnabled(button, !model<ModelMall>().isBuying(goods.key));
    cell.setHandle("btnBuy", [this, goods, &button] { buy(button, goods); });
}

// Buys what the player saw when he tapped, whatever stands in its place by then. Coins are spent without a
// question.
void RefreshShopView::buy(Widget& button, const Goods& goods) {
    auto pay = [key = goods.key, button = Weak(&button)] {
        if (button) display::setBtnEnabled(*button, false);
        model<ModelMall>().getbuyMallOutfit_REQ(key, 1, [button](bool succeeded) {
            if (!succeeded && button) display::setBtnEnabled(*button, true);
        });
    };
    goods.price.currency == RESOURCE_YOU_XI_BI ? pay() : askToBuy(goods, pay);
}

// --- Other goods

void RefreshShopView::showNewGoods() {
    if (question) question->close();
    setText("labelCost", numStringFormat(model<ModelMall>().getShop(shopType).tokens));
    showGoods();
    showTimeLeft();
}

// Whoever stands in the shop when it is due sees it change. Who asks for that too early pays, so the shop
// itself has to say that it is due.
void RefreshShopView::showTimeLeft() {
    const double now = model<ModelUser>().getServerTime(),
                 due = model<ModelMall>().getShop(shopType).changesAt, again = changedAt + TRIES_AGAIN;
    if (std::max(due, again) <= now) {
        changedAt = now;
        return refresh();
    }
    countDown(
        getWidget("labelRereshTime"), std::max(due + LATE, again),
        [](double seconds) { return TimeUtil::formatWordTime(std::max(0., seconds - LATE)); },
        [this] { model<ModelMall>().getOpen_REQ(shopType); });
}

void RefreshShopView::askToRefresh() {
    if (model<ModelMall>().getShop(shopType).tokens > 0) return refresh();
    question = askToRefreshShop(model<ModelRefreshShop>().getRefreshPrice(shopType),
                                lifetime().guard([this] { refresh(); }));
}

void RefreshShopView::refresh() {
    model<ModelMall>().refresh_REQ(shopType, untilAnswered("btnRefresh"));
}
