/*
 * Bobs an orb up and down until explode trades it for a burst; the value is merely kept here, and
 * burstOrbs counts it.
 */
#include "game/battle/motion/combo_orb.h"

#include "game/battle/tuning.h"

static constexpr const char* FOLDER = "fight/comboEx/";

FightComboEffectEx::FightComboEffectEx(const Skill& skill, Hit value)
    : value(std::move(value)), skill(skill) {
    if (skill.comboEx.empty()) return;
    auto* orb = add<FrameAnimation>(FOLDER + skill.comboEx);
    orb->play(skill.comboEx, true);
    orb->run(forever(sequence(moveTo(5, {0, -20}), moveTo(5, {0, 20}))));
}

Weak<FrameAnimation> FightComboEffectEx::explode(Battlefield& field) {
    constexpr double JOLT = 0.1;
    stopActions();
    field.ground->rushSpeed = offsetBgDoEffectEx;
    // Runs on the ground, as this node is gone by then.
    field.ground->after(JOLT, [ground = field.ground] { ground->rushSpeed = deltaComboX; });
    field.playSound(skill.comboExEffectSound);
    // Put beside the orb, since a child would go with it.
    auto burst =
        field.playEffect(*getParent(), FOLDER + skill.comboExEffect, skill.comboExEffect, getPosition());
    remove();
    return burst;
}
