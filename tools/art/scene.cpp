// Landscapes with what stands in them: towers, boats, trees, a wanderer.
#include <array>
#include <cmath>

#include "kinds.h"
#include "landmarks.h"
#include "landscape.h"
#include "scenery.h"

// Planks above the water, from edge to edge, with posts that boats are tied to.
static void drawJetty(Brush& b, double top, Colour wood) {
    const double w = b.w, h = b.h;
    // Seven posts at 0.05w, 0.20w and so on to 0.95w. Each reaches 0.025h below top, and the deck
    // is painted afterwards, so it hides their feet and leaves 0.055h showing.
    for (int i = 0; i < 7; ++i) {
        b.box(w * (0.05 + 0.15 * i) - h * 0.011, top - h * 0.055, h * 0.022, h * 0.08, 3);
        b.fillDown(lighter(wood, 0.15), darker(wood, 0.4));
    }
    b.box(0, top, w, h - top);
    b.fillDown(wood, lighter(wood, 0.12));
    constexpr double PLANKS = 46;
    for (int i = 1; i < PLANKS; ++i) {
        // They run towards one point behind the horizon.
        const double x = w * i / PLANKS;
        // Distances from the middle shrink to 0.94 at the far edge and grow to 1.2 at the near
        // one. With w = 1000, a seam at x = 250 runs from 265 down to 200, while the one at the
        // centre stays upright.
        cairo_move_to(b.cr, w / 2 + (x - w / 2) * 0.94, top);
        cairo_line_to(b.cr, w / 2 + (x - w / 2) * 1.2, h);
        b.line(darker(wood, 0.35).alpha(0.8), 2);
        b.clear();
    }
    b.box(0, top, w, h * 0.014);
    b.fillDown(lighter(wood, 0.25), darker(wood, 0.3));
    b.box(0, top + h * 0.014, w, h * 0.03);
    b.fillDown(rgb(0, 0.3), rgb(0, 0));
}

// Sand with the last of a wave on it.
static void drawBeach(Brush& b, double top, Chance& chance) {
    const double w = b.w, h = b.h;
    // Only builds the outline, closed along the bottom of the canvas; the caller fills it next. A
    // positive rise lifts the waterline, a negative one lowers it. Two sines of different pace
    // keep the wave from looking regular.
    const auto edge = [&](double rise) {
        b.clear();
        cairo_move_to(b.cr, 0, h);
        for (int i = 0; i <= 60; ++i)
            cairo_line_to(b.cr, w * i / 60,
                          top - rise + h * (0.016 * std::sin(i * 0.37) + 0.01 * std::sin(i * 0.93)));
        cairo_line_to(b.cr, w, h);
        cairo_close_path(b.cr);
    };
    // Foam, wet sand and dry sand are laid over each other from the highest edge to the lowest, so
    // each leaves only a strip of the one before: 0.012h of foam, then 0.028h of wet sand. Another
    // order would bury the strips.
    edge(h * 0.02);
    b.fill(rgb(0xffffff, 0.75));
    edge(h * 0.008);
    b.fillDown(rgb(0xc9a460), rgb(0xf0d08a));
    edge(-h * 0.02);
    b.fillDown(rgb(0xf4da9a), rgb(0xe2b868));
    for (int i = 0; i < 160; ++i) {
        b.circle(chance.between(0, w), chance.between(top + h * 0.04, h), chance.between(0.8, 2.6));
        b.fill(i % 3 ? rgb(0xfff6d8, 0.8) : rgb(0xa87a44, 0.6));
    }
    b.clear();
}

// A road of worn steps that comes down from the right.
static void drawTrail(Brush& b, Colour rock, Colour stone) {
    const double w = b.w, h = b.h;
    // Height of the road's line for at from 0 (left) to 1 (right): 0.9h at the left, about 0.785h
    // at the right.
    const auto way = [&](double at) { return h * (0.9 - 0.11 * at - 0.012 * std::sin(at * 9)); };
    // The two arguments differ in unit: above is in canvas units, below is a fraction of h. A
    // below over 1 means down to the bottom edge, so band(h * 0.05, 2) gives the whole bank and
    // band(h * 0.022, 0.05) just the road.
    const auto band = [&](double above, double below) {
        b.clear();
        // With no current point, cairo_line_to acts as a move, so the first call starts the
        // outline. The second loop runs back from right to left to keep the shape from crossing
        // itself.
        for (int i = 0; i <= 50; ++i) cairo_line_to(b.cr, w * i / 50, way(i / 50.0) - above);
        for (int i = 50; i >= 0; --i)
            cairo_line_to(b.cr, w * i / 50, below > 1 ? h : way(i / 50.0) + below * h);
        cairo_close_path(b.cr);
    };
    band(h * 0.05, 2);
    b.fillDown(mix(rock, rgb(0x6f8a5c), 0.5), darker(rock, 0.3));
    band(h * 0.022, 0.05);
    b.fillDown(lighter(stone, 0.25), darker(stone, 0.2));
    // Uses the road's outline still in place from the fill, so don't clear before this. The steps
    // run from 0.03h above the line to 0.06h below it, past both edges of the road, and are cut
    // off there.
    b.inside([&] {
        for (int i = 0; i < 34; ++i) {
            const double x = w * i / 33, y = way(i / 33.0);
            cairo_move_to(b.cr, x, y - h * 0.03);
            cairo_curve_to(b.cr, x - h * 0.012, y, x - h * 0.012, y + h * 0.03, x - h * 0.03, y + h * 0.06);
        }
        // All steps are stroked as one path, so the half-clear colour doesn't darken where curves
        // meet.
        b.line(darker(stone, 0.5).alpha(0.75), h * 0.005);
        b.clear();
    });
    b.clear();
}

// A tall flag with what the place is called, or sells.
static void drawSign(Brush& b, const std::string& text, double x, double y, double size) {
    // x and y are the foot of the pole and size is its height; everything else on the sign is a
    // share of size.
    b.box(x - size * 0.014, y - size, size * 0.028, size);
    b.fillDown(rgb(0xa87444), rgb(0x5a3820));
    b.box(x - size * 0.01, y - size * 0.96, size * 0.25, size * 0.022);
    b.fillDown(rgb(0xa87444), rgb(0x5a3820));
    b.box(x + size * 0.03, y - size * 0.935, size * 0.19, size * 0.56, 3);
    // Stroked before the fill, which covers the inner half of the line and leaves a thin rim
    // outside the cloth.
    b.line(rgb(0x5a1c12), size * 0.018);
    b.fillDown(rgb(0xfff2d0), rgb(0xe8cf9a));
    b.clear();
    // The point given is the middle of the cloth: 0.03 + 0.19 / 2 = 0.125 across and 0.935 - 0.56
    // / 2 = 0.655 up. Move both if the cloth changes.
    write(b, text, x + size * 0.125, y - size * 0.655,
          {.size = size * 0.15,
           .top = rgb(0x9c2a1c),
           .bottom = rgb(0x7a1c12),
           .outlineWidth = 0,
           .weight = 1,
           .upright = true},
          size * 0.5);
}

// looks: those of landscape.h, then cliff, wanderer, pagoda, hall, village,
// pines, blossom, bamboo, boat, birds, lanterns, lamps (which stand on the ground), jetty, beach, trail,
// rain, and what landmarks.cpp lists; a word stands on a flag. orbx= orby= orb= place and size the sun or
// moon, peaks= raises the mountains, shore= sets the water.
void paintScene(Brush& b, const Piece& piece) {
    // From here on things are painted from far to near, so the order of the blocks decides what
    // covers what.
    paintLandscape(b, piece);
    // One sequence serves the whole scene, so the draws depend on order: asking for a hall takes
    // numbers that the village would otherwise get, and an added draw shifts all that follow.
    Chance chance(piece.seed() + 1);
    const Light& light = lightOf(piece);
    const bool open = piece.is("lake") || piece.is("court") || piece.is("meadow") || piece.is("sand") ||
                      piece.is("snowfield") || piece.is("earth");
    // shore= counts only for the open grounds; for the others the line stays at 0.86h. With h =
    // 1000 that is 700 by default against 860.
    const double w = b.w, h = b.h, shore = h * (open ? piece.number("shore", 0.7) : 0.86);
    const Colour ink = darker(light.near, light.night ? 0.35 : 0.15);
    // Draws into a layer of its own, then tints it. ATOP colours only what the layer already
    // holds, so the sky around a building stays untouched. haze is the tint's opacity, from 0 to
    // 1.
    auto hazy = [&](double haze, const std::function<void()>& draw) {
        cairo_push_group(b.cr);
        draw();
        cairo_set_operator(b.cr, CAIRO_OPERATOR_ATOP);
        b.box(0, 0, w, h);
        b.fill(mix(light.near, light.mist, light.night ? 0.1 : 0.5).alpha(haze));
        b.clear();
        cairo_set_operator(b.cr, CAIRO_OPERATOR_OVER);
        cairo_pop_group_to_source(b.cr);
        cairo_paint(b.cr);
    };
    if (piece.is("birds")) drawBirds(b, w * 0.36, h * 0.24, h * 0.013, chance, ink.alpha(0.75));
    if (piece.is("pagoda"))
        hazy(light.night ? 0.55 : 0.45,
             [&] { drawPagoda(b, w * piece.number("pagodax", 0.2), shore + 2, h * 0.3, 7, TEAL_TILES); });
    if (piece.is("hall"))
        hazy(light.night ? 0.5 : 0.3, [&] {
            // The number passed to chance.below() must match the length of this array.
            const Tiles* const tiles[] = {&TEAL_TILES, &RED_TILES, &INK_TILES, &JADE_TILES};
            drawHall(b, w * chance.between(0.36, 0.64), shore + h * 0.03, h * chance.between(0.34, 0.44),
                     1 + chance.below(3), *tiles[chance.below(4)]);
        });
    if (piece.is("village"))
        hazy(light.night ? 0.5 : 0.35, [&] {
            for (int i = 0; i < 9; ++i) {
                // Nine houses spaced evenly from 0.08w to 0.92w, each moved by up to 0.02w either
                // way.
                const double x = w * (0.08 + 0.105 * i + chance.between(-0.02, 0.02));
                drawHall(b, x, shore + chance.between(0, 10), h * chance.between(0.09, 0.15),
                         1 + chance.below(2), i % 3 ? INK_TILES : TEAL_TILES);
            }
        });
    // Landmarks get the haze as a colour with its opacity already set, instead of going through
    // hazy().
    drawLandmarks(b, piece, shore + 2,
                  mix(light.near, light.mist, light.night ? 0.1 : 0.5).alpha(light.night ? 0.5 : 0.3));
    if (piece.is("beach")) drawBeach(b, h * 0.8, chance);
    if (piece.is("trail")) drawTrail(b, ink, mix(rgb(0xb8a888), light.near, 0.3));
    // The foot stands a fifth of the way from shore to the bottom edge: with h = 1000 and shore =
    // 700, at 760. The boat lies at 808 and is painted later, so it passes in front.
    if (!piece.texts.empty()) drawSign(b, piece.text(), w * 0.33, shore + (h - shore) * 0.2, h * 0.34);
    if (piece.is("boat"))
        drawBoat(b, w * piece.number("boatx", 0.42), shore + (h - shore) * 0.36, h * 0.07, ink);
    if (piece.is("jetty")) drawJetty(b, h * 0.8, mix(rgb(0x8c6a48), light.near, light.night ? 0.5 : 0.3));
    if (piece.is("cliff")) {
        // a spur of rock from the lower left, grown with pines
        b.path("M0," + std::to_string(h * 0.66) + " C" + std::to_string(w * 0.09) + "," +
               std::to_string(h * 0.66) + " " + std::to_string(w * 0.2) + "," + std::to_string(h * 0.72) +
               " " + std::to_string(w * 0.33) + "," + std::to_string(h * 0.735) + " C" +
               std::to_string(w * 0.35) + "," + std::to_string(h * 0.76) + " " + std::to_string(w * 0.29) +
               "," + std::to_string(h * 0.82) + " " + std::to_string(w * 0.27) + "," +
               std::to_string(h * 0.9) + " L" + std::to_string(w * 0.24) + "," + std::to_string(h) + " L0," +
               std::to_string(h) + " Z");
        b.fillDown(mix(ink, light.far, 0.25), darker(ink, 0.5));
        b.inside([&] {
            // Rocks are scattered wider than the spur and below the canvas, so that they fill it
            // to its rim; the clip trims the rest.
            for (int i = 0; i < 60; ++i) {
                const double x = chance.between(0, w * 0.36), y = chance.between(h * 0.72, h * 1.06);
                drawRock(b, x, y, h * chance.between(0.03, 0.09), chance,
                         mix(ink, light.far, chance.between(0, 0.22)));
            }
            b.box(0, h * 0.6, w * 0.4, h * 0.4);
            b.fillDown(rgb(0, 0), darker(ink, 0.6).alpha(0.8));
        });
        b.clear();
        // Grass along the top of the spur. The cosine follows the outline's upper curve, from
        // 0.664h at the left edge to 0.737h at 0.32w, so a change to that curve needs one here
        // too.
        for (int i = 0; i < 130; ++i) {
            const double x = w * 0.325 * chance.next(),
                         y = h * (0.664 + 0.073 * (1 - std::cos(M_PI * x / (w * 0.32))) / 2);
            cairo_move_to(b.cr, x, y + 3);
            cairo_line_to(b.cr, x + chance.between(-4, 8), y - chance.between(3, 11));
            b.line(mix(ink, rgb(0x4c7a52), chance.between(0.1, 0.5)), 1.4);
            b.clear();
        }
        drawPine(b, w * 0.05, h * 0.68, h * 0.42, chance, mix(ink, rgb(0x1f5a4a), 0.45));
        drawPine(b, w * 0.13, h * 0.7, h * 0.25, chance, mix(ink, rgb(0x1f5a4a), 0.45));
    }
    // Placed to suit the spur, whose top is near 0.735h at this x, but drawn at the same spot when
    // no cliff is asked for.
    if (piece.is("wanderer")) drawWanderer(b, w * 0.285, h * 0.738, h * 0.2, darker(ink, 0.4), light.horizon);
    // Pines and bamboo share these two banks, 0.1h high at the sides and running out at 0.42w.
    if (piece.is("pines") || piece.is("bamboo"))
        for (int side : {0, 1})
            b.at(side ? w : 0, h, 0, 1, [&] {
                // The right bank is the left one mirrored about its own corner.
                cairo_scale(b.cr, side ? -1 : 1, 1);
                b.path("M0," + std::to_string(-h * 0.1) + " C" + std::to_string(w * 0.14) + "," +
                       std::to_string(-h * 0.09) + " " + std::to_string(w * 0.28) + "," +
                       std::to_string(-h * 0.03) + " " + std::to_string(w * 0.42) + ",2 L0,2 Z");
                b.fillDown(mix(ink, rgb(0x3f6f58), 0.35), darker(ink, 0.4));
            });
    if (piece.is("pines"))
        for (int i = 0; i < 9; ++i) {
            // Even trees go left and odd ones right, stepping inwards: i = 8 stands at 0.28w, i =
            // 7 at 0.755w.
            const double x = i % 2 ? w * (1 - 0.05 * i * 0.7) : w * 0.05 * i * 0.7;
            drawPine(b, x, h * chance.between(0.98, 1.04), h * chance.between(0.26, 0.44), chance,
                     mix(ink, rgb(0x1f5a4a), 0.4));
        }
    if (piece.is("bamboo"))
        for (int i = 0; i < 14; ++i)
            drawBamboo(b, i % 2 ? w * chance.between(0.8, 1) : w * chance.between(0, 0.2), h * 1.04,
                       h * chance.between(0.7, 1.1), chance,
                       mix(rgb(0x4f9a58), ink, 0.25 + chance.next() * 0.3));
    if (piece.is("lanterns"))
        for (int i = 0; i < 8; ++i) {
            // Sets only the size; a higher value gives a bigger lantern, from 0.02h to 0.055h.
            const double far = chance.next();
            drawLantern(b, w * (0.3 + 0.085 * i), h * (0.12 + 0.4 * chance.next()), h * (0.02 + 0.035 * far));
        }
    if (piece.is("lamps"))
        for (const auto& [x, y, size] :
             {std::array{0.2, 0.68, 0.055}, {0.4, 0.655, 0.035}, {0.56, 0.675, 0.05}, {0.8, 0.66, 0.04}}) {
            // A flat pool of light under the lamp, painted first so that the lantern stands over
            // it.
            b.oval(w * x, h * (y + size * 0.6), h * size * 3, h * size * 0.8);
            b.fillRound(w * x, h * (y + size * 0.6), h * size * 3, rgb(0xffc46a, 0.55), rgb(0xffc46a, 0));
            drawLantern(b, w * x, h * y, h * size);
        }
    if (piece.is("blossom")) drawBranch(b, w * 1.01, h * 0.02, h * 0.9, chance, rgb(0xffb3c4));
    if (piece.is("rain")) {
        for (int i = 0; i < 420; ++i) {
            // Drops slant to the left, so some start beyond the right edge to keep that side from
            // thinning out.
            const double x = chance.between(0, w * 1.05), y = chance.between(0, h),
                         drop = h * chance.between(0.02, 0.05);
            cairo_move_to(b.cr, x, y);
            cairo_line_to(b.cr, x - drop * 0.22, y + drop);
        }
        b.line(rgb(0xffffff, 0.42), 1.3);
    }
    // Each flake has its own opacity, so unlike the rain they can't share one stroke or fill.
    if (piece.is("snow"))
        for (int i = 0; i < 260; ++i) {
            b.circle(chance.between(0, w), chance.between(0, h), chance.between(0.8, 3));
            b.fill(rgb(0xffffff, chance.between(0.3, 0.9)));
        }
    b.clear();
}
