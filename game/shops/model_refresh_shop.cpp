/*
 * Works out what changing a shop's goods costs and whether the town's shop gets a red point.
 * Prices come from the tables, the number of paid changes from ModelMall; nothing is stored here,
 * so each call gives the present state.
 */
#include "game/shops/model_refresh_shop.h"

#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/shops/model_mall.h"

static constexpr double ENOUGH_DIAMONDS = 200;

ModelRefreshShop::ModelRefreshShop() {
    // REFRESH_HIDEFAMILY_MALL is raised for the town's shop as well, as for each shop but the
    // arena's.
    listen(model<ModelMall>(), {ModelMall::BUY_MALL_OUTFIT, ModelMall::REFRESH_HIDEFAMILY_MALL},
           [this] { refreshMainsceneShopstate(); });
}

Price ModelRefreshShop::getToken(int mallType) {
    return Price::of(TableMetaHelper::getRow(DIC_SHOP_CONFIG, mallType)["something"]);
}

// Each time costs more, up to the last price of the table.
Price ModelRefreshShop::getRefreshPrice(int mallType) const {
    const int next = model<ModelMall>().getShop(mallType).paidChanges + 1;
    Value step;
    // The row with the highest count not above `next` wins, in whatever order the rows come. With
    // rows for 1, 3 and 6, two paid changes make `next` 3 and take row 3; seven make it 8 and take
    // row 6.
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_SHOP_REFRESH_CONFIG).fields())
        if (row.value["mallType"] == mallType && row.value["counts"].integer() <= next &&
            row.value["counts"].integer() > step["counts"].integer())
            step = row.value;
    return Price::of(step["something"]);
}

void ModelRefreshShop::refreshMainsceneShopstate() {
    // Both are needed, and exactly 200 diamonds are not enough.
    showRedPoint(MODULE_SHOP, getToken(ModelMall::MainSceneMall).getOwned() > 0 &&
                                  Price{RESOURCE_CHONG_ZHI_BI}.getOwned() > ENOUGH_DIAMONDS);
}
