#pragma once

#include "game/stage/base_scene.h"

// The scene of a battle, pushed over the town. The loading door closes while it comes; when it has come,
// memory is cleared and the battle's pictures are loaded.
class FightScene : public BaseScene {
public:
    explicit FightScene(Value config = {});
    void onEnterTransitionFinish() override;

protected:
    void onEnter() override;
    void onCleanup() override;
};
