/*
 * Keeps a text, its style and its box, and works out from them how large the letters and the
 * widget are. Each change of these ends in measure(), which also marks the typeset letters as
 * stale. They are set anew only at the next draw, so several changes in a row cost one
 * typesetting.
 */
#include "engine/widgets/text.h"

#include "engine/base/utf8.h"
#include "engine/engine.h"
#include "engine/scene/label.h"

#include <cmath>
#include <utility>

const TextStyle Text::PLAIN{.outlineWidth = 2, .align = TextStyle::Align::Center};

Text::Text(std::string_view text, const TextStyle& style) : text(text), style(style) {
    measure();
}

void Text::setText(std::string_view to) {
    // Comes before the comparison, so it also happens when the same text is given again.
    showAll();
    if (to == text) return;
    text = to;
    measure();
}

int Text::countCharacters() const {
    return static_cast<int>(charactersOf(text).size());
}

void Text::setStyle(const TextStyle& to) {
    TextStyle next = to;
    // The wrap width belongs to the box, so it is carried over before comparing; otherwise a new
    // style would undo the wrapping.
    next.wrapWidth = style.wrapWidth;
    if (next == style) return;
    style = next;
    measure();
}

void Text::setSize(Size to) {
    box = to;
    style.wrapWidth = to.width;
    measure();
}

void Text::setOneLine(bool on) {
    if (std::exchange(isOneLine, on) != on) measure();
}

void Text::measure() {
    setFor = 0;
    Typesetter& typesetter = engine().typesetter;
    fitted = style;
    if (isOneLine && box.width > 0) {
        fitted.wrapWidth = 0;
        const float width = typesetter.measure(text, fitted).width;
        // Rounded down so as not to pass the box again: size 25, 120 wide in a box of 100, gives
        // 20.83 and so 20.
        if (width > box.width) fitted.size = std::floor(fitted.size * box.width / width);
    }
    // An empty text has no width but keeps the height of a line.
    textSize =
        text.empty() ? Size{0, typesetter.measure(" ", fitted).height} : typesetter.measure(text, fitted);
    // The base's setSize, since the own one would store this as the box and call measure() without
    // end.
    Widget::setSize(
        {box.width > 0 ? box.width : textSize.width, box.height > 0 ? box.height : textSize.height});
}

void Text::draw(Renderer& renderer) {
    // The colour is for the letters, not for what lies behind them.
    Color letters = shownColor;
    shownColor = Color().withAlpha(letters.a);
    Widget::draw(renderer);
    shownColor = letters;
    if (text.empty()) return;
    Typesetter& typesetter = engine().typesetter;
    if (setFor != typesetter.pixelsPerUnit()) {
        set = typesetter.set(text, fitted);
        setFor = typesetter.pixelsPerUnit();
    }
    Size size = getSize();
    float spareX = size.width - set.size.width, spareY = size.height - set.size.height;
    float x = style.align == TextStyle::Align::Left    ? 0
              : style.align == TextStyle::Align::Right ? spareX
                                                       : spareX / 2;
    Transform place = shownTransform * Transform::translation({x, fromTop ? spareY : spareY / 2});
    drawTypeset(renderer, set, place, shownColor, blend, effect.get(), shown);
}
