#pragma once

#include "engine/draw/renderer.h"
#include "engine/scene/node.h"

// A node with a picture of its own, which may carry an effect and say how it meets what is below it.
class Drawable : public Node {
public:
    // The effect may be shared by many; nothing takes it away.
    void setEffect(std::shared_ptr<const Effect> to) { effect = std::move(to); }
    const std::shared_ptr<const Effect>& getEffect() const { return effect; }
    void setBlend(Blend to) { blend = to; }

protected:
    // Draws a stretch of a texture over an upright rectangle of the node's own area. `from` is given in
    // pixels of the texture from its upper left corner.
    void drawRect(Renderer& renderer, const Texture* texture, Rect from, Rect to, Color color) const;
    // The same for a stretch of a picture, of which only what its sheet holds is drawn.
    void drawRect(Renderer& renderer, const Frame& picture, Rect from, Rect to, Color color) const;

    std::shared_ptr<const Effect> effect;
    Blend blend = Blend::Normal;
};
