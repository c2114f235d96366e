#include "game/shops/model_mall.h"

#include "game/account/model_user.h"
#include "game/common/price.h"
#include "game/data/table_meta_helper.h"

#include <algorithm>

static constexpr int RESOURCE = 1;
// In which order the server counts the purchases of the day.
static constexpr int COUNTED[] = {RESOURCE_YOU_XI_BI, RESOURCE_TI_LI, RESOURCE_JING_LI, RESOURCE_SKILL_POINT};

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
    std::ranges::sort(purchases, {}, &Purchase::number);
    return purchases;
}

int ModelMall::getBoughtToday(int resource) const {
    return model<ModelUser>().getRoleValue("buyTimes")[placeOf(resource)].integer();
}

int ModelMall::getDayLimit(int resource) const {
    int limit = 0;
    for (const Purchase& purchase : purchasesOf(resource))
        if (purchase.vipLevel <= model<ModelUser>().getVipLevel()) limit = std::max(limit, purchase.number);
    return limit;
}

bool ModelMall::hasNext(int resource) const {
    const auto purchases = purchasesOf(resource);
    return std::ranges::find(purchases, getBoughtToday(resource) + 1, &Purchase::number) != purchases.end();
}

ModelMall::Offer ModelMall::getNext(int resource) const {
    Offer next;
    for (const Purchase& purchase : purchasesOf(resource)) {
        next = {1, purchase.price.amount, purchase.amount, purchase.price.currency};
        if (purchase.number > getBoughtToday(resource)) break;
    }
    return next;
}

ModelMall::Offer ModelMall::getBatch(int resource, int most) const {
    Offer batch;
    const int bought = getBoughtToday(resource);
    for (const Purchase& purchase : purchasesOf(resource)) {
        if (purchase.number <= bought || purchase.number > bought + most ||
            purchase.vipLevel > model<ModelUser>().getVipLevel())
            continue;
        batch.purchases++;
        batch.price += purchase.price.amount;
        batch.currency = purchase.price.currency;
        batch.amount += purchase.amount;
    }
    return batch;
}

// --- Goods

void ModelMall::getOpen_REQ(int mallType) {
    static constexpr const char* OPENED[] = {OPEN_ARENA_MALL, OPEN_HIDEFAMILY_MALL, OPEN_MAINSCENE_MALL};
    if (mallType < ArenaMall || mallType > MainSceneMall) return;
    send("16.0", Record{{"mallType", mallType}},
         [=, this](const Value& answer) { raise(OPENED[mallType - 1], answer); });
}

void ModelMall::getbuyMallOutfit_REQ(int baseMallKey, int buyNnum, std::function<void(bool)> callback) {
    send(
        "16.1", Record{{"baseMallKey", baseMallKey}, {"buyNnum", buyNnum}},
        [=, this](const Value& answer) {
            raise(BUY_MALL_OUTFIT, answer);
            if (callback) callback(succeeded(answer));
        },
        [=] {
            if (callback) callback(false);
        });
}

void ModelMall::refresh_REQ(int mallType) {
    send("16.2", Record{{"mallType", mallType}}, [=, this](const Value& answer) {
        raise(mallType == ArenaMall ? REFRESH_ARENA_MALL : REFRESH_HIDEFAMILY_MALL, answer);
    });
}

// --- Resources

void ModelMall::getMallSpecial_REQ(int resource, int buyCount, std::function<void()> callback) {
    send("16.3", Record{{"someType", RESOURCE}, {"someKey", resource}, {"buyCount", buyCount}},
         [=, this](const Value& answer) {
             if (succeeded(answer)) {
                 // The server may have sent fewer counts than there are.
                 Value counts = List();
                 for (int counted : COUNTED)
                     counts.add(getBoughtToday(counted) + (counted == resource ? buyCount : 0));
                 model<ModelUser>().setRoleValue("buyTimes", counts);
             }
             if (callback) callback();
         });
}
