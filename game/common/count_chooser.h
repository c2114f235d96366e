#pragma once

#include "game/common/price.h"
#include "game/stage/base_view.h"

#include <functional>
#include <limits>
#include <optional>
#include <string>

// The window in which the player chooses how many: to buy, to sell, to use.
//
//     CountChooser::choose({.thing = goods.thing, .count = "x5", .price = goods.price, .most = goods.left,
//                           .chosen = [key = goods.key](int count, CountChooser::Answer answer) {
//                               model<ModelMall>().getbuyMallOutfit_REQ(key, count, answer);
//                           }});
class CompetitionRoomShopSettlementView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competitionRoom.CompetitionRoomShopSettlementView";

    enum class Purpose { Buy, Sell, Use };
    // What became of the choice: done closes the window, and otherwise the player may try again. Whoever
    // doesn't wait for the server says at once that it's done.
    using Answer = std::function<void(bool isDone)>;

    struct Choice {
        Purpose purpose = Purpose::Buy;
        // The table row of what it is about, and what stands on its cell.
        Value thing{};
        std::string count{};
        // What one costs or brings; the window counts it up. What is only used has none.
        Price price{};
        // How many he may choose. When he buys, never more than he can pay for: with `money`, where that
        // isn't the amount that ModelUser knows.
        double most = std::numeric_limits<int>::max();
        std::optional<double> money{};
        std::function<void(int count, Answer answer)> chosen{};
    };
    static CompetitionRoomShopSettlementView* choose(Choice choice);

    explicit CompetitionRoomShopSettlementView(Choice choice);

private:
    void setCount(int to);
    void setStep(const char* button, int by);
    void confirm();
    void answer(bool isDone);

    const Choice choice;
    int most, count = 1;
    // While the finger stays on a button.
    ActionHandle stepping;
    int stepped = 0;
};

using CountChooser = CompetitionRoomShopSettlementView;
