#include "engine/draw/glyphs.h"

#include "engine/base/error.h"
#include "engine/base/log.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>

static constexpr int PAGE_SIDE = 1024;
// Above that the oldest page is given up; its letters are drawn again where they are needed.
static constexpr size_t MOST_PAGES = 8;
// What the layouts were made for. Lines keep its measures, as shares of the size, also in another font.
static constexpr const char* FONT = "WenQuanYi Micro Hei";
static constexpr float LINE_HEIGHT = 1.1724f, ASCENT = 0.9365f;

std::vector<Glyphs::Font> Glyphs::chineseFonts() {
    std::vector<Font> fonts;
    FcPattern* wanted = FcPatternCreate();
    auto text = [](const char* plain) { return reinterpret_cast<const FcChar8*>(plain); };
    FcPatternAddString(wanted, FC_LANG, text("zh-cn"));
    FcPatternAddString(wanted, FC_FAMILY, text("sans-serif"));
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    // Before whatever this machine prefers.
    FcPatternAdd(wanted, FC_FAMILY, {.type = FcTypeString, .u = {.s = text(FONT)}}, FcFalse);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcFontSet* found = FcFontSort(nullptr, wanted, FcFalse, nullptr, &result);
    for (int i = 0; found && i < found->nfont; i++) {
        FcPattern* font = found->fonts[i];
        FcChar8* file = nullptr;
        FcCharSet* letters = nullptr;
        int index = 0;
        // The pictures of a font without outlines, such as smileys, have a size of their own.
        FcBool hasOutlines = FcTrue;
        FcPatternGetBool(font, FC_OUTLINE, 0, &hasOutlines);
        FcPatternGetInteger(font, FC_INDEX, 0, &index);
        if (hasOutlines && FcPatternGetString(font, FC_FILE, 0, &file) == FcResultMatch &&
            FcPatternGetCharSet(font, FC_CHARSET, 0, &letters) == FcResultMatch)
            fonts.push_back(
                {reinterpret_cast<const char*>(file), index, {FcCharSetCopy(letters), FcCharSetDestroy}});
    }
    if (found) FcFontSetDestroy(found);
    FcPatternDestroy(wanted);
    return fonts;
}

Glyphs::Glyphs() : fonts(chineseFonts()) {
    if (fonts.empty()) throw Error("no font on this machine (fonts-wqy-microhei is a good one)");
    if (TTF_Init() != 0) throw Error(std::string("fonts can't be used: ") + TTF_GetError());
    if (std::ranges::none_of(fonts, [](const Font& font) { return font.has(U'一'); }))
        logError("no font here has Chinese letters (fonts-wqy-microhei is a good one)");
}

Glyphs::~Glyphs() {
    forget();
    TTF_Quit();
}

void Glyphs::forget() {
    for (auto& [number, face] : faces)
        if (face.font) TTF_CloseFont(face.font);
    faces.clear();
    glyphs.clear();
    pages.clear();
}

// The bytes of a file, which the system reads as they are needed. Nothing when it can't be read.
static std::shared_ptr<const std::string_view> mapped(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return nullptr;
    const auto length = static_cast<size_t>(std::max<off_t>(lseek(file, 0, SEEK_END), 0));
    void* bytes = mmap(nullptr, length, PROT_READ, MAP_PRIVATE, file, 0);
    close(file);
    if (bytes == MAP_FAILED) return nullptr;
    return {new std::string_view(static_cast<const char*>(bytes), length), [](const std::string_view* all) {
                munmap(const_cast<char*>(all->data()), all->size());
                delete all;
            }};
}

TTF_Font* Glyphs::face(size_t font, int size) {
    auto known = faces.find(font);
    if (known == faces.end()) {
        const auto& [path, index, letters] = fonts[font];
        // From a file the library would read several times for each letter.
        Face opened{.file = mapped(path), .size = size};
        if (opened.file)
            opened.font = TTF_OpenFontIndexRW(
                SDL_RWFromConstMem(opened.file->data(), static_cast<int>(opened.file->size())), 1, size,
                index);
        if (!opened.font && font == 0) throw Error("font " + path + " can't be used: " + TTF_GetError());
        if (opened.font) TTF_SetFontHinting(opened.font, TTF_HINTING_LIGHT);
        known = faces.emplace(font, std::move(opened)).first;
    }
    Face& face = known->second;
    if (face.font && face.size != size) TTF_SetFontSize(face.font, size);
    face.size = size;
    return face.font;
}

size_t Glyphs::fontFor(char32_t letter, int size) {
    auto known = fontOf.find(letter);
    if (known != fontOf.end()) return known->second;
    size_t found = 0;
    for (size_t i = 0; i < fonts.size(); i++) {
        if (!fonts[i].has(letter) || !face(i, size)) continue;
        found = i;
        break;
    }
    return fontOf.emplace(letter, found).first->second;
}

float Glyphs::lineHeight(int size) {
    return std::ceil(static_cast<float>(size) * LINE_HEIGHT);
}

Glyphs::Glyph& Glyphs::find(char32_t letter, int size, int outline) {
    uint64_t key = letter | static_cast<uint64_t>(size) << 21 | static_cast<uint64_t>(outline) << 42;
    auto [known, isNew] = glyphs.try_emplace(key);
    Glyph& glyph = known->second;
    // The pen moves as without an outline.
    if (!isNew || outline > 0) return glyph;
    const size_t font = fontFor(letter, size);
    // Chinese characters are all as wide as this one; to ask for a new one takes as long as to draw it.
    constexpr char32_t ONE = U'一';
    if (letter > ONE && letter < 0xa000 && font == fontFor(ONE, size)) {
        glyph.advance = find(ONE, size, 0).advance;
        return glyph;
    }
    int advance = 0;
    TTF_GlyphMetrics32(face(font, size), letter, nullptr, nullptr, nullptr, nullptr, &advance);
    glyph.advance = static_cast<float>(advance);
    return glyph;
}

// How opaque each pixel of a letter is.
struct Glyphs::Shape {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
    // As of a glyph.
    Vec2 offset;
};

// The letter by itself, without the empty space around it.
Glyphs::Shape Glyphs::shapeOf(char32_t letter, int size) {
    TTF_Font* font = face(fontFor(letter, size), size);
    SDL_Surface* drawn = TTF_RenderGlyph32_Blended(font, letter, {255, 255, 255, 255});
    if (!drawn) return {};
    int left = 0, top = 0;
    TTF_GlyphMetrics32(font, letter, &left, nullptr, nullptr, &top, nullptr);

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
    Shape shape;
    if (x0 < x1) {
        shape.width = x1 - x0;
        shape.height = y1 - y0;
        shape.pixels.reserve(static_cast<size_t>(shape.width) * static_cast<size_t>(shape.height));
        for (int y = y0; y < y1; y++)
            for (int x = x0; x < x1; x++) shape.pixels.push_back(alphaAt(x, y));
        // The picture starts further left or higher where the letter reaches out of its cell. Letters of
        // all fonts stand on the same line.
        const int ascent = TTF_FontAscent(font);
        shape.offset = {static_cast<float>(x0 + std::min(0, left)),
                        static_cast<float>(y0 + std::min(0, ascent - top) - ascent) +
                            std::ceil(static_cast<float>(size) * ASCENT)};
    }
    SDL_FreeSurface(drawn);
    return shape;
}

// The shape made wider by so many pixels all around: each of its pixels becomes a round spot. The font
// library would draw the outline of the letter's curves, which takes several times as long.
Glyphs::Shape Glyphs::widened(const Shape& shape, int by) {
    Shape wide{shape.width + 2 * by, shape.height + 2 * by, {}, shape.offset - Vec2(by, by)};
    wide.pixels.resize(static_cast<size_t>(wide.width) * static_cast<size_t>(wide.height));
    struct Dot {
        int place, alpha;
    };
    std::vector<Dot> spot;
    for (int y = -by; y <= by; y++)
        for (int x = -by; x <= by; x++) {
            const float covered =
                static_cast<float>(by) + 1 - std::hypot(static_cast<float>(x), static_cast<float>(y));
            if (covered > 0)
                spot.push_back({y * wide.width + x, static_cast<int>(std::min(covered, 1.0f) * 256)});
        }
    auto alphaAt = [&](int x, int y) {
        const bool isInside = x >= 0 && y >= 0 && x < shape.width && y < shape.height;
        return isInside ? shape.pixels[static_cast<size_t>(y * shape.width + x)] : 0;
    };
    for (int y = 0; y < shape.height; y++)
        for (int x = 0; x < shape.width; x++) {
            const int alpha = alphaAt(x, y), at = (y + by) * wide.width + x + by;
            if (alpha == 0) continue;
            // What lies inside adds nothing to the spots around it.
            const bool isInside =
                (alphaAt(x - 1, y) & alphaAt(x + 1, y) & alphaAt(x, y - 1) & alphaAt(x, y + 1)) == 255;
            if (isInside) {
                wide.pixels[static_cast<size_t>(at)] = 255;
                continue;
            }
            for (const Dot& dot : spot) {
                uint8_t& pixel = wide.pixels[static_cast<size_t>(at + dot.place)];
                pixel = std::max(pixel, static_cast<uint8_t>(alpha * dot.alpha >> 8));
            }
        }
    return wide;
}

void Glyphs::put(Glyph& glyph, const Shape& shape) {
    glyph.drawn = true;
    if (shape.pixels.empty()) return;
    std::vector<uint32_t> pixels;
    pixels.reserve(shape.pixels.size());
    for (uint8_t alpha : shape.pixels) pixels.push_back(alpha * 0x01010101u);
    glyph.frame = place(shape.width, shape.height, pixels.data());
    glyph.offset = shape.offset;
}

const Glyphs::Glyph& Glyphs::draw(char32_t letter, int size, int outline) {
    Glyph& glyph = find(letter, size, outline);
    if (glyph.drawn) return glyph;
    const Shape shape = shapeOf(letter, size);
    if (outline == 0) {
        put(glyph, shape);
        return glyph;
    }
    put(glyph, shape.pixels.empty() ? shape : widened(shape, outline));
    // The letter itself follows at once.
    if (Glyph& plain = find(letter, size, 0); !plain.drawn) put(plain, shape);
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
