#pragma once

#include "engine/scene/node.h"

// Shows its children only where another node, the mask, has drawn something, or, inverted, only where it
// hasn't. The mask is never seen itself; it may move, be redrawn or exchanged at any time.
class MaskNode : public Node {
public:
    MaskNode() = default;
    explicit MaskNode(std::shared_ptr<Node> mask) { setMask(std::move(mask)); }

    // The mask becomes a child, placed like one. Without a mask everything shows.
    void setMask(std::shared_ptr<Node> to);
    void setInverted(bool on) { inverted = on; }
    // How opaque the mask has to be to count, from 0 (anything at all) to 1.
    void setThreshold(float to) { threshold = to; }

protected:
    void drawContent(Renderer& renderer) override;
    bool hides(Vec2 screenPoint) const override;

private:
    Weak<Node> mask;
    bool inverted = false;
    float threshold = 0;
};
