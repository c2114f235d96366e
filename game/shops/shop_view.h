#pragma once

#include "game/stage/base_view.h"

// Where developers type commands for the game server.
class ShopView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.shop.ShopView";
    explicit ShopView(Value config = {});
};
