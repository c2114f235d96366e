/*
 * Plays an ordinary attack from the entrance to the fall of the dead. attack awaits enter, an
 * optional flash, dash and then land, which picks combo, strike or strikeGroup by the action and
 * the number of defenders. They share the field's attacker and defenders, which have to be in
 * place before dash runs. Shades, copies and numbers run beside the script without being awaited,
 * so their delays are matched to its waits.
 */
#include "engine/base/random.h"
#include "game/battle/fight_view.h"
#include "game/battle/hit_number.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"

// --- From the dash to the hit

// What is seen of the attacker on the other side: a shade that runs up to the target and strikes.
static void addShade(Battlefield& field, const FightRole& figure, Vec2 target, double before,
                     double untilHit) {
    constexpr float DISTANCE = 190, SHOWN = 165;
    const bool isLeft = figure.fighter.camp == Camp::Left;
    auto* shade = field.ground->getArea(opposite(figure.fighter.camp)).add<FightRole>(figure.fighter);
    shade->setPosition(figure.getPosition());
    shade->setOpacity(0);
    shade->playAttack();
    // Stops 190 short of the target on the attacker's side: left of it for a left attacker, right
    // of it for a right one.
    shade->run(sequence(delay(before), fadeTo(0, SHOWN),
                        moveTo(timeRoleMoveBeforeAttack, target - Vec2{isLeft ? DISTANCE : -DISTANCE, 0}),
                        delay(untilHit), fadeOut(0.2), removeSelf()));
}

// Copies of a figure that lag behind it and fade.
static void trail(Battlefield& field, const FightRole& figure, Vec2 target, double before) {
    constexpr int COPIES = 3;
    constexpr double LAG = 0.03;
    for (int i = COPIES; i >= 1; i--) {
        auto* copy = field.ground->getArea(figure.fighter.camp).add<FightRole>(figure.fighter);
        copy->setOrder(-1);
        copy->setPosition(figure.getPosition());
        copy->setOpacity(0);
        copy->playAttack();
        // The nearest copy starts 0.03 after the figure with opacity 170, the second 0.06 after
        // with 85, the third 0.09 after with about 57.
        copy->run(sequence(delay(before + i * LAG), fadeTo(0, 170.f / static_cast<float>(i)),
                           moveTo(timeRoleMoveBeforeAttack, target), removeSelf()));
    }
}

// The attacker runs over the seam to the other side, and is gone from his own.
static Script dash(Battlefield& field, const FightAction& action) {
    constexpr float BACK = 26;
    const Camp camp = action.executor->camp;
    FightRole& figure = *field.attacker;
    const Vec2 target = field.ground->getSpot(opposite(camp));
    // Who has cast a flash doesn't wait any more.
    const double before = action.skill.style == Skill::Style::Flash ? 0 : timeDelayBeforeRoleMove;
    // Started before the step back, so that copies and shade set out from the figure's resting
    // place.
    trail(field, figure, target, before);
    if (!field.defenders.empty() && !field.defenders[0]->isInGroup())
        addShade(field, figure, target, before,
                 timeDelayBeforeRoleAttack + (action.isCombo() ? timeRoleMoveBeforeAttack : 0) + 0.04);
    figure.playAttack();
    // Draws back from the seam first: to the left for the left side, to the right for the right.
    // After a flash this falls away.
    if (before > 0)
        co_await figure.run(eased(ease::out(2), moveBy(before, {camp == Camp::Left ? -BACK : BACK, 0})));
    field.ground->slideOut(camp);
    field.isAway = true;
    co_await figure.run(moveTo(timeRoleMoveBeforeAttack, target));
    // From here on only the shade, if there is one, shows the attacker on the other side.
    figure.setVisible(false);
    // A combo has the middle of the screen.
    if (action.isCombo())
        co_await field.ground->run(
            moveTo(timeRoleMoveBeforeAttack, {field.getSize().width / (camp == Camp::Left ? -4.f : 4.f), 0}));
    co_await timeDelayBeforeRoleAttack;
}

Script attack(Battlefield& field, const FightAction& action) {
    co_await enter(field, action);
    // Only when the action costs rage. The bar then falls before the blow, not after it.
    if (action.power && action.executor->power > *action.power) field.view.updateFighterMP();
    if (action.skill.style == Skill::Style::Flash) {
        castFlash(field, field.attacker->getPosition());
        field.ground->dim();
        co_await timeDelayAfterSpecialEffect2Start;
    }
    co_await dash(field, action);
    co_await land(field, action);
}

// --- The hit

// One blow on one target.
static Script strike(Battlefield& field, const FightAction& action) {
    FightRole& target = *field.defenders[0];
    // Needs at least one report, and the first must belong to the defender on stage.
    const Hit& hit = action.skillReports[0];
    auto blow = field.playBlow(action.skill, target);
    field.playSound(action.skill.hitEffSound);
    field.view.calculateSingleHP(hit, &target);
    // A pursuit has one target on stage. What it does to others counts all the same.
    for (size_t i = 1; i < action.skillReports.size(); i++)
        field.view.calculateSingleHP(action.skillReports[i], nullptr);
    target.clearComboState();
    if (hit.effectType == Hit::Kind::Dodge) {
        // A dodge throws the target further than a hit, but without flash, shaking or pause.
        target.throwBack(120);
    } else {
        target.playHitAnimation();
        target.flash();
        target.throwBack(hit.effectType == Hit::Kind::Crit ? 90 : 46);
        field.shake(hit.effectType == Hit::Kind::Crit ? Battlefield::Shaking::Group
                                                      : Battlefield::Shaking::Blow);
        co_await field.holdBreath(hit.effectType == Hit::Kind::Crit ? 0.13 : 0.07);
    }
    // The attacker's return begins while the blow is still seen; only then is its end awaited.
    field.sendBack(timeDelayAfterNormalAttack);
    co_await gone(blow);
}

// One blow on everybody of a group, or several waves that reach all of it.
static Script strikeGroup(Battlefield& field, const FightAction& action) {
    const int waves = action.skill.inWaves ? randomWhole(3, 5) : 1;
    const Camp camp = field.defenders[0]->fighter.camp;
    std::vector<std::vector<Hit>> parts;
    // Split beforehand, so that each wave books its own share and the bars fall step by step.
    for (const Hit& hit : action.skillReports) parts.push_back(split(hit, waves));
    for (int wave = 0; wave < waves; wave++) {
        Weak<FrameAnimation> blow;
        if (action.skill.inWaves)
            blow = field.playBlow(action.skill, camp, *field.effects, field.ground->getSpot(camp));
        field.playSound(action.skill.hitEffSound);
        // New for each wave: numbers make room only for those of the same wave.
        std::vector<MovingNumber> numbers;
        for (size_t i = 0; i < parts.size(); i++) {
            // A hit may have fewer parts than there are waves, and then sits out the rest.
            if (static_cast<size_t>(wave) >= parts[i].size()) continue;
            // Reports and defenders are paired by index. A hit without a figure is booked all the
            // same, only without a number.
            FightRole* target = i < field.defenders.size() ? field.defenders[i] : nullptr;
            field.view.calculateSingleHP(parts[i][static_cast<size_t>(wave)], target, &numbers);
            if (!target) continue;
            if (!action.skill.inWaves) blow = field.playBlow(action.skill, *target);
            if (parts[i][0].effectType == Hit::Kind::Dodge) {
                target->throwBack(100);
                continue;
            }
            target->playHitAnimation();
            target->flash();
            target->throwBack();
        }
        field.shake(Battlefield::Shaking::Group);
        co_await field.holdBreath();
        if (wave == 0 && waves == 1) field.sendBack(timeDelayAfterNormalAttack);
        co_await gone(blow);
    }
}

Script land(Battlefield& field, const FightAction& action) {
    if (field.defenders.size() == 1) {
        const Fighter& target = field.defenders[0]->fighter;
        // With a single defender his buffs are brought up to date before the blow falls; a group's
        // are not shown here.
        field.view.refreshBuffs(target, target.camp, 2);
    }
    field.view.refreshBuffs(*action.executor, action.executor->camp, 2);
    if (!field.defenders.empty()) {
        // Asked first, since a combo is played in its own way however many defenders there are.
        if (action.isCombo())
            co_await combo(field, action);
        else if (field.defenders.size() == 1)
            co_await strike(field, action);
        else
            co_await strikeGroup(field, action);
    }
    co_await checkFightDead(field);
}

Script checkFightDead(Battlefield& field) {
    bool hasFallen = false;
    // The test also plays the fall and hides the signs of that side. Only the pointer leaves the
    // list, so later steps no longer reach the fallen.
    std::erase_if(field.defenders, [&](FightRole* figure) {
        if (!figure->fighter.isDead()) return false;
        figure->fall();
        field.signs->hide(figure->fighter.camp);
        return hasFallen = true;
    });
    // Without a death the script goes on with no pause.
    if (!hasFallen) co_return;
    field.ground->stopRush();
    co_await timeDelayCheckDead;
}
