#pragma once

#include "game/stage/base_view.h"

// The daily sign-in: the month's days with what they bring. A tap on today's takes it.
class Sign : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sign.Sign";
    explicit Sign(Value config = {});

private:
    void updateList();
    void showToday();
    void checkVIPTips();
};
