// The emblems of the realms that partners rise through.
#include <cmath>

#include "coat.h"
#include "kinds.h"

namespace {

// A star of so many points, or with equal radii a polygon.
void star(Brush& b, int points, double outer, double inner, double turn) {
    b.clear();
    for (int i = 0; i < points * 2; ++i) {
        const double at = M_PI * i / points + turn, reach = i % 2 ? inner : outer;
        cairo_line_to(b.cr, 50 + std::sin(at) * reach, 50 - std::cos(at) * reach);
    }
    cairo_close_path(b.cr);
}

void jewel(Brush& b, double x, double y, double size, Colour colour) {
    b.path("M" + std::to_string(x) + "," + std::to_string(y - size) + " L" + std::to_string(x + size * 0.8) +
           "," + std::to_string(y) + " L" + std::to_string(x) + "," + std::to_string(y + size) + " L" +
           std::to_string(x - size * 0.8) + "," + std::to_string(y) + " Z");
    b.line(rgb(0x2a1a08), 3.2);
    b.line(GOLD_LIGHT, 1.6);
    b.fillDown(lighter(colour, 0.6), darker(colour, 0.2));
    b.clear();
}

} // namespace

// Its character on a shield that gains points, wings and rays from rank= to rank (1 to 4); step= (1 to 6)
// sets a jewel for the early, the middle and the late time, and a flame on top where that is at its peak.
void paintRealm(Brush& b, const Piece& piece) {
    const int rank = static_cast<int>(piece.number("rank", 1)),
              step = static_cast<int>(piece.number("step", 1));
    const bool isPeak = step % 2 == 0;
    const Colour tint = rgb(static_cast<uint32_t>(std::stoul(piece.settings.at("tint"), nullptr, 16)));
    const Colour metal = rank == 1 ? rgb(0xb98050) : rank == 2 ? rgb(0xc4d2dc) : rgb(0xe8bd55);
    cairo_scale(b.cr, b.w / 100, b.h / 100);
    if (isPeak || rank == 4) {
        b.circle(50, 50, 50);
        b.fillRound(50, 50, 50, lighter(tint, 0.5).alpha(isPeak ? 0.95 : 0.5), tint.alpha(0));
    }
    if (rank == 4)
        for (int side : {1, -1})
            b.at(50, 0, 0, 1, [&] {
                cairo_scale(b.cr, side, 1);
                pinions(b, 10, 56, -56, 36, 48, 6, rgb(0xe8bd55), rgb(0xfff4c8));
            });
    // The shield below the disc: none, four, eight points, a sun.
    const auto plate = [&](Colour top, Colour bottom) {
        b.line(rgb(0x1d130a), 3.4);
        b.fillDown(top, bottom);
        b.clear();
    };
    if (rank == 2) star(b, 4, 45, 31, 0), plate(lighter(metal, 0.4), darker(metal, 0.4));
    if (rank > 2)
        star(b, 8, rank == 4 ? 40 : 44, 34, M_PI / 8), plate(lighter(metal, 0.2), darker(metal, 0.45));
    if (rank > 2) star(b, 8, rank == 4 ? 42 : 43, 33, 0), plate(lighter(metal, 0.5), darker(metal, 0.25));
    b.circle(50, 50, 33);
    b.line(rgb(0x1d130a), 6.6);
    b.line(metal, 4.4);
    b.line(lighter(metal, 0.6), 1.2);
    b.fillRound(44, 38, 42, lighter(tint, 0.25), darker(tint, 0.62));
    b.circle(50, 50, 27.5);
    b.line(lighter(metal, 0.3).alpha(0.7), 1);
    b.clear();
    write(b, piece.text(), 50, 48,
          {.size = 36,
           .top = rgb(0xfffdf0),
           .bottom = lighter(tint, 0.62),
           .outline = darker(tint, 0.85),
           .outlineWidth = 3,
           .weight = 1});
    const int jewels = (step + 1) / 2;
    for (int i = 0; i < jewels; ++i) {
        const double at = (i - (jewels - 1) / 2.0) * 0.5;
        jewel(b, 50 + std::sin(at) * 33, 50 + std::cos(at) * 33, 7.4,
              rank == 1 ? rgb(0x4fb07c) : rgb(0xd8402e));
    }
    if (isPeak) {
        b.path("M50,0 C54,8 63,10 61,19 C59,26 54,28 50,28 C46,28 41,26 39,19 C38,13 43,12 44,7 C47,9 48,5 "
               "50,0 Z");
        b.line(rgb(0x2a1208), 3);
        b.fillDown(rgb(0xffe27a), rgb(0xe2482a));
        b.path("M50,12 C52,17 56,18 55,22 C54,26 46,26 45,22 C45,19 49,18 50,12 Z");
        b.fill(rgb(0xfff6c8));
        b.clear();
    }
}
