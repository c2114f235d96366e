#pragma once

#include "game/exchanges/model_exchange.h"
#include "game/stage/base_view.h"

// The window in which diamonds are exchanged for gold, stamina or energy, as often as the day allows. Takes
// "resource", the code of what is bought.
class ResExchangeView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.ResExchangeView";
    explicit ResExchangeView(Value config);

private:
    void refresh();
    ModelExchange::Offer getBatch() const;
    void showBatch(bool shown);
    void buy();
    void buyBatch();

    const int resource;
    // What the player reads: one purchase, and several at once.
    ModelExchange::Offer next, batch;
};
