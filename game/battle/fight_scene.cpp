#include "game/battle/fight_scene.h"

#include "engine/engine.h"
#include "game/battle/fight_controller.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"

// The door has closed by then, and the memory of what lies behind it is free.
static constexpr double LOADING_DELAY = 1;

FightScene::FightScene(Value config) : BaseScene("FightScene", "game.scenes.FightScene", std::move(config)) {}

void FightScene::onEnter() {
    BaseScene::onEnter();
    app().showLoading();
}

void FightScene::onEnterTransitionFinish() {
    viewsManager().clearCache(true);
    auto& fights = model<FightController>();
    viewsManager().getSystemLayer().after(LOADING_DELAY,
                                          fights.lifetime().guard([&fights] { fights.preLoad(); }));
}

void FightScene::onCleanup() {
    BaseScene::onCleanup();
    // A battle may have run faster.
    engine().stage.setTimeScale(1);
}
