/*
 * Builds Goods from a server's record, or from a table row and a count, and keeps their numbers in
 * step after a purchase. Both ways run through the joining of the shop's row with the row of the
 * thing sold; for exchange shops what is left is then worked out from the count. A negative `left`
 * has to stay apart from 0, which means sold out.
 */
#include "game/shops/goods.h"

#include "game/data/table_meta_helper.h"
#include "game/items/model_award_type.h"

#include <algorithm>

std::optional<Goods> Goods::of(const Value& record) {
    const Value row = TableMetaHelper::getData(DIC_MALL_OUTFIT_CONFIG)[record["baseMallKey"].key()];
    const Value thing = ModelAwardType::getAward("2", record["fatherKey"]);
    if (row.isNothing() || thing.isNothing()) return {};
    // The record's own price goes before the table's. Only a limitCount of exactly 0 makes goods
    // gone; a missing one reads as -1.
    Goods goods{.key = record["baseMallKey"].id(),
                .thing = thing,
                .each = row["onceCount"].integer(1),
                .price = Price::of((record["priceString"].text().empty() ? row : record)["priceString"]),
                .limit = row["limitString"].integer(),
                .bought = record["haveCount"].integer(),
                .isGone = record["limitCount"].integer(-1) == 0,
                .isBargain = row["stateicon"] == 1,
                .condition = Condition::of(row["conditions"])};
    // Others have no limit, whatever is told.
    if (goods.limit > 0) goods.left = record["limitCount"].integer(-1);
    return goods;
}

std::optional<Goods> Goods::ofRow(const Value& row, const Value& bought) {
    auto goods =
        of(Record{{"baseMallKey", row["id"]}, {"fatherKey", row["fatherKey"]}, {"haveCount", bought}});
    if (!goods) return {};
    goods->isCounted = !bought.isNothing();
    // A reward can be had once, whatever its limit. For other goods a limit of 3 with 2 bought
    // leaves 1.
    if (goods->condition.isReward())
        goods->left = goods->bought ? 0 : 1;
    else if (goods->limit > 0)
        goods->left = std::max(0, goods->limit - goods->bought);
    return goods;
}

void Goods::take(int purchases) {
    bought += purchases;
    isCounted = true;
    // With 3 left, buying 2 leaves 1. A negative number must not be touched: clamped to 0, goods
    // without a limit would turn sold out.
    if (left > 0) left = std::max(0, left - purchases);
}
