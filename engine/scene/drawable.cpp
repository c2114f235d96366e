#include "engine/scene/drawable.h"

void Drawable::drawRect(Renderer& renderer, const Texture* texture, Rect from, Rect to, Color color) const {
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
