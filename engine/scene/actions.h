#pragma once

#include "engine/base/geometry.h"

#include <functional>
#include <initializer_list>
#include <memory>
#include <utility>
#include <vector>

class Node;

// One movement of a node in time. Written as a sentence where it is needed:
//   node->run(sequence(moveTo(0.5, {x, y}), delay(1), call([this] { close(); })));
class Motion {
public:
    virtual ~Motion() = default;
    // Starts on that node; a repeated motion starts again and again.
    virtual void start(Node& node) = 0;
    // Goes on for that long. Below 0: still running; otherwise it has ended and that much time was left over.
    virtual double advance(Node& node, double seconds) = 0;
};
using Action = std::unique_ptr<Motion>;

// Progress of a motion turned into another progress, both from 0 to 1.
using Ease = std::function<float(float)>;
namespace ease {
// Powers: in t^rate, out t^(1/rate), in-out (2t)^rate / 2 and its mirror.
Ease in(float rate);
Ease out(float rate);
Ease inOut(float rate);
Ease sineIn();
Ease sineOut();
Ease sineInOut();
Ease backIn();
Ease backOut();
Ease backInOut();
Ease exponentialIn();
Ease exponentialOut();
Ease exponentialInOut();
Ease elasticIn(float period = 0.3f);
Ease elasticOut(float period = 0.3f);
Ease elasticInOut(float period = 0.3f);
Ease bounceIn();
Ease bounceOut();
Ease bounceInOut();
} // namespace ease

// Anything that changes evenly over a time: `change` gets the node and the progress from 0 to 1, `begin` runs
// first.
Action tween(double seconds, std::function<void(Node&)> begin, std::function<void(Node&, float)> change);

Action moveTo(double seconds, Vec2 to);
Action moveBy(double seconds, Vec2 by);
Action scaleTo(double seconds, float to);
Action scaleTo(double seconds, float x, float y);
Action rotateTo(double seconds, float degrees);
Action rotateBy(double seconds, float degrees);
Action fadeTo(double seconds, float opacity);
Action fadeIn(double seconds);
Action fadeOut(double seconds);
Action tintTo(double seconds, Color color);
Action jumpBy(double seconds, Vec2 by, float height, int jumps);
Action blink(double seconds, int times);
// Turns about the upright axis, from one angle by another.
Action orbitBy(double seconds, float from, float by);
Action delay(double seconds);
Action call(std::function<void()> callback);
Action show();
Action hide();
// Removes the node for good.
Action removeSelf();

Action eased(Ease ease, Action tween);
// Runs at another speed: 2 is twice as fast.
Action atSpeed(float speed, Action action);
Action repeat(int times, Action action);
Action forever(Action action);

Action sequenceOf(std::vector<Action> steps);
Action togetherOf(std::vector<Action> parts);

template <class... Steps>
std::vector<Action> listActions(Steps&&... steps) {
    std::vector<Action> list;
    (list.push_back(std::forward<Steps>(steps)), ...);
    return list;
}
// One after the other.
template <class... Steps>
Action sequence(Steps&&... steps) {
    return sequenceOf(listActions(std::forward<Steps>(steps)...));
}
// All at once; ends with the longest.
template <class... Parts>
Action together(Parts&&... parts) {
    return togetherOf(listActions(std::forward<Parts>(parts)...));
}

// Names a running action so that it can be stopped or asked about. It may outlive the action and its node.
class ActionHandle {
public:
    ActionHandle() = default;
    bool isRunning() const;
    void stop();

private:
    friend class RunningActions;
    struct Running;
    explicit ActionHandle(std::weak_ptr<Running> running) : running(std::move(running)) {}
    std::weak_ptr<Running> running;
};

// The actions of one node. A callback may stop them, or start others, while they run.
class RunningActions {
public:
    explicit RunningActions(Node& node) : node(node) {}
    ~RunningActions() { stopAll(); }

    ActionHandle add(Action action);
    void stopAll();
    void advance(double seconds);
    bool empty() const { return list.empty(); }

    // Whether the stage has them on its list, which it keeps itself: once is enough.
    bool onStage = false;

private:
    Node& node;
    std::vector<std::shared_ptr<ActionHandle::Running>> list;
};
