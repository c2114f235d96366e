/*
 * Builds movements of a node out of small Motion objects and runs them frame by frame.
 * RunningActions::advance() hands the passed time to the actions on its list, and containers such
 * as Sequence and Repeat hand it on to what they hold. What comes back is below 0 while a motion
 * runs, otherwise the time it didn't need, which the next step gets. Stopping only sets a flag in
 * the shared Running record; advance() clears the list of stopped ones at its end.
 */
#include "engine/scene/actions.h"

#include "engine/base/error.h"
#include "engine/scene/node.h"

#include <algorithm>
#include <numbers>

// --- Running

struct ActionHandle::Running {
    Action action;
    bool started = false, stopped = false;
};

// Whether the action that is being advanced has been stopped meanwhile, by a callback of its own.
static const bool* currentStopped = nullptr;
// Sequence and Repeat ask this after a step, since a callback inside may have stopped the whole
// action; the next step must then not start.
static bool wasStopped() {
    return currentStopped && *currentStopped;
}

bool ActionHandle::isRunning() const {
    auto alive = running.lock();
    return alive && !alive->stopped;
}

void ActionHandle::stop() {
    if (auto alive = running.lock()) alive->stopped = true;
}

ActionHandle RunningActions::add(Action action) {
    list.push_back(std::make_shared<ActionHandle::Running>());
    list.back()->action = std::move(action);
    return ActionHandle(list.back());
}

void RunningActions::stopAll() {
    for (auto& running : list) running->stopped = true;
}

void RunningActions::advance(double seconds) {
    if (!node.isRunning() || node.isPaused()) return;
    // What is added meanwhile starts with the next frame.
    size_t count = list.size();
    for (size_t i = 0; i < count; i++) {
        // Holds the record itself, as a callback that adds an action may move the list's memory.
        auto running = list[i];
        if (running->stopped) continue;
        guarded("action", [&] {
            // An action that fails once would fail every frame.
            bool ended = true;
            // Its destructor also runs when an exception leaves this block: `ended` is then still
            // true and the action is stopped. It puts the outer flag back too, so that an
            // advance() within an advance() doesn't lose it.
            struct Mark {
                bool& ended;
                ActionHandle::Running& running;
                const bool* outer = std::exchange(currentStopped, &running.stopped);
                ~Mark() {
                    running.stopped |= ended;
                    currentStopped = outer;
                }
            } mark{ended, *running};
            if (!running->started) running->action->start(node);
            running->started = true;
            ended = running->action->advance(node, seconds) >= 0;
        });
    }
    std::erase_if(list, [](const auto& running) { return running->stopped; });
}

// --- Motions that change something evenly

namespace {

// Once the time is up the progress before easing is exactly 1, and a tween of 0 seconds gets there
// without dividing. With 0.5 seconds, 0.4 passed and a frame of 0.25, it ends and returns 0.15.
class Tween : public Motion {
public:
    Tween(double seconds, std::function<void(Node&)> begin, std::function<void(Node&, float)> change)
        : seconds(seconds), begin(std::move(begin)), change(std::move(change)) {}

    void start(Node& node) override {
        passed = 0;
        if (begin) begin(node);
    }
    double advance(Node& node, double by) override {
        passed += by;
        float progress = passed >= seconds ? 1 : static_cast<float>(passed / seconds);
        change(node, ease ? ease(progress) : progress);
        return passed - seconds;
    }

    Ease ease;

private:
    double seconds, passed = 0;
    std::function<void(Node&)> begin;
    std::function<void(Node&, float)> change;
};

class Call : public Motion {
public:
    explicit Call(std::function<void(Node&)> callback) : callback(std::move(callback)) {}
    void start(Node&) override {}
    double advance(Node& node, double seconds) override {
        callback(node);
        return seconds;
    }

private:
    std::function<void(Node&)> callback;
};

// A step with 0.04 seconds to go in a frame of 0.1 leaves 0.06, with which the next one starts in
// the same frame. Steps are started when their turn comes, so each sees the node as the one before
// left it.
class Sequence : public Motion {
public:
    explicit Sequence(std::vector<Action> steps) : steps(std::move(steps)) {}
    void start(Node&) override {
        current = 0;
        started = false;
    }
    double advance(Node& node, double seconds) override {
        while (current < steps.size()) {
            if (!started) steps[current]->start(node);
            started = true;
            seconds = steps[current]->advance(node, seconds);
            if (seconds < 0 || wasStopped()) return -1;
            started = false;
            current++;
        }
        return seconds;
    }

private:
    std::vector<Action> steps;
    size_t current = 0;
    bool started = false;
};

class Together : public Motion {
public:
    explicit Together(std::vector<Action> parts) : parts(std::move(parts)) {}
    void start(Node& node) override {
        ended.assign(parts.size(), false);
        for (auto& part : parts) part->start(node);
        leftOver = INFINITY;
    }
    // Of two parts ending in the same frame of 0.1, with 0.03 and 0.08 to go, the results are 0.07
    // and 0.02; the smaller, that of the longer part, is handed on.
    double advance(Node& node, double seconds) override {
        bool allEnded = true;
        for (size_t i = 0; i < parts.size(); i++) {
            if (ended[i]) continue;
            double left = parts[i]->advance(node, seconds);
            if (left < 0)
                allEnded = false;
            else
                ended[i] = true, leftOver = std::min(leftOver, left);
        }
        return allEnded ? std::min(leftOver, seconds) : -1;
    }

    std::vector<Action> parts;

private:
    std::vector<bool> ended;
    double leftOver = 0;
};

// A round of 0.04 in a frame of 0.1 ends twice, leaving 0.06 and then 0.02, which the third round
// uses. Counting up from 0 doesn't meet the -1 of forever(); with 0 times the frame's time is
// returned untouched.
class Repeat : public Motion {
public:
    Repeat(int times, Action action) : times(times), action(std::move(action)) {}
    void start(Node& node) override {
        done = 0;
        action->start(node);
    }
    double advance(Node& node, double seconds) override {
        while (done != times) {
            double left = action->advance(node, seconds);
            if (left < 0 || wasStopped()) return -1;
            if (++done == times) return left;
            action->start(node);
            // A round that took no time waits for the next frame, or it would never come back.
            if (left >= seconds) return -1;
            seconds = left;
        }
        return seconds;
    }

private:
    int times, done = 0;
    Action action;
};

class AtSpeed : public Motion {
public:
    AtSpeed(float speed, Action action) : speed(speed), action(std::move(action)) {}
    void start(Node& node) override { action->start(node); }
    double advance(Node& node, double seconds) override {
        // The left-over time is turned back into the caller's: at speed 2 a frame of 0.1 counts as
        // 0.2, and 0.08 unused of that returns as 0.04.
        return action->advance(node, seconds * speed) / speed;
    }

private:
    float speed;
    Action action;
};

Action callOn(std::function<void(Node&)> callback) {
    return std::make_unique<Call>(std::move(callback));
}

// A tween from whatever `read` gives at its start towards a target.
template <class T, class Read, class Write>
Action towards(double seconds, Read read, Write write) {
    // Shared by the two functions below, the one that fills it and the one that uses it. Being
    // read at each start, it lets a repeated motion begin from where the node then is.
    auto from = std::make_shared<T>();
    return tween(
        seconds, [=](Node& node) { *from = read(node); },
        [=](Node& node, float t) { write(node, *from, t); });
}

} // namespace

Action tween(double seconds, std::function<void(Node&)> begin, std::function<void(Node&, float)> change) {
    return std::make_unique<Tween>(seconds, std::move(begin), std::move(change));
}

Action moveTo(double seconds, Vec2 to) {
    return towards<Vec2>(
        seconds, [](Node& node) { return node.getPosition(); },
        [=](Node& node, Vec2 from, float t) { node.setPosition(from + (to - from) * t); });
}

Action moveBy(double seconds, Vec2 by) {
    // Moves by steps, so that several such movements add up.
    auto before = std::make_shared<float>(0.f);
    return tween(
        seconds, [=](Node&) { *before = 0; },
        [=](Node& node, float t) {
            // From progress 0.25 to 0.5 a movement by 100 adds 25.
            node.setPosition(node.getPosition() + by * (t - *before));
            *before = t;
        });
}

Action scaleTo(double seconds, float to) {
    return scaleTo(seconds, to, to);
}

Action scaleTo(double seconds, float x, float y) {
    return towards<Vec2>(
        seconds,
        [](Node& node) {
            return Vec2{node.getScaleX(), node.getScaleY()};
        },
        [=](Node& node, Vec2 from, float t) {
            node.setScale(from.x + (x - from.x) * t, from.y + (y - from.y) * t);
        });
}

Action rotateTo(double seconds, float degrees) {
    // Goes straight through the numbers, not the shorter way round: from 350 to 10 it turns back
    // by 340 degrees.
    return towards<float>(
        seconds, [](Node& node) { return node.getRotation(); },
        [=](Node& node, float from, float t) { node.setRotation(from + (degrees - from) * t); });
}

Action rotateBy(double seconds, float degrees) {
    // Unlike moveBy(), this sets the angle from its start value, so two at once overwrite each
    // other instead of adding up.
    return towards<float>(
        seconds, [](Node& node) { return node.getRotation(); },
        [=](Node& node, float from, float t) { node.setRotation(from + degrees * t); });
}

Action fadeTo(double seconds, float opacity) {
    return towards<float>(
        seconds, [](Node& node) { return node.getOpacity(); },
        [=](Node& node, float from, float t) { node.setOpacity(from + (opacity - from) * t); });
}

Action fadeIn(double seconds) {
    return fadeTo(seconds, 255);
}
Action fadeOut(double seconds) {
    return fadeTo(seconds, 0);
}

Action tintTo(double seconds, Color to) {
    return towards<Color>(
        seconds, [](Node& node) { return node.getColor(); },
        [=](Node& node, Color from, float t) {
            auto mix = [t](int a, int b) {
                return static_cast<uint8_t>(static_cast<float>(a) + float(b - a) * t);
            };
            node.setColor({mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), from.a});
        });
}

Action jumpBy(double seconds, Vec2 by, float height, int jumps) {
    return towards<Vec2>(
        seconds, [](Node& node) { return node.getPosition(); },
        [=](Node& node, Vec2 from, float t) {
            // With 2 jumps, progress 0.25 is halfway through the first: 4 * 0.5 * 0.5 is 1, the
            // full height. At both ends of a jump the curve is 0.
            float within = t == 1 ? 0 : std::fmod(t * static_cast<float>(jumps), 1.f);
            node.setPosition(from + by * t + Vec2{0, height * 4 * within * (1 - within)});
        });
}

Action blink(double seconds, int times) {
    return towards<bool>(
        seconds, [](Node& node) { return node.isVisible(); },
        [=](Node& node, bool before, float t) {
            // Hidden in the first half of each round, visible in the second: of 2 rounds, progress
            // 0.1 gives 0.2, hidden, and 0.3 gives 0.6, visible. Progress 1 brings back the
            // visibility found at the start.
            node.setVisible(t == 1 ? before : std::fmod(t * static_cast<float>(times), 1.f) > 0.5f);
        });
}

Action orbitBy(double seconds, float from, float by) {
    return tween(seconds, {}, [=](Node& node, float t) { node.setOrbit(from + by * t); });
}

Action delay(double seconds) {
    // Tween calls `change` without asking whether it is there, unlike `begin`, so it needs one
    // that does nothing.
    return tween(seconds, {}, [](Node&, float) {});
}

Action call(std::function<void()> callback) {
    return callOn([callback = std::move(callback)](Node&) { callback(); });
}
Action show() {
    return callOn([](Node& node) { node.setVisible(true); });
}
Action hide() {
    return callOn([](Node& node) { node.setVisible(false); });
}
Action removeSelf() {
    return callOn([](Node& node) { node.remove(); });
}

// Each part of a Together gets its own copy of the ease and follows it over its own duration. An
// AtSpeed can't be eased from outside, so the ease goes in first: atSpeed(2, eased(...)).
Action eased(Ease ease, Action action) {
    if (auto* tween = dynamic_cast<Tween*>(action.get())) {
        tween->ease = std::move(ease);
    } else if (auto* together = dynamic_cast<Together*>(action.get())) {
        for (Action& part : together->parts) part = eased(ease, std::move(part));
    } else {
        throw Error("only a tween, or several together, can be eased");
    }
    return action;
}

Action atSpeed(float speed, Action action) {
    return std::make_unique<AtSpeed>(speed, std::move(action));
}
Action repeat(int times, Action action) {
    return std::make_unique<Repeat>(times, std::move(action));
}
Action forever(Action action) {
    return repeat(-1, std::move(action));
}
Action sequenceOf(std::vector<Action> steps) {
    return std::make_unique<Sequence>(std::move(steps));
}
Action togetherOf(std::vector<Action> parts) {
    return std::make_unique<Together>(std::move(parts));
}
