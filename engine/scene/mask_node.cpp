/*
 * Draws the mask into the renderer first, then the other children against it, and answers whether
 * a point is hidden by walking the mask's tree.
 */
#include "engine/scene/mask_node.h"

#include "engine/draw/renderer.h"
#include "engine/scene/polygon.h"

void MaskNode::setMask(std::shared_ptr<Node> to) {
    if (mask) mask->remove();
    mask = to.get();
    if (to) addChild(std::move(to));
}

void MaskNode::drawContent(Renderer& renderer) {
    if (!mask) return Node::drawContent(renderer);
    renderer.beginMask(threshold, inverted);
    mask->visit(renderer, shownTransform, {}, 255);
    renderer.endMask();
    bool wasVisible = mask->isVisible();
    // The mask is a child too, so it is hidden here or it would be drawn as a picture.
    mask->setVisible(false);
    Node::drawContent(renderer);
    mask->setVisible(wasVisible);
    renderer.popMask();
}

// Whether a node or something in it lies at a point; see-through pixels count too.
static bool covers(const Node& node, Vec2 screenPoint) {
    if (!node.isVisible()) return false;
    auto* polygon = dynamic_cast<const Polygon*>(&node);
    if (polygon ? polygon->covers(node.fromScreen(screenPoint)) : node.containsPoint(screenPoint))
        return true;
    for (auto& child : node.getChildren())
        if (covers(*child, screenPoint)) return true;
    return false;
}

bool MaskNode::hides(Vec2 screenPoint) const {
    // A plain mask hides the points it doesn't cover, an inverted one those it does.
    return mask && covers(*mask, screenPoint) == inverted;
}
