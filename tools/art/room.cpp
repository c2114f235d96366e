// Rooms: columns, silk and lanterns around a round window that shows the hour outside.
#include <cmath>

#include "kinds.h"
#include "landmarks.h"
#include "landscape.h"
#include "scenery.h"

namespace {

// Hangs from the wall at x towards the middle of the room: side is 1 for the left curtain and -1
// for the right one, which mirrors it.
void curtain(Brush& b, double x, double side, Colour silk) {
    // w carries the sign of side. In a picture 1000 wide it is 130 or -130, so the top edge
    // reaches 195 inwards from either wall.
    const double h = b.h, w = b.w * 0.13 * side;
    b.clear();
    cairo_move_to(b.cr, x, 0);
    cairo_line_to(b.cr, x + w * 1.5, 0);
    cairo_curve_to(b.cr, x + w * 1.2, h * 0.3, x + w * 0.9, h * 0.45, x + w * 0.25, h * 0.55);
    cairo_curve_to(b.cr, x + w * 0.5, h * 0.68, x + w * 0.6, h * 0.85, x + w * 0.55, h * 1.02);
    cairo_line_to(b.cr, x, h * 1.02);
    cairo_close_path(b.cr);
    b.fillDown(lighter(silk, 0.08), darker(silk, 0.45));
    // The folds run close together where the silk is gathered at 0.55 of the height and spread
    // again below. The last one stays just within the edge: 0.24 of w against 0.25 at the
    // gathering.
    b.inside([&] {
        for (int i = 0; i < 9; ++i) {
            cairo_move_to(b.cr, x + w * (0.1 + 0.16 * i), 0);
            cairo_curve_to(b.cr, x + w * (0.1 + 0.13 * i), h * 0.3, x + w * 0.05 * i, h * 0.45,
                           x + w * (0.03 * i), h * 0.55);
            cairo_line_to(b.cr, x + w * 0.06 * i, h * 1.02);
            b.line(i % 2 ? lighter(silk, 0.3).alpha(0.35) : darker(silk, 0.6).alpha(0.5), b.w * 0.006);
            b.clear();
        }
    });
    b.clear();
    // A box wants its left edge and a positive width, so the right curtain starts from its inner
    // end: with w at -130 and x at 1000 the band runs from 948 to 1000.
    b.box(side > 0 ? x : x + w * 0.4, h * 0.535, std::abs(w) * 0.4, h * 0.025, 4);
    b.fillDown(GOLD_LIGHT, GOLD_DARK);
    b.clear();
}

void column(Brush& b, double x, double width, Colour lacquer) {
    b.box(x - width / 2, 0, width, b.h * 0.86);
    // The lightest stop lies at 0.35, left of the middle, and both edges are dark, which makes the
    // flat box look round.
    cairo_pattern_t* round = cairo_pattern_create_linear(x - width / 2, 0, x + width / 2, 0);
    const Colour dark = darker(lacquer, 0.65), lit = lighter(lacquer, 0.25);
    cairo_pattern_add_color_stop_rgb(round, 0, dark.r, dark.g, dark.b);
    cairo_pattern_add_color_stop_rgb(round, 0.35, lit.r, lit.g, lit.b);
    cairo_pattern_add_color_stop_rgb(round, 0.6, lacquer.r, lacquer.g, lacquer.b);
    cairo_pattern_add_color_stop_rgb(round, 1, dark.r, dark.g, dark.b);
    cairo_set_source(b.cr, round);
    // Cairo's context holds its own reference to the pattern since cairo_set_source, so ours can
    // be given back before the fill.
    cairo_pattern_destroy(round);
    cairo_fill(b.cr);
    for (double y : {0.12, 0.8}) {
        b.box(x - width * 0.58, b.h * y, width * 1.16, b.h * 0.022, 3);
        b.fillDown(GOLD_LIGHT, GOLD_DARK);
    }
    // The foot runs from 0.84 to 0.88 of the height and so covers the end of the shaft at 0.86.
    b.box(x - width * 0.7, b.h * 0.84, width * 1.4, b.h * 0.04, 4);
    b.fillDown(rgb(0xcabfa6), rgb(0x6f6655));
    b.clear();
}

// A board above the window with the room's name. Stories cut the picture off closely above it, or below it on
// a wide screen.
void plaque(Brush& b, const std::string& text) {
    // The text is measured at size 100 and divided by 100, which gives its width per unit of size.
    // A text measuring 300 makes the board 0.8 + 0.95 * 3 = 3.65 times as wide as high.
    const double high = b.h * 0.084, wide = high * (0.8 + 0.95 * measure(b, text, {.size = 100}).first / 100),
                 y = b.h * 0.053;
    // The shadow lies 6 lower than the board and must be drawn before it.
    b.soft(5, [&] {
        b.box(b.w / 2 - wide / 2, y + 6, wide, high, 4);
        b.fill(rgb(0, 0.6));
    });
    b.box(b.w / 2 - wide / 2, y, wide, high, 4);
    b.fillDown(rgb(0x5a2418), rgb(0x2a100c));
    b.goldLine(high * 0.07);
    b.clear();
    write(b, text, b.w / 2, y + high / 2,
          {.size = high * 0.62,
           .top = GOLD_LIGHT,
           .bottom = GOLD,
           .outline = rgb(0x1a0a06),
           .outlineWidth = 2,
           .weight = 1});
}

// A long table laid for seven: a bowl and a pair of chopsticks each, above where a story is told.
void feast(Brush& b) {
    // The table is seen from above: its back edge runs from 0.2 to 0.8 of the width, its front
    // edge from 0.14 to 0.86. The legs come first, so that the board along the front covers their
    // upper ends.
    const double w = b.w, h = b.h, top = h * 0.6, front = h * 0.69;
    for (double x : {0.2, 0.8}) {
        b.box(w * x - w * 0.014, front, w * 0.028, h * 0.2);
        b.fillDown(rgb(0x6a2a1c), rgb(0x2c120c));
        b.clear();
    }
    cairo_move_to(b.cr, w * 0.2, top);
    cairo_line_to(b.cr, w * 0.8, top);
    cairo_line_to(b.cr, w * 0.86, front);
    cairo_line_to(b.cr, w * 0.14, front);
    cairo_close_path(b.cr);
    b.fillDown(rgb(0xa8573a), rgb(0x7c3524));
    b.clear();
    b.box(w * 0.14, front, w * 0.72, h * 0.028, 3);
    b.fillDown(rgb(0x8a3c28), rgb(0x46190f));
    b.goldLine(1.5);
    b.clear();
    // The places follow the width, from 0.2 to 0.8 in steps of 0.1, but the bowls are scaled by
    // the height alone, so they keep their shape in a picture of any proportion.
    for (int i = 0; i < 7; ++i)
        b.at(w * (0.2 + 0.1 * i), h * 0.655, 0, h / 800, [&] {
            b.path("M-24,-18 C-22,6 -12,12 0,12 C12,12 22,6 24,-18 Z");
            b.fillDown(rgb(0xffffff), rgb(0xa9c4cc));
            b.line(rgb(0x3a6a7a), 1.4);
            b.oval(0, -18, 24, 6);
            b.fill(rgb(0xe6eef0));
            b.line(rgb(0x3a6a7a), 1.4);
            b.path("M32,-12 L38,16 M38,-12 L44,16");
            b.line(rgb(0xe8c060), 2.6);
            b.clear();
        });
}

} // namespace

// looks: a light of landscape.h for the world outside, the silk's colour (teal, red, rose, purple, gold),
// then lanterns, blossom, feast and what landmarks.cpp lists; a word stands on a board above the window.
void paintRoom(Brush& b, const Piece& piece) {
    const Light& light = lightOf(piece);
    // The hills and the blossom draw from this one source in turn. One more draw in the hills
    // would change the branch as well.
    Chance chance(piece.seed());
    const std::map<std::string, Colour> silks = {{"teal", rgb(0x2f7f86)},
                                                 {"red", rgb(0xa8352a)},
                                                 {"rose", rgb(0xc2607c)},
                                                 {"purple", rgb(0x6f4a9a)},
                                                 {"gold", rgb(0xc08a34)}};
    // The words asked for here must all be keys of silks, since at throws for one that is missing.
    const Colour silk = silks.at(piece.oneOf({"teal", "red", "rose", "purple", "gold"}));
    const double w = b.w, h = b.h, floor = h * 0.72, x = w / 2, y = h * 0.37, r = h * 0.27;
    const Colour wall = light.night ? rgb(0x2c2430) : rgb(0x6d5442);
    b.box(0, 0, w, floor);
    b.fillRound(x, y, w * 0.7, lighter(wall, 0.18), darker(wall, 0.55));
    // lattice windows left and right
    for (double side : {-1.0, 1.0}) {
        // The left window spans 0.14 to 0.29 of the width and the right one 0.71 to 0.86. The
        // columns further down stand at these edges, so moving one means moving the other.
        const double left = x + side * w * 0.285 - w * 0.075, top = h * 0.17, wide = w * 0.15,
                     tall = h * 0.42;
        b.box(left, top, wide, tall);
        b.fillDown(mix(light.middle, rgb(0xffe0a0), 0.45), mix(light.horizon, rgb(0xffb860), 0.4));
        for (int i = 1; i < 6; ++i) {
            cairo_move_to(b.cr, left + wide * i / 6, top);
            cairo_line_to(b.cr, left + wide * i / 6, top + tall);
            cairo_move_to(b.cr, left, top + tall * i / 6);
            cairo_line_to(b.cr, left + wide, top + tall * i / 6);
        }
        b.line(darker(wall, 0.5), h * 0.006);
        // The frame is set again and drawn broader than the lattice, over the ends of its bars.
        b.box(left, top, wide, tall);
        b.line(darker(wall, 0.6), h * 0.016);
        b.clear();
    }
    // the round window and the world in it
    b.circle(x, y, r);
    b.fillDown(light.top, light.horizon);
    b.inside([&] {
        b.circle(x + r * 0.32, y - r * 0.35, r * 0.24);
        b.fill(light.orb);
        // Three ranges from far to near, each 0.24 of the radius lower and painted over the one
        // before. The colour goes 0, 0.42 and 0.83 of the way from far to near.
        for (int range = 0; range < 3; ++range) {
            b.clear();
            cairo_move_to(b.cr, x - r, y + r);
            for (int i = 0; i <= 24; ++i) {
                const double at = i / 12.0 - 1;
                cairo_line_to(b.cr, x + r * at,
                              y + r * (0.12 + range * 0.24 -
                                       0.2 * std::sin(at * 5 + range * 2.1) * std::cos(at * 2.3 + range) -
                                       0.04 * chance.next()));
            }
            cairo_line_to(b.cr, x + r, y + r);
            cairo_close_path(b.cr);
            const Colour stone = mix(light.far, light.near, range / 2.4);
            b.fillDown(stone, mix(stone, light.mist, 0.6));
        }
        b.clear();
        if (piece.is("blossom")) drawBranch(b, x + r * 1.05, y - r * 0.75, r * 2, chance, rgb(0xffb3c4));
    });
    // No new outline is set here, so these strokes need the circle to be the path again after
    // inside. Drawn outside the clip, the ring keeps its full width and covers the edge of the
    // view.
    b.line(rgb(0x2a1810), h * 0.034);
    b.goldLine(h * 0.012);
    b.clear();
    // floor boards with the window's light on them
    b.box(0, floor, w, h - floor);
    b.fillDown(darker(wall, 0.25), darker(wall, 0.72));
    b.inside([&] {
        // The seams are 0.045 of the width apart at the wall and 0.13 at the lower edge, which
        // gives the floor its depth. The outermost start beyond the picture, so no corner stays
        // empty.
        for (int i = -14; i <= 14; ++i) {
            cairo_move_to(b.cr, x + i * w * 0.045, floor);
            cairo_line_to(b.cr, x + i * w * 0.13, h);
        }
        b.line(rgb(0x120a08, 0.5), 2);
        b.clear();
        b.soft(h * 0.03, [&] {
            b.oval(x, floor + (h - floor) * 0.45, r * 1.5, (h - floor) * 0.3);
            b.fill(light.horizon.alpha(0.3));
        });
    });
    b.clear();
    // Covers the line where wall and floor meet.
    b.box(0, floor - h * 0.02, w, h * 0.03);
    b.fillDown(lighter(wall, 0.12), darker(wall, 0.6));
    b.clear();
    for (double at : {0.135, 0.865}) column(b, w * at, w * 0.034, rgb(0x9c3226));
    for (double at : {0.29, 0.71})
        column(b, w * at + (at < 0.5 ? -1 : 1) * w * 0.0, w * 0.024, rgb(0x8a2c22));
    // Comes after the columns to cover their tops, and before the lanterns, whose cords start
    // within it at 0.07.
    b.box(0, 0, w, h * 0.075);
    b.fillDown(rgb(0x2d6068), rgb(0x10262e));
    b.goldLine(3);
    b.clear();
    if (!piece.texts.empty()) plaque(b, piece.text());
    // Landmarks come before the table and the lanterns, which therefore stand in front of them.
    drawLandmarks(b, piece, floor + h * 0.04, rgb(0x0c0a10, light.night ? 0.3 : 0.1));
    if (piece.is("feast")) feast(b);
    if (piece.is("lanterns"))
        for (double at : {0.21, 0.36, 0.64, 0.79}) {
            // The two inner lanterns hang at 0.13 of the height and the outer two at 0.2.
            const double drop = h * (at > 0.3 && at < 0.7 ? 0.13 : 0.2);
            cairo_move_to(b.cr, w * at, h * 0.07);
            cairo_line_to(b.cr, w * at, drop);
            b.line(rgb(0x2a1810), 2);
            b.clear();
            drawLantern(b, w * at, drop + h * 0.03, h * 0.09);
        }
    // The curtains lie over all the furniture, and only the darkening towards the edges is laid
    // over them.
    curtain(b, 0, 1, silk);
    curtain(b, w, -1, silk);
    b.box(0, 0, w, h);
    b.fillRound(x, h * 0.45, w * 0.72, rgb(0, 0), rgb(0x05070c, 0.5));
    b.clear();
}
