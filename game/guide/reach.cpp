#include "game/guide/reach.h"

#include "engine/engine.h"
#include "engine/widgets/widget.h"

// Whether a node would keep a touch there from what lies below it.
static bool takes(const Node& node, Vec2 point) {
    if (auto* widget = dynamic_cast<const Widget*>(&node))
        return widget->isTouchEnabled() && widget->containsPoint(point) && widget->isPointVisible(point);
    for (auto& listener : node.getTouchListeners())
        if (listener->enabled && listener->swallow && (!listener->began || node.containsPoint(point)))
            return true;
    return false;
}

// The topmost of them.
static const Node* takerAt(const Node& node, Vec2 point) {
    if (!node.isVisible() || dynamic_cast<const GuideCover*>(&node)) return nullptr;
    auto children = node.getChildren();
    size_t i = children.size();
    for (; i > 0 && children[i - 1]->getOrder() >= 0; i--)
        if (const Node* found = takerAt(*children[i - 1], point)) return found;
    if (takes(node, point)) return &node;
    for (; i > 0; i--)
        if (const Node* found = takerAt(*children[i - 1], point)) return found;
    return nullptr;
}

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
    const Node* taker = takerAt(*engine().stage.getScene(), middle);
    return taker && (isWithin(taker, target) || isWithin(&target, *taker)) ? Reach::Free : Reach::Covered;
}
