// Trees, rocks, clouds, birds, boats and the lonely wanderer.
#include <algorithm>
#include <cmath>

#include "scenery.h"

namespace {

constexpr Colour SNOW = rgb(0xf8fbfd);

// A flat-footed cushion of needles.
void cushion(Brush& b, double x, double y, double half, double height, Chance& chance, Colour needles) {
    // Runs over five lobes from left to right and back along the foot. The path is cleared first
    // because drawPine still has the line of its branch in it.
    b.clear();
    cairo_move_to(b.cr, x - half, y);
    const int lobes = 5;
    for (int i = 0; i < lobes; ++i) {
        const double to = x - half + 2 * half * (i + 1) / lobes, middle = (i + 0.5) / lobes * 2 - 1;
        // The middle lobe aims at 1.5 times the height, the outermost ones, where middle is -0.8
        // or 0.8, at 0.86. The dents between lobes lie at half the height, and the last lobe comes
        // down to the foot.
        const double top = y - height * (1.5 - middle * middle) * chance.between(0.85, 1.1);
        cairo_curve_to(b.cr, to - 2 * half / lobes, top, to, top, to, i + 1 < lobes ? y - height * 0.5 : y);
    }
    cairo_curve_to(b.cr, x + half * 0.5, y + height * 0.22, x - half * 0.5, y + height * 0.22, x - half, y);
    b.fillDown(lighter(needles, 0.24), darker(needles, 0.5));
    b.inside([&] {
        for (int i = 0; i < 16; ++i) {
            const double nx = x + half * chance.between(-0.9, 0.9), ny = y - height * chance.between(0, 0.8);
            cairo_move_to(b.cr, nx, ny);
            // A needle leans away from the middle, the more the further out it stands.
            cairo_line_to(b.cr, nx + (nx - x) * 0.12, ny - height * 0.4);
        }
        b.line(lighter(needles, 0.4).alpha(0.35), std::max(0.6, height * 0.05));
        b.clear();
    });
    b.clear();
}

} // namespace

// The foot of the trunk stands at (x, y) and `size` is about the whole height. Eight cushions
// follow from the lowest to the top, so a higher one covers what it overlaps. Snow takes nothing
// from `chance`: with the same seed the snowy pine has the same shape as the green one, and so has
// whatever is drawn after it.
void drawPine(Brush& b, double x, double y, double size, Chance& chance, Colour needles, bool snowy) {
    const double lean = chance.between(-0.28, 0.28) * size;
    const Colour bark = mix(rgb(0x4a3424), needles, 0.35);
    b.clear();
    cairo_move_to(b.cr, x - size * 0.035, y);
    // Up the left side to the tip and down the right one. The trunk is 0.08 of the size wide at
    // its foot and runs out to a point at the top.
    cairo_curve_to(b.cr, x - lean * 0.5, y - size * 0.35, x + lean * 1.3, y - size * 0.55, x + lean,
                   y - size * 0.94);
    cairo_curve_to(b.cr, x + lean * 1.3 + size * 0.03, y - size * 0.55, x - lean * 0.4 + size * 0.04,
                   y - size * 0.3, x + size * 0.045, y);
    b.fillDown(bark, darker(bark, 0.4));
    b.clear();
    for (int i = 0; i < 8; ++i) {
        // Heights go from 0.36 to 0.955 of the size, even cushions to the left and odd ones to the
        // right. The bend grows with the square of the height, so the cushions roughly follow the
        // curved trunk.
        const double up = 0.36 + i * 0.085, side = i % 2 ? 1 : -1, bend = lean * up * up;
        const double reach = size * (0.25 - i * 0.022) * chance.between(0.8, 1.2);
        // A cushion's middle is 0.75 of its reach away from the trunk, so that its inner end still
        // covers the wood. The last one sits right on the tip.
        const double cx = x + bend + side * reach * (i == 7 ? 0 : 0.75), cy = y - size * up;
        cairo_move_to(b.cr, x + bend, cy + size * 0.05);
        cairo_line_to(b.cr, cx, cy);
        b.line(bark, size * 0.016);
        cushion(b, cx, cy, reach, size * 0.058, chance, needles);
        if (!snowy) continue;
        b.oval(cx, cy - size * 0.05, reach * 0.86, size * 0.028);
        b.fillDown(SNOW, mix(SNOW, needles, 0.15));
        b.clear();
    }
}

namespace {

// The petals' middles are about 0.59 of the size apart and their radius is 0.44, so neighbours
// overlap and leave no gaps. The whole flower has one tone and reaches 0.94 of the size from its
// middle; its heart comes last, over the petals' inner ends.
void petals(Brush& b, double x, double y, double size, Chance& chance, Colour blossom) {
    const double turn = chance.between(0, 6.28);
    const Colour tone = mix(blossom, rgb(0xffffff), chance.next() * 0.5);
    for (int i = 0; i < 5; ++i) {
        const double at = turn + i * 2 * M_PI / 5;
        b.circle(x + std::cos(at) * size * 0.5, y + std::sin(at) * size * 0.5, size * 0.44);
        b.fill(tone);
    }
    b.circle(x, y, size * 0.2);
    b.fill(rgb(0xd8496a));
    b.clear();
}

// Draws a twig, then thinner ones that grow out of it, until `depth` is used up. From depth 3
// there are 1 + 3 + 6 + 12 = 22 twigs; the 18 of depth 1 and 0 bear four flowers each, 72 in all.
// One `chance` runs through the whole recursion, so another draw anywhere changes everything that
// is drawn after it.
void twig(Brush& b, double x, double y, double angle, double length, int depth, Chance& chance,
          Colour blossom, double bloom) {
    const double bend = chance.between(-0.16, 0.16) * length, thick = 0.9 + depth * depth * length * 0.003;
    // Bent like a bow, then a little the other way.
    const auto on = [&](double at) -> std::pair<double, double> {
        // The distance from the straight line, measured across the twig. Both sines are zero at 0
        // and 1, so the twig begins and ends on that line however much it bends.
        const double aside = bend * (0.55 * std::sin(at * M_PI) + 0.22 * std::sin(at * 2 * M_PI));
        return {x + std::cos(angle) * length * at - aside * std::sin(angle),
                y + std::sin(angle) * length * at + aside * std::cos(angle)};
    };
    constexpr int PIECES = 18;
    // A stroke has one width, so the twig is cut into short pieces that get thinner, down to about
    // 0.29 of the first width but not below 0.8.
    for (int i = 0; i < PIECES; ++i) {
        const auto [fromX, fromY] = on(static_cast<double>(i) / PIECES);
        const auto [toX, toY] = on((i + 1.0) / PIECES);
        cairo_move_to(b.cr, fromX, fromY);
        cairo_line_to(b.cr, toX, toY);
        b.line(rgb(0x38241c), std::max(0.8, thick * (1 - 0.75 * i / PIECES)));
        b.clear();
    }
    if (depth > 0)
        for (int i = 0; i < (depth > 2 ? 3 : 2); ++i) {
            // Side twigs begin at 0.45, 0.72 and 0.99 of the length. They take their start from
            // the bent line, else they would hang in the air beside it.
            const auto [startX, startY] = on(0.45 + 0.27 * i);
            twig(b, startX, startY, angle + chance.between(-0.85, 0.85), length * chance.between(0.45, 0.72),
                 depth - 1, chance, blossom, bloom);
        }
    if (depth < 2)
        for (int i = 0; i < 4; ++i) {
            // Flowers come after the side twigs, so they lie over that wood and not under it.
            const auto [atX, atY] = on(chance.next());
            petals(b, atX + chance.between(-0.5, 0.5) * bloom, atY + chance.between(-0.5, 0.5) * bloom,
                   bloom * chance.between(0.5, 1), chance, blossom);
        }
}

} // namespace

void drawBranch(Brush& b, double x, double y, double size, Chance& chance, Colour blossom) {
    // A branch that starts in the right half of the picture grows to the left, any other to the
    // right. Both angles are about 22 degrees off the level and, as y grows downwards, both let
    // the branch sink a little.
    const double angle = x > b.w / 2 ? M_PI * 0.88 : M_PI * 0.12;
    twig(b, x, y, angle, size * 0.55, 3, chance, blossom, size * 0.021);
}

// Trunk and boughs first, then 70 discs for the crown, then the snow. The snow takes its places
// from `chance` after all the rest: the tree stays the same with it, but what is drawn later with
// the same `chance` doesn't.
void drawBlossomTree(Brush& b, double x, double y, double size, Chance& chance, Colour blossom, bool snowy) {
    b.clear();
    cairo_move_to(b.cr, x, y);
    cairo_curve_to(b.cr, x - size * 0.06, y - size * 0.2, x + size * 0.08, y - size * 0.3, x,
                   y - size * 0.55);
    // Both boughs start on the trunk and end at 0.56 and 0.58 of the size, well within the crown
    // that is drawn over them.
    cairo_move_to(b.cr, x + size * 0.01, y - size * 0.3);
    cairo_line_to(b.cr, x + size * 0.2, y - size * 0.56);
    cairo_move_to(b.cr, x, y - size * 0.34);
    cairo_line_to(b.cr, x - size * 0.2, y - size * 0.58);
    b.line(rgb(0x4a2f24), size * 0.05);
    b.clear();
    for (int i = 0; i < 70; ++i) {
        // The root spreads the discs evenly over the crown's area; without it they would crowd in
        // its middle.
        const double at = chance.next() * 2 * M_PI, far = std::sqrt(chance.next()) * size * 0.36;
        const double px = x + std::cos(at) * far * 1.15, py = y - size * 0.66 + std::sin(at) * far * 0.78;
        // Grows with the height: about -0.2 for the lowest discs and 0.73 for the highest. With
        // the random part added it can leave the range from 0 to 1, so it is clamped below.
        const double light = (y - size * 0.5 - py) / (size * 0.6);
        b.circle(px, py, size * chance.between(0.035, 0.085));
        b.fill(mix(darker(blossom, 0.3), lighter(blossom, 0.5),
                   std::clamp(light + chance.between(-0.2, 0.2), 0.0, 1.0)));
    }
    // It lies in patches, most of it on top.
    for (int i = 0; snowy && i < 26; ++i) {
        // The product of two chances is 0.25 on average, so most patches stay near the upper edge.
        // The same number pushes a patch down and gives it more of the bluish tone.
        const double along = chance.between(-1, 1), lower = chance.next() * chance.next();
        b.oval(x + along * size * 0.36,
               y - size * (0.66 + 0.27 * std::sqrt(1 - along * along * 0.8)) + lower * size * 0.4,
               size * chance.between(0.05, 0.1), size * chance.between(0.025, 0.045));
        b.fill(mix(SNOW, rgb(0xb9cede), lower));
    }
    b.clear();
}

// Nine straight joints make the stalk, then 34 leaves hang on its upper part. Stalk and leaves use
// the same lean times the square of the height; change one and the leaves come off the stalk.
void drawBamboo(Brush& b, double x, double y, double size, Chance& chance, Colour leaves) {
    const double lean = chance.between(-0.1, 0.1) * size;
    for (int joint = 0; joint < 9; ++joint) {
        // A joint fills 0.94 of its ninth; the gap that is left shows as a knot.
        const double from = joint / 9.0, to = (joint + 0.94) / 9.0;
        cairo_move_to(b.cr, x + lean * from * from, y - size * from);
        cairo_line_to(b.cr, x + lean * to * to, y - size * to);
        b.line(mix(leaves, rgb(0xc9d88a), 0.25), size * 0.016);
        b.clear();
    }
    for (int i = 0; i < 34; ++i) {
        const double up = chance.between(0.42, 1.04), side = chance.next() < 0.5 ? -1 : 1;
        const double length = size * chance.between(0.07, 0.13);
        // The angles on the left, 110 to 165, are those on the right mirrored: 180 less 70 and 180
        // less 15.
        b.at(x + lean * up * up + side * size * chance.between(0, 0.1), y - size * up,
             side > 0 ? chance.between(15, 70) : chance.between(110, 165), 1, [&] {
                 // Two arcs from the stem to the tip and back. A curve gets half as far as its
                 // control point, so the leaf is 0.12 of its length wide.
                 b.path("M0,0 Q" + std::to_string(length * 0.4) + "," + std::to_string(-length * 0.12) + " " +
                        std::to_string(length) + ",0 Q" + std::to_string(length * 0.4) + "," +
                        std::to_string(length * 0.12) + " 0,0 Z");
                 b.fill(mix(darker(leaves, 0.35), lighter(leaves, 0.3), chance.next()));
             });
    }
}

void drawRock(Brush& b, double x, double y, double size, Chance& chance, Colour stone) {
    // Half the width at the foot. The outline has two peaks of chance height, the left one at 0.75
    // to 1 of the size and the right one at 0.7 to 0.9.
    const double w = size * chance.between(0.7, 1.1);
    b.clear();
    cairo_move_to(b.cr, x - w, y);
    cairo_line_to(b.cr, x - w * 0.8, y - size * 0.5);
    cairo_line_to(b.cr, x - w * 0.3, y - size * chance.between(0.75, 1));
    cairo_line_to(b.cr, x + w * 0.25, y - size * chance.between(0.7, 0.9));
    cairo_line_to(b.cr, x + w * 0.75, y - size * 0.4);
    cairo_line_to(b.cr, x + w, y);
    cairo_close_path(b.cr);
    b.fillDown(lighter(stone, 0.25), darker(stone, 0.45));
    // The side away from the light. The shade is larger than the rock and is cut off at its
    // outline, which must therefore still be the current path here.
    b.inside([&] {
        cairo_move_to(b.cr, x + w * 0.25, y - size);
        cairo_line_to(b.cr, x + w * 0.05, y);
        cairo_line_to(b.cr, x + w * 1.2, y);
        cairo_line_to(b.cr, x + w, y - size);
        cairo_close_path(b.cr);
        b.fill(rgb(0x0a1216, 0.25));
    });
    b.clear();
}

void drawBoat(Brush& b, double x, double y, double size, Colour ink) {
    // All numbers are in units of size / 70. The hull runs from -90 to 92, so the boat is about
    // 2.6 times `size` wide. The shadow comes first and the pale ripples after the hull.
    b.at(x, y, 0, size / 70, [&] {
        b.oval(0, 2, 100, 9);
        b.fill(rgb(0, 0.25));
        b.path("M-90,-16 C-50,6 50,6 92,-22 C70,14 -60,16 -90,-16 Z");
        b.fillDown(lighter(ink, 0.12), ink);
        b.path("M-36,-4 C-34,-40 24,-42 30,-6 Z");
        b.fillDown(lighter(ink, 0.2), ink);
        b.path("M54,-12 C52,-34 54,-44 60,-46 C68,-44 68,-30 66,-14 Z M48,-44 L60,-56 L74,-44 Z");
        b.fill(ink);
        b.path("M70,-40 L34,20");
        b.line(ink, 2);
        b.path("M-80,14 L70,14 M-50,22 L40,22");
        b.line(rgb(0xffffff, 0.18), 2);
        drawLantern(b, -64, -26, 15);
    });
}

// `x` is the place of the leftmost bird, not the middle of the flock: the seven are 2.2 sizes
// apart and reach about 13 sizes to the right.
void drawBirds(Brush& b, double x, double y, double size, Chance& chance, Colour ink) {
    for (int i = 0; i < 7; ++i) {
        const double wing = size * chance.between(0.6, 1),
                     bx = x + i * size * 2.2 + chance.between(-1, 1) * size;
        // The two minus signs cancel out, so birds further from 2.5 fly lower: numbers 2 and 3 are
        // 0.45 of the size below `y`, number 6 is 3.15. The random part of up to one size keeps
        // the wedge loose.
        const double by = y - std::abs(i - 2.5) * -size * 0.9 + chance.between(-1, 1) * size;
        b.clear();
        cairo_move_to(b.cr, bx - wing, by - wing * 0.35);
        cairo_curve_to(b.cr, bx - wing * 0.5, by - wing * 0.6, bx - wing * 0.2, by - wing * 0.2, bx, by);
        cairo_curve_to(b.cr, bx + wing * 0.2, by - wing * 0.3, bx + wing * 0.6, by - wing * 0.7, bx + wing,
                       by - wing * 0.5);
        b.line(ink, wing * 0.16);
        b.clear();
    }
}

void drawWanderer(Brush& b, double x, double y, double size, Colour ink, Colour light) {
    // The feet stand at (x, y) and the tip of the hat is at -100, so `size` is his height.
    b.at(x, y, 0, size / 100, [&] {
        const char* const parts[] = {
            // ribbons and hair in the wind, sword, sleeves, robe, hat
            "M-5,-60 C-20,-54 -36,-60 -54,-52 C-42,-51 -30,-47 -18,-50 Z M-5,-57 C-18,-46 -30,-46 -42,-36 "
            "C-30,-39 -20,-41 -8,-50 Z",
            "M-2,-89 C-12,-92 -20,-86 -32,-88 C-25,-83 -14,-80 -5,-81 Z",
            "M13,-55 L15,-57 L47,-12 L44,-13 Z M13,-50 L21,-57 L22,-55 L15,-48 Z M8,-62 L10,-64 L16,-55 "
            "L14,-53 Z",
            "M-9,-77 C-20,-68 -25,-57 -38,-52 C-32,-49 -27,-49 -24,-44 C-17,-50 -10,-57 -6,-65 Z",
            "M9,-77 C16,-70 19,-62 18,-53 L12,-51 C10,-57 8,-62 6,-67 Z",
            "M-3,-83 C-6,-80 -11,-79 -11,-73 C-11,-66 -7,-62 -6,-57 C-9,-40 -17,-22 -30,-8 C-23,-10 -19,-4 "
            "-13,-5 C-9,-1 2,0 9,0 "
            "C11,-20 9,-42 6,-57 C8,-63 12,-66 11,-73 C11,-79 6,-80 3,-83 Z",
            "M-4,-91 C-5,-82 5,-82 4,-91 Z",
            "M-17,-88 C-8,-91 -4,-98 0,-100 C4,-98 8,-91 17,-88 C8,-85 -8,-85 -17,-88 Z"};
        for (const char* part : parts) {
            // The light line comes before the ink, which covers its inner half. A thin rim stays
            // around the part and sets it off from the parts behind it.
            b.path(part);
            b.line(light.alpha(0.28), 1.3);
            b.fill(ink);
        }
        b.path("M-7,-58 C-3,-56 3,-56 7,-58 M-2,-54 C-4,-36 -8,-18 -14,-6 M3,-54 C4,-36 4,-18 2,-2 M-12,-88 "
               "C-4,-86 4,-86 12,-88");
        b.line(lighter(ink, 0.2), 0.8);
    });
}

void drawCloud(Brush& b, double x, double y, double width, double height, Chance& chance, Colour lit,
               Colour shade) {
    // Heaps on a level foot, the highest in the middle; the upper ones catch the light.
    const int puffs = std::max(5, static_cast<int>(width / height * 3.2));
    // With a width of four times the height there are 12 puffs in a layer and 36 in all. Later
    // layers lie over the earlier ones and are higher and lighter.
    for (int layer = 0; layer < 3; ++layer)
        for (int i = 0; i < puffs; ++i) {
            const double at = (i + chance.between(0.25, 0.75)) / puffs * 2 - 1,
                         dome = std::sqrt(std::max(0.0, 1 - at * at));
            // The radius goes from 0.12 of the height at the ends to 0.32 in the middle, before
            // chance changes it. It is taken off the half width below, so that no puff sticks out
            // at the sides.
            const double r = height * (0.12 + 0.2 * dome) * chance.between(0.75, 1.25);
            const double px = x + at * (width / 2 - r),
                         py = y + height * (0.46 - layer * 0.2 * dome) - r * (1 + 0.1 * layer);
            b.circle(px, py, r);
            b.fillRound(px - r * 0.2, py - r * 0.5, r * 1.55, mix(shade, lit, 0.45 + layer * 0.28),
                        mix(shade, lit, layer * 0.22).alpha(lit.a * 0.9));
        }
    b.clear();
}
