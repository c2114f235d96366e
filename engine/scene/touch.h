#pragma once

#include "engine/base/geometry.h"

#include <functional>
#include <string>

class Node;

// One finger on the screen, in design units of the screen.
struct Touch {
    Vec2 point;
    Vec2 start;
    Vec2 previous;
    Vec2 moved() const { return point - previous; }
};

// Who answers touches on a node. `began` says whether it claims the touch; only then the others follow.
struct TouchListener {
    std::function<bool(const Touch&)> began;
    std::function<void(const Touch&)> moved;
    std::function<void(const Touch&)> ended;
    std::function<void(const Touch&)> cancelled;
    // A claimed touch isn't offered to what lies below. It is looked at after `began`, which may change it.
    bool swallow = true;
    bool enabled = true;
    // A finger that has gone no further still means this, also when a list is dragged by it.
    float slip = 0;
    // Whether it rests, and since when, by the stage's clock. Whoever taps it then hurries it.
    bool rests = false;
    double restsSince = -1e9;
    // Each of quick taps means one more, also when they hurry it.
    bool countsEachTap = false;
};

// Something that follows touches claimed by others inside it and may take them over.
class TouchWatcher {
public:
    virtual ~TouchWatcher() = default;
    // One of the rows in a list: what it is known by, also when it is made anew, and whether it has just come
    // or is changing its place.
    struct Row {
        std::string key;
        bool isMoving = false;
    };
    // The row that holds something inside.
    virtual Row rowOf(const Node&) const { return {}; }
    virtual void touchBegan(const Touch& touch) = 0;
    // True takes the touch over: whoever claimed it is told that it was cancelled.
    virtual bool touchMoved(const Touch& touch) = 0;
    virtual void touchEnded(const Touch& touch) = 0;
    // A mouse's wheel was turned over something inside, by so many notches: up and to the right are above 0.
    // False lets whoever lies around this hear of it.
    virtual bool wheelTurned(Vec2 notches) = 0;
};
