#pragma once

#include "game/stage/base_scene.h"

// Loads what the battle that is about to begin needs, and opens it.
struct BattleLoader {
    std::function<void()> load;
};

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
