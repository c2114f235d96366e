#pragma once

#include "engine/draw/texture.h"

#include <SDL_ttf.h>
#include <fontconfig/fontconfig.h>

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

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
    static float lineHeight(int size);
    // Gives up all letters: other sizes are needed from now on. Texts that were set keep theirs.
    void forget();

private:
    struct Page {
        TexturePtr texture;
        int x = 0, y = 0, rowHeight = 0;
    };
    struct Font {
        std::string file;
        // Some files hold several.
        int index;
        std::shared_ptr<FcCharSet> letters;
        bool has(char32_t letter) const { return FcCharSetHasChar(letters.get(), letter); }
    };
    struct Face {
        std::shared_ptr<const std::string_view> file;
        TTF_Font* font = nullptr;
        int size = 0;
    };
    struct Shape;
    static std::vector<Font> chineseFonts();
    // The font, set to that size; nothing when it can't be used.
    TTF_Font* face(size_t font, int size);
    size_t fontFor(char32_t letter, int size);
    Glyph& find(char32_t letter, int size, int outline);
    Shape shapeOf(char32_t letter, int size);
    static Shape widened(const Shape& shape, int by);
    void put(Glyph& glyph, const Shape& shape);
    Frame place(int width, int height, const void* pixels);

    // The best font first; the others fill its gaps.
    std::vector<Font> fonts;
    // Each is opened once and set to what is asked for: for a new one all its letters are looked through,
    // which takes longer than to draw a hundred of them.
    std::map<size_t, Face> faces;
    std::unordered_map<char32_t, size_t> fontOf;
    std::unordered_map<uint64_t, Glyph> glyphs;
    std::vector<Page> pages;
};
