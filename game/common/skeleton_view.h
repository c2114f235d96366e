#pragma once

#include "game/common/skeleton_animation.h"

// For developers: one character, breathing in the middle of the screen. Nothing in the game opens it.
//
//     engine().stage.replace(createScene<SkeletonView>(Record{{"anim", "harem_lumei"}}).first);
class SkeletonView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.test.SkeletonView";
    explicit SkeletonView(Value config = {});
};
