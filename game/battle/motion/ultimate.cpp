/*
 * Plays a close-up action from an emptied stage to the hit. closeUp() takes everybody off, has the
 * executor presented by introduce() or flyThrough(), and then brings on a single target for
 * land(), or hands a group to attack(). The steps follow each other as coroutines, but some
 * movements are started without being awaited and go on beneath the next step.
 */
#include "engine/scene/color_layer.h"
#include "game/battle/fight_view.h"
#include "game/battle/motion/fight_effect.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"

// Who has a close-up of her own: she strikes from the far side.
static constexpr const char* EXCLUSIVE = "harem_lumei";

// Starts the shake and the flash and returns at once; a caller who wants them seen first has to
// wait himself, as heal() does.
void castFlash(Battlefield& field, Vec2 at) {
    field.shake(Battlefield::Shaking::Extra);
    field.playEffect(*field.effects, "commonFight/dazhaoshifa_", "dazhaoshifa_", at);
}

// The fighter steps forward, and the close-up shows him.
static Script introduce(Battlefield& field, const FightAction& action) {
    auto* figure = field.ground->getFront().add<FightRole>(*action.executor);
    field.view.updateFighterMP();
    come(field, *figure);
    co_await (timeRoleOutFromEmbattle + timeRoleBounceOutFromEmbattle);
    field.view.setInterfaceVisible(false);
    auto* closeUp = field.overlay->add<FightEffect>(*action.executor, action.skill.textImg, field.getSize());
    co_await closeUp->play();
    closeUp->remove();
    figure->remove();
    field.view.setInterfaceVisible(true);
    // The flash goes as it came.
    auto* light = field.overlay->add<ColorLayer>(Color{}, field.getSize());
    // Not awaited: the light fades over whatever closeUp() does next, and takes itself away.
    light->run(sequence(fadeTo(0.3, 0), removeSelf()));
}

// She glides in from the other side in the pose of her blow, strikes, and flies off on her own.
static Script flyThrough(Battlefield& field, const FightAction& action) {
    const Camp camp = action.executor->camp;
    const Vec2 spot = field.ground->getSpot(camp);
    auto* figure = field.ground->getFront().add<FightRole>(*action.executor);
    figure->setPosition(field.ground->getCorner(opposite(camp)).x, spot.y);
    figure->setOpacity(0);
    figure->playGreatBlow();
    // At a hundredth of its speed the blow just begun all but stands still, so she glides in its
    // pose. It goes on when the scale is set back on arrival.
    figure->setTimeScale(0.01f);
    field.view.updateFighterMP();
    co_await figure->run(together(eased(ease::out(0.25f), moveTo(timeLumeiSpecialStartMove, spot)),
                                  fadeIn(timeLumeiSpecialStartMove)));
    figure->setTimeScale(timeScaleFightRole);
    co_await 0.5;
    // Not awaited either, so the target already comes on while she leaves.
    figure->run(sequence(
        eased(ease::in(0.25f), moveTo(timeLumeiSpecialMoveout, {field.ground->getCorner(camp).x, spot.y})),
        removeSelf()));
}

Script closeUp(Battlefield& field, const FightAction& action) {
    clearStage(field, nullptr, nullptr);
    field.ground->splitInTwo();
    field.ground->join();
    Fighter& target = *action.skillReports[0].target;
    const Camp camp = action.executor->camp;
    const bool isExclusive = action.executor->anim == EXCLUSIVE;
    field.view.setOnStage({action.executor, &target});
    field.view.showEnergy(target);
    if (isExclusive)
        co_await flyThrough(field, action);
    else
        co_await introduce(field, action);
    // It strikes one opponent; a group is dealt with as by anybody else.
    if (action.skillReports.size() > 1 && !action.isCombo()) {
        // Several hits mean several targets only outside a combo: three reports of a Normal action
        // come here, three of a Combo go on below with their one target.
        co_await attack(field, action);
        co_return;
    }

    field.ground->rush(camp, target.camp, false);
    auto* figure = field.ground->getFront().add<FightRole>(target);
    // land() is called with the target as the sole defender, as in pursue().
    field.defenders = {figure};
    const Vec2 spot = field.ground->getSpot(target.camp), middle{field.getSize().width / 2, spot.y};
    const float outside = figure->getSize().width / 2;
    // Half his width beyond the edge of his side: 200 wide, he starts at -100 on the left.
    figure->setPosition(target.camp == Camp::Left ? -outside : field.getSize().width + outside, spot.y);
    figure->setOpacity(0);
    constexpr double APPEARING = 1, PAUSE = 0.1;
    figure->run(fadeIn(APPEARING));
    if (isExclusive) {
        co_await figure->run(moveTo(timeLumeiSpecialMoveout, middle));
    } else {
        // The wait below is for the fade and the pause, 1.1 seconds, however long this movement
        // takes.
        figure->run(eased(ease::out(0.25f), moveTo(timeDefenderMoveoutInSpecial1, middle)));
        co_await (APPEARING + PAUSE);
    }
    co_await land(field, action);
}
