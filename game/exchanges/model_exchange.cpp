/*
 * Works out what the day's next purchases cost and bring, and sends them to the server. Prices
 * come from the DIC_MALL_SPECIAL table through purchasesOf(), while the number of purchases
 * already made is kept by ModelUser under "buyTimes". A request marks its resource in `underWay`;
 * success writes the raised counts back to ModelUser, and the end of the request frees the
 * resource again.
 */
#include "game/exchanges/model_exchange.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"

#include <algorithm>

static constexpr int RESOURCE = 1;
// In which order the server counts the purchases of the day.
static constexpr int COUNTED[] = {RESOURCE_YOU_XI_BI, RESOURCE_TI_LI, RESOURCE_JING_LI, RESOURCE_SKILL_POINT};

// The place in "buyTimes": RESOURCE_TI_LI gives 1. A resource that isn't counted gives 4, one past
// the last place.
static int placeOf(int resource) {
    return static_cast<int>(std::ranges::find(COUNTED, resource) - COUNTED);
}

struct Purchase {
    int number, vipLevel;
    Price price;
    double amount;
};

// What the day's purchases of a resource cost and bring, the first first.
static std::vector<Purchase> purchasesOf(int resource) {
    std::vector<Purchase> purchases;
    for (auto& row : TableMetaHelper::getData(DIC_MALL_SPECIAL).fields())
        if (row.value["someType"] == RESOURCE && row.value["someKey"] == resource)
            purchases.push_back({row.value["times"].integer(), row.value["viplv"].integer(),
                                 Price::of(row.value["priceString"]), row.value["count"].number()});
    // getNext() stops at the first number above those bought, so it relies on this order.
    std::ranges::sort(purchases, {}, &Purchase::number);
    return purchases;
}

ModelExchange::ModelExchange() {
    listen(home.get<ModelUser>(), ModelUser::ROLE_TOLD, [this] { raise(CHANGED); });
}

int ModelExchange::getBoughtToday(int resource) const {
    return model<ModelUser>().getRoleValue("buyTimes")[placeOf(resource)].integer();
}

int ModelExchange::getDayLimit(int resource) const {
    int limit = 0;
    for (const Purchase& purchase : purchasesOf(resource))
        if (purchase.vipLevel <= model<ModelUser>().getVipLevel()) limit = std::max(limit, purchase.number);
    return limit;
}

bool ModelExchange::hasNext(int resource) const {
    const auto purchases = purchasesOf(resource);
    return std::ranges::find(purchases, getBoughtToday(resource) + 1, &Purchase::number) != purchases.end();
}

// `next` is overwritten at each step, so the last purchase remains when none is left. With numbers
// 1 to 5 and two bought it stops at 3; with five bought it ends on 5. A resource without rows
// gives an empty offer.
ModelExchange::Offer ModelExchange::getNext(int resource) const {
    Offer next;
    for (const Purchase& purchase : purchasesOf(resource)) {
        next = {1, purchase.price, purchase.amount};
        if (purchase.number > getBoughtToday(resource)) break;
    }
    return next;
}

ModelExchange::Offer ModelExchange::getBatch(int resource, int most) const {
    Offer batch;
    const int bought = getBoughtToday(resource);
    for (const Purchase& purchase : purchasesOf(resource)) {
        // With 3 bought and `most` at 10, the numbers 4 to 13 qualify, less those that need a
        // higher VIP level.
        if (purchase.number <= bought || purchase.number > bought + most ||
            purchase.vipLevel > model<ModelUser>().getVipLevel())
            continue;
        batch.purchases++;
        // The price is taken whole from the row and the sum so far is added to its amount: 10 and
        // then 20 make 30.
        const double paid = batch.price.amount;
        batch.price = purchase.price;
        batch.price.amount += paid;
        batch.amount += purchase.amount;
    }
    return batch;
}

void ModelExchange::getMallSpecial_REQ(int resource, int buyCount) {
    // insert() tells whether the resource was new; a second request during the first is dropped
    // without a word.
    if (!underWay.insert(resource).second) return;
    ask(
        "16.3", Record{{"someType", RESOURCE}, {"someKey", resource}, {"buyCount", buyCount}},
        [=, this](const Value&) {
            // The server may have sent fewer counts than there are.
            Value counts = List();
            // Built in the order of COUNTED, since placeOf() finds a count by its place. After 2
            // purchases a batch of 3 gives 5, and the other resources keep theirs.
            for (int counted : COUNTED)
                counts.add(getBoughtToday(counted) + (counted == resource ? buyCount : 0));
            model<ModelUser>().setRoleValue("buyTimes", counts);
        },
        [=, this](bool) {
            // Freed before the news goes out, because listeners ask isBuying() when they hear it.
            underWay.erase(resource);
            raise(CHANGED);
        });
    // Tells that the purchase has begun, so that buttons can be disabled until the answer.
    raise(CHANGED);
}

// What the next one costs depends on whether this one was made.
void ModelExchange::findOut() {
    home.get<ModelUser>().lookAgain();
}
