// The field of a fight, which is cut into areas: their masks, the seams between them, and what fighters say.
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

// What somebody on the left side says.
void paintBubble(Brush& b, const Piece&) {
    const double w = b.w, h = b.h, left = w * 0.27, bottom = h * 0.8;
    auto text = [](double number) { return std::to_string(number); };
    b.soft(4, [&] {
        b.box(left + 2, 10, w - left - 8, bottom - 8, 26);
        b.fill(rgb(0, 0.35));
    });
    b.path("M" + text(left + 6) + "," + text(bottom * 0.62) + " Q" + text(w * 0.16) + "," +
           text(bottom * 0.86) + " 4," + text(bottom * 0.9) + " Q" + text(w * 0.2) + "," +
           text(bottom * 1.04) + " " + text(left + 44) + "," + text(bottom - 8) + " Z");
    b.line(rgb(0x4a3418), 7);
    b.box(left, 6, w - left - 6, bottom - 6, 26);
    b.line(rgb(0x4a3418), 7);
    b.fillDown(rgb(0xfffaf0), rgb(0xf4e6c4));
    b.path("M" + text(left + 6) + "," + text(bottom * 0.62) + " Q" + text(w * 0.16) + "," +
           text(bottom * 0.86) + " 4," + text(bottom * 0.9) + " Q" + text(w * 0.2) + "," +
           text(bottom * 1.04) + " " + text(left + 44) + "," + text(bottom - 8) + " Z");
    b.fill(rgb(0xf7ecd0));
    b.clear();
}
