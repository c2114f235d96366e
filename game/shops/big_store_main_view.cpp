#include "game/shops/big_store_main_view.h"

#include "engine/widgets/list_view.h"
#include "game/items/item_kind.h"
#include "game/shops/goods_cell.h"
#include "game/shops/model_mall.h"

#include <algorithm>

static bool belongs(const Goods& goods, int tab) {
    const ItemKind kind = itemKindOf(goods.thing);
    return tab == 1 ? kind == ItemKind::Shard : tab == 2 ? kind == ItemKind::Equipment : goods.limit > 0;
}

static void buy(const Goods& goods, int count, std::function<void(bool)> answer) {
    model<ModelMall>().getbuyMallOutfit_REQ(goods.key, count, std::move(answer));
}

BigStoreMainView::BigStoreMainView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("CompetitionRoomMall");
    setHandle("btnClose", [this] { close(); });
    tabs.set(*this, {"btn_tab_1", "btn_tab_2", "btn_tab_3"}, [this](int) {
        showGoods();
        getWidget<ListView>("scrollViewCell").scrollTo(0);
    });
    auto& mall = model<ModelMall>();
    listen(mall, {ModelMall::OPEN_MAINSCENE_MALL, ModelMall::REFRESH_HIDEFAMILY_MALL},
           [this] { showGoods(); });
    mall.getOpen_REQ(ModelMall::MainSceneMall);
}

void BigStoreMainView::showGoods() {
    const std::vector<Goods>& all = model<ModelMall>().getShop(ModelMall::MainSceneMall).goods;
    std::vector<Goods> shown;
    for (const Goods& goods : all)
        if (belongs(goods, tabs.getChosen())) shown.push_back(goods);
    std::ranges::sort(shown, {}, &Goods::key);
    setVisible("labelNothing", shown.empty() && model<ModelMall>().getShop(ModelMall::MainSceneMall).isKnown);
    fillList("scrollViewCell", shown,
             [](const Goods& goods) { return std::make_shared<GoodsCell>(goods, buy); });
}
