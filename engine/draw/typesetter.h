#pragma once

#include "engine/draw/texture.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// How a text looks. Text is measured and cut by whole characters.
struct TextStyle {
    float size = 26;
    Color color{};
    // An outline of width 0 is none. Its alpha counts.
    Color outline{18, 16, 15, 200};
    float outlineWidth = 0;
    // Lines longer than this wrap; 0 never wraps.
    float wrapWidth = 0;
    // Added between lines; may be below zero.
    float lineSpace = 0;
    enum class Align { Left, Center, Right } align = Align::Left;
    bool operator==(const TextStyle&) const = default;
};

// One stretch of a text: characters in a colour, or a picture between them.
struct TextRun {
    std::string text{};
    Color color{};
    Frame picture{};
    // The picture is drawn that high; 0 leaves it as it is.
    float height = 0;

    Size pictureSize() const {
        const Size own = picture.size();
        return height > 0 ? Size{own.width * height / own.height, height} : own;
    }
};

// A text laid out: what to draw where. x right, y up from the lower left corner of the whole.
struct Typeset {
    struct Piece {
        Frame frame;
        Rect place;
        Color color;
        // Outlines keep their colour when the whole text is tinted.
        bool outline = false;
        // Its place in the text, counted from 0.
        int character = 0;
    };
    // In drawing order: the outlines lie below the letters.
    std::vector<Piece> pieces;
    Size size;
    int lines = 0;
};

// Lays out Chinese and other text with the system's font. Every letter is drawn once into a shared texture,
// so texts cost no more than as many little pictures.
class Typesetter {
public:
    Typesetter();
    ~Typesetter();

    // How many pixels of the screen a unit has: letters are drawn that much finer, and stay as large as they
    // were.
    void setPixelsPerUnit(float pixels);
    float pixelsPerUnit() const { return scale; }

    Typeset set(std::string_view text, const TextStyle& style);
    Typeset set(std::span<const TextRun> runs, const TextStyle& style);
    // The size a text takes, without drawing it.
    Size measure(std::string_view text, const TextStyle& style);
    Size measure(std::span<const TextRun> runs, const TextStyle& style);

private:
    struct Character;
    struct Line;
    void read(std::span<const TextRun> runs, const TextStyle& style);
    bool isLone(size_t from, size_t to) const;
    Line lineOf(size_t from, size_t to, float letterHeight) const;
    void breakLines(const TextStyle& style);

    std::unique_ptr<class Glyphs> glyphs;
    // The text at hand; kept for their memory.
    std::vector<Character> characters;
    std::vector<Line> lines;
    float scale = 1;
};
