#pragma once

#include "game/stage/base_view.h"

// Tells that today's reward comes twice from some VIP level on, and leads to the recharge. A tap anywhere
// closes it.
class SignTipsView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sign.SignTipsView";
    // Takes "vipLv", the level that the day asks for.
    explicit SignTipsView(Value config);
    static void show(int vipLevel);
};
