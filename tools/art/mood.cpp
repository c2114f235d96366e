// What lies over a whole screen and gives it a mood.
#include <cmath>

#include "kinds.h"

// A rim of colour that fades towards the middle.
void paintVignette(Brush& b, const Piece& piece) {
    // The setting is read as hexadecimal digits; without it the rim is red. What isn't a number
    // makes std::stoul throw, which fails the picture.
    const auto set = piece.settings.find("colour");
    const Colour colour = rgb(
        set == piece.settings.end() ? 0xc01808 : static_cast<uint32_t>(std::stoul(set->second, nullptr, 16)));
    cairo_scale(b.cr, b.w / 200, b.h / 200);
    b.box(0, 0, 200, 200);
    // The square of 200 is stretched over the whole picture, so the rim is an ellipse where that
    // isn't square. Within 62 of the middle nothing shows; halfway along a side, 100 away, the
    // alpha is about 0.3, and in the corners, 141 away, it is 0.92.
    cairo_pattern_t* rim = cairo_pattern_create_radial(100, 100, 62, 100, 100, 140);
    for (double at : {0.0, 0.25, 0.5, 0.75, 1.0})
        cairo_pattern_add_color_stop_rgba(rim, at, colour.r, colour.g, colour.b, std::pow(at, 1.6) * 0.92);
    cairo_set_source(b.cr, rim);
    cairo_pattern_destroy(rim);
    cairo_fill(b.cr);
}

// Glass that something has hit in its middle.
void paintCrack(Brush& b, const Piece& piece) {
    Chance chance(piece.seed());
    constexpr int RAYS = 13;
    double reach[RAYS][5], angle[RAYS];
    for (int i = 0; i < RAYS; ++i) {
        angle[i] = (i + chance.between(-0.3, 0.3)) * 2 * M_PI / RAYS;
        // Before the scaling ring 0 ends at 1.3 at most and ring 1 begins at 1.6 at least, so a
        // ray never turns back on its way out.
        for (int ring = 0; ring < 5; ++ring) reach[i][ring] = (ring + chance.between(0.6, 1.3)) * 0.11;
    }
    auto place = [&](int i, int ring) {
        // Ray 13 is ray 0 again, which closes the rings.
        const int ray = i % RAYS;
        return std::to_string(b.w / 2 + std::cos(angle[ray]) * reach[ray][ring] * b.w) + "," +
               std::to_string(b.h / 2 + std::sin(angle[ray]) * reach[ray][ring] * b.h * 1.2);
    };
    std::string cracks;
    for (int i = 0; i < RAYS; ++i) {
        cracks += "M" + std::to_string(b.w / 2) + "," + std::to_string(b.h / 2);
        for (int ring = 0; ring < 5; ++ring) cracks += " L" + place(i, ring);
        for (int ring = 0; ring < 4; ++ring)
            if (chance.next() < 0.75) cracks += " M" + place(i, ring) + " L" + place(i + 1, ring);
    }
    b.path(cracks);
    b.line(rgb(0x0b1a20, 0.5), 6);
    b.line(rgb(0xffffff, 0.95), 2.2);
    b.clear();
}
