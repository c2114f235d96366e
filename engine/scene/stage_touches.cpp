// The stage's part for fingers and wheels: who hears of them.
#include "engine/scene/stage.h"

#include "engine/base/error.h"

#include <algorithm>
#include <functional>

// A tap, and what lay there. A list may make its rows anew: then it is what has the same name in the same
// row.
struct Stage::Tap {
    Vec2 point;
    Weak<Node> node, list;
    std::string name;
    TouchWatcher::Row row;
    double began, ended = -1e9;
    // Something rested there, or was pressed a moment ago and may have been answered at once.
    bool hurries = false, isDouble = false;

    Tap(Vec2 point, Node* touched, double now) : point(point), node(touched), began(now) {
        if (!touched) return;
        name = touched->getName();
        Node* around = touched;
        while (around && !around->touchWatcher()) around = around->getParent();
        if (around) row = around->touchWatcher()->rowOf(*touched);
        list = around;
        isOnNothing = false;
        static constexpr double SHORTEST_REST = 0.2;
        for (auto& listener : touched->getTouchListeners()) {
            isDouble = isDouble || now - listener->restsSince < SHORTEST_REST;
            hurries = hurries || ((listener->rests || isDouble) && !listener->countsEachTap);
        }
    }
    // What was moving is nothing that anybody has aimed at.
    bool meets(const Tap& other) const {
        if (row.isMoving || isOnNothing || other.isOnNothing)
            return !row.isMoving && isOnNothing == other.isOnNothing;
        return node == other.node.get() ||
               (list && list == other.list.get() && name == other.name && row.key == other.row.key);
    }

private:
    bool isOnNothing = true;
};

// The one finger on the screen, and who follows it.
struct Stage::Finger {
    struct Claim {
        Weak<Node> node;
        TouchListener* listener;

        bool alive() const {
            if (!node || !node->isRunning()) return false;
            auto known = node->getTouchListeners();
            return std::any_of(known.begin(), known.end(),
                               [this](auto& one) { return one.get() == listener; });
        }
        void tell(std::function<void(const Touch&)> TouchListener::*phase, const Touch& touch) const {
            if (!alive() || !(listener->*phase)) return;
            auto callback = listener->*phase;
            guarded("touch on " + node->getName(), [&] { callback(touch); });
        }
    };

    Touch touch;
    std::vector<Claim> claims;
    // Those around a claim that may take the touch over, the innermost first.
    std::vector<Weak<Node>> watchers;

    // Whatever can be scrolled around a node may take the touch over.
    void watchFrom(Node* node) {
        for (Node* around = node; around; around = around->getParent()) {
            bool known = std::any_of(watchers.begin(), watchers.end(),
                                     [=](auto& watcher) { return watcher == around; });
            if (around->touchWatcher() && !known) watchers.push_back(around);
        }
    }
    void tellAll(std::function<void(const Touch&)> TouchListener::*phase) {
        for (size_t i = 0; i < claims.size(); i++) Claim(claims[i]).tell(phase, touch);
    }

    // From now on the touch belongs to that watcher: whoever claimed it inside loses it, at once or when the
    // finger has gone too far for a slip, and the other watchers follow it no longer.
    void giveTo(const Weak<Node>& watcher) {
        auto loses = [&](const Claim& claim) {
            if (claim.alive() && (touch.point - touch.start).length() <= claim.listener->slip) return false;
            Node* node = claim.node.get();
            while (node && !(watcher == node)) node = node->getParent();
            return node != nullptr;
        };
        auto lost = std::stable_partition(claims.begin(), claims.end(), std::not_fn(loses));
        std::vector<Claim> losers(lost, claims.end());
        claims.erase(lost, claims.end());
        for (auto& other : std::exchange(watchers, {watcher}))
            if (other && !(other == watcher.get())) other->touchWatcher()->touchEnded(touch);
        for (auto& loser : losers) loser.tell(&TouchListener::cancelled, touch);
    }
};

// Whoever may answer a touch there, those drawn last first.
static void collect(Node& node, std::vector<std::shared_ptr<Node>>& asked,
                    const std::shared_ptr<Node>& self) {
    if (!node.isVisible()) return;
    auto children = node.getChildren();
    size_t i = children.size();
    while (i > 0 && children[i - 1]->getOrder() >= 0) i--, collect(*children[i], asked, children[i]);
    if (!node.getTouchListeners().empty()) asked.push_back(self);
    while (i > 0) i--, collect(*children[i], asked, children[i]);
}

Node* Stage::findTouched(Vec2 point, const std::function<bool(const Node&)>& counts) const {
    std::vector<std::shared_ptr<Node>> asked;
    if (!scenes.empty()) collect(*scenes.back(), asked, scenes.back());
    auto found = std::ranges::find_if(
        asked, [&](auto& node) { return node->keepsTouch(point) && (!counts || counts(*node)); });
    return found == asked.end() ? nullptr : found->get();
}

// A tap counts for what the player saw when he decided. Quick taps on one spot are one decision, until they
// pause: they are heard by what lay there at the first. Who goes on for a while has noticed that something
// else has come; who has hurried a button that rested has to pause.
bool Stage::isMeant(const Tap& tap) const {
    static constexpr float SPOT = 40;
    static constexpr double PAUSE = 0.3, NOTICED = 2;
    if (tap.row.isMoving) return false;
    if (!lastTap || (tap.point - lastTap->point).length() > SPOT || tap.began - lastTap->ended > PAUSE)
        return true;
    if (!lastTap->meets({lastTap->point, findTouched(lastTap->point), tap.began}))
        return tap.began - lastTap->began > NOTICED;
    return !tap.isDouble && !(lastTap->hurries && lastTap->meets(tap));
}

void Stage::touchBegan(Vec2 point) {
    bool goesOn = true;
    if (writer && !finger) guarded("writing", [&] { goesOn = writer->touched(point); });
    if (!goesOn) return;
    if (finger || change || scenes.empty()) return;
    finger = std::make_shared<Finger>();
    finger->touch = {point, point, point};

    Node* touched = findTouched(point);
    const Tap tap(point, touched, passed);
    const bool isHeard = isMeant(tap);
    if (isHeard || tap.row.isMoving || tap.hurries) lastTap = std::make_shared<Tap>(tap);
    if (!isHeard) {
        // A list may still be dragged from here.
        finger->watchFrom(touched);
    } else {
        std::vector<std::shared_ptr<Node>> asked;
        collect(*scenes.back(), asked, scenes.back());
        for (auto& node : asked) {
            bool taken = offer(*node);
            if (!finger) return;
            if (taken) break;
        }
    }
    for (auto& watcher : finger->watchers)
        if (watcher) watcher->touchWatcher()->touchBegan(finger->touch);
}

// Asks the listeners of one node, the newest first. True when the touch goes no further.
bool Stage::offer(Node& node) {
    for (size_t i = node.getTouchListeners().size(); i-- > 0;) {
        auto listeners = node.getTouchListeners();
        if (!node.isRunning() || i >= listeners.size() || !listeners[i]->enabled) continue;
        Finger::Claim claim{&node, listeners[i].get()};
        auto began = claim.listener->began;
        bool claimed = true;
        if (began) guarded("touch on " + node.getName(), [&] { claimed = began(finger->touch); });
        // The callback may have ended the touch, the node or the listener.
        if (!finger) return true;
        if (!claimed || !claim.alive()) continue;
        finger->claims.push_back(claim);
        finger->watchFrom(&node);
        if (claim.listener->swallow) return true;
    }
    return false;
}

void Stage::touchMoved(Vec2 point) {
    if (!finger) return;
    // What is called now may end the touch.
    auto current = finger;
    current->touch.previous = current->touch.point;
    current->touch.point = point;
    for (size_t i = 0; i < current->watchers.size() && finger == current; i++) {
        auto watcher = current->watchers[i];
        if (!watcher || !watcher->touchWatcher()->touchMoved(current->touch)) continue;
        current->giveTo(watcher);
        // Whoever drags something doesn't tap.
        lastTap.reset();
        break;
    }
    if (finger == current) current->tellAll(&TouchListener::moved);
}

void Stage::touchEnded(Vec2 point) {
    if (!finger) return;
    // What is called now may start a new touch or a new scene.
    auto done = std::move(finger);
    done->touch.previous = done->touch.point;
    done->touch.point = point;
    for (auto& watcher : done->watchers)
        if (watcher) watcher->touchWatcher()->touchEnded(done->touch);
    if (lastTap) lastTap->ended = passed;
    touched = passed;
    leaving = done;
    done->tellAll(&TouchListener::ended);
    if (leaving == done) leaving.reset();
}

std::vector<const Node*> Stage::getTouched() const {
    std::vector<const Node*> nodes;
    if (const auto& now = leaving ? leaving : finger)
        for (auto& claim : now->claims)
            if (claim.alive()) nodes.push_back(claim.node.get());
    return nodes;
}

void Stage::touchCancelled() {
    if (!finger) return;
    auto done = std::move(finger);
    touched = passed;
    for (auto& watcher : done->watchers)
        if (watcher) watcher->touchWatcher()->touchEnded(done->touch);
    done->tellAll(&TouchListener::cancelled);
}

void Stage::wheelTurned(Vec2 point, Vec2 notches) {
    touched = passed;
    if (finger || change) return;
    for (Node* around = findTouched(point); around; around = around->getParent())
        if (auto* watcher = around->touchWatcher(); watcher && watcher->wheelTurned(notches)) return;
}
