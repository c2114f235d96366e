#pragma once

#include "engine/draw/texture.h"

#include <map>
#include <string>
#include <tuple>
#include <unordered_map>
#include <vector>

typedef struct _TTF_Font TTF_Font;

// The letters of the system's fonts, each drawn once per size into shared textures. All numbers are pixels.
class Glyphs {
public:
    // Fails with an Error when the machine has no font at all.
    Glyphs();
    ~Glyphs();

    struct Glyph {
        float advance = 0;
        bool drawn = false;
        // Nothing to show (a blank) leaves the frame without a texture.
        Frame frame;
        // From the pen at the top of the line to the frame's upper left corner, y down.
        Vec2 offset;
    };
    // How far the pen moves behind a letter.
    float advance(char32_t letter, int size) { return find(letter, size, 0).advance; }
    // The letter's picture, or its outline's.
    const Glyph& draw(char32_t letter, int size, int outline);
    float lineHeight(int size);
    // Gives up all letters: other sizes are needed from now on. Texts that were set keep theirs.
    void forget();

private:
    struct Page {
        TexturePtr texture;
        int x = 0, y = 0, rowHeight = 0;
    };
    TTF_Font* face(size_t font, int size, int outline);
    size_t fontFor(char32_t letter, int size);
    Glyph& find(char32_t letter, int size, int outline);
    Frame place(int width, int height, const void* pixels);

    // The best font first; the others fill its gaps.
    std::vector<std::pair<std::string, int>> fonts;
    std::map<std::tuple<size_t, int, int>, TTF_Font*> faces;
    std::unordered_map<char32_t, size_t> fontOf;
    std::unordered_map<uint64_t, Glyph> glyphs;
    std::vector<Page> pages;
};
