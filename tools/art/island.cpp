// The town's ground: a round island that turns like a wheel, so that whatever stands on it points away from
// the hub below the picture. Behind it peaks and clouds, above it cranes.
#include <algorithm>
#include <array>
#include <cmath>

#include "kinds.h"
#include "scenery.h"

namespace {

// A landscape in rings around a hub.
class Wheel {
public:
    Wheel(Brush& brush, double hubX, double hubY, uint32_t seed)
        : b(brush), hubX(hubX), hubY(hubY), chance(seed) {}

    // Draws upright at an angle from the top (clockwise) and a distance from the hub.
    void plant(double angle, double distance, const std::function<void()>& draw) {
        b.at(hubX, hubY, angle, 1, [&] {
            // After this shift the drawing's origin is its point on the ground, and negative y
            // leads away from the hub. The shift is not undone here, so each further plant()
            // depends on at() to put the transform back.
            cairo_translate(b.cr, 0, -distance);
            draw();
        });
    }

    // A ring's outline with soft hills.
    void ring(double radius, double hills, double phase) {
        // The outline runs in steps of 1.12 degrees from -100.8 to 100.8. The two sines weigh 0.6
        // and 0.4, so the radius strays from its ring by at most hills.
        b.clear();
        for (int i = 0; i <= 180; ++i) {
            const double angle = (i - 90) * 1.12 * M_PI / 180;
            const double r = radius + hills * (std::sin(angle * 7 + phase) * 0.6 +
                                               std::sin(angle * 13 + phase * 2.3) * 0.4);
            cairo_line_to(b.cr, hubX + std::sin(angle) * r, hubY - std::cos(angle) * r);
        }
        cairo_line_to(b.cr, hubX, hubY + 200);
        cairo_close_path(b.cr);
    }

    // The fill reaches from the rim to below the hub, so it hides whatever was drawn earlier with
    // its foot under the rim. Grounds therefore have to be drawn from the outermost ring inwards.
    void ground(double radius, double hills, double phase, Colour light, Colour dark, double depth) {
        ring(radius, hills, phase);
        // Dark at radius - depth, light at four fifths of the way out, and lightest where the
        // highest hills end. For 655, 8 and 190 these are 465, 623.4 and 663; closer to the hub it
        // stays dark.
        cairo_pattern_t* p =
            cairo_pattern_create_radial(hubX, hubY, radius - depth, hubX, hubY, radius + hills);
        cairo_pattern_add_color_stop_rgb(p, 0, dark.r, dark.g, dark.b);
        cairo_pattern_add_color_stop_rgb(p, 0.8, light.r, light.g, light.b);
        const Colour rim = lighter(light, 0.4);
        cairo_pattern_add_color_stop_rgb(p, 1, rim.r, rim.g, rim.b);
        cairo_set_source(b.cr, p);
        // The context holds its own reference to the pattern, so this one can go before the fill.
        cairo_pattern_destroy(p);
        cairo_fill_preserve(b.cr);
        b.line(rgb(0xf6f3c0, 0.8), 2.5);
        b.inside([&] { dabs(radius + hills, radius - depth, light, dark); });
        b.clear();
    }

    // Short strokes of a brush along the ground.
    void dabs(double outer, double inner, Colour light, Colour dark) {
        for (int i = 0; i < 1500; ++i) {
            const double r = chance.between(inner, outer), angle = chance.between(-1.6, 1.6);
            const double length = chance.between(0.006, 0.03);
            b.clear();
            cairo_arc(b.cr, hubX, hubY, r, angle - M_PI / 2 - length, angle - M_PI / 2 + length);
            b.line(mix(dark, lighter(light, 0.35), chance.next()).alpha(0.22), chance.between(2, 7));
        }
        b.clear();
    }

    // Angles are degrees clockwise from the top, unlike the radians in dabs(); the 90 taken off is
    // there because cairo counts from the right.
    void arc(double radius, double width, Colour colour, double from = -95, double to = 95) {
        b.clear();
        cairo_arc(b.cr, hubX, hubY, radius, (from - 90) * M_PI / 180, (to - 90) * M_PI / 180);
        b.line(colour, width);
        b.clear();
    }

    void stonePath(double radius, double width) {
        arc(radius, width + 5, rgb(0x7a8f52, 0.7));
        arc(radius, width, STONE);
        // Scaling the step by 600 / radius keeps the stones about 15.7 apart on any ring: 1.52
        // degrees at 592, 2.56 at 352.
        for (double angle = -95; angle < 95; angle += 1.5 * 600 / radius)
            plant(angle + chance.between(-0.3, 0.3), radius + chance.between(-0.3, 0.3) * width, [&] {
                b.oval(0, 0, width * chance.between(0.16, 0.3), width * chance.between(0.1, 0.18));
                b.fill(mix(rgb(0xa8977a), rgb(0xf1e6cb), chance.next()).alpha(0.7));
            });
    }

    void tree(double angle, double radius, double size) {
        // 0 to 2 are pines, while 3 to 5 pick one of the three blossom colours through kind - 3,
        // so about half of the trees are pines.
        const int kind = chance.below(6);
        plant(angle, radius, [&] {
            b.oval(size * 0.06, 0, size * 0.3, size * 0.06);
            b.fill(rgb(0x1f4a2c, 0.35));
            b.clear();
            if (kind < 3)
                drawPine(b, 0, 0, size, chance, rgb(0x2f7a58));
            else
                drawBlossomTree(b, 0, 0, size * 0.95, chance,
                                std::array{rgb(0xf7a8bd), rgb(0x6fb55a), rgb(0xe9b04a)}[kind - 3]);
        });
    }

    Brush& b;
    const double hubX, hubY;
    // One sequence feeds the wheel and, by reference, the painters of rocks, trees and halls. A
    // draw more or less moves everything that comes after it, so even a small change reshapes the
    // rest of the island for the same seed.
    Chance chance;
};

} // namespace

// The island as a picture of 1585x861 whose hub lies 77 above the middle of its lower edge.
void paintIsland(Brush& b, const Piece& piece) {
    // All that follows is painted from back to front, so the order of the blocks matters. At a
    // height of 861 the hub is at y 784 and the meadow's highest hills reach y 121, which leaves
    // room for the trees behind them.
    Wheel wheel(b, b.w / 2, b.h - 77, piece.seed());
    Chance& chance = wheel.chance;
    // hills and trees behind the rim
    for (int i = 0; i < 26; ++i)
        wheel.plant(-93 + i * 7.4 + chance.between(-2, 2), 630,
                    [&] { drawRock(b, 0, 14, chance.between(26, 74), chance, rgb(0x7f9c90)); });
    // Planted at 640, these trees stand below the rim that ground() draws next at about 655, so it
    // buries their feet and they seem to grow behind it.
    for (int i = 0; i < 40; ++i)
        wheel.tree(-92 + i * 4.7 + chance.between(-1.6, 1.6), 640, chance.between(44, 92));
    wheel.ground(655, 8, 1, MEADOW, rgb(0x3f8058), 190);
    wheel.stonePath(592, 22);
    for (int i = 0; i < 34; ++i)
        wheel.tree(-90 + i * 5.4 + chance.between(-2, 2), chance.between(530, 568), chance.between(36, 60));
    // the river between the terraces
    wheel.arc(506, 50, rgb(0x2f6f6a));
    // The water covers 487 to 529 on a darker strip from 481 to 531, so 6 of the bank show on the
    // side of the hub and 2 on the other.
    wheel.arc(508, 42, RIVER);
    for (int i = 0; i < 150; ++i) {
        const double angle = chance.between(-95, 95);
        wheel.arc(508 + chance.between(-18, 18), chance.between(1, 3), rgb(0xe8fbff, 0.5), angle,
                  angle + chance.between(0.8, 3));
    }
    // A bridge reaches from 476 to 536 and so spans both banks. It has to come after the water and
    // before the next ground, whose rim at about 478 laps over its near foot.
    for (double angle : {-58.0, -21.0, 17.0, 47.0, 74.0})
        wheel.plant(angle, 484, [&] {
            b.path("M-17,8 L-14,-52 L14,-52 L17,8 Z");
            b.fillDown(rgb(0xf6ead0), rgb(0xc4ab80));
            b.line(rgb(0x7a4a2c), 2.4);
            for (int i = 0; i < 7; ++i) {
                b.box(-15, -46 + i * 8, 30, 1.4);
                b.fill(rgb(0x8a6a44, 0.6));
            }
        });
    wheel.ground(478, 7, 4, rgb(0x8fc46a), rgb(0x357353), 190);
    wheel.stonePath(352, 26);
    for (int i = 0; i < 24; ++i) {
        const double angle = -88 + i * 7.6 + chance.between(-2, 2);
        // Trees keep more than 13 degrees away from 4 and from 32, and the cottages below stay out
        // of these two gaps as well. For i = 12 the angle is 3.2, so that tree is left out
        // whatever its jitter.
        if (std::abs(angle - 4) > 13 && std::abs(angle - 32) > 13)
            wheel.tree(angle, chance.between(385, 455), chance.between(50, 86));
    }
    // people live here: cottages by the paths, and lanterns to find home by
    const Tiles* const roofs[] = {&INK_TILES, &RED_TILES, &TEAL_TILES};
    // Roofs go round by place in the list, four of each for these twelve cottages, so an entry put
    // in between recolours those after it.
    int cottage = 0;
    for (auto [angle, radius] : {std::pair{-55.0, 400.0},
                                 {-46, 428},
                                 {-37, 398},
                                 {-27, 424},
                                 {-17, 396},
                                 {46, 396},
                                 {54, 420},
                                 {62, 392},
                                 {-73, 540},
                                 {71, 545},
                                 {-36, 542},

                                 {47, 540}})
        wheel.plant(angle, radius, [&] {
            b.oval(4, 1, 36, 6);
            b.fill(rgb(0x1f4a2c, 0.35));
            b.clear();
            drawHall(b, 0, 0, chance.between(38, 48), 1, *roofs[cottage++ % 3]);
        });
    // The lanterns stand just outside the two stone paths, whose stone ends at 365 and 603. The
    // steps are degrees: about 62 apart on the inner ring, 85 on the outer.
    for (auto [radius, step] : {std::pair{372.0, 9.5}, {608, 8}})
        for (double angle = -84; angle < 86; angle += step)
            wheel.plant(angle, radius, [&] {
                b.box(-1.2, -22, 2.4, 22);
                b.fill(rgb(0x5a3820));
                b.clear();
                drawLantern(b, 0, -25, 15);
            });
    for (int i = 0; i < 60; ++i)
        wheel.plant(chance.between(-92, 92), chance.between(300, 640), [&] {
            const Colour petal =
                std::array{rgb(0xffffff), rgb(0xffd25a), rgb(0xff9ab0), rgb(0xc8a0f0)}[chance.below(4)];
            for (int k = 0; k < 5; ++k) {
                b.circle(chance.between(-9, 9), chance.between(-4, 4), chance.between(1.2, 2.4));
                b.fill(petal);
            }
        });
    wheel.ground(298, 6, 2, rgb(0x7ab562), rgb(0x2a5f4c), 170);
    for (int i = 0; i < 18; ++i)
        wheel.plant(-85 + i * 10 + chance.between(-3, 3), chance.between(240, 290),
                    [&] { drawRock(b, 0, 0, chance.between(14, 34), chance, rgb(0x8fa79a)); });
    for (int i = 0; i < 16; ++i)
        wheel.tree(-85 + i * 11 + chance.between(-3, 3), chance.between(200, 270), chance.between(44, 76));
}

// A few tall peaks in mist, leaning by tilt=, for the far side of the wheel.
void paintPeaks(Brush& b, const Piece& piece) {
    Chance chance(piece.seed());
    b.at(b.w / 2, b.h / 2, piece.number("tilt", 0), 1, [&] {
        const double half = std::min(b.w, b.h) * 0.42 * piece.number("size", 1);
        // Drawn from far to near: i / 5 shifts the stone from the pale colour to the deeper one,
        // and each later peak covers those before it where they meet.
        for (int i = 0; i < 6; ++i) {
            const double x = half * (std::array{-0.55, 0.5, -0.12, 0.78, -0.82, 0.18}[i]),
                         w = half * chance.between(0.26, 0.42);
            const double top = half * -(std::array{0.62, 0.78, 1.0, 0.3, 0.25, 0.5}[i]) *
                               chance.between(0.85, 1),
                         foot = half * 0.9;
            const Colour far = rgb(0xb4d4ec), near = rgb(0x6fa6b4);
            const Colour stone = mix(far, near, i / 5.0);
            b.clear();
            cairo_move_to(b.cr, x - w * 1.5, foot);
            cairo_curve_to(b.cr, x - w * 0.95, foot - half * 0.5, x - w * 0.8, top + half * 0.1, x - w * 0.15,
                           top);
            cairo_curve_to(b.cr, x + w * 0.4, top - half * 0.02, x + w * 0.75, top + half * 0.3, x + w * 0.85,
                           top + half * 0.6);
            cairo_curve_to(b.cr, x + w, foot - half * 0.3, x + w * 1.2, foot - half * 0.1, x + w * 1.5, foot);
            cairo_close_path(b.cr);
            // Solid at the summit and gone at the foot, so the peaks rise out of mist and show no
            // lower edge.
            cairo_pattern_t* p = cairo_pattern_create_linear(0, top, 0, foot);
            const Colour tip = darker(stone, 0.12);
            cairo_pattern_add_color_stop_rgba(p, 0, tip.r, tip.g, tip.b, 1);
            cairo_pattern_add_color_stop_rgba(p, 0.5, stone.r, stone.g, stone.b, 0.95);
            cairo_pattern_add_color_stop_rgba(p, 1, stone.r, stone.g, stone.b, 0);
            cairo_set_source(b.cr, p);
            cairo_pattern_destroy(p);
            cairo_fill_preserve(b.cr);
            b.inside([&] {
                for (int fold = 0; fold < 16; ++fold) {
                    // Each fold runs down and away from the peak's middle line: one that starts at
                    // x + 0.5w ends at x + 0.7w. Those on the left are light and those on the
                    // right dark, as if lit from the left.
                    const double fx = x + w * chance.between(-0.9, 0.8),
                                 fy = top + half * chance.between(0, 0.5);
                    cairo_move_to(b.cr, fx, fy);
                    cairo_line_to(b.cr, fx + (fx - x) * 0.4, fy + half * chance.between(0.15, 0.5));
                    b.line((fx < x ? rgb(0xffffff) : rgb(0x1f4a68)).alpha(0.13),
                           w * chance.between(0.04, 0.16));
                    b.clear();
                }
            });
            b.clear();
        }
    });
}

// A cloud in the middle of its picture, with length= and thick=; far ones are hazy.
void paintCloud(Brush& b, const Piece& piece) {
    Chance chance(piece.seed());
    const bool far = piece.is("far");
    const double w = piece.number("length", b.w * 0.88), h = piece.number("thick", b.h * 0.42);
    // The softness follows the thickness, 5% of it for far clouds and 2% for near ones, so a cloud
    // keeps its look at other sizes.
    b.soft(far ? h * 0.05 : h * 0.02, [&] {
        drawCloud(b, b.w / 2, b.h / 2, w, h, chance, rgb(0xffffff, far ? 0.75 : 0.95),
                  far ? rgb(0xc3dcf8, 0.7) : rgb(0xb9d0ee, 0.95));
    });
}

// A crane on its way to the right; wing= says how high it holds its wings, from -1 to 1.
void paintCrane(Brush& b, const Piece& piece) {
    const double lift = piece.number("wing", 1);
    // From here on a unit is a hundredth of the picture's width, and the origin lies a little
    // below the middle.
    b.at(b.w * 0.5, b.h * 0.55, 0, b.w / 100, [&] {
        auto wing = [&](double x, double reach, Colour feathers) {
            // Negative y is up, so wing=1 lifts the tip by the full reach and -1 drops it as far.
            // At 0 the depth in curve() still gives the wing some body.
            const double tip = -lift * reach;
            auto curve = [&](double from, double depth) {
                cairo_move_to(b.cr, x + from, 0);
                cairo_curve_to(b.cr, x + from + 2, tip * 0.5, x - 8, tip * 0.9, x - 20, tip);
                cairo_curve_to(b.cr, x - 18, tip * 0.7 + depth * 0.6, x - 14, tip * 0.25 + depth, x - 12,
                               depth * 0.3);
                cairo_close_path(b.cr);
            };
            b.clear();
            curve(9, 7);
            b.fillDown(feathers, lighter(feathers, 0.4));
            b.clear();
            // the dark quills at the tip
            cairo_move_to(b.cr, x - 20, tip);
            cairo_curve_to(b.cr, x - 15, tip * 0.86, x - 11, tip * 0.74, x - 8, tip * 0.6);
            cairo_curve_to(b.cr, x - 13, tip * 0.6 + 2, x - 16, tip * 0.72 + 2, x - 20, tip);
            b.fill(rgb(0x2c3a48));
            b.clear();
        };
        // The far wing comes first, then the body, then the near wing, so that each covers the
        // root of the one before. The far one is shorter, greyer and set forward by 5.
        wing(5, 40, rgb(0xc4d4e2));
        b.path("M-46,5 C-34,2 -26,0 -18,-1 C-8,-6 8,-6 18,-3 C28,-1 36,-6 46,-5 L46,-3 C37,-2 28,4 18,4 C6,8 "
               "-10,6 -18,2 "
               "C-28,4 -36,6 -46,7 Z");
        b.fillDown(rgb(0xffffff), rgb(0xd2dfea));
        b.path("M40,-5.6 C43,-7 46,-6 47,-4.6 L54,-3.4 L46,-3 Z");
        b.fill(rgb(0x394450));
        b.path("M41,-6 C43,-7.6 46,-6.8 46.6,-5 Z");
        b.fill(rgb(0xd8402e));
        b.clear();
        wing(0, 48, rgb(0xffffff));
    });
}
