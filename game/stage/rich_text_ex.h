#pragma once

#include "engine/base/value.h"
#include "engine/scene/rich_text.h"

#include <string_view>

// How a text with mark-up looks where the mark-up doesn't say.
struct RichTextOptions {
    Color outLine{18, 16, 15, 200};
    float lineSize = 2;
    // Between lines; below 0 pulls them together.
    float space = 2;
    Color color;
};

// A text written in mark-up: "*" parts it into stretches, and a stretch may end in its colour, or be a
// picture.
//
//     "小师妹#f9970a*送来一坛好酒*res/img/mainscene/yuyin.png#img"
//
// What players write (names, chat) is no mark-up and is added as it is:
//     line->clear();
//     line->addText(name, HEX2RGB("#1ae032"));
//     line->addText("：" + message);
class RichTextEX : public RichText {
public:
    // With a size the text wraps in its width; without one it is as large as what it shows.
    explicit RichTextEX(const Value& text = {}, float fontSize = 26, Size contentSize = {},
                        const RichTextOptions& options = {});

    // Shows another text, once in letters of another size if one is given. A stretch whose last part is no
    // colour is shown whole, in white.
    void setString(const Value& text, float size = 0);

    using RichText::addText;
    // Adds a stretch in the options' colour. setColor("#12100f") replaces that for what is added from then
    // on.
    void addText(std::string text) { addText(std::move(text), defaultColor); }
    using RichText::setColor;
    void setColor(std::string_view text);

private:
    float fontSize;
    Color defaultColor;
};

// The same mark-up as a plain rich text, with one difference: of a stretch with more than two parts only the
// first is shown, in the options' colour. Always gives one; it is empty for a text that isn't there.
std::shared_ptr<RichText> newRichText(const Value& text, float fontSize = 26, Size size = {},
                                      const RichTextOptions& options = {});

// Puts a line into the place that it has, smaller where it would be wider.
void showLine(Node& place, std::shared_ptr<RichText> line);
