#pragma once

#include "game/shops/model_mall.h"
#include "game/stage/base_view.h"

// The window in which diamonds are exchanged for gold, stamina or energy, as often as the day allows. Takes
// "resource", the code of what is bought.
class ResExchangeView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.ResExchangeView";
    explicit ResExchangeView(Value config);

private:
    void refresh();
    void showBatch(bool shown);
    void buy();
    void buyBatch();
    void playSound();

    const int resource;
    ModelMall::Offer batch;
};
