/*
 * Holds a list of text and picture stretches and sets it into letters when needed. Edits to the
 * stretches, style or fixed size go through change(), which measures the node's new size at once
 * and marks the set letters as outdated. layOut() sets them again before they are drawn or their
 * size is asked for.
 */
#include "engine/scene/rich_text.h"

#include "engine/base/utf8.h"
#include "engine/engine.h"
#include "engine/scene/label.h"

void RichText::addText(std::string text, Color color) {
    runs.push_back({std::move(text), color, {}});
    change();
}

bool RichText::addPicture(std::string_view name, Color color, float height) {
    Frame picture = engine().pictures.find(name);
    if (!picture.texture) return false;
    runs.push_back({{}, color, std::move(picture), height});
    change();
    return true;
}

std::string RichText::getText() const {
    std::string text;
    for (const TextRun& run : runs) text += run.text;
    return text;
}

void RichText::fillIn(std::string_view mark, std::string_view words) {
    // Looks into one stretch at a time, so a mark split over two stretches is not found.
    for (TextRun& run : runs) replaceAll(run.text, mark, words);
    change();
}

int RichText::countCharacters() const {
    size_t count = 0;
    // A picture counts as one character.
    for (const TextRun& run : runs) count += run.picture.texture ? 1 : charactersOf(run.text).size();
    return static_cast<int>(count);
}

void RichText::removeAt(size_t index) {
    // The index must be below count(); it is not checked here.
    runs.erase(runs.begin() + static_cast<long>(index));
    change();
}

void RichText::clear() {
    runs.clear();
    showAll();
    change();
}

void RichText::setStyle(const TextStyle& to) {
    style = to;
    change();
}

void RichText::setFixedSize(Size to) {
    fixed = to;
    change();
}

Size RichText::getTextSize() {
    layOut();
    return set.size;
}

void RichText::change() {
    setFor = 0;
    // The size must be right at once; the letters are only drawn when they are shown.
    TextStyle wrapped = style;
    if (fixed.width > 0) wrapped.wrapWidth = fixed.width;
    // The width decides: a fixed height with a width of 0 has no effect.
    setSize(fixed.width > 0 ? fixed : engine().typesetter.measure(runs, wrapped));
}

void RichText::layOut() {
    Typesetter& typesetter = engine().typesetter;
    // The letters are also set anew when the pixel density has changed since they were last set.
    if (setFor == typesetter.pixelsPerUnit()) return;
    TextStyle wrapped = style;
    if (fixed.width > 0) wrapped.wrapWidth = fixed.width;
    set = typesetter.set(runs, wrapped);
    setFor = typesetter.pixelsPerUnit();
}

void RichText::draw(Renderer& renderer) {
    layOut();
    // Brings the upper edge of the text to that of the node: text 60 high in a box of 100 moves up
    // by 40.
    Transform fromTop = shownTransform * Transform::translation({0, getSize().height - set.size.height});
    drawTypeset(renderer, set, fromTop, shownColor, blend, effect.get(), shown);
}
