#pragma once

#include "engine/motion/frame_animation.h"
#include "engine/scene/node.h"
#include "game/battle/motion/element_signs.h"
#include "game/battle/motion/fight_role.h"
#include "game/battle/motion/ground.h"
#include "game/battle/script.h"

#include <array>

class FightView;
class ModelFight;

// Where the fighters meet: it shows one action after the other. Everything that moves here runs on nodes, so
// that the battle's speed reaches it, and stops with them. How the actions go stands in plays.h.
class Battlefield : public Node {
public:
    explicit Battlefield(FightView& view);

    // Shows an action, from the entrance of its fighters to the way back. When the script ends, the next one
    // follows; an error in it ends it too, and so does a minute in which nothing happens.
    Script play(const FightAction& action);
    // The battle is over before its end: holds everything that still moves.
    void stop();

    // --- What the plays work with

    FightView& view;
    ModelFight& fight;
    // The figures stand on it, and move along with it.
    Ground* ground;
    // Above all figures; the first moves with the ground, the second stands with the screen.
    Node *effects, *overlay;
    // The icons at the edges: a pursuit leaves them, a close-up covers them.
    Node* buffs;
    ElementSigns* signs;

    // Who is on stage. Between two actions those of the last one still are.
    FightRole* attacker = nullptr;
    std::vector<FightRole*> defenders;
    // The attacker has dashed to the other side and isn't back yet.
    bool isAway = false;

    // Plays a movement of an effect once and takes it away again; without a name there is none.
    Weak<FrameAnimation> playEffect(Node& in, const std::string& path, const std::string& movement, Vec2 at);
    // The same for the blow of a skill, on a figure, or on a place of that side.
    Weak<FrameAnimation> playBlow(const Skill& skill, FightRole& on,
                                  const std::string& movement = "lianji_1");
    Weak<FrameAnimation> playBlow(const Skill& skill, Camp on, Node& in, Vec2 at,
                                  const std::string& movement = "lianji_1");
    static void playSound(const std::string& skillSound);

    enum class Shaking { Blow, Group, Extra };
    void shake(Shaking how);
    // Time stands still for a moment, as it does when a blow lands.
    Script holdBreath(double seconds = 0.07);

    // Lets the attacker come back from the other side, after a while, while the rest goes on. As long as
    // a pursuit follows he stays away.
    void sendBack(double after);

private:
    void prepare(const FightAction& action);
    // The next one is a pursuit and goes on with this combo.
    bool isTakenOver() const;
    Script finish(const FightAction& action);
    void comeBack(double after);
    void showField();

    const Vec2 home;
    std::array<ActionHandle, 3> shakes;
};

// Waits until an effect has played and is gone.
inline until gone(Weak<FrameAnimation> effect) {
    return until([effect] { return !effect; });
}
