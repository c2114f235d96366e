#include "game/battle/fight_view.h"

#include "engine/engine.h"
#include "game/battle/motion/battlefield.h"
#include "game/battle/tuning.h"
#include "game/start/config.h"

FightView::FightView() : BaseView(moduleName) {
    const Size screen = engine().stage.getSize();
    setSize({screen.width, CONFIG_SCREEN_ORIGINAL_HEIGHT});
    setPosition(0, (screen.height - CONFIG_SCREEN_ORIGINAL_HEIGHT) / 2);
    field = add<Battlefield>(*this);
    layerAnim = add<Node>();
    for (Node* layer : {static_cast<Node*>(field), layerAnim}) layer->setSize(getSize());
}

Script FightView::play(const FightAction& action) {
    return field->play(action);
}

void FightView::onFightEndWithoutResultShow() {
    fightEnd = true;
    stopActions();
    field->stop();
}

void FightView::calculateSingleHP(const Hit& hit, Node*, bool) {
    model<ModelFight>().hurt(hit);
}

void FightView::updateFighterMP() {
    const FightAction& action = *model<ModelFight>().curAction;
    action.executor->power = action.power;
    showEnergy(*action.executor);
}

void FightView::setSlowMotion(float factor) {
    engine().stage.setTimeScale(speedForSteps[ModelFight::fightSpeedStep - 1] * factor);
}

// The bars of the frame follow.
void FightView::setOnStage(std::vector<const Fighter*>) {}
void FightView::showEnergy(const Fighter&) {}
void FightView::setEnergyVisible(Camp, bool) {}
void FightView::refreshBuffs(const Fighter&, Camp, int) {}
void FightView::showHealing(const Fighter&, double) {}
void FightView::setInterfaceVisible(bool) {}
