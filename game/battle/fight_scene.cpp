/*
 * Shows the loading display on entering, clears cached views and starts the controller's
 * preloading once the transition is over, and sets the stage's time scale back to 1 on cleanup.
 */
#include "game/battle/fight_scene.h"

#include "engine/engine.h"
#include "game/battle/fight_controller.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"

FightScene::FightScene(Value config) : BaseScene("FightScene", "game.scenes.FightScene", std::move(config)) {}

void FightScene::onEnter() {
    BaseScene::onEnter();
    app().showLoading();
}

void FightScene::onEnterTransitionFinish() {
    viewsManager().clearCache(true);
    run(perform(model<FightController>().preLoad()));
}

void FightScene::onCleanup() {
    BaseScene::onCleanup();
    // A battle may have run faster.
    engine().stage.setTimeScale(1);
}
