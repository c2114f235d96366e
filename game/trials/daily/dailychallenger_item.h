#pragma once

#include "game/common/skeleton_animation.h"

// One boss of the daily challenge: how he looks, and what can be won from him.
class DailychallengerItem : public Cell {
public:
    explicit DailychallengerItem(const Value& boss);

    // His row's number.
    const int id;
    // He stands in front and moves, or waits beside.
    void showFace();
    void hideFace();
    void setMaskOpacity(float opacity) const { getWidget("mask").setOpacity(opacity); }

private:
    SkeletonAnimation* figure;
};
