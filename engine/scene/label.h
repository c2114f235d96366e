#pragma once

#include "engine/draw/typesetter.h"
#include "engine/scene/drawable.h"

// Draws a text that was set, in the space of a node. Letters stand on whole pixels as long as the node is
// neither turned nor scaled, which keeps them crisp. Only so many characters are shown; below 0 all are.
void drawTypeset(Renderer& renderer, const Typeset& set, const Transform& toScreen, Color color, Blend blend,
                 const Effect* effect, int shown = -1);

// Shows a text. Its size follows the text, and it stands by its centre.
class Label : public Drawable {
public:
    explicit Label(std::string text = {}, TextStyle style = {});

    // Giving the text or the style that it has already costs nothing.
    void setText(std::string_view to);
    const std::string& getText() const { return text; }
    void setStyle(const TextStyle& to);
    const TextStyle& getStyle() const { return style; }

protected:
    void draw(Renderer& renderer) override;

private:
    void measure();

    std::string text;
    TextStyle style;
    // Set when it is first drawn, for that many pixels a unit.
    Typeset set;
    float setFor = 0;
};
