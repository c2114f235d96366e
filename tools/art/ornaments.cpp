// The small things around windows and buttons.
#include <algorithm>
#include <cmath>

#include "kinds.h"

// A round jewel with a cross, an arrow back, or any sign.
void paintClose(Brush& b, const Piece& piece) {
    // Without a radius the jewel keeps 4 from the nearer edge, which leaves room for its gold line
    // and the shadow below it.
    const double r = piece.number("radius", std::min(b.w, b.h) / 2 - 4);
    const double x = b.w / 2, y = b.h / 2;
    b.soft(3, [&] {
        b.circle(x, y + 3, r);
        b.fill(rgb(0, 0.6));
    });
    b.circle(x, y, r);
    b.fillRound(x - r * 0.3, y - r * 0.4, r * 1.5, piece.is("jade") ? rgb(0x5cc2a5) : rgb(0xe8704f),
                piece.is("jade") ? rgb(0x0f4038) : rgb(0x6b130f));
    b.goldLine(3);
    b.circle(x, y, r - 4.5);
    b.line(GOLD_LIGHT.alpha(0.4), 0.9);
    // The sign is drawn for a radius of 50 and grows with the jewel: at a radius of 40 the cross
    // is 29 wide.
    b.at(x, y, 0, r / 50, [&] {
        if (piece.is("back"))
            b.path("M16,-24 L-12,0 L16,24");
        else
            b.path("M-18,-18 L18,18 M18,-18 L-18,18");
        // The same path twice, wide and dark, then narrow and light, so that a dark rim of 3.75
        // stays on both sides.
        b.line(rgb(0x3a0d08, 0.9), 17);
        b.line(rgb(0xfff3c6), 9.5);
    });
}

// A slider's knob, or the spark on a bar's head.
void paintKnob(Brush& b, const Piece& piece) {
    const double r = std::min(b.w, b.h) / 2;
    // The spark is light alone and returns before the jade knob and its gold line. Its colours
    // fade to nothing at the radius, so no edge is seen.
    if (piece.is("spark")) {
        b.circle(b.w / 2, b.h / 2, r);
        b.fillRound(b.w / 2, b.h / 2, r, rgb(0xfff2b0, 0.95), rgb(0xffa530, 0));
        b.circle(b.w / 2, b.h / 2, r * 0.4);
        b.fillRound(b.w / 2, b.h / 2, r * 0.4, rgb(0xffffff), rgb(0xfff0b8, 0));
        return;
    }
    b.circle(b.w / 2, b.h / 2, r - 2.5);
    b.fillRound(b.w * 0.4, b.h * 0.35, r * 1.2, rgb(0x9fe6cf), rgb(0x1a6656));
    b.goldLine(2.6);
}

// A cloud scroll for a frame's upper left corner.
void paintCorner(Brush& b, const Piece&) {
    // Scaled by the shorter side and tied to the upper left corner; in a longer picture the rest
    // stays empty.
    b.at(0, 0, 0, std::min(b.w, b.h) / 100, [&] {
        const auto scroll = [&] {
            b.path(
                "M6,96 L6,34 C6,14 14,6 34,6 L96,6 M18,72 L18,40 C18,24 24,18 40,18 L72,18 "
                "M18,72 C18,84 32,84 32,74 C32,66 23,67 24,73 M72,18 C84,18 84,32 74,32 C66,32 67,23 73,24 "
                "M30,52 C28,36 36,28 52,30 C62,32 62,46 52,46 C44,46 44,37 50,37 M30,52 C32,62 46,62 46,52");
        };
        // One path for three strokes, each narrower than the one before: dark edge, gold, and a
        // gleam along the middle.
        scroll();
        b.line(rgb(0x2a1a08, 0.85), 8);
        b.line(GOLD, 4.6);
        b.line(GOLD_LIGHT, 1.4);
    });
}

// A flourish that runs out to the left of a title; mirrored on its right.
void paintOrnament(Brush& b, const Piece&) {
    // The scale comes from the width alone. The height only centres the flourish, so a picture
    // that is too low for its curls cuts them off.
    b.at(0, b.h / 2, 0, b.w / 200, [&] {
        b.path("M6,0 C60,-3 110,-3 150,0 C110,3 60,3 6,0 Z");
        b.fill(GOLD);
        b.path("M196,0 C180,-22 150,-20 146,-4 C144,8 160,12 164,2 C165,-4 158,-6 156,-1 M150,6 C130,18 "
               "108,16 104,4 "
               "C103,-4 114,-6 115,1");
        b.line(rgb(0x2a1a08, 0.85), 8);
        b.line(GOLD, 4.8);
        b.line(GOLD_LIGHT, 1.5);
        // A square of 12 that stands on its corner is 17 across, so it ends at 198.5, just within
        // the 200.
        b.at(190, 0, 45, 1, [&] {
            b.box(-6, -6, 12, 12);
            b.fillDown(GOLD_LIGHT, GOLD_DARK);
        });
    });
}

// A soft light: round by default, "wide" as a title's backing, in the colour=RRGGBB given.
void paintGlow(Brush& b, const Piece& piece) {
    // Hexadecimal digits as in paintVignette, and text that is no number throws here too.
    const auto set = piece.settings.find("colour");
    const Colour colour = set == piece.settings.end()
                              ? rgb(0xffd37a)
                              : rgb(static_cast<uint32_t>(std::stoul(set->second, nullptr, 16)));
    const double strength = piece.number("opacity", 0.9);
    b.at(b.w / 2, b.h / 2, 0, 1, [&] {
        // A circle of radius 1 is stretched to the picture's size. That alone makes the light
        // round or wide.
        cairo_scale(b.cr, b.w / 2, b.h / 2);
        cairo_pattern_t* p = cairo_pattern_create_radial(0, 0, 0, 0, 0, 1);
        // Cairo blends in straight lines between stops, so nine of them follow the curve. Halfway
        // out the alpha is 0.29 of the strength, about 0.26 by default.
        for (int i = 0; i <= 8; ++i) {
            const double at = i / 8.0, fade = std::pow(1 - at, 1.8);
            cairo_pattern_add_color_stop_rgba(p, at, colour.r, colour.g, colour.b, strength * fade);
        }
        cairo_set_source(b.cr, p);
        // The context holds its own reference to the pattern, so ours can go before the fill.
        cairo_pattern_destroy(p);
        cairo_arc(b.cr, 0, 0, 1, 0, 2 * M_PI);
        cairo_fill(b.cr);
    });
}

// A thin gold line that runs out at both ends, a diamond in its middle if it is high enough.
void paintDivider(Brush& b, const Piece& piece) {
    const double y = b.h / 2;
    // Two flat arcs that meet in points at the ends. They get half as far as their control points,
    // so the line is 1.6 thick in the middle, whatever the picture's height.
    b.path("M0," + std::to_string(y) + " Q" + std::to_string(b.w / 2) + "," + std::to_string(y - 1.6) + " " +
           std::to_string(b.w) + "," + std::to_string(y) + " Q" + std::to_string(b.w / 2) + "," +
           std::to_string(y + 1.6) + " 0," + std::to_string(y) + " Z");
    b.fill(piece.is("dark") ? GOLD_DARK : GOLD);
    if (b.h < 8) return;
    b.at(b.w / 2, y, 45, 1, [&] {
        // Turned on its corner the square is 1.41 times as high, 0.78 of the picture at most, so
        // it fits. It stops growing at 9.
        const double size = std::min(b.h * 0.55, 9.0);
        b.box(-size / 2, -size / 2, size, size);
        b.fillDown(GOLD_LIGHT, GOLD_DARK);
        b.line(rgb(0x2a1a08), 1);
    });
}

// The red point that says: something waits here.
void paintDot(Brush& b, const Piece&) {
    // The 2 that are left free take the outer half of the dark line.
    const double r = std::min(b.w, b.h) / 2 - 2;
    b.circle(b.w / 2, b.h / 2, r);
    b.fillRound(b.w * 0.4, b.h * 0.35, r * 1.5, rgb(0xff8a6a), rgb(0xc01208));
    b.line(rgb(0x4a0502), 2.6);
    b.line(rgb(0xffe9b0), 1.4);
}

// A small ribbon with a word or two.
void paintBadge(Brush& b, const Piece& piece) {
    // A word in this list needs its pair in the map below, else `at` throws.
    const std::string look = piece.oneOf({"red", "gold", "jade", "blue", "purple", "grey"});
    const std::map<std::string, std::pair<uint32_t, uint32_t>> colours = {
        {"red", {0xe45a3c, 0x8b1a12}},  {"gold", {0xf4cf72, 0xa0641f}},   {"jade", {0x56b699, 0x14584c}},
        {"blue", {0x5d9fd8, 0x1d4379}}, {"purple", {0xa873cc, 0x4a2670}}, {"grey", {0x8c9092, 0x3f4548}}};
    const auto [top, bottom] = colours.at(look);
    // How deep the right end is notched: 7.2 for a width of 60, and 10 from about 84 on.
    const double tail = std::min(10.0, b.w * 0.12);
    b.path("M2,2 L" + std::to_string(b.w - 2) + ",2 L" + std::to_string(b.w - 2 - tail) + "," +
           std::to_string(b.h / 2) + " L" + std::to_string(b.w - 2) + "," + std::to_string(b.h - 2) + " L2," +
           std::to_string(b.h - 2) + " Z");
    b.fillDown(rgb(top), rgb(bottom));
    b.goldLine(1.6);
    // The words are centred on the part left of the notch, not on the whole ribbon, and the width
    // they are given leaves the notch out as well.
    write(b, piece.text(), b.w / 2 - tail / 2, b.h / 2,
          {.size = piece.number("letters", b.h * 0.6),
           .outline = darker(rgb(bottom), 0.5),
           .outlineWidth = 1.6,
           .weight = 0.5},
          b.w - tail - 8);
}

// A ring of bronze with the eight trigrams' strokes.
void paintRing(Brush& b, const Piece& piece) {
    const double r = std::min(b.w, b.h) / 2 - 4;
    // "thick" is a share of the radius: with a radius of 100 the band is 24 wide.
    const double width = r * piece.number("thick", 0.24);
    b.at(b.w / 2, b.h / 2, 0, 1, [&] {
        // One circle along the middle of the band, stroked as wide as the band, makes the whole
        // ring. The dark stroke below is 4 wider and shows 2 at both edges.
        b.circle(0, 0, r - width / 2);
        b.line(rgb(0x120c06), width + 4);
        b.line(rgb(0x27464c), width);
        b.circle(0, 0, r);
        b.goldLine(2.6);
        b.circle(0, 0, r - width);
        b.goldLine(2.2);
        // The number itself tells the strokes, one bit for each, the outermost being the lowest
        // bit. 0 has three whole strokes; 5, binary 101, has the outer and the inner one broken.
        // So all eight differ.
        for (int i = 0; i < 8; ++i)
            b.at(0, 0, i * 45, 1, [&] {
                const double length = width * 1.2;
                for (int row = 0; row < 3; ++row) {
                    // At 0.28, 0.5 and 0.72 of the band, even around its middle.
                    const double y = -r + width * (0.28 + row * 0.22);
                    const bool broken = (i >> row & 1) != 0;
                    // A broken stroke is two lines with 0.24 of the length between them; a whole
                    // one goes through in one line.
                    cairo_move_to(b.cr, -length / 2, y);
                    cairo_line_to(b.cr, broken ? -length * 0.12 : length / 2, y);
                    if (broken) {
                        cairo_move_to(b.cr, length * 0.12, y);
                        cairo_line_to(b.cr, length / 2, y);
                    }
                    b.line(GOLD, width * 0.09);
                    b.clear();
                }
            });
    });
}

// The light frame around what is chosen.
void paintChosen(Brush& b, const Piece& piece) {
    const double round = piece.number("round", 10);
    // A wide blurred line for the glow, then a thin sharp one over it. Nothing is filled, so what
    // is chosen stays visible inside.
    b.soft(4, [&] {
        b.box(6, 6, b.w - 12, b.h - 12, round);
        b.line(rgb(0xffc947, 0.95), 7);
    });
    b.box(5, 5, b.w - 10, b.h - 10, round);
    b.line(rgb(0xfff4bd), 2.4);
}

// The golden clasp behind a window's close button.
void paintClasp(Brush& b, const Piece&) {
    b.plaque(3, 3, b.w - 6, b.h - 6, b.h * 0.3);
    b.fillDown(rgb(0x2d6068), rgb(0x10262e));
    b.goldLine(2.4);
    // A second outline, 5 further in on all sides, with smaller corners to go with it.
    b.plaque(8, 8, b.w - 16, b.h - 16, b.h * 0.22);
    b.line(GOLD.alpha(0.45), 0.9);
}

// A round plate with a golden rim, of "glass", or "open" the rim alone.
void paintDisc(Brush& b, const Piece& piece) {
    // The rim is 0.05 of the shorter side: 3.2 for 64. Half of it and 1 more come off the radius,
    // so that the gold isn't cut off at the edge.
    const double rim = std::clamp(std::min(b.w, b.h) * 0.05, 1.4, 6.0),
                 r = std::min(b.w, b.h) / 2 - rim / 2 - 1;
    b.circle(b.w / 2, b.h / 2, r);
    if (piece.is("glass"))
        b.fillRound(b.w / 2, b.h / 2, r, rgb(0xffffff, 0.1), rgb(0xbfefff, 0.6));
    else if (!piece.is("open"))
        b.fillRound(b.w / 2, b.h * 0.35, r * 1.4, rgb(0x3b7680), rgb(0x0d2027));
    b.goldLine(rim);
    // The inner line is left out on small plates; it appears from a size of about 87 on.
    if (r < 40) return;
    b.circle(b.w / 2, b.h / 2, r - rim * 1.3);
    b.line(GOLD.alpha(0.55), 1);
}

// Light that falls through clouds.
void paintBeam(Brush& b, const Piece& piece) {
    Chance chance(piece.seed());
    // The four beams are blurred together. They keep 20 away from the top and the bottom, which
    // gives the blur room to run out.
    b.soft(9, [&] {
        for (int i = 0; i < 4; ++i) {
            // All begin near the middle and end anywhere along the foot, where they are 2.5 times
            // as wide as at the top.
            const double top = b.w * chance.between(0.35, 0.65), foot = b.w * chance.between(0.12, 0.88),
                         wide = b.w * chance.between(0.03, 0.1);
            b.clear();
            cairo_move_to(b.cr, top - wide * 0.4, 20);
            cairo_line_to(b.cr, top + wide * 0.4, 20);
            cairo_line_to(b.cr, foot + wide, b.h - 20);
            cairo_line_to(b.cr, foot - wide, b.h - 20);
            cairo_close_path(b.cr);
            b.fillDown(rgb(0xfff8d8, 0.42), rgb(0xfff8d8, 0));
        }
    });
}

// One half of a great lacquered door, "left" or "right": gold studs, half of a round lock's bed at its inner
// edge.
void paintDoor(Brush& b, const Piece& piece) {
    cairo_save(b.cr);
    // The right half is the left one mirrored: x becomes b.w - x. Everything below is therefore
    // written for the left half, whose inner edge is at b.w.
    if (piece.is("right")) {
        cairo_translate(b.cr, b.w, 0);
        cairo_scale(b.cr, -1, 1);
    }
    b.box(0, 0, b.w, b.h);
    b.fillDown(rgb(0x1d4a52), rgb(0x0b1f26));
    const double plank = b.w / 7;
    for (int i = 0; i < 7; ++i) {
        // Across each plank: a dark seam, a thin gleam beside it, then plain wood that darkens
        // again towards the next seam.
        cairo_pattern_t* grain = cairo_pattern_create_linear(plank * i, 0, plank * (i + 1), 0);
        cairo_pattern_add_color_stop_rgba(grain, 0, 0, 0, 0, 0.45);
        cairo_pattern_add_color_stop_rgba(grain, 0.08, 1, 1, 1, 0.07);
        cairo_pattern_add_color_stop_rgba(grain, 0.8, 0, 0, 0, 0);
        cairo_pattern_add_color_stop_rgba(grain, 1, 0, 0, 0, 0.3);
        cairo_rectangle(b.cr, plank * i, 0, plank, b.h);
        cairo_set_source(b.cr, grain);
        cairo_pattern_destroy(grain);
        cairo_fill(b.cr);
    }
    for (double y : {b.h * 0.13, b.h * 0.83}) {
        // The bands stick out on both sides so that the gold line along their ends falls outside
        // the picture.
        b.box(-10, y, b.w + 20, b.h * 0.045);
        b.fillDown(rgb(0x3d2a14), rgb(0x1a1008));
        b.goldLine(2.4);
    }
    for (int row = 0; row < 7; ++row)
        for (int column = 0; column < 5; ++column) {
            // The rows lie between 0.235 and 0.766 of the height, clear of both bands.
            const double x = b.w * (0.1 + 0.17 * column), y = b.h * (0.235 + 0.0885 * row), r = b.w * 0.025;
            // No studs where the lock comes. Its radius is 0.36 of the width and a stud's 0.025,
            // so at least 0.035 stay free between them.
            if (std::hypot(x - b.w, y - b.h / 2) < b.w * 0.42) continue;
            b.soft(3, [&] {
                b.circle(x + 2, y + 4, r);
                b.fill(rgb(0, 0.6));
            });
            b.circle(x, y, r);
            b.fillRound(x - r * 0.35, y - r * 0.4, r * 1.5, GOLD_LIGHT, rgb(0x7a4c16));
            b.line(rgb(0x2a1a08), 1.2);
        }
    // The middle lies on the inner edge, so half of the circle falls outside; the other door has
    // the other half.
    b.circle(b.w, b.h / 2, b.w * 0.36);
    b.fillRound(b.w, b.h / 2, b.w * 0.36, rgb(0x2d6068), rgb(0x0c2026));
    b.goldLine(5);
    // Of this box only the left side lies within the picture, as a gold line along the inner edge.
    b.box(b.w - 5, -10, 20, b.h + 20);
    b.goldLine(3);
    // Cairo doesn't keep the path with the saved state, so restoring alone would leave this one
    // behind.
    b.clear();
    cairo_restore(b.cr);
}

// A wooden name plate with gilded edge; words are set on it by the game or given here.
void paintPlate(Brush& b, const Piece& piece) {
    b.soft(2, [&] {
        b.plaque(3, 5, b.w - 6, b.h - 7, b.h * 0.18);
        b.fill(rgb(0, 0.45));
    });
    b.plaque(3, 3, b.w - 6, b.h - 8, b.h * 0.18);
    b.fillDown(rgb(0x7a3b22), rgb(0x3a1a10));
    b.goldLine(2.4);
    // 4 further in than the plate on all four sides.
    b.plaque(7, 7, b.w - 14, b.h - 16, b.h * 0.13);
    b.line(GOLD.alpha(0.5), 0.9);
    // The plate goes from 3 to b.h - 5, so its middle is 1 above the picture's, and the words go
    // there.
    write(b, piece.text(), b.w / 2, b.h / 2 - 1,
          {.size = piece.number("letters", b.h * 0.5), .top = YELLOW, .bottom = YELLOW, .outlineWidth = 1.5},
          b.w - 24);
}

// The exclamation mark that calls for attention.
void paintMark(Brush& b, const Piece&) {
    // Drawn for a height of 60 and scaled by the height alone; a picture that is too narrow cuts
    // the glow at its sides.
    b.at(b.w / 2, b.h / 2, 0, b.h / 60, [&] {
        b.soft(4, [&] {
            b.oval(0, 0, 17, 25);
            b.fill(rgb(0xffd23c, 0.8));
        });
        b.path(
            "M-8,-23 C-8,-29 8,-29 8,-23 L4.4,7 L-4.4,7 Z M-6,17 C-6,9.6 6,9.6 6,17 C6,24.4 -6,24.4 -6,17 Z");
        // The fill covers the inner half of this line, so a dark rim of 3 stays around both the
        // stroke and the point.
        b.line(rgb(0x5a0e08), 6);
        b.fillDown(rgb(0xffe06a), rgb(0xf2421c));
        b.line(rgb(0xfff6c8, 0.9), 1.2);
    });
}
