#pragma once

#include "engine/scene/node.h"

// Shows its children only inside its own area.
class ClipNode : public Node {
public:
    explicit ClipNode(Size size) { setSize(size); }

protected:
    void drawContent(Renderer& renderer) override;
    bool hides(Vec2 screenPoint) const override { return !containsPoint(screenPoint); }
};
