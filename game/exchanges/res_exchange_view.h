#pragma once

#include "game/exchanges/model_exchange.h"
#include "game/stage/base_view.h"

// The window in which diamonds are exchanged for gold, stamina or energy, as often as the day allows. Takes
// "resource", the code of what is bought.
class ResExchangeView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.ResExchangeView";
    explicit ResExchangeView(Value config);
    // The same window with nothing but a message, where "兑换" calls back. Only other screens may open it so.
    ResExchangeView(const std::string& msg, std::function<void()> confirmed);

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
