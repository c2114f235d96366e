/*
 * Draws one offer and carries a tap through to its purchase. A tap that hardly moved leads to the
 * count chooser, whose choice goes to the shop's `buy`; the answer comes back through the cell,
 * which counts the purchase before it tells the chooser. The cell counts on its own copy of the
 * goods, apart from the list in ModelMall. Only what depends on those counts is drawn again
 * afterwards.
 */
#include "game/shops/goods_cell.h"

#include "game/common/count_chooser.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/shops/offer.h"

#include <iterator>

// How far a finger may slide on a cell before it scrolls the list instead, as a part of the cell's height.
static constexpr float SLIDES = 0.05f;
// Only low limits are worth a mark and a count.
static constexpr const char* MARKS[] = {"res/icon/jingjichang-zi-xianyici.png",
                                        "res/icon/jingjichang-zi-xianerci.png",
                                        "res/icon/jingjichang-zi-xiansanci.png"};
static constexpr int LOW_LIMIT = std::size(MARKS);

GoodsCell::CompetitionRoomMallCell(std::optional<Goods> given, Buy buy)
    : BaseView(moduleName), goods(std::move(given)), buy(std::move(buy)) {
    loadLayout("CompetitionRoomMallCell");
    setVisible("offer", goods.has_value());
    // An empty cell gets no touch listener, so choose() never meets missing goods. Calling take()
    // still requires goods.
    if (!goods) return;

    ItemQuality::showName(getWidget("labName"), goods->thing);
    auto* item = getWidget("cellLayer").add<PropItem>(goods->thing);
    item->setNumString("x" + std::to_string(goods->each));
    if (const Value partner = goods->thing["peopleId"]; !partner.isNothing())
        item->setStarNum(TableMetaHelper::getData(DIC_BASE_PARTNER)[partner.text()]["stars"].integer());
    setPicture("layMoney", goods->price.getIcon());
    setText("labPayNum", goods->price.amount);
    const bool hasMark = goods->limit > 0 && goods->limit <= LOW_LIMIT;
    setVisible("onceLayer", hasMark);
    // The marks start at a limit of 1, so a limit of 3 takes the one at index 2.
    if (hasMark) setPicture("onceLayer", MARKS[goods->limit - 1]);
    showWhatIsLeft();

    Widget& layer = getWidget("layer");
    addNodeTouchEventListener(
        layer,
        [this, &layer](const Touch& touch) {
            // Only the vertical way counts: on a cell 200 high a finger may end up to 10 above or
            // below its start.
            if (std::abs(touch.point.y - touch.start.y) <= SLIDES * layer.getSize().height) choose();
        },
        {}, {}, {}, false);
}

void GoodsCell::showWhatIsLeft() {
    // A reward may have one left and yet no limit in its row, so both are tested.
    setVisible("labRate", goods->isLimited() && goods->limit > 0 && goods->limit <= LOW_LIMIT);
    // The total is what was bought and what is left: 1 and 2 show "1/3". For a negative `left` the
    // text means nothing, but the label is hidden then.
    setText("labRate", std::to_string(goods->bought) + "/" + std::to_string(goods->bought + goods->left));
    setVisible("soldOut", goods->isSoldOut());
}

void GoodsCell::take(int purchases) {
    goods->take(purchases);
    showWhatIsLeft();
}

void GoodsCell::choose() {
    if (!mayChoose(*goods)) return;
    CountChooser::Choice choice{
        .thing = goods->thing, .count = "x" + std::to_string(goods->each), .price = goods->price};
    if (goods->isLimited()) choice.most = goods->left;
    // Goods and `buy` are copied, since the choice may come when the cell is gone. The weak
    // pointer lets the purchase finish and the chooser hear of it even then; just the redrawing is
    // skipped.
    choice.chosen = [goods = *goods, buy = buy, cell = Weak(this)](int count, CountChooser::Answer answer) {
        buy(goods, count, [=](bool isBought) {
            if (isBought && cell) cell->take(count);
            answer(isBought);
        });
    };
    CountChooser::choose(std::move(choice));
}
