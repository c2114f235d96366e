#pragma once

#include "engine/motion/frame_animation.h"
#include "engine/scene/progress_sprite.h"
#include "game/battle/report.h"

// One fighter in his side's formation, 56 by 75: his face, his hit points and his rage, and whether he acts,
// is hit, or has fallen.
class FightEmbattleRole : public Node {
public:
    explicit FightEmbattleRole(const Fighter& fighter);

    enum class State { Dead, Idle, Attacker, Defender };
    void setState(State to);
    State getState() const { return state; }
    // Takes hit points and rage from the fighter; without hit points he is dead, with them he lives again.
    void refresh();
    // Healing light, and then the amount.
    void doJiaXueEffect(double amount);

private:
    void light(FrameAnimation*& effect, const char* name, bool loop);
    void stopAllEffect();
    void popNum(double amount);

    const Fighter& fighter;
    State state = State::Idle;
    Sprite *portrait, *frame;
    ProgressSprite *hp, *mp;
    // The flash of an attacker, and the glows; made when they are first needed.
    FrameAnimation *flash = nullptr, *attack = nullptr, *defence = nullptr;
};
