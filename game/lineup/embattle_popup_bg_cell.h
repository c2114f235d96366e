#pragma once

#include "engine/scene/sprite.h"
#include "game/partners/line_up_rules.h"

#include <functional>

// One place of a line-up, 140 by 140. An open one glows while somebody hovers over it; a closed one says at
// which level of the team it opens, and says it louder when it was tapped.
class EmbattlePopupBgCell : public Node {
public:
    static constexpr float SIDE = 140;
    // `tapped` hears of taps on a closed place: its number, or 0 when it speaks up already.
    EmbattlePopupBgCell(const LineUpRules::Place& place, std::function<void(int location)> tapped);

    bool isOpend() const { return place.isOpen; }
    int getBattleLocation() const { return place.location; }
    // Lets an open place glow.
    void updateState(bool isShow);
    // Lets a closed place speak up.
    void updateResetLockShow(bool isShow);

private:
    void showLevel();

    const LineUpRules::Place place;
    bool isGlowing = false, isLoud = false;
    Sprite* picture = nullptr;
    Node* digits = nullptr;
};
