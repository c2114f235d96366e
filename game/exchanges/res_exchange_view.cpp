#include "game/exchanges/res_exchange_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

struct Exchange {
    int resource;
    const char *title, *icon, *sound;
};
static constexpr const char* DRINK = "res/sound/normalSound/goumaitili.mp3";
static constexpr Exchange EXCHANGES[] = {
    {RESOURCE_YOU_XI_BI, "是否花费钻石兑换金币", "#common/money.png",
     "res/sound/normalSound/duihuanjinbi.mp3"},
    {RESOURCE_TI_LI, "是否花费钻石兑换体力?", "#common/common_icon_tili.png", DRINK},
    {RESOURCE_JING_LI, "是否花费钻石兑换精力?", "#common/common_icon_jingli.png", DRINK}};

static const Exchange& exchangeOf(int resource) {
    for (const Exchange& exchange : EXCHANGES)
        if (exchange.resource == resource) return exchange;
    throw Error("nothing is exchanged for resource " + std::to_string(resource));
}

ResExchangeView::ResExchangeView(Value given)
    : BaseView(moduleName, std::move(given)), resource(config["resource"].integer()) {
    loadLayout("resExchange");
    setText("labelTitle", exchangeOf(resource).title);
    for (const char* icon : {"iconBought", "iconBatchBought"}) setPicture(icon, exchangeOf(resource).icon);
    setHandle("btnClose", [this] { close(); });
    setHandle("btnExchange", [this] { buy(); });
    setHandle("btnBatch", [this] { showBatch(true); });
    setHandle("btnBatchCancel", [this] { showBatch(false); });
    setHandle("btnBatchConfirm", [this] { buyBatch(); });
    refresh();
}

void ResExchangeView::refresh() {
    auto& mall = model<ModelMall>();
    const auto next = mall.getNext(resource);
    setText("labelCount", "(今日已兑换次数:" + std::to_string(mall.getBoughtToday(resource)) + "/" +
                              std::to_string(mall.getDayLimit(resource)) + ")");
    setText("labelPrice", next.price);
    setText("labelBought", next.amount);

    // Gold can be exchanged several times at once, from some VIP level on.
    const Value rule = splitText(TableMetaHelper::getSystemByKey("MALL_MULTI_CONVERT"), ':');
    const bool isAllowed =
        resource == RESOURCE_YOU_XI_BI && model<ModelUser>().getVipLevel() >= rule[0].number();
    batch = isAllowed ? mall.getBatch(resource, rule[1].integer()) : ModelMall::Offer();
    setText("labelBatch", batch.purchases);
    setText("labelBatchPrice", batch.price);
    setText("labelBatchBought", batch.amount);
    showBatch(false);
}

void ResExchangeView::showBatch(bool shown) {
    setVisible("layerSingle", !shown);
    setVisible("layerBatch", shown);
    Node &single = getWidget("btnExchange"), &several = getWidget("btnBatch");
    several.setVisible(batch.purchases > 0);
    const float middle = getSize().width / 2,
                aside = several.isVisible() ? middle - several.getPosition().x : 0;
    single.setPosition(middle + aside, single.getPosition().y);
}

// Heard at once: the amounts follow when the server has agreed.
void ResExchangeView::playSound() {
    engine().audio->playSound(exchangeOf(resource).sound);
}

void ResExchangeView::buy() {
    model<ModelMall>().getMallSpecial_REQ(resource);
    playSound();
    close();
}

void ResExchangeView::buyBatch() {
    showBatch(false);
    model<ModelMall>().getMallSpecial_REQ(resource, batch.purchases, lifetime().guard([this] { refresh(); }));
}
