/*
 * Plays the blow with which one element overcomes another. After the pair has come on stage, a
 * banner names both elements while the stage darkens, a light flies across, and its arrival sets
 * off the flinch, the shaking, the sound and the loss of life together. The banner lightens the
 * stage again on its own when it ends, independently of the script.
 */
#include "game/battle/fight_view.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"

#include <algorithm>
#include <cmath>

// Names the pair in the dark: "Animation_1_2_left" is metal against wood.
static void showBanner(Battlefield& field, const Fighter& attacker, const Fighter& target) {
    const bool isLeft = attacker.camp == Camp::Left;
    const std::string pair =
        "Animation_" + std::to_string(attacker.category) + "_" + std::to_string(target.category);
    auto banner =
        field.playEffect(*field.overlay, "commonFight/effect_KO", pair + (isLeft ? "_left" : "_right"),
                         field.ground->getSpot(attacker.camp));
    constexpr float SIZE = 1.3f;
    banner->setScale(SIZE);
    field.signs->darken(attacker.camp, timeWXBlackBGFadeIn);
    field.view.setInterfaceDark(true, timeWXBlackBGFadeIn);
    // Runs after showBanner() has returned, so it holds the field by reference, and the field must
    // outlive the banner.
    banner->onEnd = [&field] {
        field.signs->lighten(timeDelayAfterShowWXAnim);
        field.view.setInterfaceDark(false, timeDelayAfterShowWXAnim);
    };
}

// A light in the colour of the attacker's element flies from his sign to the target.
static Script shoot(Battlefield& field, const Fighter& from, Vec2 target) {
    static constexpr Color COLOURS[] = {
        {}, {255, 225, 120}, {150, 240, 140}, {140, 205, 255}, {255, 150, 90}, {235, 190, 130}};
    auto* ball = field.overlay->add<Sprite>("res/img/fight/dandao_zaiti_00000.png");
    const Vec2 start = field.signs->getPlace(from.camp), way = target - start;
    // Entry 0 is the plain colour for categories below 1; clamping keeps others within the table.
    ball->setColor(COLOURS[std::clamp(from.category, 0, 5)]);
    ball->setAnchor(0.5f, 0);
    ball->setPosition(start);
    // The angle is counted from straight up, and the half turn lets the picture's foot lead. For a
    // target directly to the right it is 90 + 180 = 270, so the top trails to the left.
    ball->setRotation(radiansToDegrees(std::atan2(way.x, way.y)) + 180);
    ball->setScale(0.2f);
    ball->setOpacity(0);
    co_await ball->run(together(eased(ease::out(0.25f), moveTo(timeWXDandao, target)), fadeIn(timeWXDandao),
                                scaleTo(timeWXDandao, 1)));
    ball->remove();
}

Script overcome(Battlefield& field, const FightAction& action) {
    // Both are followed unchecked: the action must have an element hit and an executor.
    const Hit& hit = *action.elementHit;
    Fighter& attacker = *action.executor;
    co_await enterPair(field, attacker, hit.target, false);
    // Taken after enterPair() is through, since the defender has to be on stage by then.
    FightRole& target = *field.defenders[0];
    field.fight.wxAttackHasDone.insert(attacker.number);

    showBanner(field, attacker, *hit.target);
    co_await timeDelayAfterWXTextEffect;
    field.signs->burst(attacker.camp);
    co_await shoot(field, attacker, target.getPosition());

    // Added to the target's own parent, the space in which its position counts.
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
