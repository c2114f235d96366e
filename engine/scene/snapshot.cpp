#include "engine/scene/snapshot.h"

#include "engine/engine.h"

Snapshot::Snapshot(Node& node, Size area) {
    Renderer& renderer = engine().renderer;
    renderer.beginTarget(area);
    // The node's place in its parent is taken out again, so that its own corner comes to lie at (0, 0).
    node.visit(renderer, node.toParent().inverse(), {}, 255);
    TexturePtr texture = renderer.endTarget();
    Size size = texture->getSize();
    setFrame({texture, {0, 0, size.width, size.height}, {}});
}
