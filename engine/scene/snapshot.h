#pragma once

#include "engine/scene/sprite.h"

// A picture of how a node looks right now, with everything in it. Parts that reach out of the node's own area
// are cut off.
class Snapshot : public Sprite {
public:
    explicit Snapshot(Node& node) : Snapshot(node, node.getSize()) {}
    // The same for another area from the node's lower left corner.
    Snapshot(Node& node, Size size);
};
