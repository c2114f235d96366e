#pragma once

#include "engine/base/value.h"
#include "engine/scene/sprite.h"

#include <string>
#include <string_view>
#include <vector>

// Numbers drawn with the game's own digits. They are cut from a strip: a picture that holds them side by
// side, all of one width, from 0 to 9. A gap below 0 lets them overlap.

// A row of glyphs from a strip. Each can be moved by itself.
struct FontNum : Node {
    std::vector<Sprite*> glyphs;
};
// That number from that strip, standing by its lower left corner: addChild(getFontNum(strip, 1024, -6)). A
// strip may also hold a word in so many glyphs, which "0123" then writes.
std::shared_ptr<FontNum> getFontNum(std::string_view strip, const Value& number = 0, float gap = 0,
                                    int glyphCount = 10);
// The same with a picture in place of the point: 1.5, or ".350" for a plus sign and 350. A whole number shows
// no such picture.
std::shared_ptr<Node> getFloatNum(std::string_view strip, const Value& number, float gap,
                                  std::string_view point);

// A number in such digits that changes. Its place is the middle of its left edge, and it has no size.
class NumberUitl : public Node {
public:
    explicit NumberUitl(std::string strip) : strip(std::move(strip)) {}

    // What is shown.
    std::string number;
    void setNum(const Value& digits, float gap = 0, int glyphCount = 10);

private:
    std::string strip;
};
