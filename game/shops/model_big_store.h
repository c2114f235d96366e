#pragma once

#include "game/link/model.h"
#include "game/shops/goods.h"

#include <vector>

// The store of the town: the goods of the town's shop sorted by what they are for, and bought in any number
// that it allows.
class ModelBigStore : public Model {
public:
    // Asks what there is: ModelMall::OPEN_MAINSCENE_MALL follows.
    void getOpenMall_REQ();
    // Buys goods by their key, that many times: ModelMall::BUY_MALL_OUTFIT follows.
    void getBuyBaseOutfit_REQ(int64_t baseMallKey, int count, Done done = {});

    // Partners' shards, equipment, and whatever a day limits, in the order of the window's tabs.
    enum Filter { Shards = 1, Equipment, Limited };
    static std::vector<Goods> getDataListFilter(Filter filter, const std::vector<Goods>& all);
};
