/*
 * Turns a stretch of a texture into one quad of four screen vertices. For a picture that is cut,
 * the stretch is first trimmed to its inked part, and only what is left goes on to the texture
 * version.
 */
#include "engine/scene/drawable.h"

#include <algorithm>

void Drawable::drawRect(Renderer& renderer, const Texture* texture, Rect from, Rect to, Color color) const {
    // With no texture the size counts as 1 by 1, so the coordinates pass through unchanged.
    Size whole = texture ? texture->getSize() : Size{1, 1};
    float u = 1 / whole.width, v = 1 / whole.height;
    float left = from.x * u, right = (from.x + from.width) * u;
    float top = from.y * v, bottom = (from.y + from.height) * v;
    const Transform& t = shownTransform;
    Vec2 origin = t({to.x, to.y});
    Vec2 along{t.a * to.width, t.b * to.width}, up{t.c * to.height, t.d * to.height};
    std::span<Vertex> corners = renderer.room(1, texture, blend, effect.get());
    corners[0] = {origin.x, origin.y, left, bottom, color};
    corners[1] = {origin.x + along.x, origin.y + along.y, right, bottom, color};
    corners[2] = {origin.x + along.x + up.x, origin.y + along.y + up.y, right, top, color};
    corners[3] = {origin.x + up.x, origin.y + up.y, left, top, color};
}

// Shortens a stretch to what lies within an area, and by the same share the one it is drawn over.
static void keepWithin(float begin, float length, float& from, float& way, float& to, float& room) {
    const float first = std::clamp(from, begin, begin + length),
                last = std::clamp(from + way, begin, begin + length);
    // The target is changed first, because it needs the old start and length. With from 0, way 10,
    // an area from 2 to 8, to 0 and room 20, to becomes 4 and room 12.
    to += room * (first - from) / way;
    room *= (last - first) / way;
    from = first;
    way = last - first;
}

void Drawable::drawRect(Renderer& renderer, const Frame& picture, Rect from, Rect to, Color color) const {
    if (picture.isCut()) {
        const Rect& inked = picture.inked;
        // The picture's rows count from the top, the node's places from the bottom.
        float top = -to.y - to.height;
        keepWithin(inked.x, inked.width, from.x, from.width, to.x, to.width);
        keepWithin(inked.y, inked.height, from.y, from.height, top, to.height);
        // Turns the trimmed top back into a lower edge.
        to.y = -top - to.height;
        if (from.width == 0 || from.height == 0) return;
    }
    drawRect(renderer, picture.texture.get(), from, to, color);
}
