#pragma once

#include "engine/draw/typesetter.h"
#include "engine/scene/drawable.h"
#include "engine/scene/typed_text.h"

// A text of stretches in different colours with pictures between them. It stands by its lower left corner and
// is as large as what it shows, unless it is given a size: then it wraps in its width, from the top down.
class RichText : public Drawable, public TypedText {
public:
    explicit RichText(TextStyle style = {}) : style(style) {}

    void addText(std::string text, Color color);
    // As high as it is, or as is said. False, and nothing is added, when there is no such picture.
    bool addPicture(std::string_view name, Color color = {}, float height = 0);
    size_t count() const { return runs.size(); }
    // The words of all stretches, one after the other.
    std::string getText() const;
    // Puts words in the place of a mark like "{self}", wherever it stands.
    void fillIn(std::string_view mark, std::string_view words);
    int countCharacters() const override;
    void removeAt(size_t index);
    void clear();

    void setStyle(const TextStyle& to);
    const TextStyle& getStyle() const { return style; }
    // An empty size lets the text take its own again.
    void setFixedSize(Size to);
    // What the text itself takes, fixed size or not.
    Size getTextSize();

protected:
    void draw(Renderer& renderer) override;

private:
    void change();
    void layOut();

    std::vector<TextRun> runs;
    TextStyle style;
    Size fixed;
    Typeset set;
    float setFor = 0;
};
