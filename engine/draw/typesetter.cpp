#include "engine/draw/typesetter.h"

#include "engine/base/utf8.h"
#include "engine/draw/glyphs.h"

#include <algorithm>
#include <cmath>

// Sizes beyond these are no text any more.
static constexpr float SMALLEST = 4, LARGEST = 500;

// A letter or a picture (letter 0) of the text being set.
struct Typesetter::Character {
    char32_t letter;
    const TextRun* run;
    float width;
};

// Some characters in a row, by their numbers, without the blanks at which the line broke.
struct Typesetter::Line {
    size_t from, to;
    float width, height;
};

// Where what is there of a picture lies when all of it fills that place.
static Rect placeOfInk(const Frame& picture, const Rect& place) {
    const Rect &whole = picture.rect, &inked = picture.inked;
    const float across = place.width / whole.width, up = place.height / whole.height;
    return {place.x + (inked.x - whole.x) * across,
            place.y + (whole.y + whole.height - inked.y - inked.height) * up, inked.width * across,
            inked.height * up};
}

Typesetter::Typesetter() = default;
Typesetter::~Typesetter() = default;

void Typesetter::setPixelsPerUnit(float pixels) {
    if (pixels == scale) return;
    scale = pixels;
    if (glyphs) glyphs->forget();
}

// Letters are drawn in pixels and laid out in units, so that lines break in the same places on every screen.
static int sizeAt(float scale, const TextStyle& style) {
    return static_cast<int>(std::lround(std::clamp(style.size * scale, SMALLEST, LARGEST)));
}

void Typesetter::read(std::span<const TextRun> runs, const TextStyle& style) {
    // Looking for fonts takes a while, and not every program shows text.
    if (!glyphs) glyphs = std::make_unique<Glyphs>();
    int size = sizeAt(1, style);
    characters.clear();
    for (const TextRun& run : runs) {
        if (run.picture.texture) {
            characters.push_back({0, &run, run.pictureSize().width});
            continue;
        }
        for (std::string_view left = run.text; !left.empty();) {
            char32_t letter = takeCharacter(left);
            if (letter == '\t') letter = ' ';
            if (letter == '\n')
                characters.push_back({letter, &run, 0});
            else if (letter >= ' ' && letter != 0x7f)
                characters.push_back({letter, &run, glyphs->advance(letter, size)});
        }
    }
}

// Latin letters and digits keep together; between others a line may break.
static bool belongsToWord(char32_t letter) {
    return letter > ' ' && letter < 0x2000;
}

// What closes a sentence or a bracket never begins a line: the character before it comes along.
static bool followsOthers(char32_t letter) {
    return letter &&
           std::u32string_view(U"，。、！？；：）》】」』”’…—").find(letter) != std::u32string_view::npos;
}

// What opens a quotation or a bracket never ends one.
static bool leadsOthers(char32_t letter) {
    return letter && std::u32string_view(U"（《【「『“‘").find(letter) != std::u32string_view::npos;
}

static bool mayPart(char32_t before, char32_t behind) {
    return !followsOthers(behind) && !leadsOthers(before) &&
           !(belongsToWord(before) && belongsToWord(behind));
}

// Whether there is no more than one character, beside what closes or opens a sentence.
bool Typesetter::isLone(size_t from, size_t to) const {
    int seen = 0;
    for (size_t i = from; i < to; i++) {
        const char32_t letter = characters[i].letter;
        const bool isSign =
            followsOthers(letter) || leadsOthers(letter) ||
            (letter && std::u32string_view(U" .,!?:;()").find(letter) != std::u32string_view::npos);
        seen += !isSign;
    }
    return seen < 2;
}

Typesetter::Line Typesetter::lineOf(size_t from, size_t to, float letterHeight) const {
    while (to < characters.size() && to > from && characters[to - 1].letter == ' ') to--;
    Line line{from, to, 0, letterHeight};
    for (size_t i = from; i < to; i++) {
        line.width += characters[i].width;
        if (!characters[i].letter)
            line.height = std::max(line.height, characters[i].run->pictureSize().height);
    }
    return line;
}

void Typesetter::breakLines(const TextStyle& style) {
    lines.clear();
    const float letterHeight = glyphs->lineHeight(sizeAt(1, style)), room = style.wrapWidth + 0.01f;
    size_t paragraph = 0, from = 0;
    auto breakAt = [&](size_t first, size_t at) {
        while (at > first && !mayPart(characters[at - 1].letter, characters[at].letter)) at--;
        return at;
    };
    // Nothing is left alone on the last line: what stands before it comes along, where both lines have room.
    auto finish = [&](size_t to) {
        Line last = lineOf(from, to, letterHeight);
        if (from > paragraph && isLone(from, to)) {
            Line& above = lines.back();
            size_t at = from;
            do at = breakAt(above.from, at - 1);
            while (at > above.from && isLone(at, to));
            const Line shorter = lineOf(above.from, at, letterHeight), longer = lineOf(at, to, letterHeight);
            if (!isLone(above.from, at) && longer.width <= room &&
                shorter.height + longer.height <= above.height + last.height)
                above = shorter, last = longer;
        }
        lines.push_back(last);
    };
    float width = 0;
    for (size_t i = 0; i < characters.size(); i++) {
        char32_t letter = characters[i].letter;
        if (letter == '\n') {
            finish(i);
            paragraph = from = i + 1;
            width = 0;
            continue;
        }
        width += characters[i].width;
        // A blank may hang over the edge: the line breaks behind it.
        if (style.wrapWidth <= 0 || width <= room || i == from || letter == ' ') continue;
        size_t at = breakAt(from, i);
        if (at == from) at = i;
        lines.push_back(lineOf(from, at, letterHeight));
        from = at;
        width = 0;
        for (size_t k = from; k <= i; k++) width += characters[k].width;
    }
    finish(characters.size());
}

static Size sizeOf(auto& lines, const TextStyle& style) {
    Size size;
    for (auto& line : lines) {
        size.width = std::max(size.width, line.width);
        size.height += line.height;
    }
    size.height += static_cast<float>(lines.size() - 1) * style.lineSpace;
    return size;
}

Typeset Typesetter::set(std::span<const TextRun> runs, const TextStyle& style) {
    read(runs, style);
    breakLines(style);
    Typeset set;
    set.size = sizeOf(lines, style);
    set.lines = static_cast<int>(lines.size());
    set.pieces.reserve(characters.size() * (style.outlineWidth > 0 ? 2 : 1));

    int size = sizeAt(scale, style);
    float letterHeight = glyphs->lineHeight(sizeAt(1, style));
    auto toPixel = [&](float at) { return std::round(at * scale) / scale; };
    auto putLetters = [&](int outline) {
        float top = set.size.height;
        for (const Line& line : lines) {
            float x = 0;
            if (style.align == TextStyle::Align::Center) x = (set.size.width - line.width) / 2;
            if (style.align == TextStyle::Align::Right) x = set.size.width - line.width;
            // Letters and pictures stand in the middle of their line.
            float letterTop = toPixel(top - (line.height - letterHeight) / 2);
            for (size_t i = line.from; i < line.to; i++) {
                const Character& character = characters[i];
                if (character.letter) {
                    const Glyphs::Glyph& glyph = glyphs->draw(character.letter, size, outline);
                    float width = glyph.frame.rect.width / scale, height = glyph.frame.rect.height / scale;
                    Rect place{toPixel(x) + glyph.offset.x / scale,
                               letterTop - glyph.offset.y / scale - height, width, height};
                    if (glyph.frame.texture)
                        set.pieces.push_back({glyph.frame, place,
                                              outline ? style.outline : character.run->color, outline > 0,
                                              static_cast<int>(i)});
                } else if (!outline) {
                    Size picture = character.run->pictureSize();
                    float bottom = top - (line.height + picture.height) / 2;
                    Frame frame = character.run->picture;
                    Rect place{x, bottom, picture.width, picture.height};
                    if (frame.isCut()) place = placeOfInk(frame, place), frame.rect = frame.inked;
                    set.pieces.push_back(
                        {std::move(frame), place, character.run->color, false, static_cast<int>(i)});
                }
                x += character.width;
            }
            top -= line.height + style.lineSpace;
        }
    };
    if (style.outlineWidth > 0)
        putLetters(std::max(1, static_cast<int>(std::lround(style.outlineWidth * scale))));
    putLetters(0);
    return set;
}

Typeset Typesetter::set(std::string_view text, const TextStyle& style) {
    TextRun run{std::string(text), style.color, {}};
    return set({&run, 1}, style);
}

Size Typesetter::measure(std::string_view text, const TextStyle& style) {
    TextRun run{std::string(text), style.color, {}};
    return measure({&run, 1}, style);
}

Size Typesetter::measure(std::span<const TextRun> runs, const TextStyle& style) {
    read(runs, style);
    breakLines(style);
    return sizeOf(lines, style);
}
