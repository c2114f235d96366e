/*
 * Passes the store's questions and purchases on to ModelMall, which keeps the goods and raises the
 * news, and sorts by tab whatever list it is handed.
 */
#include "game/shops/model_big_store.h"

#include "game/items/item_kind.h"
#include "game/shops/model_mall.h"

#include <algorithm>

void ModelBigStore::getOpenMall_REQ() {
    model<ModelMall>().getOpen_REQ(ModelMall::MainSceneMall);
}

void ModelBigStore::getBuyBaseOutfit_REQ(int64_t baseMallKey, int count, Done done) {
    model<ModelMall>().getbuyMallOutfit_REQ(baseMallKey, count, std::move(done));
}

std::vector<Goods> ModelBigStore::getDataListFilter(Filter filter, const std::vector<Goods>& all) {
    std::vector<Goods> found;
    std::ranges::copy_if(all, std::back_inserter(found), [=](const Goods& goods) {
        // This looks at the limit alone, so a shard with a limit of 3 stands on two tabs, Shards
        // and Limited.
        if (filter == Limited) return goods.limit > 0;
        return itemKindOf(goods.thing) == (filter == Shards ? ItemKind::Shard : ItemKind::Equipment);
    });
    return found;
}
