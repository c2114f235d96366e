#include "engine/scene/snapshot.h"

#include "engine/engine.h"

Snapshot::Snapshot(Node& node, Size area) {
    engine().pictures.finish();
    Renderer& renderer = engine().renderer;
    float density = engine().typesetter.pixelsPerUnit();
    renderer.beginTarget(area, {}, density);
    // The node's place in its parent is taken out again, so that its own corner comes to lie at (0, 0).
    node.visit(renderer, node.toParent().inverse(), {}, 255);
    TexturePtr texture = renderer.endTarget();
    Size size = texture->getSize();
    setFrame({texture, {0, 0, size.width, size.height}, {}});
    setSize({size.width / density, size.height / density});
}
