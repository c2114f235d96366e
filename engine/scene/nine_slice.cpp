/*
 * Cuts the picture and the target into matching three by three grids and draws each part that has
 * room, so that borders keep their size while the middle stretches.
 */
#include "engine/scene/nine_slice.h"

#include <algorithm>

void NineSlice::setFrame(Frame to) {
    Size size = getSize();
    bool first = !frame.texture;
    Sprite::setFrame(std::move(to));
    // Puts back the old size in case the base call took the new picture's.
    if (!first) setSize(size);
}

void NineSlice::draw(Renderer& renderer) {
    const Frame::Borders& b = frame.borders;
    Size size = getSize();
    if (!frame.texture || !b.any() || size == frame.size()) return Sprite::draw(renderer);
    // Where there is no room for the borders they shrink together.
    float fitX = std::min(1.0f, size.width / std::max(1.0f, b.left + b.right));
    float fitY = std::min(1.0f, size.height / std::max(1.0f, b.top + b.bottom));
    Rect from = shownRect();
    float signX = from.width < 0 ? -1.0f : 1.0f, signY = from.height < 0 ? -1.0f : 1.0f;
    // A negative source width means mirrored, so the picture's right border is then drawn on the
    // left.
    float left = signX > 0 ? b.left : b.right, right = signX > 0 ? b.right : b.left;
    float top = signY > 0 ? b.top : b.bottom, bottom = signY > 0 ? b.bottom : b.top;
    float fromX[] = {from.x, from.x + signX * left, from.x + from.width - signX * right, from.x + from.width};
    float fromY[] = {from.y, from.y + signY * top, from.y + from.height - signY * bottom,
                     from.y + from.height};
    // At width 30 with borders of 20 each, fitX is 0.75 and the cuts are 0, 15, 15 and 30: the
    // middle is empty and gets skipped.
    float toX[] = {0, left * fitX, size.width - right * fitX, size.width};
    // Runs downwards from the top edge to match the picture's rows.
    float toY[] = {size.height, size.height - top * fitY, bottom * fitY, 0};
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++) {
            Rect part{toX[column], toY[row + 1], toX[column + 1] - toX[column], toY[row] - toY[row + 1]};
            if (part.width <= 0 || part.height <= 0) continue;
            drawRect(
                renderer, frame,
                {fromX[column], fromY[row], fromX[column + 1] - fromX[column], fromY[row + 1] - fromY[row]},
                part, shownColor);
        }
}
