#pragma once

#include "game/battle/motion/battlefield.h"

// An extra hit of a combo: it floats around the target until it bursts.
class FightComboEffectEx : public Node {
public:
    FightComboEffectEx(const Skill& skill, Hit value);

    // What it does when it bursts.
    const Hit value;
    // Bursts, with a jolt of the ground, and goes. Gives the burst, to be waited for.
    Weak<FrameAnimation> explode(Battlefield& field);

private:
    const Skill& skill;
};
