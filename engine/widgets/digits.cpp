/*
 * Measures and draws a string with ten glyphs cut from one strip; the first glyph's size counts
 * for all places, so digits stand at even steps.
 */
#include "engine/widgets/digits.h"

#include "engine/engine.h"
#include "engine/scene/digit_strip.h"

Digits::Digits(std::string_view strip) : glyphs(cutStrip(engine().pictures.get(strip), 10)) {}

void Digits::setNumber(std::string_view digits, float newGap) {
    number = digits;
    gap = newGap;
    Size glyph = glyphs[0].size();
    auto count = static_cast<float>(number.size());
    // Three digits 20 wide with a gap of -2 take 3 * 20 + 2 * -2 = 56.
    setSize({count * glyph.width + (count - 1) * gap, glyph.height});
}

void Digits::draw(Renderer& renderer) {
    Size glyph = glyphs[0].size();
    float x = 0;
    for (char digit : number) {
        if (digit >= '0' && digit <= '9') {
            const Frame& shown = glyphs[static_cast<size_t>(digit - '0')];
            drawRect(renderer, shown, shown.rect, {x, 0, glyph.width, glyph.height}, shownColor);
        }
        x += glyph.width + gap;
    }
}
