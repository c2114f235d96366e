#pragma once

#include "engine/draw/typesetter.h"
#include "engine/scene/typed_text.h"
#include "engine/widgets/widget.h"

// A text in a box, with a picture behind it if it has one. The box fits the text, unless it is given a size:
// then the text wraps in its width and stands in the middle of its height.
class Text : public Widget, public TypedText {
public:
    // Letters as all windows have them: with a thin dark outline, centred.
    static const TextStyle PLAIN;
    explicit Text(std::string_view text = {}, const TextStyle& style = PLAIN);

    // Giving the text or the style that it has already costs nothing. The colour is the node's own.
    void setText(std::string_view to) override;
    const std::string& getText() const { return text; }
    int countCharacters() const override;
    // How wide lines get follows from the box.
    void setStyle(const TextStyle& to);
    const TextStyle& getStyle() const { return style; }
    // Begins at the top of the box instead of in its middle.
    void setFromTop(bool on) { fromTop = on; }
    // Stays on one line, in smaller letters where that would be wider than the box.
    void setOneLine(bool on);
    // The size of the box; a width or height of 0 fits the text.
    void setSize(Size to) override;
    // What the letters themselves take.
    Size getTextSize() const { return textSize; }

protected:
    void draw(Renderer& renderer) override;

private:
    void measure();

    std::string text;
    // As it was asked for, and as it fits.
    TextStyle style, fitted;
    bool fromTop = false, isOneLine = false;
    Size box, textSize;
    // Set when it is first drawn, for that many pixels a unit.
    Typeset set;
    float setFor = 0;
};
