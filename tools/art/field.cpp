// The field of a fight, which is cut into areas: their masks, the seams between them, and what fighters say.
#include <array>
#include <sstream>

#include "kinds.h"

namespace {

// A place on the screen, in its units from the middle of the lower edge, y up: "-30,245".
struct Place {
    double x, y;
};
Place readPlace(const std::string& word, const Piece& piece) {
    std::istringstream in(word);
    Place place{};
    char comma = 0;
    if (!(in >> place.x >> comma >> place.y) || comma != ',')
        throw ArtError(piece.place, word + " is no place; it is written x,y");
    return place;
}

// Draws in the units of the screen; from=x,y is where the picture's lower left corner lies there.
void onScreen(Brush& b, const Piece& piece, double scale, const std::function<void()>& draw) {
    const Place from = readPlace(piece.settings.contains("from") ? piece.settings.at("from") : "0,0", piece);
    cairo_save(b.cr);
    cairo_translate(b.cr, 0, b.h);
    cairo_scale(b.cr, scale, -scale);
    cairo_translate(b.cr, -from.x, -from.y);
    draw();
    cairo_restore(b.cr);
}

} // namespace

// The mask of an area, by its corners one after the other; stored at 0.35 of its size.
void paintArea(Brush& b, const Piece& piece) {
    constexpr double STORED = 0.35;
    onScreen(b, piece, STORED, [&] {
        for (const std::string& word : piece.looks) {
            const Place corner = readPlace(word, piece);
            cairo_line_to(b.cr, corner.x, corner.y);
        }
        cairo_close_path(b.cr);
        b.fill(rgb(0xffffff));
        b.clear();
    });
}

// Seams between areas: lines from place to place, a "/" begins a new one.
void paintSeam(Brush& b, const Piece& piece) {
    onScreen(b, piece, 1, [&] {
        for (const std::string& word : piece.looks) {
            if (word == "/") {
                cairo_new_sub_path(b.cr);
                continue;
            }
            const Place place = readPlace(word, piece);
            cairo_line_to(b.cr, place.x, place.y);
        }
        cairo_set_line_join(b.cr, CAIRO_LINE_JOIN_ROUND);
        b.line(rgb(0x0c1216, 0.45), 15);
        b.line(rgb(0x1a1210), 9);
        b.line(GOLD_DARK, 6.4);
        b.line(GOLD_LIGHT, 2.6);
        b.clear();
    });
}

// A card with room for a face, whose tip leads to the house below it on the left.
static void paintFaceCard(Brush& b) {
    constexpr double TIP = 16;
    const std::string tip = "M22," + std::to_string(b.h - TIP - 2) + " L14," + std::to_string(b.h - 2) +
                            " L58," + std::to_string(b.h - TIP - 2);
    b.box(2, 2, b.w - 4, b.h - TIP - 4, 8);
    b.goldLine(2.4);
    b.path(tip);
    b.goldLine(2.4);
    b.path(tip + " Z");
    b.fill(rgb(0x0f242b));
    b.box(2, 2, b.w - 4, b.h - TIP - 4, 8);
    b.fillDown(rgb(0x0a161b), rgb(0x0f242b));
    b.clear();
}

// The circles that lead from a head, lower left, to what it thinks.
static void paintThought(Brush& b) {
    const double size = b.h / 40;
    for (auto [x, y, radius] : {std::array{29.0, 13.0, 10.5}, std::array{9.0, 31.0, 6.0}}) {
        b.circle(x * size, y * size, radius * size);
        b.line(rgb(0x3a2c20), 4 * size);
        b.fill(rgb(0xfffaf0));
        b.clear();
    }
}

// What somebody on the left side says, or somebody below him; "face" shows who is in a house.
void paintBubble(Brush& b, const Piece& piece) {
    if (piece.is("face")) return paintFaceCard(b);
    if (piece.is("thought")) return paintThought(b);
    const bool isBelow = piece.is("below");
    const double left = isBelow ? 6 : b.w * 0.27, top = 6, width = b.w - 6 - left,
                 height = b.h * (isBelow ? 0.68 : 0.8) - 6;
    auto text = [](std::initializer_list<double> numbers) {
        std::string written;
        for (double number : numbers) written += (written.empty() ? "" : ",") + std::to_string(number);
        return written;
    };
    // It leads to the speaker's mouth, out of the box and back into it.
    const double under = top + height;
    const std::string tail =
        isBelow
            ? "M" + text({left + 28, under - 8}) + " Q" + text({left + 26, b.h * 0.84, left + 4, b.h - 4}) +
                  " Q" + text({left + 52, b.h * 0.86, left + 68, under - 8}) + " Z"
            : "M" + text({left + 6, b.h * 0.5}) + " Q" + text({b.w * 0.16, b.h * 0.69, 4, b.h * 0.72}) +
                  " Q" + text({b.w * 0.2, b.h * 0.83, left + 44, under - 2}) + " Z";
    b.soft(4, [&] {
        b.box(left + 2, top + 4, width - 2, height - 2, 26);
        b.fill(rgb(0, 0.35));
    });
    b.path(tail);
    b.line(rgb(0x4a3418), 7);
    b.box(left, top, width, height, 26);
    b.line(rgb(0x4a3418), 7);
    const Colour light = rgb(0xfffaf0), foot = rgb(0xf4e6c4);
    b.fillDown(light, foot);
    b.path(tail);
    // As light as the box where they meet.
    b.fillDown(isBelow ? foot : mix(light, foot, (b.h * 0.5 - top) / height), foot);
    b.clear();
}
