#include "game/shops/model_mall.h"

#include "game/account/model_user.h"
#include "game/common/price.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>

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

// --- Shops

void ModelMall::getOpen_REQ(int mallType) {
    static constexpr const char* OPENED[] = {OPEN_ARENA_MALL, OPEN_HIDEFAMILY_MALL, OPEN_MAINSCENE_MALL,
                                             OPEN_SECT_MALL};
    if (mallType < ArenaMall || mallType > SectMall) return;
    send("16.0", Record{{"mallType", mallType}}, [=, this](const Value& answer) {
        if (succeeded(answer)) take(mallType, answer);
        raise(OPENED[mallType - 1], answer);
        auto settled = std::exchange(doubts[mallType], {});
        for (const auto& settle : settled) settle();
    });
}

int ModelMall::getBought(int baseMallKey) const {
    for (const Shop& shop : shops)
        for (const Goods& goods : shop.goods)
            if (goods.key == baseMallKey) return goods.bought;
    return 0;
}

void ModelMall::getbuyMallOutfit_REQ(int baseMallKey, int buyNnum, Done done) {
    ask(
        "16.1", Record{{"baseMallKey", baseMallKey}, {"buyNnum", buyNnum}},
        [=, this](const Value& answer) {
            for (Shop& shop : shops)
                for (Goods& goods : shop.goods)
                    if (goods.key == baseMallKey) goods.take(buyNnum);
            raise(BUY_MALL_OUTFIT, answer);
        },
        [=, this, before = getBought(baseMallKey)](bool succeeded) {
            if (succeeded) return done ? done(true) : void();
            // Without an answer it may have been sold all the same, and whoever tries again pays twice. After
            // a refusal the shelf may look different.
            const int mallType =
                TableMetaHelper::getRow(DIC_MALL_OUTFIT_CONFIG, baseMallKey)["mallType"].integer();
            if (done) doubts[mallType].push_back([=, this] { done(getBought(baseMallKey) > before); });
            getOpen_REQ(mallType);
        });
}

void ModelMall::refresh_REQ(int mallType, Done done) {
    ask(
        "16.2", Record{{"mallType", mallType}},
        [=, this](const Value& answer) {
            take(mallType, answer);
            raise(mallType == ArenaMall ? REFRESH_ARENA_MALL : REFRESH_HIDEFAMILY_MALL, answer);
        },
        std::move(done));
}

void ModelMall::take(int mallType, const Value& answer) {
    Shop& shop = shops.at(mallType);
    shop.goods.clear();
    for (const Value& record : answer["mallOutfits"].items())
        if (auto goods = Goods::of(record)) shop.goods.push_back(std::move(*goods));
    if (mallType != HiddenFamilyMall && mallType != MainSceneMall) return;

    // Such a shop sells each of its goods once, until it changes them.
    for (Goods& goods : shop.goods)
        if (!goods.isLimited()) goods.left = 1;
    shop.changesAt = model<ModelUser>().getServerTime() + std::ceil(answer["lastTime"].number());
    shop.tokens = splitText(answer["depleteCount"], ':')[2].integer();
    shop.paidChanges = answer["moenyCount"].integer();
}

// Something may have been sold all the same.
void ModelMall::catchUp() {
    for (int mallType = ArenaMall; mallType <= SectMall; mallType++)
        if (!getShop(mallType).goods.empty()) getOpen_REQ(mallType);
}

// --- Resources

void ModelMall::getMallSpecial_REQ(int resource, int buyCount, std::function<void()> callback) {
    ask(
        "16.3", Record{{"someType", RESOURCE}, {"someKey", resource}, {"buyCount", buyCount}},
        [=, this](const Value&) {
            // The server may have sent fewer counts than there are.
            Value counts = List();
            for (int counted : COUNTED)
                counts.add(getBoughtToday(counted) + (counted == resource ? buyCount : 0));
            model<ModelUser>().setRoleValue("buyTimes", counts);
        },
        [callback = std::move(callback)](bool) {
            if (callback) callback();
        });
}
