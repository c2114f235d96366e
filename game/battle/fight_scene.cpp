#include "game/battle/fight_scene.h"

#include "engine/engine.h"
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
    viewsManager().getSystemLayer().after(LOADING_DELAY, [] {
        if (auto* loader = app().rooms.offered<BattleLoader>()) loader->load();
    });
}

void FightScene::onCleanup() {
    BaseScene::onCleanup();
    // A battle may have run faster.
    engine().stage.setTimeScale(1);
}
