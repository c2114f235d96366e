/*
 * Fills a shop's cell from goods, and decides whether a tap may lead to choosing a count.
 */
#include "game/shops/offer.h"

#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/shops/model_mall.h"
#include "game/stage/alert_view.h"

void showOffer(const LayoutOwner& cell, const Goods& goods) {
    auto* thing = cell.getWidget("thing").add<PropItem>(goods.thing);
    thing->setNumString("x" + std::to_string(goods.each));
    thing->setTipsEnabled(true);
    ItemQuality::showName(cell.getWidget("labelName"), goods.thing);
    cell.setPicture("iconPrice", goods.price.getIcon());
    cell.setText("labelPrice", goods.price.amount);
    // Button and stamp never show together. Goods without a limit have a negative `left` and keep
    // the button.
    cell.setVisible("btnBuy", !goods.isSoldOut());
    cell.setVisible("stamp", goods.isSoldOut());
}

bool mayChoose(const Goods& goods) {
    // A purchase under way is looked at first, so its message appears even when the goods are sold
    // out; sold out alone refuses without a word.
    if (!model<ModelMall>().isBuying(goods.key)) return !goods.isSoldOut();
    AlertView::showMessage(STILL_BUYING);
    return false;
}
