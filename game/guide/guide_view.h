#pragma once

#include "game/guide/guide_step.h"
#include "game/guide/reach.h"
#include "game/stage/layout_owner.h"

// One step of the tutorial on the screen: a light around what is to be tapped, a hand that taps there or
// drags, and words beside it. It lets only that gesture through to the game; `done` follows when it is made.
class GuideView : public GuideCover, public LayoutOwner {
public:
    // `place` is where the target has to be dragged; a tap has none. What only shows the way out takes no
    // touches.
    GuideView(const GuideStep& step, Node& target, Node* place = nullptr, std::function<void()> done = {});
    using LayoutOwner::setVisible;
    using Node::setVisible;
    // A finger is at it: it may have the target in hand.
    bool isHeld() const { return held; }

private:
    void follow(double seconds);
    bool began(const Touch& touch);
    void ended(const Touch& touch);
    void finish();

    const GuideStep step;
    const std::function<void()> done;
    Weak<Node> target, place;
    Node* hand;
    double handTime = 0;
    bool held = false;
    TouchListener* listener;
};
