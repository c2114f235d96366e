// Characters written with a brush: the strokes of each are listed here, as the hand runs.
#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "kinds.h"

namespace {

// A place the brush passes, in a square of a hundred units, and how hard it is pressed there.
struct Press {
    // Places may lie outside the square, as the end of the long sweep in 起 does at x 108. The
    // width is in the same units, so it grows with the character.
    double x, y, width;
};
using Stroke = std::vector<Press>;

const std::map<std::string, std::vector<Stroke>>& characters() {
    // Built on the first call and kept. A key holds the UTF-8 bytes of one whole character, which
    // is how paintCalligraphy() cuts up its text. Strokes are painted in the order listed, so
    // later ones lie on top.
    static const std::map<std::string, std::vector<Stroke>> CHARACTERS = {
        {"云",
         {{{27, 22, 5}, {33, 23, 8.5}, {50, 20, 5.5}, {66, 17, 7}, {74, 19, 9}, {72, 22, 4}},
          {{5, 47, 4}, {10, 47, 10}, {30, 43, 6.5}, {60, 38, 6}, {84, 36, 9.5}, {94, 39, 10}, {90, 43, 4}},
          {{49, 42, 5},
           {45, 50, 8},
           {34, 65, 7.5},
           {20, 80, 9},
           {19, 86, 10},
           {30, 85, 7},
           {52, 80, 6},
           {72, 76, 5},
           {82, 73, 2}},
          {{64, 57, 2}, {72, 66, 6}, {82, 78, 11}, {88, 88, 12}, {86, 91, 6}}}},
        {"起",
         {{{17, 25, 4}, {22, 25, 8}, {34, 21, 5.5}, {46, 18, 7.5}, {47, 20, 4}},
          {{31, 5, 4}, {34, 9, 9}, {33, 24, 7}, {31, 38, 6}, {31, 42, 4}},
          {{6, 45, 4}, {11, 44, 9}, {28, 39, 6}, {46, 35, 7}, {54, 34, 8.5}, {52, 38, 3}},
          {{32, 40, 5}, {33, 48, 8}, {32, 60, 7}, {32, 76, 6}},
          {{33, 57, 4}, {40, 55, 6}, {50, 52, 8}, {50, 55, 3}},
          {{20, 51, 4}, {21, 56, 8.5}, {17, 68, 7}, {9, 80, 4.5}, {1, 90, 1.5}},
          {{9, 70, 2}, {18, 73, 5}, {34, 82, 7}, {58, 90, 11}, {80, 94, 15}, {92, 93, 11}, {108, 88, 1.5}},
          {{60, 23, 4}, {65, 22, 8}, {78, 18, 6}, {90, 15, 9.5}, {92, 19, 9}, {88, 30, 7}, {84, 40, 5}},
          {{61, 43, 4}, {66, 42, 6.5}, {78, 39, 5.5}, {87, 37, 6}},
          {{61, 41, 4},
           {60, 47, 8.5},
           {59, 58, 7},
           {62, 69, 8},
           {74, 74, 8.5},
           {90, 73, 9},
           {98, 69, 9},
           {98, 61, 5},
           {96, 53, 1.5}}}},
    };
    return CHARACTERS;
}

// The way between the places, smooth and in small steps.
Stroke smoothed(const Stroke& given) {
    constexpr int STEPS = 16;
    Stroke way;
    // Past the end the last place is repeated, as the first is below, so the outer spans also have
    // four places to bend by.
    auto at = [&](size_t i) { return given[std::min(i, given.size() - 1)]; };
    for (size_t i = 0; i + 1 < given.size(); ++i) {
        const Press a = at(i ? i - 1 : 0), b = at(i), c = at(i + 1), d = at(i + 2);
        for (int step = 0; step < STEPS; ++step) {
            const double t = static_cast<double>(step) / STEPS;
            auto curve = [t](double p, double q, double r, double s) {
                // A Catmull-Rom curve: at t = 0 it gives exactly q, so the way runs through the
                // listed places instead of merely leaning towards them.
                return 0.5 * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t * t +
                              (3 * q - p - 3 * r + s) * t * t * t);
            };
            // The cubic can swing below the listed widths near a thin end, hence the floor.
            way.push_back({curve(a.x, b.x, c.x, d.x), curve(a.y, b.y, c.y, d.y),
                           std::max(0.8, curve(a.width, b.width, c.width, d.width))});
        }
    }
    // t stops at 15/16, so the final place is added by hand. Six places give 5 * 16 + 1 = 81
    // points.
    way.push_back(given.back());
    return way;
}

// Every hair of the brush leaves its own line, and the outer ones run dry before the stroke ends.
void draw(Brush& b, const Stroke& given, Chance& chance, Colour ink) {
    constexpr int HAIRS = 64;
    const Stroke way = smoothed(given);
    const double last = static_cast<double>(way.size()) - 1;
    cairo_set_line_cap(b.cr, CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(b.cr, CAIRO_LINE_JOIN_ROUND);
    for (int hair = 0; hair < HAIRS; ++hair) {
        // Where the hair sits across the brush, from -1 at one edge to 1 at the other, with a
        // little scatter.
        const double place = 2.0 * hair / (HAIRS - 1) - 1 + chance.between(-0.03, 0.03);
        const bool dries = chance.next() < 0.22 + 0.2 * std::abs(place);
        const auto from = static_cast<size_t>(last * chance.between(0, 0.015));
        // With 81 points last is 80: a hair that dries stops at index 49 or later, the others run
        // on to 80.
        const auto to = static_cast<size_t>(last * (dries ? chance.between(0.62, 1) : 1));
        double widest = 0;
        for (size_t i = from; i <= to; ++i) {
            const Press &p = way[i], &before = way[i ? i - 1 : 0],
                        &after = way[std::min(i + 1, way.size() - 1)];
            const double dx = after.x - before.x, dy = after.y - before.y;
            // Half the width at the edge hairs, nothing in the middle. The floor on the length
            // avoids a division by zero where neighbouring points coincide.
            const double length = std::max(1e-6, std::hypot(dx, dy)), aside = place * p.width / 2;
            // With no current point cairo takes the first line as a move, so the path must be
            // empty when a hair begins.
            cairo_line_to(b.cr, p.x - dy / length * aside, p.y + dx / length * aside);
            widest = std::max(widest, p.width);
        }
        // A cairo line has one thickness throughout, so the widest place decides it: width 15
        // gives 15 / 64 * 1.9 = 0.45, width 10 falls to the floor of 0.35.
        b.line(ink, std::max(0.35, widest / HAIRS * 1.9));
        b.clear();
    }
}

} // namespace

// Characters side by side: "ink" on a pale ground, else "gold"; halo= the strength of the light around them.
void paintCalligraphy(Brush& b, const Piece& piece) {
    std::vector<std::string> glyphs;
    for (char c : piece.text()) {
        // Bytes of the form 10xxxxxx continue a UTF-8 character; any other byte begins a new one.
        // 云 is three bytes and becomes one glyph.
        if ((c & 0xC0) == 0x80)
            glyphs.back() += c;
        else
            glyphs.emplace_back(1, c);
    }
    const bool dark = piece.is("ink");
    const Colour ink = dark ? rgb(0x0b1a20) : rgb(0xffe9b0), halo = dark ? rgb(0xffefc4) : rgb(0x0b1a20);
    // The tighter of height and width wins: two glyphs on 400 by 200 get min(180, 184) = 180.
    const double size = std::min(b.h * 0.9, b.w * 0.92 / static_cast<double>(glyphs.size()));
    auto written = [&](Colour colour) {
        // Seeded anew in each pass, so the halo is made of the very same hairs as the ink above
        // it.
        Chance chance(piece.seed());
        for (size_t i = 0; i < glyphs.size(); ++i) {
            auto found = characters().find(glyphs[i]);
            if (found == characters().end())
                throw ArtError(piece.place, "nobody has taught the brush to write " + glyphs[i]);
            const double left = (b.w - size * static_cast<double>(glyphs.size())) / 2;
            // A hundred units fill 100/106 of the cell and start 3% in, which leaves a narrow
            // margin on either side.
            b.at(left + size * (static_cast<double>(i) + 0.03), (b.h - size) / 2, 0, size / 106, [&] {
                for (const Stroke& stroke : found->second) draw(b, stroke, chance, colour);
            });
        }
    };
    if (const double strength = piece.number("halo", 0.6); strength > 0)
        b.soft(size * 0.05, [&] { written(halo.alpha(strength)); });
    written(ink);
}
