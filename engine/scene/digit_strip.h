#pragma once

#include "engine/draw/texture.h"

#include <vector>

// The glyphs of a picture that holds a row of them, all of one width, from left to right.
inline std::vector<Frame> cutStrip(const Frame& strip, int glyphCount) {
    std::vector<Frame> glyphs(static_cast<size_t>(glyphCount), strip);
    float width = strip.rect.width / static_cast<float>(glyphCount);
    for (size_t i = 0; i < glyphs.size(); i++) {
        glyphs[i].rect.x += static_cast<float>(i) * width;
        glyphs[i].rect.width = width;
    }
    return glyphs;
}
