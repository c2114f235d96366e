#pragma once

#include "game/stage/base_view.h"

// The bonds that are alight in the player's line-up, a line each, above a point of the view that it hangs in.
class EmbattleJBView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.embattle.EmbattleJBView";
    explicit EmbattleJBView(Vec2 point);
};
