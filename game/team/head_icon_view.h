#pragma once

#include "game/stage/base_view.h"
#include "game/team/model_head_icons.h"

// The faces that the player can wear, and what it takes to get the others.
class HeadIconView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.HeadIconView";
    explicit HeadIconView(Value config = {});

private:
    void showIcons();
    void showIcon(Cell& cell, const HeadIcon& icon);
    void select(const HeadIcon& icon);
    void showSelected();
    void useIcon();

    HeadIcon selected;
};
