/*
 * Finds out whether a finger gets through to a node: the stage names the node that would take a
 * touch at a point, and its place in the tree is compared with the target's. The tutorial's own
 * covers are left out of that search.
 */
#include "game/guide/reach.h"

#include "engine/engine.h"

#include <algorithm>

static bool isWithin(const Node* node, const Node& around) {
    while (node && node != &around) node = node->getParent();
    return node;
}

static Vec2 middleOf(const Node& node) {
    return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
}

static Node* findTaker(Vec2 point) {
    return engine().stage.findTouched(
        point, [](const Node& node) { return !dynamic_cast<const GuideCover*>(&node); });
}

Reach reachOf(const Node& target) {
    return reachOf(target, middleOf(target));
}

Reach reachOf(const Node& target, Vec2 point) {
    const Size screen = engine().stage.getSize();
    const bool isOnScreen = Rect{0, 0, screen.width, screen.height}.contains(point);
    if (!target.isRunning() || !target.isShown() || !isOnScreen || !target.isPointVisible(point))
        return Reach::Hidden;
    // Its own parts may answer for it, and so may what it is a part of.
    const Node* taker = findTaker(point);
    return taker && (isWithin(taker, target) || isWithin(&target, *taker)) ? Reach::Free : Reach::Covered;
}

Node& answeringPartOf(Node& target) {
    Node* taker = findTaker(middleOf(target));
    // A taker outside the target is not returned; the target then stands for itself.
    return taker && isWithin(taker, target) ? *taker : target;
}

bool isTouched(const Node& target) {
    return std::ranges::any_of(engine().stage.getTouched(), [&](const Node* taker) {
        // What lies behind a whole window takes whatever nobody else has taken.
        const bool looks =
            std::ranges::any_of(taker->getTouchListeners(), [](auto& one) { return !!one->began; });
        // A taker around the target counts only if one of its listeners has a began handler.
        return isWithin(taker, target) || (looks && isWithin(&target, *taker));
    });
}
