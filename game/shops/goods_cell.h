#pragma once

#include "game/shops/goods.h"
#include "game/stage/base_view.h"

#include <functional>

// One offer in a shop's grid: the thing, its price, how often it can still be bought. A tap lets the player
// choose how many; the purchase itself is made by the shop, which answers whether it succeeded:
//
//     CompetitionRoomMallCell(goods, [](const Goods& goods, int count, std::function<void(bool)> answer) {
//         model<ModelMall>().getbuyMallOutfit_REQ(goods.key, count, answer);
//     });
class CompetitionRoomMallCell : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competitionroom.CompetitionRoomMallCell";
    using Buy = std::function<void(const Goods& goods, int count, std::function<void(bool isBought)> answer)>;

    // Goods that the tables don't know leave the cell empty.
    CompetitionRoomMallCell(std::optional<Goods> goods, Buy buy);

    const std::optional<Goods>& getGoods() const { return goods; }
    // Some were bought: shows what is left. The cell does so itself after its own purchases.
    void take(int purchases);

private:
    void showWhatIsLeft();
    void choose();

    std::optional<Goods> goods;
    const Buy buy;
};

using GoodsCell = CompetitionRoomMallCell;
