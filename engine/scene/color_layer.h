#pragma once

#include "engine/scene/drawable.h"

// A rectangle of plain colour. The colour and how opaque it is are the layer's own; its children keep theirs.
class ColorLayer : public Drawable {
public:
    ColorLayer(Color color, Size size) {
        setColor(color);
        setOpacity(color.a);
        setCascadeColor(false);
        setCascadeOpacity(false);
        setSize(size);
    }

protected:
    void draw(Renderer& renderer) override {
        if (shownColor.a)
            drawRect(renderer, nullptr, {0, 0, 1, 1}, {0, 0, getSize().width, getSize().height}, shownColor);
    }
};
