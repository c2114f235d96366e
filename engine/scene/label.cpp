/*
 * Measures a text as soon as it changes, but sets its glyphs only when it is drawn. Drawing sets
 * them again if the pixels per unit have changed since, then writes one quad per piece.
 */
#include "engine/scene/label.h"

#include "engine/engine.h"

#include <cmath>

// Within its dark outline deep red is hard to read: it shines a little.
static Color outlined(Color letters) {
    // Only strong red with little green and blue is swapped, and its alpha is kept.
    const bool isDeepRed = letters.r > 200 && letters.g < 40 && letters.b < 40;
    return isDeepRed ? Color{255, 92, 76, letters.a} : letters;
}

void drawTypeset(Renderer& renderer, const Typeset& set, const Transform& toScreen, Color color, Blend blend,
                 const Effect* effect, int shown) {
    Transform t = toScreen;
    if (t.a == 1 && t.b == 0 && t.c == 0 && t.d == 1) {
        // Rounds in pixels, not units: at 2 pixels a unit, 10.3 becomes 20.6, then 21, then 10.5.
        float scale = engine().typesetter.pixelsPerUnit();
        t.tx = std::round(t.tx * scale) / scale;
        t.ty = std::round(t.ty * scale) / scale;
    }
    // The first piece alone decides whether the whole set counts as outlined.
    const bool hasOutline = !set.pieces.empty() && set.pieces.front().outline;
    for (const Typeset::Piece& piece : set.pieces) {
        // Skips instead of stopping, so pieces need not be sorted by character. With shown at 3,
        // characters 0, 1 and 2 are drawn.
        if (shown >= 0 && piece.character >= shown) continue;
        const Texture* texture = piece.frame.texture.get();
        Size whole = texture->getSize();
        const Rect &from = piece.frame.rect, &to = piece.place;
        float left = from.x / whole.width, right = (from.x + from.width) / whole.width;
        float top = from.y / whole.height, bottom = (from.y + from.height) / whole.height;
        const Color letters = piece.color * color;
        // An outline keeps its colour.
        const Color tint = piece.outline ? piece.color * Color().withAlpha(color.a)
                           : hasOutline  ? outlined(letters)
                                         : letters;
        Vec2 a = t({to.x, to.y}), b = t({to.x + to.width, to.y});
        Vec2 c = t({to.x + to.width, to.y + to.height}), d = t({to.x, to.y + to.height});
        std::span<Vertex> corners = renderer.room(1, texture, blend, effect);
        corners[0] = {a.x, a.y, left, bottom, tint};
        corners[1] = {b.x, b.y, right, bottom, tint};
        corners[2] = {c.x, c.y, right, top, tint};
        corners[3] = {d.x, d.y, left, top, tint};
    }
}

Label::Label(std::string given, TextStyle style) : text(std::move(given)), style(style) {
    setAnchor(0.5f, 0.5f);
    measure();
}

void Label::measure() {
    // Marks the glyphs as out of date, since draw compares this with the current pixels per unit.
    // The size is renewed at once, so layout can use it before the next draw.
    setFor = 0;
    setSize(engine().typesetter.measure(text, style));
}

void Label::setText(std::string_view to) {
    if (to == text) return;
    text = to;
    measure();
}

void Label::setStyle(const TextStyle& to) {
    if (to == style) return;
    style = to;
    measure();
}

void Label::draw(Renderer& renderer) {
    Typesetter& typesetter = engine().typesetter;
    if (setFor != typesetter.pixelsPerUnit()) {
        set = typesetter.set(text, style);
        setFor = typesetter.pixelsPerUnit();
    }
    drawTypeset(renderer, set, shownTransform, shownColor, blend, effect.get());
}
