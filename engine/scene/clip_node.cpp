/*
 * Turns the node's own rectangle into four screen corners and keeps them pushed as a clip while
 * everything inside is drawn.
 */
#include "engine/scene/clip_node.h"

#include "engine/draw/renderer.h"

void ClipNode::drawContent(Renderer& renderer) {
    Size size = getSize();
    Vec2 corners[] = {shownTransform({0, 0}), shownTransform({size.width, 0}),
                      shownTransform({size.width, size.height}), shownTransform({0, size.height})};
    renderer.pushClip(corners);
    Node::drawContent(renderer);
    renderer.popClip();
}
