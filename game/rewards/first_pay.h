#pragma once

#include "game/link/model.h"
#include "game/stage/base_view.h"

// The gift for who buys diamonds for the first time.
class ModelFirstPay : public Model {
public:
    // Takes it: PAY_DATA_UPDATE.
    void getReward_REQ(Done done);

private:
    void findOut() override;
};

// The window of that gift: what is in it, and the way to the purchase, or to the gift when that is made.
class FirstPay : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.firstPay.FirstPay";
    explicit FirstPay(Value config = {});

private:
    void updateState();
    void operate();
};
