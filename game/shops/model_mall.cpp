/*
 * Keeps one Shop per mall type and changes it as answers come in. Opening or changing a shop
 * rebuilds its goods: from the server's records for the town and the hidden families, from the
 * table and the server's counts for the arena and the sect. A purchase only adjusts the goods in
 * place. Whatever an answer changes is stored before the OPEN, REFRESH or BUY news is raised, so
 * that listeners can read the shop at once. Pointers from findGoods() last only until the next
 * rebuild.
 */
#include "game/shops/model_mall.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"

#include <algorithm>
#include <cmath>

void ModelMall::getOpen_REQ(int mallType) {
    static constexpr News OPENED[] = {OPEN_ARENA_MALL, OPEN_HIDEFAMILY_MALL, OPEN_MAINSCENE_MALL,
                                      OPEN_SECT_MALL};
    // Types 1 to 4 pick the news at index 0 to 3. With any other nothing is sent and nothing
    // raised.
    if (mallType < ArenaMall || mallType > SectMall) return;
    send("16.0", Record{{"mallType", mallType}}, [=, this](const Value& answer) {
        if (succeeded(answer)) take(mallType, answer);
        // Raised after a refusal too, with the shop unchanged, so listeners have to look at the
        // answer's message.
        raise(OPENED[mallType - 1], answer);
    });
}

const Goods* ModelMall::findGoods(int64_t baseMallKey) const {
    for (const Shop& shop : shops)
        for (const Goods& goods : shop.goods)
            if (goods.key == baseMallKey) return &goods;
    return nullptr;
}

int ModelMall::getBought(int64_t baseMallKey) const {
    const Goods* goods = findGoods(baseMallKey);
    return goods ? goods->bought : 0;
}

void ModelMall::getbuyMallOutfit_REQ(int64_t baseMallKey, int buyNnum, Done done) {
    // A second purchase of the same key fails at once and sends nothing; the first goes on
    // undisturbed.
    if (!buying.insert(baseMallKey).second) return done ? done(false) : void();
    // The order matters. The key is freed first, so whoever hears UNDER_WAY or `done` finds
    // isBuying() false. `done` comes before BUY_MALL_OUTFIT because buyOnce_REQ marks the goods as
    // taken there, and windows redraw on that news.
    auto settle = [=, this](bool isBought, const Value& answer) {
        buying.erase(baseMallKey);
        raise(UNDER_WAY);
        if (done) done(isBought);
        if (isBought) raise(BUY_MALL_OUTFIT, answer);
    };
    // `before` is read as the question goes out. If no answer comes, 2 before and 3 now means
    // sold, 2 and 2 means not; the goods aren't counted again in that case, since the shop's own
    // count already has it.
    askFor("16.1", Record{{"baseMallKey", baseMallKey}, {"buyNnum", buyNnum}},
           [=, this, before = getBought(baseMallKey)](const Value& answer) {
               // It may have been sold all the same: the shop has told meanwhile.
               if (answer.isNothing()) return settle(getBought(baseMallKey) > before, answer);
               if (!succeeded(answer)) return settle(false, answer);
               // The same key may stand in more than one place, so the search doesn't stop at the
               // first.
               for (Shop& shop : shops)
                   for (Goods& goods : shop.goods)
                       if (goods.key == baseMallKey) goods.take(buyNnum);
               settle(true, answer);
           });
}

void ModelMall::buyOnce_REQ(int64_t baseMallKey) {
    getbuyMallOutfit_REQ(baseMallKey, 1, [=, this](bool isBought) {
        // Goods that the server already calls gone need no mark of their own.
        for (Shop& shop : shops)
            for (Goods& goods : shop.goods)
                if (isBought && goods.key == baseMallKey) goods.isTaken = !goods.isGone;
    });
}

void ModelMall::refresh_REQ(int mallType) {
    ask("16.2", Record{{"mallType", mallType}}, [=, this](const Value& answer) {
        // Nothing of what was sold is left.
        shops.at(mallType).goods.clear();
        // As the old list is empty by now, no isTaken mark passes to the new goods, even where a
        // key comes back.
        take(mallType, answer);
        raise(mallType == ArenaMall ? REFRESH_ARENA_MALL : REFRESH_HIDEFAMILY_MALL, answer);
    });
}

void ModelMall::take(int mallType, const Value& answer) {
    Shop& shop = shops.at(mallType);
    shop.isKnown = true;
    if (mallType == ArenaMall || mallType == SectMall) return takeCounts(mallType, answer);
    // What was bought here stays sold until the server says so itself, or the goods change.
    const double now = model<ModelUser>().getServerTime();
    // Has to be worked out before changesAt is overwritten below. Up to that time the goods are
    // the ones known, unless a change is under way, when this answer may already tell of new ones.
    const bool areSame = now < shop.changesAt && !isChanging(mallType);
    const std::vector<Goods> before = std::exchange(shop.goods, {});
    for (const Value& record : answer["mallOutfits"].items()) {
        auto goods = Goods::of(record);
        if (!goods) continue;
        const auto known = std::ranges::find(before, goods->key, &Goods::key);
        goods->isTaken = areSame && !goods->isGone && known != before.end() && known->isTaken;
        shop.goods.push_back(std::move(*goods));
    }
    // Rounded up, so that the shop isn't taken for due too early: 59.2 seconds from 1000 gives
    // 1060.
    shop.changesAt = now + std::ceil(answer["lastTime"].number());
    shop.paidChanges = answer["moenyCount"].integer(shop.paidChanges);
}

// The tables say what an exchange shop sells. What the server doesn't count stays as it was.
void ModelMall::takeCounts(int mallType, const Value& answer) {
    // Gathered apart from the shop's list, because findGoods() still reads the old counts from it
    // in the loop.
    std::vector<Goods> all;
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_MALL_OUTFIT_CONFIG).fields()) {
        if (!(row.value["mallType"] == mallType)) continue;
        Value bought = answer["mallOutfits"].find("baseMallKey", row.value["id"])["haveCount"];
        const Goods* known = findGoods(row.value["id"].id());
        // Only a count that the server once gave is carried over. A mere default of 0 would
        // otherwise pass for its word and set isCounted.
        if (bought.isNothing() && known && known->isCounted) bought = known->bought;
        if (auto goods = Goods::ofRow(row.value, bought)) all.push_back(std::move(*goods));
    }
    shops.at(mallType).goods = std::move(all);
}

// A change of goods may have taken a token, and the next one would take diamonds.
void ModelMall::catchUp() {
    home.get<ModelProp>().reqRolePropData();
    for (int mallType = ArenaMall; mallType <= SectMall; mallType++)
        if (getShop(mallType).isKnown) getOpen_REQ(mallType);
}
