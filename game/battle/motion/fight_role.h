#pragma once

#include "engine/motion/skeleton.h"
#include "game/battle/report.h"

// Holds a node still with all that is on it, or lets it go on.
void holdAll(Node& node, bool on);

// The large figure of one fighter. It reacts to what happens to it; the scripts of the actions move it about.
// Its box is as high as the screen and stands by its centre; the head is always at the same height in it.
class FightRole : public Node {
public:
    // In a group the head stands in the middle of the box, which then hangs by its upper edge.
    explicit FightRole(Fighter& fighter, bool needHeadCenter = false);

    Fighter& fighter;

    // --- What it does

    // Stands and breathes, until something else is asked for.
    void idle();
    // Draws back for a blow, and strikes.
    void playAttack() { strike("attack"); }
    // The blow of whoever has a great one of her own.
    void playGreatBlow() { strike("gongji"); }
    // Flinches, and finds its feet again.
    void playHitAnimation();
    // Flinches at the beginning of a combo, in its middle, and at its end; or at the only hit.
    enum class Flinch { First, Next, Last, Only };
    void flinch(Flinch how);
    // Is driven back by a blow and comes to stand again; one that dodges leans aside.
    void throwBack(float way = 42);
    // Lights up red for a moment, as who is hit does.
    void flash();
    // Falls, fades and goes.
    void fall();

    void setTimeScale(float scale) { animation->setTimeScale(scale); }
    // Stands still as it is, with all that is on it, until it is let go.
    void hold(bool on);
    void dress();
    // Is in a state that colours him, or turns him to stone; a word at his side names it, and an effect lies
    // on him until he leaves it.
    void enterState(std::string_view name, Color color, bool isStone, Weak<Node> effect);
    void leaveState();
    // The 追 beside somebody who pursues. Only other plays may show it: in ours he is seen in his banner.
    void showZhuijiFlag();
    void hideZhuijiFlag();

    // --- What is on it

    // Where blows land, in the space of its parent.
    Vec2 getHitPosition() const;
    // It is one of a group, of which little more than the heads are seen.
    bool isInGroup() const { return getAnchor().y == 1; }
    // The count of a combo, which grows with every hit.
    void showCombo(int count);
    void clearComboState();

private:
    void strike(std::string_view movement);
    // A word beside the head, which opens like a door.
    Node* addFlag(std::string_view picture, float x);
    // Away from whom he fights.
    float backwards() const { return fighter.camp == Camp::Left ? -1.f : 1.f; }

    // Moves within the box, so that the figure itself stays where the scripts put it.
    Node* body;
    Skeleton* animation;
    // In the box.
    const float hitHeight;
    Node* counter = nullptr;
    // Of the state it is in.
    Node *stateName = nullptr, *zhuijiFlag = nullptr;
    Weak<Node> stateEffect;
};
