#include "engine/scene/progress_sprite.h"

#include <algorithm>
#include <cmath>
#include <numbers>

void ProgressSprite::setPercent(float to) {
    percent = std::clamp(to, 0.0f, 100.0f);
}

void ProgressSprite::draw(Renderer& renderer) {
    float part = percent / 100;
    if (!frame.texture || part <= 0) return;
    Rect from = shownRect(), to{0, 0, getSize().width, getSize().height};
    auto cut = [](float& start, float& length, float share, bool atEnd) {
        if (atEnd) start += length * (1 - share);
        length *= share;
    };
    switch (fill) {
    case Fill::FromLeft:
    case Fill::FromRight:
        cut(from.x, from.width, part, fill == Fill::FromRight);
        cut(to.x, to.width, part, fill == Fill::FromRight);
        break;
    // The picture's rows count from the top, the node's places from the bottom.
    case Fill::FromBottom:
    case Fill::FromTop:
        cut(from.y, from.height, part, fill == Fill::FromBottom);
        cut(to.y, to.height, part, fill == Fill::FromTop);
        break;
    default:
        return drawDisc(renderer, part);
    }
    drawRect(renderer, frame, from, to, shownColor);
}

// A fan around the centre: its rim runs from the middle of the upper edge over the corners on the way to
// where the angle ends.
void ProgressSprite::drawDisc(Renderer& renderer, float part) const {
    float direction = fill == Fill::Clockwise ? 1.0f : -1.0f;
    float end = part * 2 * std::numbers::pi_v<float>;
    // On the square from -1 to 1 around the centre.
    auto rim = [&](float angle) {
        Vec2 way{std::sin(angle) * direction, std::cos(angle)};
        return way * (1 / std::max(std::abs(way.x), std::abs(way.y)));
    };
    Rect from = shownRect();
    Size whole = frame.texture->getSize(), size = getSize();
    auto corner = [&](Vec2 at) {
        float x = (at.x + 1) / 2, y = (at.y + 1) / 2;
        Vec2 p = shownTransform({x * size.width, y * size.height});
        return Vertex{p.x, p.y, (from.x + x * from.width) / whole.width,
                      (from.y + (1 - y) * from.height) / whole.height, shownColor};
    };
    // What lies around a cut picture on its sheet is no part of the fan.
    if (frame.isCut()) {
        const Rect& inked = frame.inked;
        const float left = (inked.x - from.x) / from.width, right = left + inked.width / from.width,
                    top = 1 - (inked.y - from.y) / from.height, bottom = top - inked.height / from.height;
        auto place = [&](float x, float y) { return shownTransform({x * size.width, y * size.height}); };
        const Vec2 area[] = {place(left, bottom), place(right, bottom), place(right, top), place(left, top)};
        renderer.pushClip(area);
    }
    float step = std::numbers::pi_v<float> / 4;
    for (float angle = 0; angle < end; angle += step) {
        std::span<Vertex> quad = renderer.room(1, frame.texture.get(), blend, effect.get());
        quad[0] = corner({0, 0});
        quad[1] = corner(rim(angle));
        quad[2] = quad[3] = corner(rim(std::min(angle + step, end)));
    }
    if (frame.isCut()) renderer.popClip();
}
