#include "game/shops/model_mall.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <cmath>

void ModelMall::getOpen_REQ(int mallType) {
    static constexpr News OPENED[] = {OPEN_ARENA_MALL, OPEN_HIDEFAMILY_MALL, OPEN_MAINSCENE_MALL,
                                      OPEN_SECT_MALL};
    if (mallType < ArenaMall || mallType > SectMall) return;
    send("16.0", Record{{"mallType", mallType}}, [=, this](const Value& answer) {
        if (succeeded(answer)) take(mallType, answer);
        for (const auto& settle : std::exchange(doubts[mallType], {})) settle();
        raise(OPENED[mallType - 1], answer);
    });
}

int ModelMall::getBought(int baseMallKey) const {
    for (const Shop& shop : shops)
        for (const Goods& goods : shop.goods)
            if (goods.key == baseMallKey) return goods.bought;
    return 0;
}

void ModelMall::getbuyMallOutfit_REQ(int baseMallKey, int buyNnum, Done done) {
    if (!buying.insert(baseMallKey).second) return done ? done(false) : void();
    auto settle = [=, this](bool isBought) {
        buying.erase(baseMallKey);
        if (done) done(isBought);
    };
    const int mallType = TableMetaHelper::getRow(DIC_MALL_OUTFIT_CONFIG, baseMallKey)["mallType"].integer();
    askFor("16.1", Record{{"baseMallKey", baseMallKey}, {"buyNnum", buyNnum}},
           [=, this, before = getBought(baseMallKey)](const Value& answer) {
               // It may have been sold all the same, and whoever tries again pays twice: catchUp asks.
               if (answer.isNothing())
                   return doubts[mallType].push_back([=, this] { settle(getBought(baseMallKey) > before); });
               if (!succeeded(answer)) return settle(false);
               for (Shop& shop : shops)
                   for (Goods& goods : shop.goods)
                       if (goods.key == baseMallKey) goods.take(buyNnum);
               settle(true);
               raise(BUY_MALL_OUTFIT, answer);
           });
}

void ModelMall::refresh_REQ(int mallType, Done done) {
    if (!changing.insert(mallType).second) return done ? done(false) : void();
    auto settle = [=, this](bool isChanged) {
        changing.erase(mallType);
        if (done) done(isChanged);
    };
    askFor("16.2", Record{{"mallType", mallType}}, [=, this](const Value& answer) {
        // Another change would have its price.
        if (answer.isNothing()) return doubts[mallType].push_back([settle] { settle(false); });
        if (!succeeded(answer)) return settle(false);
        take(mallType, answer);
        settle(true);
        raise(mallType == ArenaMall ? REFRESH_ARENA_MALL : REFRESH_HIDEFAMILY_MALL, answer);
    });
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

void ModelMall::catchUp() {
    for (int mallType = ArenaMall; mallType <= SectMall; mallType++)
        if (!getShop(mallType).goods.empty() || !doubts[mallType].empty()) getOpen_REQ(mallType);
}
