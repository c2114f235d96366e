#pragma once

#include "game/partners/partner.h"
#include "game/stage/base_view.h"

// A place of the line-up on the overview's wheel: a partner who stands in it, one that is free, or the next
// to open.
class EmbattlePreviewCell : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.embattle.EmbattlePreviewCell";
    static constexpr float HEIGHT = 130;
    enum State { Placed = 1, Locked, Free };
    // A free place opens the line-up.
    EmbattlePreviewCell(State state, const Partner* partner, std::function<void()> openLineUp = {});

    const State state;
    const Partner* const partner;
    // The selected one is larger than the others, and the partner in it breathes.
    void select(bool on);
    // Whether a point of the screen lies on it, as large as it is now.
    bool isHit(Vec2 point) const { return getWidget("frameLayer").containsPoint(point); }

private:
    bool isSelected = false;
};
