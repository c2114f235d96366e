/*
 * Draws one frame stretched over the node's size; a new frame resets that size, so set a size of
 * your own afterwards.
 */
#include "engine/scene/sprite.h"

#include "engine/engine.h"

void Sprite::setPicture(std::string_view name) {
    setFrame(engine().pictures.get(name));
}

void Sprite::setFrame(Frame to) {
    frame = std::move(to);
    setSize(frame.size());
}

void Sprite::setFlipped(bool sideways, bool upsideDown) {
    flippedX = sideways;
    flippedY = upsideDown;
}

Rect Sprite::shownRect() const {
    Rect rect = frame.rect;
    // Starts at the far edge and runs backwards: x 10 and width 30 become x 40 and width -30.
    if (flippedX) rect = {rect.x + rect.width, rect.y, -rect.width, rect.height};
    if (flippedY) rect = {rect.x, rect.y + rect.height, rect.width, -rect.height};
    return rect;
}

void Sprite::draw(Renderer& renderer) {
    if (!frame.texture) return;
    drawRect(renderer, frame, shownRect(), {0, 0, getSize().width, getSize().height}, shownColor);
}
