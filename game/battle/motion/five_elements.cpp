#include "engine/scene/color_layer.h"
#include "game/battle/fight_view.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"

#include <cmath>

// Darkens everything behind what is shown of the elements.
static Node* darken(Battlefield& field) {
    constexpr float DARK = 200;
    auto* dark = field.overlay->add<ColorLayer>(Color{0, 0, 0}, field.getSize());
    dark->setOpacity(0);
    dark->run(fadeTo(timeWXBlackBGFadeIn, DARK));
    return dark;
}

// Names the pair: "Animation_1_2_left" is metal against wood.
static Weak<FrameAnimation> showBanner(Battlefield& field, const Fighter& attacker, const Fighter& target) {
    const bool isLeft = attacker.camp == Camp::Left;
    const std::string pair =
        "Animation_" + std::to_string(attacker.category) + "_" + std::to_string(target.category);
    auto banner =
        field.playEffect(*field.overlay, "commonFight/effect_KO", pair + (isLeft ? "_left" : "_right"),
                         field.ground->getSpot(attacker.camp));
    constexpr float SIZE = 1.3f;
    banner->setScale(SIZE);
    return banner;
}

// A ball of the attacker's element flies from his sign to the target.
static Script shoot(Battlefield& field, Camp from, Vec2 target) {
    auto* ball = field.overlay->add<Sprite>("res/img/fight/dandao_zaiti_00000.png");
    const Vec2 start = field.signs->getPlace(from), way = target - start;
    ball->setAnchor(0.5f, 0);
    ball->setPosition(start);
    ball->setRotation(radiansToDegrees(std::atan2(way.x, way.y)) + 180);
    ball->setScale(0.2f);
    ball->setOpacity(0);
    co_await ball->run(together(eased(ease::out(0.25f), moveTo(timeWXDandao, target)), fadeIn(timeWXDandao),
                                scaleTo(timeWXDandao, 1)));
    ball->remove();
}

Script overcome(Battlefield& field, const FightAction& action) {
    const Hit& hit = *action.elementHit;
    Fighter& attacker = *action.executor;
    co_await enterPair(field, attacker, hit.target);
    FightRole& target = *field.defenders[0];
    field.fight.wxAttackHasDone.insert(attacker.number);

    Node* dark = darken(field);
    auto banner = showBanner(field, attacker, *hit.target);
    co_await timeDelayAfterWXTextEffect;
    field.signs->burst(attacker.camp);
    dark->run(sequence(fadeOut(timeDelayAfterShowWXAnim), removeSelf()));
    co_await shoot(field, attacker.camp, target.getPosition());

    auto burst = field.playEffect(*target.getParent(), "fight/effect_qiangke_baodian",
                                  "effect_qiangke_baodian", target.getPosition());
    target.playHitAnimation();
    target.flash();
    target.throwBack(70);
    field.shake(Battlefield::Shaking::Group);
    field.playSound(action.skill.hitEffSound);
    field.view.calculateSingleHP(hit, &target);
    co_await field.holdBreath(0.12);
    co_await gone(burst);
}
