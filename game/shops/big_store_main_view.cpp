/*
 * Lists the goods of one shop under three tabs and buys them through ModelBigStore. The goods
 * themselves come from ModelMall: the view asks for them when it opens and fills the list anew at
 * each of the mall's two events or a change of tab.
 */
#include "game/shops/big_store_main_view.h"

#include "engine/widgets/list_view.h"
#include "game/shops/goods_cell.h"
#include "game/shops/model_big_store.h"
#include "game/shops/model_mall.h"

#include <algorithm>

static void buy(const Goods& goods, int count, std::function<void(bool)> answer) {
    model<ModelBigStore>().getBuyBaseOutfit_REQ(goods.key, count, std::move(answer));
}

BigStoreMainView::BigStoreMainView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("CompetitionRoomMall");
    setHandle("btnClose", [this] { close(); });
    // A finger that scrolls buys nothing.
    getWidget<ListView>("scrollViewCell").setTapDistance(0);
    tabs.set(*this, {"btn_tab_1", "btn_tab_2", "btn_tab_3"}, [this](int) {
        showGoods();
        // Only a change of tab returns to the top; a refresh after news from the mall doesn't ask
        // for it.
        getWidget<ListView>("scrollViewCell").scrollTo(0);
    });
    auto& mall = model<ModelMall>();
    // Listening starts before the request below, so its answer can't be missed.
    listen(mall, {ModelMall::OPEN_MAINSCENE_MALL, ModelMall::REFRESH_HIDEFAMILY_MALL},
           [this] { showGoods(); });
    model<ModelBigStore>().getOpenMall_REQ();
}

void BigStoreMainView::showGoods() {
    const Shop& shop = model<ModelMall>().getShop(ModelMall::MainSceneMall);
    // The tab's index is used directly as the filter, so the order of the buttons must match the
    // values of ModelBigStore::Filter.
    const auto tab = static_cast<ModelBigStore::Filter>(tabs.getChosen());
    std::vector<Goods> shown = ModelBigStore::getDataListFilter(tab, shop.goods);
    // Sorts the filtered copy by key; the mall's own list keeps its order.
    std::ranges::sort(shown, {}, &Goods::key);
    // Before the shop's goods are known an empty list says nothing, so the label waits for
    // isKnown.
    setVisible("labelNothing", shown.empty() && shop.isKnown);
    fillList("scrollViewCell", shown,
             [](const Goods& goods) { return std::make_shared<GoodsCell>(goods, buy); });
}
