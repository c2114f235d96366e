/*
 * Runs an action as one script: prepare puts the stage into a known state, one of the plays moves
 * the figures, and finish puts back what the next action shouldn't find. Between actions the state
 * lives in attacker, defenders and isAway. A pursuit is the exception at both ends: prepare leaves
 * it the stage as it stands, and finish skips most of its clearing up when one takes over a combo.
 */
#include "game/battle/motion/battlefield.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/battle/fight_view.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"

Battlefield::Battlefield(FightView& view) : view(view), fight(model<ModelFight>()), home(view.getPosition()) {
    setName("battlefield");
    setSize(view.getSize());
    ground = add<Ground>(getSize(), fight.getMapPath());
    effects = ground->add<Node>();
    effects->setOrder(4);
    buffs = add<Node>();
    signs = add<ElementSigns>(getSize());
    overlay = add<Node>();
}

// --- An action from its begin to its end

Script Battlefield::play(const FightAction& action) {
    prepare(action);
    if (action.isPursuit()) {
        co_await pursue(*this, action);
    } else {
        if (action.elementHit) co_await overcome(*this, action);
        if (action.skillReports.empty())
            co_await checkFightDead(*this);
        else if (action.skill.heals)
            co_await heal(*this, action);
        else if (action.skill.style == Skill::Style::CloseUp)
            co_await closeUp(*this, action);
        else
            co_await attack(*this, action);
    }
    co_await finish(action);
}

// Whatever the last action has left as it shouldn't, as one that broke off does.
void Battlefield::prepare(const FightAction& action) {
    // A holdBreath broken off halfway leaves the battle at a twentieth of its speed, so this
    // stands before the return for pursuits.
    view.setSlowMotion();
    if (action.isPursuit()) return;
    // Held for a pursuit that had nothing to do with him.
    if (attacker) attacker->leaveState();
    for (FightRole* defender : defenders) defender->leaveState();
    overlay->removeChildren();
    signs->lighten(0);
    for (Camp camp : {Camp::Left, Camp::Right}) view.setEnergyVisible(camp, true);
    showField();
    // Stopped first, or a move still running would carry the ground off again after it is set to
    // zero.
    ground->stopActions();
    ground->setPosition(0, 0);
    ground->reset();
    if (isAway && attacker) {
        attacker->setVisible(true);
        attacker->setPosition(ground->getSpot(attacker->fighter.camp));
    }
    isAway = false;
}

Script Battlefield::finish(const FightAction& action) {
    view.updateFighterMP();
    // A pursuit takes a combo over with everything as it stands, and hides the field by itself.
    if (!isTakenOver() || action.isPursuit()) showField();
    if (isTakenOver()) co_return;
    for (FightRole* defender : defenders) defender->clearComboState();
    if (ground->getPosition() != Vec2{}) co_await ground->run(moveTo(timeRoleMoveAfterAttack, {0, 0}));
    // Still set if no sendBack has taken effect. With inWaves he comes back even though a pursuit
    // follows. comeBack merely starts the walk, so the wait below has to cover its length.
    if (isAway && (!fight.isPursuitNext() || action.skill.inWaves)) {
        comeBack(0);
        co_await (timeRoleMoveAfterAttack + timeDelayAfterRoleMoveback);
    }
    if (!action.skill.heals) ground->stopRush();
    co_await timeDelayAfterNormalAttackToNextUnit;
}

// After a pursuit has hidden it.
void Battlefield::showField() {
    ground->getBackground().removeChildren();
    view.setInterfaceVisible(true);
    ground->setMapsVisible(true);
}

bool Battlefield::isTakenOver() const {
    return fight.curAction->isCombo() && fight.isPursuitNext();
}

void Battlefield::sendBack(double after) {
    if (isAway && !fight.isPursuitNext()) comeBack(after);
}

void Battlefield::comeBack(double after) {
    // Cleared when the walk begins, so that finish doesn't start a second one after a sendBack.
    isAway = false;
    view.updateFighterMP();
    // Read now, since makeRoom runs after the delay, when curAction may be another.
    const Camp camp = attacker->fighter.camp;
    const bool isPursuit = fight.curAction->isPursuit();
    auto makeRoom = [this, camp, isPursuit] {
        if (isPursuit) showField();
        ground->slideBack(camp);
    };
    attacker->run(sequence(delay(after), call(makeRoom), show(),
                           moveTo(timeRoleMoveAfterAttack, ground->getSpot(camp))));
}

void Battlefield::stop() {
    // The shakes run on the view and not on this node, so they are stopped by their handles before
    // it is set home.
    holdAll(*this, true);
    for (ActionHandle& shake : shakes) shake.stop();
    view.setPosition(home);
}

// --- Effects

Weak<FrameAnimation> Battlefield::playEffect(Node& in, const std::string& path, const std::string& movement,
                                             Vec2 at) {
    if (movement.empty()) return {};
    auto* effect = in.add<FrameAnimation>(path);
    effect->setPosition(at);
    effect->playOnce(movement);
    return effect;
}

Weak<FrameAnimation> Battlefield::playBlow(const Skill& skill, FightRole& on, const std::string& movement) {
    // On a group it reaches over the seams.
    return playBlow(skill, on.fighter.camp, on.isInGroup() ? *effects : *on.getParent(), on.getHitPosition(),
                    movement);
}

Weak<FrameAnimation> Battlefield::playBlow(const Skill& skill, Camp on, Node& in, Vec2 at,
                                           const std::string& movement) {
    // playEffect looks at the movement alone, and with the folder in front an empty name would no
    // longer be empty.
    if (skill.hitEff.empty()) return {};
    auto blow = playEffect(in, "fight/" + skill.hitEff, movement, at);
    // Drawn as coming from the right.
    constexpr float SIZE = 1.5f;
    blow->setScale(on == Camp::Left ? -SIZE : SIZE, SIZE);
    return blow;
}

void Battlefield::playSound(const std::string& skillSound) {
    if (!skillSound.empty()) engine().audio->playSound("res/sound/skill/" + skillSound + ".mp3");
}

void Battlefield::shake(Shaking how) {
    const Shake& one = how == Shaking::Blow    ? fightViewShake
                       : how == Shaking::Group ? multiShake
                                               : effectExShake;
    // A new shake replaces a running one of its own kind and leaves the other kinds alone.
    ActionHandle& running = shakes[static_cast<size_t>(how)];
    running.stop();
    const Vec2 away{one.offset, one.offset};
    auto jump = [this, away] {
        // From home or below it the view jumps to the far side, otherwise back past home: an
        // offset of 5 gives +5, -5, +5.
        view.setPosition(view.getPosition().x <= home.x ? home + away : home - away);
    };
    // A remainder shorter than one rate is dropped: 0.5 seconds at a rate of 0.2 give two jumps.
    // They end beside home, hence the last call.
    running = view.run(
        sequence(repeat(static_cast<int>(one.duration / one.rate), sequence(call(jump), delay(one.rate))),
                 call([this] { view.setPosition(home); })));
}

Script Battlefield::holdBreath(double seconds) {
    constexpr float SLOW = 0.05f;
    view.setSlowMotion(SLOW);
    // Counted in slowed time: 0.07 * 0.05 is 0.0035, which lasts 0.07 seconds on the clock.
    co_await (seconds * SLOW);
    view.setSlowMotion();
}
