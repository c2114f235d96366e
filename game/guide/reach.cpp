#include "game/guide/reach.h"

#include "engine/engine.h"

static bool isWithin(const Node* node, const Node& around) {
    while (node && node != &around) node = node->getParent();
    return node;
}

Reach reachOf(const Node& target) {
    const Size size = target.getSize();
    const Vec2 middle = target.toScreen()({size.width / 2, size.height / 2});
    const Size screen = engine().stage.getSize();
    const bool isOnScreen = Rect{0, 0, screen.width, screen.height}.contains(middle);
    if (!target.isRunning() || !target.isShown() || !isOnScreen || !target.isPointVisible(middle))
        return Reach::Hidden;
    // Its own parts may answer for it, and so may what it is a part of.
    const Node* taker = engine().stage.findTouched(
        middle, [](const Node& node) { return !dynamic_cast<const GuideCover*>(&node); });
    return taker && (isWithin(taker, target) || isWithin(&target, *taker)) ? Reach::Free : Reach::Covered;
}
