#include "engine/draw/glyphs.h"

#include "engine/base/error.h"

#include <SDL_ttf.h>
#include <fontconfig/fontconfig.h>

#include <algorithm>

static constexpr int PAGE_SIDE = 1024;
// Above that the oldest page is given up; its letters are drawn again where they are needed.
static constexpr size_t MOST_PAGES = 8;
static constexpr size_t MOST_FONTS = 6;

static std::vector<std::pair<std::string, int>> chineseFonts() {
    std::vector<std::pair<std::string, int>> fonts;
    FcPattern* wanted = FcPatternCreate();
    auto text = [](const char* plain) { return reinterpret_cast<const FcChar8*>(plain); };
    FcPatternAddString(wanted, FC_LANG, text("zh-cn"));
    FcPatternAddString(wanted, FC_FAMILY, text("sans-serif"));
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcFontSet* found = FcFontSort(nullptr, wanted, FcTrue, nullptr, &result);
    for (int i = 0; found && i < found->nfont && fonts.size() < MOST_FONTS; i++) {
        FcChar8* file = nullptr;
        int index = 0;
        if (FcPatternGetString(found->fonts[i], FC_FILE, 0, &file) != FcResultMatch) continue;
        FcPatternGetInteger(found->fonts[i], FC_INDEX, 0, &index);
        fonts.emplace_back(reinterpret_cast<const char*>(file), index);
    }
    if (found) FcFontSetDestroy(found);
    FcPatternDestroy(wanted);
    return fonts;
}

Glyphs::Glyphs() : fonts(chineseFonts()) {
    if (fonts.empty()) throw Error("no font on this machine (fonts-wqy-microhei is a good one)");
    if (TTF_Init() != 0) throw Error(std::string("fonts can't be used: ") + TTF_GetError());
}

Glyphs::~Glyphs() {
    forget();
    TTF_Quit();
}

void Glyphs::forget() {
    for (auto& [key, face] : faces)
        if (face) TTF_CloseFont(face);
    faces.clear();
    glyphs.clear();
    pages.clear();
}

TTF_Font* Glyphs::face(size_t font, int size, int outline) {
    auto [known, isNew] = faces.try_emplace({font, size, outline}, nullptr);
    if (isNew) {
        known->second = TTF_OpenFontIndex(fonts[font].first.c_str(), size, fonts[font].second);
        if (!known->second && font == 0)
            throw Error("font " + fonts[0].first + " can't be used: " + TTF_GetError());
        if (known->second) {
            TTF_SetFontHinting(known->second, TTF_HINTING_LIGHT);
            TTF_SetFontOutline(known->second, outline);
        }
    }
    return known->second;
}

size_t Glyphs::fontFor(char32_t letter, int size) {
    auto known = fontOf.find(letter);
    if (known != fontOf.end()) return known->second;
    size_t found = 0;
    for (size_t i = 0; i < fonts.size(); i++) {
        TTF_Font* tried = face(i, size, 0);
        if (!tried || !TTF_GlyphIsProvided32(tried, letter)) continue;
        found = i;
        break;
    }
    return fontOf.emplace(letter, found).first->second;
}

float Glyphs::lineHeight(int size) {
    return static_cast<float>(TTF_FontHeight(face(0, size, 0)));
}

Glyphs::Glyph& Glyphs::find(char32_t letter, int size, int outline) {
    uint64_t key = letter | static_cast<uint64_t>(size) << 21 | static_cast<uint64_t>(outline) << 42;
    auto [known, isNew] = glyphs.try_emplace(key);
    if (isNew) {
        int advance = 0;
        TTF_Font* font = face(fontFor(letter, size), size, 0);
        TTF_GlyphMetrics32(font, letter, nullptr, nullptr, nullptr, nullptr, &advance);
        known->second.advance = static_cast<float>(advance);
    }
    return known->second;
}

const Glyphs::Glyph& Glyphs::draw(char32_t letter, int size, int outline) {
    Glyph& glyph = find(letter, size, outline);
    if (glyph.drawn) return glyph;
    glyph.drawn = true;
    size_t fontIndex = fontFor(letter, size);
    TTF_Font* font = face(fontIndex, size, outline);
    int left = 0, top = 0;
    TTF_GlyphMetrics32(font, letter, &left, nullptr, nullptr, &top, nullptr);
    SDL_Surface* drawn = TTF_RenderGlyph32_Blended(font, letter, {255, 255, 255, 255});
    if (!drawn) return glyph;

    // Only the part with something on it is kept.
    auto alphaAt = [&](int x, int y) {
        auto* row = static_cast<const uint8_t*>(drawn->pixels) + y * drawn->pitch;
        return static_cast<uint8_t>(reinterpret_cast<const uint32_t*>(row)[x] >> 24);
    };
    int x0 = drawn->w, y0 = drawn->h, x1 = 0, y1 = 0;
    for (int y = 0; y < drawn->h; y++)
        for (int x = 0; x < drawn->w; x++)
            if (alphaAt(x, y)) {
                x0 = std::min(x0, x), x1 = std::max(x1, x + 1);
                y0 = std::min(y0, y), y1 = std::max(y1, y + 1);
            }
    if (x0 < x1) {
        std::vector<uint32_t> pixels;
        for (int y = y0; y < y1; y++)
            for (int x = x0; x < x1; x++) pixels.push_back(alphaAt(x, y) * 0x01010101u);
        glyph.frame = place(x1 - x0, y1 - y0, pixels.data());
        // The picture starts further left or higher where the letter reaches out of its cell. Letters of
        // another font stand on the same line.
        int ascent = TTF_FontAscent(font), lineAscent = TTF_FontAscent(face(0, size, outline));
        glyph.offset = {static_cast<float>(x0 + std::min(0, left) - outline),
                        static_cast<float>(y0 + std::min(0, ascent - top) - outline + lineAscent - ascent)};
    }
    SDL_FreeSurface(drawn);
    return glyph;
}

// Letters stand in rows, with an empty pixel around each so that neighbours never show.
Frame Glyphs::place(int width, int height, const void* pixels) {
    if (width >= PAGE_SIDE || height >= PAGE_SIDE)
        return {std::make_shared<Texture>(width, height, pixels),
                {0, 0, static_cast<float>(width), static_cast<float>(height)},
                {}};
    if (!pages.empty() && pages.back().x + width + 1 > PAGE_SIDE) {
        Page& page = pages.back();
        page.x = 1;
        page.y += page.rowHeight + 1;
        page.rowHeight = 0;
    }
    if (pages.empty() || pages.back().y + height + 1 > PAGE_SIDE) {
        if (pages.size() == MOST_PAGES) {
            std::erase_if(glyphs,
                          [&](auto& known) { return known.second.frame.texture == pages.front().texture; });
            pages.erase(pages.begin());
        }
        std::vector<uint32_t> empty(PAGE_SIDE * PAGE_SIDE);
        pages.push_back({std::make_shared<Texture>(PAGE_SIDE, PAGE_SIDE, empty.data()), 1, 1, 0});
    }
    Page& page = pages.back();
    page.texture->update(page.x, page.y, width, height, pixels);
    Frame frame{page.texture,
                {static_cast<float>(page.x), static_cast<float>(page.y), static_cast<float>(width),
                 static_cast<float>(height)},
                {}};
    page.x += width + 1;
    page.rowHeight = std::max(page.rowHeight, height);
    return frame;
}
