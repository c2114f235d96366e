/*
 * Offers gold, stamina or energy for diamonds, as a short question or as a window with a single
 * purchase and, for gold, several at once. The window remembers the offers it shows in `next` and
 * `batch`, which refresh() takes from ModelExchange at the start and at each CHANGED. buy() and
 * buyBatch() compare them with the model's present offers and send a request only if they are
 * equal. The second constructor uses the same layout for a mere message with a button to confirm.
 */
#include "game/exchanges/res_exchange_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/exchanges/questions.h"
#include "game/stage/display.h"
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

// Throws for a resource without a row, such as RESOURCE_SKILL_POINT, so callers can use the result
// unchecked.
static const Exchange& exchangeOf(int resource) {
    for (const Exchange& exchange : EXCHANGES)
        if (exchange.resource == resource) return exchange;
    throw Error("nothing is exchanged for resource " + std::to_string(resource));
}

static std::string countText(int resource) {
    const auto& exchange = model<ModelExchange>();
    return "(今日已兑换次数:" + std::to_string(exchange.getBoughtToday(resource)) + "/" +
           std::to_string(exchange.getDayLimit(resource)) + ")";
}

void askToExchange(int resource, std::function<void()> confirmed) {
    ConsumptionTips::ask(
        [resource] {
            // The offer is read when this function is called and not when askToExchange() is, so
            // count and price belong to the same moment.
            const auto& exchange = model<ModelExchange>();
            const ModelExchange::Offer next = exchange.getNext(resource);
            ConsumptionTips::Piece price(next.price, color::_1ae032), arrow("  "),
                bought(shortNumber(next.amount), color::_1ae032);
            price.text += "  ";
            arrow.picture = "#common/arrow.png";
            bought.picture = exchangeOf(resource).icon;
            return ConsumptionTips::Question{exchangeOf(resource).title, "\n" + countText(resource) + "\n",
                                             price, arrow, bought};
        },
        std::move(confirmed));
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
    listen(model<ModelExchange>(), ModelExchange::CHANGED, [this] { refresh(); });
    // The listener only hears later changes, so the first offers have to be filled in here.
    refresh();
}

// No resource stands behind a message, so this one neither listens to the model nor calls
// refresh(), which would look for an offer. `confirmed` may be empty; the button then only closes
// the window.
ResExchangeView::ResExchangeView(const std::string& msg, std::function<void()> confirmed)
    : BaseView(moduleName), resource(0) {
    loadLayout("resExchange");
    setText("labelMessage", msg);
    setVisible("layerMessage", true);
    for (const char* offer : {"layerOffer", "btnBatch"}) setVisible(offer, false);
    // The button moves to the middle because btnBatch beside it is hidden.
    getWidget("btnExchange").setPosition(getSize().width / 2, getWidget("btnExchange").getPosition().y);
    setHandle("btnClose", [this] { close(); });
    setHandle("btnExchange", [this, confirmed = std::move(confirmed)] {
        if (confirmed) confirmed();
        close();
    });
}

void ResExchangeView::refresh() {
    const auto& exchange = model<ModelExchange>();
    // Takes in the new batch and keeps the old one for the comparison at the end. News that leaves
    // the batch as it was doesn't throw the player out of the batch layer; a changed or empty
    // batch leads back to the single purchase.
    const ModelExchange::Offer before = std::exchange(batch, getBatch());
    next = exchange.getNext(resource);
    setText("labelCount", countText(resource));
    setText("labelPrice", next.price.amount);
    setText("labelBought", next.amount);
    setText("labelBatch", batch.purchases);
    setText("labelBatchPrice", batch.price.amount);
    setText("labelBatchBought", batch.amount);
    // CHANGED comes at the beginning and at the end of a purchase, so this both disables the
    // buttons and enables them again.
    for (const char* button : {"btnExchange", "btnBatch", "btnBatchConfirm"})
        display::setBtnEnabled(getWidget(button), !exchange.isBuying(resource));
    // Several at once stay in sight as long as they are the same.
    if (!batch.purchases || batch != before) showBatch(false);
}

// Gold can be exchanged several times at once, from some VIP level on.
ModelExchange::Offer ResExchangeView::getBatch() const {
    // The rule holds the lowest VIP level and the most purchases at once, split by a colon: "5:10"
    // would allow up to ten from level 5 on. Whoever isn't allowed gets an empty offer, which
    // hides btnBatch.
    const Value rule = splitText(TableMetaHelper::getSystemByKey("MALL_MULTI_CONVERT"), ':');
    const bool isAllowed =
        resource == RESOURCE_YOU_XI_BI && model<ModelUser>().getVipLevel() >= rule[0].number();
    return isAllowed ? model<ModelExchange>().getBatch(resource, rule[1].integer()) : ModelExchange::Offer();
}

void ResExchangeView::showBatch(bool shown) {
    setVisible("layerSingle", !shown);
    setVisible("layerBatch", shown);
    // The batch layer is left by its own cancel or confirm button, so the window can't be closed
    // from there.
    setVisible("btnClose", !shown);
    Node &single = getWidget("btnExchange"), &several = getWidget("btnBatch");
    several.setVisible(batch.purchases > 0);
    // Places btnExchange as the mirror image of btnBatch: in a window 400 wide with btnBatch at
    // 120, `aside` is 80 and btnExchange goes to 280. Without a batch `aside` is 0 and it stands
    // in the middle.
    const float middle = getSize().width / 2,
                aside = several.isVisible() ? middle - several.getPosition().x : 0;
    single.setPosition(middle + aside, single.getPosition().y);
}

// Only what he reads is bought: a new day has other prices. It is heard at once, and the amounts follow when
// the server has agreed.
void ResExchangeView::buy() {
    // If the offer has changed, the tap buys nothing; the new one is shown and the player has to
    // tap again.
    if (next != model<ModelExchange>().getNext(resource)) return refresh();
    engine().audio->playSound(exchangeOf(resource).sound);
    close();
    model<ModelExchange>().getMallSpecial_REQ(resource);
}

void ResExchangeView::buyBatch() {
    if (batch != getBatch()) return refresh();
    // Has to be called here: the start of the purchase raises CHANGED, but the counts are still
    // the same then, so refresh() finds an equal batch and would leave its layer open. Unlike
    // buy(), this keeps the window open for further purchases.
    showBatch(false);
    model<ModelExchange>().getMallSpecial_REQ(resource, batch.purchases);
}
