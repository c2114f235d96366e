/*
 * Draws numbers by cutting a strip into frames and placing one sprite for each character.
 * getFontNum and NumberUitl::setNum both go through addGlyphs, while getFloatNum calls getFontNum
 * for the digits on either side of the point. The sprites belong to the node they are added to, so
 * the glyph pointers are good for as long as that node keeps them.
 */
#include "game/stage/digit_pictures.h"

#include "engine/engine.h"
#include "engine/scene/digit_strip.h"

#include <cmath>

// Puts the glyphs that the digits name side by side into a node. A character that names none leaves its place
// empty.
static std::vector<Sprite*> addGlyphs(Node& node, const std::vector<Frame>& strip, std::string_view digits,
                                      float gap) {
    std::vector<Sprite*> glyphs;
    for (size_t i = 0; i < digits.size(); i++) {
        auto which = static_cast<size_t>(digits[i] - '0');
        // A character below '0' turns into a huge index, so this one test refuses it too: '-'
        // gives -3 before the cast. Skipped characters get no entry, so an index into the result
        // can differ from the place in the text.
        if (which >= strip.size()) continue;
        glyphs.push_back(node.add<Sprite>(strip[which]));
        glyphs.back()->setAnchor(0, 0);
        glyphs.back()->setPosition(static_cast<float>(i) * (strip[which].rect.width + gap), 0);
    }
    return glyphs;
}

std::shared_ptr<FontNum> getFontNum(std::string_view strip, const Value& number, float gap, int glyphCount) {
    auto made = std::make_shared<FontNum>();
    std::vector<Frame> glyphs = cutStrip(engine().pictures.get(strip), glyphCount);
    std::string digits = number.isNothing() ? "0" : number.text();
    made->glyphs = addGlyphs(*made, glyphs, digits, gap);
    made->setSize({static_cast<float>(digits.size()) * glyphs[0].rect.width, glyphs[0].rect.height});
    return made;
}

std::shared_ptr<Node> getFloatNum(std::string_view strip, const Value& number, float gap,
                                  std::string_view point) {
    if (number.number() == std::floor(number.number())) return getFontNum(strip, number.number(), gap);
    auto made = std::make_shared<Node>();
    std::string text = number.text();
    size_t at = text.find('.');
    float x = 0;
    // In "1.5" the point is at 1, so "1" is drawn first; in ".350" it is at 0 and the row starts
    // with the picture.
    if (at > 0) {
        auto whole = getFontNum(strip, text.substr(0, at), gap);
        x = whole->getSize().width + gap;
        made->addChild(whole);
    }
    auto* symbol = made->add<Sprite>(point);
    symbol->setAnchor(0, 0);
    symbol->setPosition(x, 0);
    x += symbol->getSize().width + gap;
    Node* rest = made->addChild(getFontNum(strip, text.substr(at + 1), gap));
    rest->setPosition(x, 0);
    made->setSize({x + rest->getSize().width, rest->getSize().height});
    return made;
}

void NumberUitl::setNum(const Value& digits, float gap, int glyphCount) {
    number = digits.text();
    removeChildren();
    for (Sprite* glyph : addGlyphs(*this, cutStrip(engine().pictures.get(strip), glyphCount), number, gap))
        glyph->setAnchor(0, 0.5f);
}
