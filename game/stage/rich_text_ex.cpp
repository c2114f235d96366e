/*
 * Turns mark-up into rich text by cutting it at "*" into stretches and each stretch at "#" into
 * parts, whose count and ending decide between plain text, coloured text and a picture. RichTextEX
 * can be given new text again and again, while newRichText builds a plain RichText once. Both
 * begin from the same style, and showLine fits a finished line into its place.
 */
#include "game/stage/rich_text_ex.h"

#include "game/text/game_color.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cctype>

static constexpr std::string_view PICTURE = "img";

static TextStyle styleOf(float fontSize, const RichTextOptions& options) {
    return {.size = fontSize,
            .outline = options.outLine,
            .outlineWidth = options.lineSize,
            .lineSpace = options.space};
}

// Six hex digits without the "#", so "f9970a" passes and "fff" doesn't.
static bool isColor(const std::string& digits) {
    return digits.size() == 6 &&
           std::all_of(digits.begin(), digits.end(), [](unsigned char c) { return std::isxdigit(c); });
}

RichTextEX::RichTextEX(const Value& text, float fontSize, Size contentSize, const RichTextOptions& options)
    : RichText(styleOf(fontSize, options)), fontSize(fontSize), defaultColor(options.color) {
    setFixedSize(contentSize);
    setString(text);
}

void RichTextEX::setString(const Value& text, float size) {
    clear();
    TextStyle style = getStyle();
    // fontSize itself stays unchanged, so the next call without a size returns to the
    // constructor's.
    style.size = size > 0 ? size : fontSize;
    setStyle(style);
    for (const Value& stretch : splitText(text, '*').items()) {
        // Only the first and last parts count: "a#b#f9970a" shows "a" in that colour and drops
        // "b", while "room#5" is shown whole, since "5" is no colour.
        std::vector<Value> parts = splitText(stretch, '#').items();
        std::string first = parts.front().text(), last = parts.back().text();
        if (parts.size() == 1)
            addText(first);
        else if (last == PICTURE)
            addPicture(first, defaultColor);
        else if (isColor(last))
            addText(first, HEX2RGB("#" + last));
        else
            addText(stretch.text(), Color());
    }
}

// Stretches added earlier keep their colour. The text goes to HEX2RGB as it is, here with its "#".
void RichTextEX::setColor(std::string_view text) {
    defaultColor = HEX2RGB(text);
}

std::shared_ptr<RichText> newRichText(const Value& text, float fontSize, Size size,
                                      const RichTextOptions& options) {
    auto made = std::make_shared<RichText>(styleOf(fontSize, options));
    made->setFixedSize(size);
    // Here a second part other than "img" goes to HEX2RGB without a check, so the mark-up must
    // hold a proper colour there.
    for (const Value& stretch : splitText(text, '*').items()) {
        Value parts = splitText(stretch, '#');
        std::string first = parts[0].text(), second = parts[1].text();
        if (parts.size() != 2)
            made->addText(first, options.color);
        else if (second == PICTURE)
            made->addPicture(first);
        else
            made->addText(first, HEX2RGB("#" + second));
    }
    return made;
}

void showLine(Node& place, std::shared_ptr<RichText> line) {
    const float width = line->getTextSize().width, room = place.getSize().width;
    if (width > room) line->setScale(room / width);
    place.removeChildren();
    place.addChild(std::move(line));
}
