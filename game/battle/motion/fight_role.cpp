/*
 * Shows one fighter as three nested nodes: the role itself, which is placed from outside, a body
 * that recoils within it, and the skeleton that plays the animations. Because each has movements
 * of its own, a recoil does not disturb the place given from outside. Flags and the combo counter
 * hang on the role beside the body, and a pointer to each is emptied when it is removed. Most
 * movements end by queueing the resting animation, while states change the colour of the skeleton
 * until leaveState() resets it.
 */
#include "game/battle/motion/fight_role.h"

#include "engine/widgets/digits.h"
#include "game/battle/tuning.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/shader_util.h"
#include "game/text/effect_constants.h"

static constexpr Size BOX{540, 720};
static constexpr float HEAD_HEIGHT = 580;

// The fighter is kept by reference and must outlive the role. Blows land at height 490 in a group
// and at 360 otherwise.
FightRole::FightRole(Fighter& fighter, bool needHeadCenter)
    : fighter(fighter), hitHeight(needHeadCenter ? HEAD_HEIGHT - 90 : BOX.height / 2) {
    setSize(BOX);
    // The upper anchor is also what isInGroup() asks for, so it must not be changed later.
    setAnchor(0.5f, needHeadCenter ? 1 : 0.5f);
    body = add<Node>();
    animation = body->add<Skeleton>(fighter.anim);
    // Figures are drawn looking to the left.
    const float side = fighter.camp == Camp::Left ? -1 : 1;
    animation->setScale(side, 1);
    dress();
    idle();
    const Vec2 head = animation->getBonePosition("zhxd");
    // Brings the head bone to height 580 whatever the figure's size. In a group it is centred too:
    // a head at (20, 300) on the left side puts the skeleton at (290, 280), and the mirrored head
    // at x 270.
    animation->setPosition(BOX.width / 2 - (needHeadCenter ? head.x * side : 0), HEAD_HEIGHT - head.y);
}

void FightRole::dress() {
    animation->setSkin(fighter.effectType == BuffType::Baoyi ? breakSkin : normalSkin);
}

Node* FightRole::addFlag(std::string_view picture, float x) {
    constexpr float HEIGHT = 526;
    auto* flag = add<Sprite>(std::string(picture));
    flag->setPosition(x, HEIGHT);
    flag->setScale(0.1f, 1);
    flag->run(scaleTo(0.03, 1, 1));
    return flag;
}

void FightRole::showZhuijiFlag() {
    // Removes an earlier flag first, as its pointer is about to be overwritten.
    hideZhuijiFlag();
    zhuijiFlag = addFlag(effect::EFFECT_ZHUIJI, 47);
}

void FightRole::hideZhuijiFlag() {
    if (zhuijiFlag) std::exchange(zhuijiFlag, nullptr)->remove();
}

void FightRole::enterState(std::string_view name, Color color, bool isStone, Weak<Node> effect) {
    leaveState();
    stateName = addFlag(name, 493);
    stateEffect = effect;
    animation->setColor(color);
    if (isStone) ShaderUtil::doGray(*animation);
}

void FightRole::leaveState() {
    // Everything has to run again before the state ends. The effect is resumed by itself below,
    // because its fading could not run while it is held, and it need not hang on this role.
    hold(false);
    if (stateName) std::exchange(stateName, nullptr)->remove();
    if (stateEffect) {
        stateEffect->resume();
        stateEffect->run(sequence(fadeOut(0.2), removeSelf()));
        stateEffect = {};
    }
    animation->setColor({});
    ShaderUtil::undoGray(*animation);
}

// --- Movements

static const char* idleOf(const Fighter& fighter) {
    return fighter.anim.starts_with("harem") ? "anim_3" : "npc_daiji";
}

void FightRole::idle() {
    setTimeScale(timeScaleFightRole);
    animation->play(idleOf(fighter), true);
}

void FightRole::strike(std::string_view movement) {
    animation->play(movement, false);
    animation->queue(idleOf(fighter), true);
}

void FightRole::playHitAnimation() {
    // This speed stays for the queued animations as well, until idle() or setTimeScale() sets
    // another.
    setTimeScale(timeScaleFightRoleCommon);
    flinch(Flinch::Only);
}

void FightRole::flinch(Flinch how) {
    animation->play(how == Flinch::First || how == Flinch::Only ? "ch1" : "ch2", false);
    // Nothing is queued after the first and middle hits, so a combo has to close with Last, which
    // plays "ch2", "ch3" and then rest. Only plays "ch1" in place of "ch2".
    if (how == Flinch::First || how == Flinch::Next) return;
    animation->queue("ch3", false);
    animation->queue(idleOf(fighter), true);
}

void FightRole::throwBack(float way) {
    // A new blow replaces a recoil still under way and starts from where the body is; the last
    // step leads back to 0 in any case.
    body->stopActions();
    body->run(sequence(eased(ease::out(3), moveTo(0.08, {backwards() * way, 0})),
                       eased(ease::inOut(2), moveTo(0.28, {0, 0}))));
}

void FightRole::flash() {
    ShaderUtil::doBright(*animation, 0.55f);
    animation->setColor({255, 170, 150});
    animation->run(sequence(delay(0.07), call([this] { ShaderUtil::undoBright(*animation); }),
                            tintTo(0.2, {255, 255, 255})));
}

void FightRole::fall() {
    constexpr double SECONDS = 0.45;
    clearComboState();
    body->stopActions();
    // Over its own feet.
    body->setPosition(0, 0);
    animation->play("ch2", false);
    animation->run(eased(ease::in(2), rotateTo(SECONDS, backwards() * 70)));
    animation->run(eased(ease::in(2), moveBy(SECONDS, {backwards() * 60, -60})));
    // The whole role fades after 0.18 seconds for another 0.27, ending with the fall at 0.45. Then
    // it removes itself, so nobody may count on it afterwards.
    run(sequence(delay(SECONDS * 0.4), fadeOut(SECONDS * 0.6), removeSelf()));
}

void holdAll(Node& node, bool on) {
    on ? node.pause() : node.resume();
    for (auto& child : node.getChildren()) holdAll(*child, on);
}
void FightRole::hold(bool on) {
    holdAll(*this, on);
}

// --- What is on it

Vec2 FightRole::getHitPosition() const {
    // The sideways place comes from the bone, turned by the skeleton's mirroring; the height is
    // fixed. The body's recoil is left out, so effects do not waver with it.
    const float beside = animation->getBonePosition("hit").x * animation->getScaleX();
    return toParent()({BOX.width / 2 + beside, hitHeight});
}

void FightRole::showCombo(int count) {
    clearComboState();
    constexpr Vec2 BESIDE{135, 540};
    constexpr float ABOVE = 20, GAP = -14;
    const float x = fighter.camp == Camp::Left ? BOX.width - BESIDE.x : BESIDE.x;
    counter = add<Node>();
    counter->setPosition(x, BESIDE.y);
    auto glow = EffectMgr::getFightEffect("commonFight/", "lianjiguangxiao");
    counter->addChild(glow);
    constexpr int LAST_GLOW = 3;
    // The callback takes a plain pointer: a shared one, kept by the glow itself, would never let
    // it go.
    glow->onEnd = [glow = glow.get()] { glow->stopAt(LAST_GLOW); };
    auto* number = counter->add<Digits>("res/ui/common/number/common-shuzi-3.png");
    number->setNumber(std::to_string(count), GAP);
    number->setAnchor(0.5f, 0.5f);
    number->setPosition(0, ABOVE);
    number->run(sequence(eased(ease::in(0.25f), scaleTo(0.02, 2)),
                         call([number] { ShaderUtil::doBrights(*number, 0.1f); }), delay(0.1),
                         call([number] { ShaderUtil::undoBrights(*number); }), scaleTo(0.4, 1)));
}

void FightRole::clearComboState() {
    if (counter) std::exchange(counter, nullptr)->remove();
}
