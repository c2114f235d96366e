/*
 * Draws the sights that a picture's looks call for, such as walls, gates, bridges, stalls and
 * trees, and lays them out on the ground below the horizon. A table ties each look name to a
 * drawing function and to the places where it stands. drawLandmarks gathers the places of a piece,
 * sorts them from far to near and hands them one by one to drawLandmark, which paints each into a
 * group of its own and tints it with haze. The drawing functions take a foot point and a size, and
 * share one Chance, so the numbers one of them takes change what the next ones get.
 */
#include "landmarks.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "beasts.h"
#include "pen.h"
#include "scenery.h"

namespace {

// These three are named because the walls, beams and sand need them as plain colours for shading,
// while sketches ask for the same colours by name through paints().
constexpr Colour GREY_STONE = rgb(0xa8a294), TIMBER = rgb(0x8a5c38), SAND = rgb(0xd8b47a);

// The colour names that sketches here add to the common ones. Names such as gold, jade, white and
// paper also occur in the sketches but are not in this table, so it is not the full list of what a
// drawing may use.
const Palette& paints() {
    // A local static is built at the first call and then kept, so the reference stays good for the
    // whole run and does not depend on the order in which globals are set up.
    static const Palette PAINTS = {
        {"blade", rgb(0xaab8c0)}, {"rust", rgb(0x9a6a48)},   {"stone", GREY_STONE},
        {"timber", TIMBER},       {"bamboo", rgb(0x9fae5a)}, {"thatch", rgb(0xcaa765)},
        {"sand", SAND},           {"dark", rgb(0x2a2428)},   {"camel", rgb(0xa87444)},
        {"cloth", rgb(0xc8503a)}, {"ice", rgb(0xbfe2f0)},    {"glow", rgb(0xffb040)},
        {"brick", rgb(0xa2634a)}, {"leafy", rgb(0x5c9a4a)},  {"bronze", rgb(0x8f7a4a)}};
    return PAINTS;
}

// A drawing in a box of a hundred units whose lower edge's middle stands on (x, y).
void standing(Brush& b, double x, double y, double size, const std::string& parts) {
    // The box's corner goes to (x - size / 2, y - size) and one unit becomes size / 100. With x =
    // 300, y = 500 and size = 200 the corner is (200, 300), the scale is 2, and unit point (50,
    // 100) lands on (300, 500). Parts may go beyond 0 to 100 and then stick out of the box. The 50
    // is the middle of the box; sketches that are drawn around x = 0 call sketch directly and
    // leave it out.
    b.at(x - size / 2, y - size, 0, size / 100, [&] { sketch(b, parts, paints(), 50); });
}
// The colour fades to itself at alpha 0 and not to another colour, so the rim melts into whatever
// has been painted before. It therefore has to come after the things it should light and before
// those that should stay crisp in front of it.
void glow(Brush& b, double x, double y, double radius, Colour colour) {
    b.circle(x, y, radius);
    b.fillRound(x, y, radius, colour, colour.alpha(0));
    b.clear();
}

// A rock face with folds that catch the light.
void crag(Brush& b, double x, double y, double wide, double high, Chance& chance, Colour stone) {
    constexpr int POINTS = 15;
    b.clear();
    cairo_move_to(b.cr, x - wide / 2, y);
    for (int i = 0; i <= POINTS; ++i) {
        // at runs from -1 to 1 across the rock, and dome is 0 at both ends and nearly 1 in the
        // middle, with steep sides and a broad top. At i = 12, at is 0.6 and dome about 0.81, so
        // that point rises to between 0.69 and 0.81 of high.
        const double at = 2.0 * i / POINTS - 1, dome = std::pow(1 - std::pow(std::abs(at), 2.6), 0.7);
        // The reach of 0.48 and the shake of 0.02 add up to 0.5, which keeps the ragged edge
        // within the corners at wide / 2 on either side.
        cairo_line_to(b.cr, x + wide * 0.48 * at + wide * chance.between(-0.02, 0.02),
                      y - high * dome * chance.between(0.86, 1));
    }
    cairo_line_to(b.cr, x + wide / 2, y);
    cairo_close_path(b.cr);
    b.line(darker(stone, 0.6), high * 0.008);
    b.fillDown(lighter(stone, 0.22), darker(stone, 0.35));
    // The folds and the shadow are placed without regard to the uneven outline and would spill
    // over it, so they are drawn inside it. The outline must still be the current path here; a
    // clear before this call would lose it.
    b.inside([&] {
        for (int i = 0; i < 46; ++i) {
            double at = x + chance.between(-0.5, 0.5) * wide, down = y - high * chance.between(0.1, 1);
            // The lean grows with the distance from the middle, so folds spread outwards like a
            // skirt. A fold at 0.4 of wide to the right has a lean of 0.2, and its lower corner
            // moves a further 0.06 of high to the right.
            const double lean = (at - x) / wide * 0.5, broad = wide * chance.between(0.015, 0.05);
            b.path("M" + spot(at, down) + "L" + spot(at + broad, down + high * 0.05) + "L" +
                   spot(at + broad * 0.7 + lean * high * 0.3, down + high * 0.34) + "L" +
                   spot(at + lean * high * 0.26, down + high * 0.26) + "Z");
            // One fold in three catches the light: of the 46, those at 0, 3, 6 and so on up to 45
            // are bright, which makes 16, and the other 30 are dark.
            b.fill(i % 3 ? darker(stone, 0.55).alpha(0.3) : lighter(stone, 0.5).alpha(0.35));
        }
        // Shadow on the right side only, so that the light seems to come from the left. The box
        // reaches past the rock's edge, which does no harm while drawing is held inside the
        // outline.
        b.box(x + wide * 0.16, y - high, wide * 0.4, high);
        b.fillRound(x + wide * 0.5, y - high * 0.3, wide * 0.5, darker(stone, 0.7).alpha(0.5),
                    darker(stone, 0.7).alpha(0));
        b.clear();
    });
    b.clear();
}

// --- 断剑谷

// What is left of a sword in the ground, and now and then the half with the hilt beside it.
void brokenSword(Brush& b, double x, double y, double s, Chance& chance) {
    // The blade's lean is kept because the half with the hilt, if there is one, is turned on from
    // it: that piece lies 42 to 56 degrees further round.
    const double lean = chance.between(-16, 16);
    b.at(x, y, lean, s / 100, [&] {
        sketch(b,
               "blade: M-9,4 L-10,-62 L-5,-72 L-2,-60 L3,-78 L6,-66 L10,-70 L9,4 Z | >blade-3!: M0,4 L0,-80 "
               "L12,-80 L12,4 Z | >rust!: M-12,4 L-12,-14 L-4,-20 L2,-10 L12,-18 L12,4 Z | >blade+5/1.4: "
               "M-6,0 L-7,-60",
               paints());
    });
    // The test takes a number from chance whether or not it succeeds, and the hilt takes one more.
    // Adding or removing a draw here shifts the look of everything drawn later in the same
    // picture.
    if (chance.next() < 0.6)
        b.at(x + s * 0.3, y, lean + 42 + chance.between(0, 14), s / 100, [&] {
            sketch(b,
                   "blade: M-8,6 L-8,-34 L8,-34 L8,2 L2,8 L0,0 L-4,10 Z | >blade-3!: M0,10 L0,-36 L10,-36 "
                   "L10,10 Z | rust: M-20,-34 L20,-34 L17,-42 L-17,-42 Z | timber: M-4,-42 L4,-42 L4,-66 "
                   "L-4,-66 Z | rust: " +
                       disc(0, -70, 5),
                   paints());
        });
    // The little mound of earth comes last because it must cover the place where the blade, whose
    // sketch goes 4 units below the ground line, enters the soil.
    b.path("M" + spot(x - s * 0.2, y + s * 0.03) + "Q" + spot(x, y - s * 0.08) +
           spot(x + s * 0.2, y + s * 0.03) + "Z");
    b.fill(rgb(0x5c4a3a, 0.75));
    b.clear();
}

// --- 天机城

void wheelTower(Brush& b, double x, double y, double s, Chance& chance) {
    // Half the width of the wall at its top; the foot is a quarter wider. Beams, window and wheels
    // are measured from it, so the tower keeps its proportions when this changes.
    const double half = s * 0.15;
    b.path("M" + spot(x - half * 1.25, y) + "L" + spot(x - half, y - s * 0.72) + "L" +
           spot(x + half, y - s * 0.72) + "L" + spot(x + half * 1.25, y) + "Z");
    b.fillDown(rgb(0xc9b695), rgb(0x82705a));
    b.inside([&] {
        for (int row = 0; row < 14; ++row)
            for (int i = -4; i < 5; ++i) {
                // Odd rows move by half a brick to make a bond. Fourteen rows of 0.055 reach 0.77
                // of s, a little over the wall's 0.72, and the columns run past both sides, so no
                // bare patch is left once the bricks are held inside the wall.
                b.box(x + (i + row % 2 * 0.5) * half * 0.55, y - s * 0.055 * (row + 1), half * 0.53,
                      s * 0.05);
                b.line(rgb(0x4a3c30, 0.5), s * 0.004);
            }
        b.clear();
    });
    b.clear();
    // beams that carry the wheels, and a lit window between them
    b.box(x - half * 2.1, y - s * 0.34, half * 4.2, s * 0.03);
    b.fillDown(lighter(TIMBER, 0.2), darker(TIMBER, 0.3));
    b.box(x - half * 0.3, y - s * 0.66, half * 0.6, s * 0.1, half * 0.3);
    b.fill(rgb(0xffd070));
    b.line(darker(TIMBER, 0.5), s * 0.008);
    b.clear();
    // The wheels go over the beams that carry them. The middle one reaches up to 0.57 of s and so
    // ends about where the lit window begins; a larger radius would hide the window.
    drawCog(b, x, y - s * 0.42, s * 0.15, 14, rgb(0xc08f45));
    drawCog(b, x + half * 1.7, y - s * 0.26, s * 0.09, 10, rgb(0x8f9aa0));
    drawCog(b, x - half * 1.75, y - s * 0.24, s * 0.075, 9, rgb(0xa0673c));
    // The pavilion stands at 0.7 of s while the wall ends at 0.72, so its foot overlaps the wall's
    // upper edge and no gap shows between them.
    drawPavilion(b, x, y - s * 0.7, s * 0.27, chance.next() < 0.5 ? TEAL_TILES : INK_TILES);
}

// --- Walls and gates

void cityWall(Brush& b, double x, double y, double s, Colour stone, bool isRuined, Chance& chance) {
    // The wall is 3.8 times s wide and 0.5 of s high, and castle, iceCastle and ruin set their
    // halls, towers and icicles by these figures. Change them together.
    const double half = s * 1.9, top = s * 0.5;
    b.clear();
    cairo_move_to(b.cr, x - half * 1.03, y);
    for (int i = 0; i <= 36; ++i) {
        const double at = i / 18.0 - 1;
        // A ruined wall loses height in waves where the sine is positive, plus up to 0.05 of s at
        // random. At the left end, at = -1, the wave takes about 0.08 of s; at = -0.5 gives a
        // negative sine, so only the random part is lost there. An intact wall takes no number
        // from chance at all.
        const double fallen =
            isRuined ? s * 0.3 * std::max(0.0, std::sin(at * 7 + 1)) + s * 0.05 * chance.next() : 0;
        // Even steps stand 0.07 of s higher and make the battlements. Each step is drawn 0.055 of
        // half wide while the steps lie 1/18, about 0.0556, apart, so the sides between high and
        // low come out almost upright.
        const double high = top + (i % 2 ? 0 : s * 0.07) - fallen;
        cairo_line_to(b.cr, x + half * at, y - high);
        cairo_line_to(b.cr, x + half * (at + 0.055), y - high);
    }
    cairo_line_to(b.cr, x + half * 1.03, y);
    cairo_close_path(b.cr);
    b.fillDown(lighter(stone, 0.25), darker(stone, 0.3));
    b.inside([&] {
        for (int row = 0; row < 9; ++row)
            for (int i = -22; i < 22; ++i) {
                b.box(x + (i + row % 2 * 0.5) * s * 0.1, y - s * 0.066 * (row + 1), s * 0.096, s * 0.06);
                b.line(darker(stone, 0.55).alpha(0.4), s * 0.005);
            }
        b.clear();
    });
    b.clear();
    // The gateway is added after the bricks and outside their clip, so it covers the courses
    // behind it. Its curve has its control points at 0.42 of s, but the crown only comes up to
    // 0.37, a quarter of 0.22 plus three quarters of 0.42.
    const std::string arch = "M" + spot(x - s * 0.15, y) + "L" + spot(x - s * 0.15, y - s * 0.22) + "C" +
                             spot(x - s * 0.15, y - s * 0.42) + spot(x + s * 0.15, y - s * 0.42) +
                             spot(x + s * 0.15, y - s * 0.22) + "L" + spot(x + s * 0.15, y) + "Z";
    b.path(arch);
    b.line(darker(stone, 0.5), s * 0.05);
    b.fillDown(rgb(0x2c221c), rgb(0x55402e));
    b.clear();
}
// The halls have their feet at 0.48 of s, just under the top of the wall at 0.5, and are painted
// after it, so they seem to grow out of the battlements and leave no strip of sky below them.
void castle(Brush& b, double x, double y, double s, Chance& chance) {
    cityWall(b, x, y, s, GREY_STONE, false, chance);
    drawHall(b, x, y - s * 0.48, s * 0.52, 2, TEAL_TILES);
    for (double side : {-1.4, 1.4}) drawHall(b, x + side * s, y - s * 0.48, s * 0.26, 1, TEAL_TILES);
}
void iceCastle(Brush& b, double x, double y, double s, Chance& chance) {
    static constexpr Tiles FROZEN = {rgb(0xe6f2f8), rgb(0xbcd6e4), rgb(0x6f94ac)};
    cityWall(b, x, y, s, rgb(0xa6c6d8), false, chance);
    drawHall(b, x, y - s * 0.48, s * 0.56, 2, FROZEN);
    for (double side : {-1.4, 1.4}) drawPagoda(b, x + side * s, y - s * 0.48, s * 0.5, 3, FROZEN);
    for (int i = 0; i < 60; ++i) {
        // The range of 1.85 keeps the icicles within the wall's half width of 1.9. The name ends
        // in an underscore because long is a keyword.
        const double at = x + chance.between(-1.85, 1.85) * s, long_ = s * chance.between(0.04, 0.14);
        // Each icicle hangs from the wall's top line at 0.5 of s and is 0.04 to 0.14 of s long.
        // They are painted last, so they also hang in front of the halls' and pagodas' feet.
        b.path("M" + spot(at - s * 0.02, y - s * 0.5) + "L" + spot(at + s * 0.02, y - s * 0.5) + "L" +
               spot(at, y - s * 0.5 + long_) + "Z");
        b.fill(rgb(0xf4fcff, 0.9));
    }
    b.clear();
}
void ruin(Brush& b, double x, double y, double s, Chance& chance) {
    cityWall(b, x, y, s, SAND, true, chance);
    for (double side : {-1.1, 0.9})
        standing(b, x + side * s, y, s * 0.9,
                 "sand-1: M34,100 L38,22 L30,14 L46,4 L54,16 L66,8 L62,100 Z | >sand-4/1.2: M36,70 L64,70 "
                 "M37,46 L63,46 | dark!: M46,40 L54,40 L54,56 L46,56 Z");
    // the sand has come up to the sills
    b.path("M" + spot(x - s * 2.2, y + s * 0.04) + "C" + spot(x - s * 1.5, y - s * 0.3) +
           spot(x - s * 0.9, y - s * 0.02) + spot(x - s * 0.3, y) + "C" + spot(x + s * 0.6, y + s * 0.02) +
           spot(x + s * 1.2, y - s * 0.26) + spot(x + s * 2.2, y + s * 0.04) + "Z");
    b.fillDown(lighter(SAND, 0.2), SAND);
    b.clear();
}
void stockade(Brush& b, double x, double y, double s, Chance& chance) {
    for (int i = -17; i < 18; ++i) {
        // The five stakes from -2 to 2 are left out for the gate. The nearest ones left have their
        // inner edges at 0.25 of s, and the gate, 72 units wide at a size of 0.7 of s, reaches
        // 0.252 to each side and closes the gap.
        if (std::abs(i) < 3) continue;
        const double at = x + i * s * 0.1, high = s * chance.between(0.5, 0.6);
        b.path("M" + spot(at - s * 0.05, y) + "L" + spot(at - s * 0.05, y - high) + "L" +
               spot(at, y - high - s * 0.09) + "L" + spot(at + s * 0.05, y - high) + "L" +
               spot(at + s * 0.05, y) + "Z");
        b.line(rgb(0x2c1c12), s * 0.012);
        b.fillDown(lighter(TIMBER, 0.16), darker(TIMBER, 0.3));
    }
    // The watchtowers are painted after the stakes and hide some of them, and each gets its banner
    // at once, so the banner lies over its own tower.
    for (double side : {-0.62, 0.62}) {
        standing(b, x + side * s, y, s * 1.1,
                 "timber-2: M32,100 L38,44 L44,44 L40,100 Z M60,100 L56,44 L62,44 L68,100 Z | timber-3/3: "
                 "M37,80 L62,58 M38,58 L64,80 | timber: M26,44 L74,44 L72,26 L28,26 Z | >timber-4/1.2: "
                 "M38,26 L38,44 M50,26 L50,44 M62,26 L62,44 | thatch: M20,14 L50,-4 L80,14 Z | timber-2/3: "
                 "M30,26 L30,14 M70,26 L70,14");
        drawBanner(b, x + side * s, y - s * 1.08, s * 0.5, rgb(0x2a2a34));
    }
    standing(b, x, y, s * 0.7,
             "timber-1: M14,100 L14,22 L86,22 L86,100 L78,100 L78,34 L22,34 L22,100 Z | timber+1: M24,100 "
             "L24,40 L48,40 L48,100 Z M52,100 L52,40 L76,40 L76,100 Z | dark/2: M24,60 L48,60 M52,60 L76,60 "
             "| white: M42,8 C42,-6 58,-6 58,8 L55,14 L55,19 L45,19 L45,14 Z | dark!: M45,6 L49,6 L48,10 "
             "L45,10 Z M55,6 L51,6 L52,10 L55,10 Z");
}

// The gate of 青石镇 with its name, between two smaller ones.
void archway(Brush& b, double x, double y, double s, Chance&) {
    // Drawings that need no random number leave the Chance parameter unnamed but keep it, because
    // the table holds one function type for all. Such a drawing does not disturb the numbers that
    // later ones receive.
    drawGate(b, x, y, s, TEAL_TILES, "青石镇");
    for (double side : {-0.62, 0.62}) drawGate(b, x + side * s, y, s * 0.66, TEAL_TILES);
}

// --- The desert

void camels(Brush& b, double x, double y, double s, Chance& chance) {
    // The animals look to the left, so number 0 leads. They stand 1.25 of s apart around x, at
    // -1.5, -0.5, 0.5 and 1.5 steps.
    for (int i = 0; i < 4; ++i) {
        standing(b, x + (i - 1.5) * s * 1.25, y + chance.between(-0.05, 0.05) * s, s,
                 "camel-2/5: M30,60 L28,98 M66,60 L68,98 | camel: M4,26 C2,18 10,14 18,18 C22,22 20,28 16,30 "
                 "C18,42 22,50 30,46 C34,32 40,30 44,44 C48,46 52,44 54,42 C58,28 66,30 68,46 C78,48 80,58 "
                 "78,66 C66,74 40,74 28,66 C16,60 10,46 9,32 Z | camel/5: M36,66 L36,98 M74,62 L77,98 | "
                 "cloth: M38,34 L62,32 L66,58 L36,60 Z | gold/2: M36,54 L66,52 | camel-3/2: M78,54 C84,60 "
                 "84,68 82,72 | dark!: " +
                     disc(10, 21, 1.4));
        // A rope joins each camel to the head of the one behind, so the last has none. For i = 0
        // it runs from -1.575 to -1.045 of s, and the next camel, with its middle at -0.625, has
        // its head about there. It is drawn before that next camel, which may cover its end.
        if (i < 3)
            stroke(b,
                   "M" + spot(x + (i - 1.5) * s * 1.25 + s * 0.3, y - s * 0.42) + "Q" +
                       spot(x + (i - 1.1) * s * 1.25, y - s * 0.4) +
                       spot(x + (i - 0.5) * s * 1.25 - s * 0.42, y - s * 0.74),
                   rgb(0x5a3c24), s * 0.012);
    }
}
// Three dunes from back to front: each later one stands 0.03 of s lower in the picture and is
// flatter, with heights of 0.34, 0.28 and 0.22 of s, so the ones behind still show above it.
void dunes(Brush& b, double x, double y, double s, Chance& chance) {
    for (int i = 0; i < 3; ++i) {
        const double at = x + chance.between(-0.5, 0.5) * s, high = s * (0.34 - i * 0.06),
                     foot = y + i * s * 0.03;
        b.path("M" + spot(at - s * 2, foot) + "C" + spot(at - s, foot - high * 0.2) +
               spot(at - s * 0.4, foot - high) + spot(at, foot - high) + "C" +
               spot(at + s * 0.3, foot - high * 0.5) + spot(at + s, foot) + spot(at + s * 1.6, foot) + "Z");
        b.fillDown(rgb(0xf2d8a0), rgb(0xd8b070));
        // The shaded side starts with the very same curve as the dune's right slope, so the shadow
        // ends exactly on the edge. Change both curves together, or a bright or dark seam appears.
        b.path("M" + spot(at, foot - high) + "C" + spot(at + s * 0.3, foot - high * 0.5) +
               spot(at + s, foot) + spot(at + s * 1.6, foot) + "L" + spot(at - s * 0.2, foot) + "C" +
               spot(at + s * 0.2, foot - high * 0.3) + spot(at - s * 0.1, foot - high * 0.7) +
               spot(at, foot - high) + "Z");
        b.fill(rgb(0x9a6a3c, 0.42));
    }
    b.clear();
}
// The sickle shape comes from two curves between the same two tips: the near bank bulges down to
// about 0.32 of s, the far bank much less. Reeds are set along the near bank afterwards.
void moonPool(Brush& b, double x, double y, double s, Chance& chance) {
    b.path("M" + spot(x - s * 1.5, y - s * 0.1) + "C" + spot(x - s * 0.9, y + s * 0.46) +
           spot(x + s * 0.9, y + s * 0.46) + spot(x + s * 1.5, y - s * 0.1) + "C" +
           spot(x + s * 0.8, y + s * 0.2) + spot(x - s * 0.8, y + s * 0.2) + spot(x - s * 1.5, y - s * 0.1) +
           "Z");
    b.line(rgb(0x5c7a4a, 0.9), s * 0.06);
    b.fillDown(rgb(0xcfeef6), rgb(0x3f8fb0));
    b.clear();
    for (int i = 0; i < 26; ++i) {
        // Feet of the reeds follow an ellipse with a half width of 1.5, hence the 2.25. In the
        // middle the foot lies at 0.33 of s, right at the near bank. The range of 1.4 keeps the
        // root's argument positive, about 0.13 at the ends; beyond 1.5 it would be negative and
        // give no number.
        const double at = chance.between(-1.4, 1.4),
                     foot = y + s * 0.28 * std::sqrt(1 - at * at / 2.25) + s * 0.05;
        stroke(b,
               "M" + spot(x + at * s, foot) + "Q" + spot(x + at * s, foot - s * 0.2) +
                   spot(x + at * s + chance.between(-0.1, 0.1) * s, foot - s * chance.between(0.2, 0.4)),
               rgb(0x5c8a4a), s * 0.02);
    }
}
void tents(Brush& b, double x, double y, double s, Chance&) {
    // The middle tent is set back by 0.1 of s. Comparing doubles with == works because side is a
    // copy of the same literal; if 0.1 changes in the list it has to change in the comparison too.
    for (double side : {-1.1, 1.15, 0.1})
        standing(b, x + side * s, y - (side == 0.1 ? s * 0.1 : 0), s * 0.9,
                 "cloth: M2,100 L50,14 L98,100 Z | >cloth-3!: M50,14 L98,100 L60,100 Z | >gold/3: M8,90 "
                 "L92,90 | dark: M38,100 L50,44 L62,100 Z | timber/3: M50,18 L46,4 M50,18 L54,4");
    // The firelight goes over the tents, which it tints, and under the fire itself.
    glow(b, x + s * 0.55, y - s * 0.05, s * 1.3, rgb(0xff9a3a, 0.6));
    standing(b, x + s * 0.55, y + s * 0.08, s * 0.5,
             "timber/9: M14,96 L86,84 M14,84 L86,96 | red: M50,8 C62,36 84,52 76,80 C70,92 30,92 24,80 "
             "C18,58 42,44 50,8 Z | gold: M50,40 C58,56 68,66 62,82 C56,90 44,90 38,82 C34,70 46,60 50,40 Z");
}

// --- Houses that are known by what they make

void lightning(Brush& b, double x, double y, double s, Chance& chance) {
    // Fork 0 is the main bolt, from the full height almost to the ground. The two side forks begin
    // lower, at 0.84 and 0.68 of s, and stop at 0.34.
    for (int fork = 0; fork < 3; ++fork) {
        double at = x + chance.between(-0.02, 0.02) * s, down = y - s * (1 - fork * 0.16);
        std::string bolt = "M" + spot(at, down);
        // Every step goes down by 0.05 to 0.1 of s, so the loop ends after a bounded number of
        // steps: the main bolt has 0.98 of s to cover and needs 10 to 20. The last step may pass
        // the limit by less than 0.1 of s.
        while (down < y - s * (fork ? 0.34 : 0.02)) {
            // The sideways step is even for the main bolt. The 0.3 pushes fork 1 mostly to the
            // right and fork 2 mostly to the left, since the random part ranges from -0.5 to 0.5.
            at += (chance.next() - 0.5 + (fork == 1 ? 0.3 : fork == 2 ? -0.3 : 0)) * s * 0.14;
            down += s * chance.between(0.05, 0.1);
            bolt += "L" + spot(at, down);
        }
        b.path(bolt);
        // One path is stroked three times, from broad and faint to thin and white. In the other
        // order the wide strokes would dull the bright core.
        b.line(rgb(0x8ab8ff, 0.22), s * 0.05);
        b.line(rgb(0xc8e0ff, 0.5), s * 0.02);
        b.line(rgb(0xffffff), s * (fork ? 0.005 : 0.009));
    }
    b.clear();
}
// An iron mast that calls the lightning, a drum below it.
void mast(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "stone: M34,100 L38,88 L62,88 L66,100 Z | blade-4: M47,88 L48.6,8 L51.4,8 L53,88 Z | gold: " +
                 disc(50, 22, 4) + disc(50, 38, 3) +
                 "| blade-2/1.6: M50,8 L50,-4 M50,16 L40,6 M50,16 L60,6 | cloth: M40,62 C40,54 60,54 60,62 "
                 "L60,74 C60,82 40,82 40,74 Z | paper: M40,62 C40,55 60,55 60,62 C60,68 40,68 40,62 Z");
    glow(b, x, y - s, s * 0.14, rgb(0xc8e0ff, 0.9));
}
void furnace(Brush& b, double x, double y, double s, Chance& chance) {
    // The smoke is painted before the chimney so that its first puff seems to come out from behind
    // the rim. The last puff is centred at 1.42 of s with a radius of 0.24 and so ends at 1.66,
    // just below the 1.7 at which drawLandmark cuts a landmark off.
    for (int i = 0; i < 5; ++i)
        glow(b, x + s * (0.02 + i * 0.05), y - s * (0.98 + i * 0.11), s * (0.1 + i * 0.035),
             rgb(0x5a5450, 0.5));
    standing(
        b, x, y, s,
        "brick: M20,100 L32,44 L38,8 L62,8 L68,44 L80,100 Z | >brick-4/1.2: M18,86 L82,86 M22,72 L78,72 "
        "M26,58 L74,58 M30,44 L70,44 M34,30 L66,30 M36,18 L64,18 M40,100 L40,86 M60,100 L60,86 M50,86 L50,72 "
        "M34,86 L34,72 M66,86 L66,72 M42,58 L42,44 M58,58 L58,44 M50,44 L50,30 M44,30 L44,18 | stone-2: "
        "M34,4 L66,4 L66,12 L34,12 Z | stone-3: M32,100 L32,78 C32,62 68,62 68,78 L68,100 Z | glow: M37,100 "
        "L37,80 C37,68 63,68 63,80 L63,100 Z | white: M43,100 L43,86 C43,78 57,78 57,86 L57,100 Z");
    glow(b, x, y - s * 0.14, s * 0.42, rgb(0xff8a2a, 0.65));
    for (int i = 0; i < 14; ++i) {
        b.circle(x + chance.between(-0.3, 0.3) * s, y - chance.between(0.1, 0.7) * s, s * 0.007);
        b.fill(rgb(0xffe08a));
    }
    b.clear();
}
// A trough of fire in which new blades lie, and those that are done.
void swordPool(Brush& b, double x, double y, double s, Chance&) {
    glow(b, x, y - s * 0.2, s * 1.5, rgb(0xff7a2a, 0.4));
    b.oval(x, y - s * 0.1, s * 1.3, s * 0.3);
    // The trough's rim is two strokes on one oval: 0.1 of s over 0.16 leaves a dark edge of 0.03
    // on both sides. The fire is filled in last and covers the half of the rim that lies within
    // the oval.
    b.line(rgb(0x3a2c26), s * 0.16);
    b.line(rgb(0x7a6a5e), s * 0.1);
    b.fillRound(x, y - s * 0.1, s * 1.1, rgb(0xfff0a0), rgb(0xe0481c));
    b.clear();
    // The swords fan out because the turn follows the place: -0.8 gives -11.2 degrees, the middle
    // one stands upright. The glowing foot of each blade is part of its sketch and lies over the
    // steel.
    for (double at : {-0.8, -0.4, 0.0, 0.42, 0.8})
        b.at(x + at * s, y - s * 0.1, at * 14, s / 100, [&] {
            sketch(b,
                   "blade: M-4,10 L-5,-52 L5,-52 L4,10 Z | glow!: M-4,10 L-5,-14 L5,-14 L4,10 Z | gold: "
                   "M-14,-52 L14,-52 L12,-58 L-12,-58 Z | timber: M-3,-58 L3,-58 L3,-78 L-3,-78 Z",
                   paints());
        });
}
void herbs(Brush& b, double x, double y, double s, Chance& chance) {
    // The planter goes first, because the plants then stand in it: its upper edge is at y - 0.1 of
    // s and their feet are at y - 0.08.
    standing(b, x, y + s * 0.06, s,
             "timber-2: M-44,100 L144,100 L138,84 L-38,84 Z | timber-5!: M-38,92 L138,92 L134,85 L-34,85 Z");
    for (int i = 0; i < 11; ++i) {
        const double at = x + (i - 5) * s * 0.16;
        // Three kinds of plant take turns along the row, so neighbours always differ; only the
        // size of a plant is left to chance.
        const int kind = i % 3;
        standing(b, at, y - s * 0.08, s * chance.between(0.42, 0.6),
                 kind == 0 ? "leafy-2/4: M50,100 L50,40 | leafy: M50,70 C30,70 16,54 12,36 C34,38 48,50 "
                             "50,70 C52,50 66,38 88,36 C84,54 70,70 50,70 Z | cloth: " +
                                 disc(50, 30, 15) + "| gold: " + disc(50, 30, 6)
                 : kind == 1 ? "leafy-1: M50,100 C20,84 10,50 20,20 C38,36 48,60 50,100 C52,60 62,36 80,20 "
                               "C90,50 80,84 50,100 Z M50,100 C38,70 38,30 50,4 C62,30 62,70 50,100 Z"
                             : "leafy-3/4: M50,100 L50,50 M50,80 L30,60 M50,80 L70,60 | purple: " +
                                   disc(50, 42, 13) + disc(30, 56, 11) + disc(70, 56, 11));
    }
}
// Baskets that dry on a rack.
void dryingRack(Brush& b, double x, double y, double s, Chance&) {
    // Every tray adds its own bar in front and none behind, so the list of parts neither starts
    // nor ends with an empty one. Heights are in box units: a tray at 14 reaches down to 26, and
    // its leaves arch up towards 5.
    std::string parts = "timber-2/5: M10,100 L16,4 M90,100 L84,4 | timber-2/3: M8,92 L92,92 ";
    for (double at : {14.0, 40.0, 66.0})
        parts += "| thatch: M6," + std::to_string(at) + " L94," + std::to_string(at) + " L86," +
                 std::to_string(at + 12) + " L14," + std::to_string(at + 12) + " Z | leafy: M12," +
                 std::to_string(at + 1) + " C24," + std::to_string(at - 9) + " 76," + std::to_string(at - 9) +
                 " 88," + std::to_string(at + 1) + " Z";
    standing(b, x, y, s, parts);
}
void stalls(Brush& b, double x, double y, double s, Chance& chance) {
    static const char* const CLOTHS[] = {"cloth", "jade", "gold", "purple"};
    // The number given to below has to match the length of CLOTHS. The chosen name is used twice
    // in the sketch, once plain for the awning and once with -2 for its scalloped hem.
    const std::string cloth = CLOTHS[chance.below(4)];
    std::string stripes;
    // Stripes widen downwards with the awning: at the top they are 12 units broad and 24 apart, at
    // the hem 13 broad and 26 apart. Stripe 0 goes from 14 to 26 above and from 11 to 24 below.
    for (int i = 0; i < 4; ++i)
        stripes += "M" + spot(14 + i * 24, 22) + "L" + spot(26 + i * 24, 22) + "L" + spot(24 + i * 26, 46) +
                   "L" + spot(11 + i * 26, 46) + "Z ";
    standing(b, x, y, s,
             "timber-2/4: M10,100 L10,36 M90,100 L90,36 | timber: M4,100 L4,70 L96,70 L96,100 Z | "
             ">timber-4/1.4: M4,80 L96,80 M28,70 L28,100 M52,70 L52,100 M76,70 L76,100 | red: " +
                 disc(20, 64, 6) + disc(32, 65, 5) +
                 "| jade: M42,70 L44,54 L54,54 L56,70 Z | gold: " + disc(70, 64, 6) + disc(82, 65, 5) + "| " +
                 cloth + ": M10,20 L90,20 L104,46 L-4,46 Z | >white-1!: " + stripes + "| " + cloth +
                 "-2: M-4,46 L104,46 L98,54 L90,47 L82,54 L74,47 L66,54 L58,47 L50,54 L42,47 L34,54 L26,47 "
                 "L18,54 L10,47 L2,54 Z");
    drawLantern(b, x + s * 0.42, y - s * 0.4, s * 0.13);
}
// A great coin on a post: here money changes hands.
void coinSign(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "timber-2: M46,100 L47,40 L53,40 L54,100 Z | gold: " + disc(50, 26, 25) +
                 "| gold-4/2: " + disc(50, 26, 20) +
                 "| dark: M42,18 L58,18 L58,34 L42,34 Z | cloth: M24,52 L76,52 L72,60 L28,60 Z");
}
void waterWheel(Brush& b, double x, double y, double s, Chance&) {
    drawHall(b, x - s * 0.62, y, s * 0.7, 1, INK_TILES);
    drawCog(b, x, y - s * 0.42, s * 0.44, 16, TIMBER);
    // The wheel has a radius of 0.44 of s with its middle at 0.42, so its rim dips just below the
    // ground line. The water is painted afterwards to cover that part.
    b.path("M" + spot(x - s * 0.5, y - s * 0.02) + "C" + spot(x - s * 0.2, y - s * 0.1) +
           spot(x + s * 0.3, y - s * 0.1) + spot(x + s * 0.7, y) + "Z");
    b.fill(rgb(0xbfe6f2, 0.9));
    b.clear();
}
// A wooden bird that flies, at the end of its line.
void kite(Brush& b, double x, double y, double s, Chance&) {
    // The bird is the origin, s above the foot point, and its line runs 280 units down. At s / 260
    // that is 1.08 of s, and after the tilt of -12 degrees about 1.03, so the line ends close to
    // the ground and off to the right.
    b.at(x, y - s, -12, s / 260, [&] {
        sketch(
            b,
            "timber/1.6: M0,0 C20,90 -10,170 30,280 | thatch: M0,-8 C-20,-34 -60,-40 -92,-22 C-70,-16 -46,-6 "
            "-30,8 L0,6 L30,8 C46,-6 70,-16 92,-22 C60,-40 20,-34 0,-8 Z | timber/2: M-80,-22 L0,0 L80,-22 "
            "M-50,-30 L-20,4 M50,-30 L20,4 | cloth: M-5,-14 L5,-14 L7,34 L22,52 L0,44 L-22,52 L-7,34 Z",
            paints());
    });
}

// --- Stages, bridges, shrines

void swordStage(Brush& b, double x, double y, double s, Chance&) {
    for (int tier = 0; tier < 3; ++tier) {
        // Each tier is 0.28 of s narrower on either side and 0.13 higher than the one below. The
        // boxes are 0.14 high, so they overlap by 0.01 and leave no crack.
        const double half = s * (2.1 - tier * 0.28), top = y - s * (0.12 + tier * 0.13);
        b.box(x - half, top, half * 2, s * 0.14, s * 0.03);
        b.fillDown(rgb(0xe8dcc4), rgb(0x90866f));
        b.oval(x, top, half, half * 0.1);
        b.fillDown(rgb(0xb9ad95), rgb(0xf0e6d0));
        b.line(rgb(0x5a5040, 0.6), s * 0.01);
    }
    b.clear();
    // one great sword for everybody to try his own against
    b.at(x, y - s * 0.4, 0, s / 100, [&] {
        // The great sword stands at 0.4 of s and its knob ends 123 units up, at 1.63 of s in all.
        // That is near the 1.7 where drawLandmark clips, so there is little room to make it
        // taller.
        sketch(b,
               "blade: M-8,0 L-8,-74 L8,-74 L8,0 Z | >blade-3!: M0,0 L0,-76 L10,-76 L10,0 Z | gold: M-28,-74 "
               "L28,-74 L22,-84 L-22,-84 Z | timber: M-5,-84 L5,-84 L5,-112 L-5,-112 Z | gold: " +
                   disc(0, -116, 7) +
                   "| cloth: M4,-112 C16,-104 14,-88 22,-78 L16,-76 C8,-86 8,-100 0,-108 Z",
               paints());
    });
    // The smaller swords stand a little lower in the picture and come after the great one, so they
    // are nearer to the viewer. They lean away from it, by 8.4 degrees for the outer pair.
    for (double side : {-1.4, -0.9, 0.9, 1.4})
        b.at(x + side * s, y - s * 0.36, side * 6, s / 100, [&] {
            sketch(b,
                   "blade: M-4,0 L-4,-38 L4,-38 L4,0 Z | gold: M-13,-38 L13,-38 L11,-44 L-11,-44 Z | timber: "
                   "M-3,-44 L3,-44 L3,-60 L-3,-60 Z",
                   paints());
        });
}
void ropeBridge(Brush& b, double x, double y, double s, Chance& chance) {
    // On each side the tall dark rock is drawn first and the lower, lighter one before it. The
    // outer rock ends at 2.95 of s, just within the 3 that drawLandmark leaves to either side.
    for (double side : {-1.0, 1.0}) {
        crag(b, x + side * s * 2.2, y, s * 1.5, s * 1.4, chance, rgb(0x6c6459));
        crag(b, x + side * s * 1.7, y, s * 1.1, s * 0.95, chance, rgb(0x857a6c));
    }
    const double from = x - s * 1.4, to = x + s * 1.4, top = y - s * 0.8;
    // The height of a rope at the share at of the way, high above the boards. The sag is a
    // parabola: none at 0 and 1, and 0.34 of s at 0.5, which puts the boards there at y - 0.46 of
    // s. Posts, planks and ropes all ask this function and so stay together.
    const auto hang = [&](double at, double high) {
        return top - high + s * 0.34 * (1 - std::pow(at * 2 - 1, 2));
    };
    for (int i = 0; i <= 26; ++i) {
        const double at = i / 26.0, px = from + (to - from) * at;
        stroke(b, "M" + spot(px, hang(at, 0)) + "L" + spot(px, hang(at, s * 0.17)), rgb(0x4a3424), s * 0.008);
        b.box(px - s * 0.036, hang(at, 0), s * 0.072, s * 0.035);
        b.fillDown(lighter(TIMBER, 0.2), darker(TIMBER, 0.35));
    }
    for (double high : {0.17, 0.0}) {
        // The path must be empty here: cairo takes the first cairo_line_to as a move only when
        // there is no current point. Otherwise the rope would begin with a stray line from the
        // shape before it.
        b.clear();
        for (int i = 0; i <= 26; ++i)
            cairo_line_to(b.cr, from + (to - from) * i / 26, hang(i / 26.0, high * s));
        b.line(rgb(0x5a4028), s * 0.018);
    }
    b.clear();
}
void idol(Brush& b, double x, double y, double s, Chance&) {
    // The two fire bowls with their green light go first, so the idol's broad base and shoulders
    // stand in front of the glow.
    for (double side : {-0.62, 0.62}) {
        standing(b, x + side * s, y, s * 0.5,
                 "bronze-3: M30,100 L36,70 L64,70 L70,100 Z M20,70 C20,50 80,50 80,70 Z | jade: M50,2 C60,20 "
                 "76,32 70,52 C64,62 36,62 30,52 C26,38 44,28 50,2 Z | white: M50,26 C56,36 60,42 57,52 "
                 "C52,58 46,58 43,52 C41,44 48,38 50,26 Z");
        glow(b, x + side * s, y - s * 0.36, s * 0.4, rgb(0x6affc0, 0.4));
    }
    standing(b, x, y, s,
             "stone-5: M12,100 L18,86 L82,86 L88,100 Z | bronze-4: M14,88 C14,72 26,66 36,62 C30,52 30,40 "
             "36,34 L64,34 C70,40 70,52 64,62 C74,66 86,72 86,88 Z | bronze-2: M18,52 C10,44 8,30 14,16 "
             "L20,20 C16,32 20,42 30,48 Z M82,52 C90,44 92,30 86,16 L80,20 C84,32 80,42 70,48 Z | bronze-3: "
             "M34,30 C32,8 40,2 50,0 C60,2 68,8 66,30 C62,42 38,42 34,30 Z | bronze-1: M36,6 L28,-14 L44,0 Z "
             "M64,6 L72,-14 L56,0 Z | "
             "dark!: M38,16 L48,21 L40,25 Z M62,16 L52,21 L60,25 Z M40,31 L60,31 L56,37 L44,37 Z | jade+3!: "
             "M41,19 L46,21 L42,23 Z M59,19 L54,21 L58,23 Z | white!: M42,31 L45,31 L43,36 Z M55,31 L58,31 "
             "L57,36 Z");
}
// Statues without faces in their niches.
void faceless(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "stone-4: M14,100 L14,40 C14,-4 86,-4 86,40 L86,100 Z | dark: M20,100 L20,42 C20,6 80,6 80,42 "
             "L80,100 Z | stone-1: M28,100 C28,74 36,64 42,58 C36,50 36,26 50,26 C64,26 64,50 58,58 C64,64 "
             "72,74 72,100 Z | >stone-4/1.6: M50,62 L50,100 M40,72 C46,80 54,80 60,72 | stone-4/1.4: M40,36 "
             "C46,32 54,32 60,36");
    glow(b, x, y - s * 0.02, s * 0.3, rgb(0xffb45a, 0.5));
}
// The stone and the lion bridge in one. The upper edge has its control points at 0.62 of s, so its
// crown lies at three quarters of that, 0.465, a figure that posts and rail use again. Change one
// and the other must follow.
void archBridge(Brush& b, double x, double y, double s, bool hasLions) {
    b.path("M" + spot(x - s * 2.2, y) + "C" + spot(x - s, y - s * 0.62) + spot(x + s, y - s * 0.62) +
           spot(x + s * 2.2, y) + "L" + spot(x + s * 1.1, y + s * 0.1) + "C" +
           spot(x + s * 0.8, y - s * 0.3) + spot(x - s * 0.8, y - s * 0.3) + spot(x - s * 1.1, y + s * 0.1) +
           "Z");
    b.line(rgb(0x4a4438), s * 0.02);
    b.fillDown(rgb(0xe4dcc8), rgb(0x8e8672));
    b.inside([&] {
        for (int i = -14; i < 15; ++i)
            stroke(b, "M" + spot(x + i * s * 0.16, y - s * 0.7) + "L" + spot(x + i * s * 0.12, y + s * 0.2),
                   rgb(0x5a5242, 0.5), s * 0.012);
    });
    b.clear();
    for (int i = -4; i < 5; ++i) {
        // The posts follow a parabola under the crown: i = 0 stands at the full 0.465 of s, while
        // i = 4 gives at = 0.91 and about 0.08. Dividing by 4.4 and not by 4 keeps the outermost
        // posts off the very tips of the bridge, where the height would be 0.
        const double at = i / 4.4, foot = y - s * 0.465 * (1 - at * at);
        b.box(x + at * s * 2.0 - s * 0.04, foot - s * 0.2, s * 0.08, s * 0.22);
        b.fillDown(rgb(0xf0e8d6), rgb(0x9a927e));
        b.line(rgb(0x4a4438, 0.8), s * 0.008);
        b.clear();
        // Every second post carries a lion, which makes five, at -4, -2, 0, 2 and 4. Those right
        // of the middle are mirrored, so the two halves face opposite ways.
        if (hasLions && i % 2 == 0)
            b.at(x + at * s * 2.0, foot - s * 0.2, 0, s * 0.0013, [&] {
                cairo_scale(b.cr, i > 0 ? -1 : 1, 1);
                drawBeast(b, *beastCalled("lion"));
            });
    }
    b.clear();
    for (int i = 0; i < 40; ++i) {
        // The 40 points run from -1 to 1, as 39 / 19.5 is 2. The rail keeps 0.13 of s above the
        // parabola and is drawn after the posts, so it passes in front of them.
        const double at = i / 19.5 - 1;
        cairo_line_to(b.cr, x + at * s * 1.86, y - s * 0.465 * (1 - at * at) - s * 0.13);
    }
    b.line(rgb(0x4a4438), s * 0.05);
    b.line(rgb(0xe4dcc8), s * 0.03);
    b.clear();
}
void stoneBridge(Brush& b, double x, double y, double s, Chance&) {
    archBridge(b, x, y, s, false);
}
void lionBridge(Brush& b, double x, double y, double s, Chance&) {
    archBridge(b, x, y, s, true);
}
void ironOx(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "stone: M-30,100 L130,100 L120,82 L-20,82 Z | >stone-4/1.4: M-30,91 L130,91 M10,82 L10,100 "
             "M50,82 L50,100 M90,82 L90,100");
    // The beast is used straight from the lookup, here and in the other drawings that borrow one,
    // so a beast of that name has to exist. The figure beside s turns the beast's own units into
    // picture units and has to fit how large that beast is drawn.
    b.at(x, y - s * 0.18, 0, s * 0.0042, [&] { drawBeast(b, *beastCalled("ox")); });
}
void armillary(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "stone: M6,100 L12,88 L88,88 L94,100 Z | stone+2: M18,88 L22,80 L78,80 L82,88 Z | bronze-1: "
             "M30,80 L46,62 L54,62 L70,80 L62,80 L50,68 L38,80 Z");
    const double cy = y - s * 0.62, r = s * 0.3;
    // Four rings as pairs of turn in degrees and flatness: 0 and 1 is a full circle, 90 and 0.24 a
    // slim ring standing on end. Only the first pair needs its type spelled out, the others take
    // it from there.
    for (const auto& [turn, flat] : {std::array{0.0, 1.0}, {24.0, 0.3}, {-38.0, 0.4}, {90.0, 0.24}})
        b.at(x, cy, turn, 1, [&, flat = flat] {
            b.oval(0, 0, r, r * flat);
            b.line(rgb(0x3a2c14), s * 0.036);
            b.line(rgb(0xd8b45a), s * 0.022);
        });
    b.circle(x, cy, r * 0.24);
    b.fillRound(x - r * 0.08, cy - r * 0.08, r * 0.3, rgb(0xfff6c8), rgb(0xc08a3a));
    stroke(b, "M" + spot(x - r * 0.7, cy + r * 1.0) + "L" + spot(x + r * 0.8, cy - r * 1.1), rgb(0x8f6a2a),
           s * 0.016);
}
void zither(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "stone: M-30,100 L-22,84 L122,84 L130,100 Z | stone-2: M0,84 L6,52 L22,52 L26,84 Z M74,84 "
             "L78,52 L94,52 L100,84 Z | stone+2: M-14,52 L114,52 L118,42 L-10,42 Z | timber-1: M-2,42 L96,42 "
             "C104,38 104,30 98,28 L6,28 C-2,30 -6,36 -2,42 Z | paper/1: M2,31 L98,31 M1,34 L100,34 M0,37 "
             "L100,37 | gold!: " +
                 disc(20, 40, 1.4) + disc(36, 40, 1.4) + disc(52, 40, 1.4) + disc(68, 40, 1.4));
}

// --- Dwellings

void hut(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "paper-1: M10,100 L10,52 L90,52 L90,100 Z | timber-2/4: M10,100 L10,50 M36,100 L36,50 M64,100 "
             "L64,50 M90,100 L90,50 M10,74 L36,74 M64,74 L90,74 | timber: M40,100 L40,62 L60,62 L60,100 Z | "
             "glow+2: M15,58 L31,58 L31,70 L15,70 Z M69,58 L85,58 L85,70 L69,70 Z | timber/1.2: M23,58 "
             "L23,70 M77,58 L77,70 | thatch: M-6,56 C8,44 22,24 28,8 L72,8 C78,24 92,44 106,56 C90,62 74,58 "
             "50,60 C26,58 10,62 -6,56 Z | "
             ">thatch-4/1.3: M30,10 L6,54 M38,10 L22,56 M46,10 L40,58 M54,10 L60,58 M62,10 L78,56 M70,10 "
             "L94,54 | thatch+2: M24,12 C36,4 64,4 76,12 L74,17 C62,10 38,10 26,17 Z");
    std::string fence =
        "bamboo-1/3: M-76,78 L-18,78 M-76,88 L-18,88 M118,78 L176,78 M118,88 L176,88 | bamboo/3.4: ";
    // Eight canes on each side, 8 units apart: from -74 to -18 on the left and from 119 to 175 on
    // the right. The space between stays free for the hut, whose eaves reach from -6 to 106.
    for (int i = 0; i < 8; ++i)
        fence += "M" + spot(-74 + i * 8, 100) + "L" + spot(-74 + i * 8, 68) + "M" + spot(119 + i * 8, 100) +
                 "L" + spot(119 + i * 8, 68);
    standing(b, x, y, s, fence);
}
void stiltHouse(Brush& b, double x, double y, double s, Chance&) {
    static constexpr Tiles BAMBOO = {rgb(0x9a8a4a), rgb(0xd9cf94), rgb(0x6f8a3a)};
    standing(b, x, y, s,
             "bamboo-2/4: M0,100 L4,62 M26,100 L28,62 M50,100 L50,62 M74,100 L72,62 M100,100 L96,62 | "
             "bamboo-3/2.4: M2,84 L98,70 M2,70 L98,84 | bamboo: M-12,64 L112,64 L112,56 L-12,56 Z | "
             "timber/3: M36,100 L44,64 M58,100 L52,64 M38,92 L57,92 M40,82 L55,82 M42,72 L54,72");
    // The platform's top is at unit 56, which is 0.44 of s above the ground, and that is where the
    // house has to stand.
    drawHall(b, x, y - s * 0.44, s * 0.66, 2, BAMBOO);
}

// --- Rooms

// A square table with benches, a pot and cups.
void table(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "timber-3/6: M-14,100 L-14,74 M14,100 L14,74 M86,100 L86,74 M114,100 L114,74 | timber-1: "
             "M-20,76 L20,76 L20,68 L-20,68 Z M80,76 L120,76 L120,68 L80,68 Z | timber-2/7: M20,100 L22,52 "
             "M80,100 L78,52 | timber: M8,54 L92,54 L92,44 L8,44 Z | "
             "jade-2: M34,44 C26,30 32,22 42,22 C52,22 58,30 50,44 Z | jade-3/3: M52,34 C62,32 62,26 64,22 | "
             "jade-3: M38,22 L46,22 L45,17 L39,17 Z | white: M62,44 L60,36 L72,36 L70,44 Z M18,44 L16,36 "
             "L28,36 L26,44 Z");
}
void wineJars(Brush& b, double x, double y, double s, Chance&) {
    std::string parts;
    // Each pair is the middle and the foot of a jar. The third has its foot at 56, so it rests on
    // the lids of the lower two, which end at 100 - 48 = 52, and must come last to sit in front.
    for (const auto& [at, foot] : {std::array{24.0, 100.0}, {76.0, 100.0}, {50.0, 56.0}}) {
        const auto to = [&, at = at, foot = foot](double dx, double dy) { return spot(at + dx, foot + dy); };
        parts += "brick-3: M" + to(-14, 0) + "C" + to(-30, -14) + to(-26, -34) + to(-10, -38) + "L" +
                 to(10, -38) + "C" + to(26, -34) + to(30, -14) + to(14, 0) + "Z | cloth: M" + to(-13, -36) +
                 "L" + to(13, -36) + "L" + to(9, -48) + "L" + to(-9, -48) + "Z | cloth+1: M" + to(-9, -10) +
                 "L" + to(0, -20) + "L" + to(9, -10) + "L" + to(0, 0) + "Z | ";
    }
    // Every jar ends its parts with a bar and a space; the last two characters are cut off so that
    // the sketch does not end in an empty part.
    standing(b, x, y, s, parts.substr(0, parts.size() - 2));
}
// The seat of a robbers' captain: a tiger's skin, and axes behind it.
void tigerSeat(Brush& b, double x, double y, double s, Chance&) {
    standing(b, x, y, s,
             "timber/5: M4,84 L92,2 M96,84 L8,2 | blade: M78,12 C84,-8 98,-8 108,2 L92,18 Z M22,12 C16,-8 "
             "2,-8 -8,2 L8,18 Z | timber-2: M16,100 L20,20 L80,20 L84,100 Z | gold: " +
                 disc(20, 18, 6) + disc(80, 18, 6) +
                 "| bronze+2: M26,28 L74,28 L78,66 L92,78 L90,100 L74,92 L50,104 L26,92 L10,100 L8,78 L22,66 "
                 "Z | >dark/3.4: M26,36 L40,40 M74,36 L60,40 M26,50 L42,52 M74,50 L58,52 M24,62 L40,64 "
                 "M76,62 L60,64 M16,78 L34,78 M84,78 L66,78 M48,30 L50,44 L52,30 | bronze+3: M36,84 C36,70 "
                 "64,70 64,84 C64,96 56,102 50,102 C44,102 36,96 36,84 Z | dark!: " +
                 disc(44, 84, 2) + disc(56, 84, 2) + "M46,92 L54,92 L50,96 Z");
}
void brazier(Brush& b, double x, double y, double s, Chance&) {
    glow(b, x, y - s * 0.7, s * 1.2, rgb(0xff9a3a, 0.5));
    standing(b, x, y, s,
             "bronze-3/6: M30,100 L38,60 M70,100 L62,60 M50,100 L50,62 | red: M30,50 C24,30 40,20 42,4 "
             "C54,14 54,24 60,16 C76,30 74,42 70,50 Z | gold: M38,50 C36,38 46,32 48,22 C58,30 64,40 62,50 Z "
             "| bronze-1: M18,48 L82,48 C80,66 66,70 50,70 C34,70 20,66 18,48 Z | gold/2: M20,54 L80,54");
}

// --- Nature

void crystals(Brush& b, double x, double y, double s, Chance& chance) {
    // The middle crystal is the tallest, 0.5 to 1.1 of s against 0.36 to 0.8 for the others. They
    // lean outwards in steps of 9 degrees, so the cluster opens like a fan, and each covers part
    // of its left neighbour.
    for (int i = 0; i < 5; ++i) {
        const double at = x + (i - 2) * s * 0.26, high = s * chance.between(0.45, 1) * (i == 2 ? 1.1 : 0.8),
                     half = s * 0.13;
        b.at(at, y, (i - 2) * 9, 1, [&] {
            b.path("M" + spot(-half, 0) + "L" + spot(-half * 0.8, -high * 0.76) + "L" + spot(0, -high) + "L" +
                   spot(half * 0.9, -high * 0.7) + "L" + spot(half, 0) + "Z");
            b.line(rgb(0x5a90b0), s * 0.01);
            b.fillDown(rgb(0xf8feff, 0.95), rgb(0x86bcd8, 0.95));
            // The darker facet shares the right edge of the crystal's outline, so its corners have
            // to move with those of the first path.
            b.path("M" + spot(0, -high) + "L" + spot(half * 0.2, 0) + "L" + spot(half, 0) + "L" +
                   spot(half * 0.9, -high * 0.7) + "Z");
            b.fill(rgb(0x4a88ac, 0.45));
        });
    }
    b.clear();
}
void waterfall(Brush& b, double x, double y, double s, Chance& chance) {
    // The rocks are 0.62 of s wide with their middles 0.36 from x, so their inner edges come
    // within 0.05 of it. The water, 0.2 wide at the top, is painted over this gap and hides the
    // seam.
    for (double side : {-1.0, 1.0})
        crag(b, x + side * s * 0.36, y, s * 0.62, s * 1.08, chance, rgb(0x6c7e88));
    b.path("M" + spot(x - s * 0.1, y - s * 0.98) + "C" + spot(x - s * 0.16, y - s * 0.5) +
           spot(x - s * 0.18, y - s * 0.2) + spot(x - s * 0.22, y) + "L" + spot(x + s * 0.22, y) + "C" +
           spot(x + s * 0.16, y - s * 0.3) + spot(x + s * 0.14, y - s * 0.6) +
           spot(x + s * 0.1, y - s * 0.98) + "Z");
    b.fillDown(rgb(0xffffff), rgb(0xcfeaf4));
    b.inside([&] {
        for (int i = 0; i < 22; ++i) {
            const double at = chance.between(-1, 1);
            // A streak keeps its share at across the stream while the stream grows from 0.1 to
            // 0.22 of s to either side, so the lines spread with the water and do not cross.
            stroke(b,
                   "M" + spot(x + at * s * 0.1, y - s) + "C" + spot(x + at * s * 0.14, y - s * 0.5) +
                       spot(x + at * s * 0.18, y - s * 0.2) + spot(x + at * s * 0.22, y),
                   rgb(i % 2 ? 0x7ab4cc : 0xffffff, 0.6), s * 0.01);
        }
    });
    b.clear();
    // Spray at the foot, painted last, to hide the hard lower edge where water and rocks meet the
    // ground.
    for (int i = 0; i < 9; ++i)
        glow(b, x + (i - 4) * s * 0.09, y - s * 0.02, s * chance.between(0.1, 0.2), rgb(0xffffff, 0.7));
}
void peachTree(Brush& b, double x, double y, double s, Chance& chance) {
    // The colour's number is drawn before the tree is begun, because arguments are worked out
    // before a call; the tree then goes on with the same chance.
    drawBlossomTree(b, x, y, s, chance, rgb(chance.next() < 0.5 ? 0xff94b4 : 0xffc0d2));
}
void mapleTree(Brush& b, double x, double y, double s, Chance& chance) {
    drawBlossomTree(b, x, y, s, chance, rgb(chance.next() < 0.6 ? 0xd2402a : 0xe8863a));
}
void cloudBank(Brush& b, double x, double y, double s, Chance& chance) {
    drawCloud(b, x, y - s * 0.4, s * 3.4, s, chance, rgb(0xffffff, 0.95), rgb(0xc4d8e4, 0.95));
}
void wolfRock(Brush& b, double x, double y, double s, Chance& chance) {
    crag(b, x, y, s * 0.9, s * 0.62, chance, rgb(0x6a7884));
    // The rock's top lies between about 0.53 and 0.62 of s, depending on chance, so the wolf's
    // feet at 0.58 meet it without following the outline exactly.
    b.at(x - s * 0.05, y - s * 0.58, 6, s * 0.0021, [&] { drawBeast(b, *beastCalled("wolf")); });
}
void serpent(Brush& b, double x, double y, double s, Chance&) {
    b.at(x, y, 0, s / 270, [&] { drawBeast(b, *beastCalled("python")); });
}
void waterDragon(Brush& b, double x, double y, double s, Chance&) {
    b.at(x, y, 0, s / 270, [&] { drawBeast(b, *beastCalled("dragon")); });
}
void whiteApe(Brush& b, double x, double y, double s, Chance& chance) {
    crag(b, x, y, s * 1.4, s * 0.3, chance, rgb(0x7c8c96));
    b.at(x, y - s * 0.24, 0, s / 330, [&] { drawBeast(b, *beastCalled("ape")); });
}

// The table of all looks that have a landmark. A spot holds x as a share of the picture's width, y
// as a share of the way from the horizon to the lower edge, and the size as a share of the height.
// One function may serve several names, as wheelTower and furnace do. Spots need no order, since
// drawLandmarks sorts them.
const std::map<std::string, Landmark>& landmarks() {
    // The map is constant and lives as long as the program, which is why landmarksOf may hand out
    // pointers into it.
    static const std::map<std::string, Landmark> LANDMARKS = {
        {"blades",
         {brokenSword,
          {{0.2, 0.01, 0.34},
           {0.79, 0.01, 0.42},
           {0.36, 0.02, 0.13},
           {0.47, 0.03, 0.1},
           {0.58, 0.02, 0.15},
           {0.9, 0.1, 0.16},
           {0.09, 0.12, 0.18},
           {0.3, 0.08, 0.11},
           {0.67, 0.1, 0.13},
           {0.03, 0.4, 0.26},
           {0.96, 0.44, 0.24}}}},
        {"wheels", {wheelTower, {{0.16, 0, 0.5}, {0.84, 0, 0.56}, {0.33, 0, 0.36}, {0.68, 0, 0.4}}, 2.7}},
        {"wheel", {wheelTower, {{0.5, 0.02, 0.6}}}},
        {"castle", {castle, {{0.5, 0.02, 0.26}}}},
        {"icecastle", {iceCastle, {{0.5, 0.02, 0.26}}}},
        {"ruin", {ruin, {{0.5, 0.02, 0.28}}}},
        {"stockade", {stockade, {{0.5, 0.03, 0.25}}}},
        {"archway", {archway, {{0.5, 0.05, 0.4}}}},
        {"camels", {camels, {{0.42, 0.07, 0.15}}, 0.55}},
        {"dunes", {dunes, {{0.2, 0.01, 0.3}, {0.78, 0.01, 0.36}}}},
        {"moonpool", {moonPool, {{0.36, 0.3, 0.15}}}},
        {"tents", {tents, {{0.46, 0.07, 0.16}}, 0.6}},
        {"lightning", {lightning, {{0.2, 0, 0.6}, {0.82, 0, 0.58}}, 1.5, true}},
        {"masts", {mast, {{0.14, 0.02, 0.4}, {0.3, 0.01, 0.34}, {0.7, 0.01, 0.34}, {0.88, 0.02, 0.4}}}},
        {"furnace", {furnace, {{0.5, 0.02, 0.4}}}},
        {"furnaces", {furnace, {{0.16, 0.02, 0.34}, {0.83, 0.02, 0.38}, {0.3, 0.01, 0.24}}}},
        {"swordpool", {swordPool, {{0.54, 0.08, 0.15}}}},
        {"herbs", {herbs, {{0.17, 0.09, 0.18}, {0.83, 0.1, 0.19}, {0.5, 0.12, 0.14}}}},
        {"racks", {dryingRack, {{0.34, 0.03, 0.15}, {0.66, 0.03, 0.16}}}},
        {"stalls", {stalls, {{0.12, 0.06, 0.2}, {0.26, 0.04, 0.17}, {0.76, 0.04, 0.17}, {0.9, 0.06, 0.2}}}},
        {"coins", {coinSign, {{0.35, 0.05, 0.26}, {0.66, 0.05, 0.26}}}},
        {"waterwheel", {waterWheel, {{0.26, 0.04, 0.3}, {0.76, 0.03, 0.26}}}},
        {"kites", {kite, {{0.24, 0.02, 0.5}, {0.62, 0.02, 0.56}, {0.84, 0.02, 0.44}}}},
        {"swordstage", {swordStage, {{0.5, 0.08, 0.2}}}},
        {"ropebridge", {ropeBridge, {{0.5, 0.02, 0.34}}}},
        {"idol", {idol, {{0.5, 0.03, 0.42}}}},
        {"faceless", {faceless, {{0.24, 0.04, 0.34}, {0.5, 0.03, 0.42}, {0.76, 0.04, 0.34}}}},
        {"bridge", {stoneBridge, {{0.5, 0.08, 0.2}}}},
        {"lionbridge", {lionBridge, {{0.5, 0.16, 0.24}}}},
        {"ironox", {ironOx, {{0.3, 0.14, 0.24}}}},
        {"armillary", {armillary, {{0.34, 0.08, 0.36}}}},
        {"zither", {zither, {{0.5, 0.2, 0.2}}}},
        {"hut", {hut, {{0.52, 0.05, 0.24}}}},
        {"stilts", {stiltHouse, {{0.5, 0.04, 0.42}}}},
        {"crystals",
         {crystals, {{0.14, 0.03, 0.3}, {0.86, 0.03, 0.34}, {0.3, 0.01, 0.16}, {0.7, 0.01, 0.2}}}},
        {"waterfall", {waterfall, {{0.5, 0.02, 0.48}}}},
        {"peaches",
         {peachTree,
          {{0.06, 0.04, 0.26},
           {0.18, 0.02, 0.2},
           {0.3, 0.01, 0.16},
           {0.7, 0.01, 0.17},
           {0.82, 0.02, 0.21},
           {0.94, 0.05, 0.27}}}},
        {"maplewood",
         {mapleTree,
          {{0.05, 0.06, 0.4},
           {0.17, 0.03, 0.3},
           {0.3, 0.02, 0.22},
           {0.42, 0.01, 0.16},
           {0.58, 0.01, 0.17},
           {0.7, 0.02, 0.24},
           {0.83, 0.03, 0.32},
           {0.95, 0.06, 0.42}}}},
        {"clouds",
         {cloudBank,
          {{0.08, 0.04, 0.12}, {0.3, 0.02, 0.09}, {0.52, 0.05, 0.1}, {0.74, 0.02, 0.1}, {0.94, 0.05, 0.13}}}},
        {"tables", {table, {{0.25, 0.3, 0.2}, {0.75, 0.3, 0.2}}}},
        {"winejars", {wineJars, {{0.1, 0.34, 0.2}, {0.9, 0.34, 0.2}}}},
        {"tigerseat", {tigerSeat, {{0.5, 0.14, 0.36}}}},
        {"braziers", {brazier, {{0.24, 0.2, 0.22}, {0.76, 0.2, 0.22}}}},
        {"wolfrock", {wolfRock, {{0.32, 0.1, 0.4}}}},
        {"serpent", {serpent, {{0.36, 0.12, 0.3}}}},
        {"waterdragon", {waterDragon, {{0.48, 0.1, 0.28}}}},
        {"whiteape", {whiteApe, {{0.24, 0.06, 0.2}}}},
    };
    return LANDMARKS;
}

} // namespace

// Gives the landmarks in the order of the piece's looks. A look without an entry is passed over in
// silence, so a misspelt name shows only as a sight that is absent; a look named twice gives its
// landmark twice. The pointers belong to the table and must not be freed.
std::vector<const Landmark*> landmarksOf(const Piece& piece) {
    std::vector<const Landmark*> named;
    for (const std::string& look : piece.looks)
        if (const auto found = landmarks().find(look); found != landmarks().end())
            named.push_back(&found->second);
    return named;
}

// Paints one landmark with its foot at (x, y) and tints it with haze. The landmark first goes into
// a transparent group, because only there can the haze be limited to the painted pixels; on the
// picture itself it would also veil the sky and ground around it.
void drawLandmark(Brush& b, const Landmark& landmark, double x, double y, double size, Chance& chance,
                  Colour haze) {
    // Only its surroundings are blended, not the whole picture.
    cairo_save(b.cr);
    // The clip leaves three sizes to either side, 1.7 above the foot and 0.5 below. It bounds the
    // group that follows, and it also cuts off whatever a drawing puts beyond it, so a new
    // landmark has to stay within these limits.
    b.box(x - size * 3, y - size * 1.7, size * 6, size * 2.2);
    cairo_clip(b.cr);
    b.clear();
    cairo_push_group(b.cr);
    landmark.draw(b, x, y, size, chance);
    // ATOP colours only what is already there and keeps its coverage: empty parts of the group
    // stay empty and soft edges stay soft. That is why the box may simply span the whole picture.
    cairo_set_operator(b.cr, CAIRO_OPERATOR_ATOP);
    b.box(0, 0, b.w, b.h);
    // Landmarks that give light themselves, such as the lightning, keep their full brightness. The
    // box is then left unfilled, and the clear below removes it in both cases.
    if (!landmark.isLight) b.fill(haze);
    b.clear();
    cairo_set_operator(b.cr, CAIRO_OPERATOR_OVER);
    // The finished group becomes the source and is painted once, still under the clip. Only the
    // restore after it lifts the clip, so the two must not change places.
    cairo_pop_group_to_source(b.cr);
    cairo_paint(b.cr);
    cairo_restore(b.cr);
}

// Places everything on the ground between horizon and lower edge, far things first, so that near
// ones cover them.
void drawLandmarks(Brush& b, const Piece& piece, double horizon, Colour haze) {
    // One landmark at one of its spots. The places of all landmarks go into a single list because
    // they have to be sorted together; a landmark with several spots appears once for each.
    struct Place {
        const Landmark* landmark;
        Landmark::Spot spot;
    };
    std::vector<Place> places;
    for (const Landmark* landmark : landmarksOf(piece))
        for (const Landmark::Spot& spot : landmark->spots) places.push_back({landmark, spot});
    // A small y is near the horizon and therefore far away. The sort is stable, so places with the
    // same y keep the order of the looks and of the table, and the overlap does not change from
    // run to run.
    std::ranges::stable_sort(places, {}, [](const Place& place) { return place.spot.y; });
    // A single Chance serves all places in turn, with a seed taken from the piece. Adding a look
    // or moving a spot past another therefore also changes the random details of the places drawn
    // after it.
    Chance chance(piece.seed() + 21);
    for (const auto& [landmark, spot] : places)
        drawLandmark(b, *landmark, b.w * spot.x, horizon + (b.h - horizon) * spot.y, b.h * spot.size, chance,
                     haze.alpha(haze.a * std::max(0.3, 1 - spot.y * 5)));
}

// A toothed wheel with its middle, not its foot, at (x, y). It is built from the outside in:
// toothed disc, dark opening, spokes, hub, each covering the inner part of the one before.
void drawCog(Brush& b, double x, double y, double radius, int teeth, Colour metal) {
    b.at(x, y, 0, 1, [&] {
        for (int i = 0; i < teeth * 4; ++i) {
            // Each tooth takes four points, two on the full radius and two at 0.82 of it, so 14
            // teeth make 56 points. The half step in the angle puts the points on either side of
            // the axis and not on it.
            const double at = 2 * M_PI * (i + 0.5) / (teeth * 4), reach = i % 4 < 2 ? radius : radius * 0.82;
            cairo_line_to(b.cr, std::cos(at) * reach, std::sin(at) * reach);
        }
        cairo_close_path(b.cr);
        b.line(darker(metal, 0.7), radius * 0.07);
        b.fillDown(lighter(metal, 0.25), darker(metal, 0.25));
        b.circle(0, 0, radius * 0.6);
        b.line(darker(metal, 0.6), radius * 0.05);
        b.fill(rgb(0x2c1c12));
        // Three bars through the middle, 60 degrees apart, look like six spokes. Each reaches 0.62
        // of the radius, a little beyond the opening's 0.6, so that its ends join the rim.
        for (int i = 0; i < 3; ++i)
            b.at(0, 0, i * 60, 1, [&] {
                b.box(-radius * 0.62, -radius * 0.09, radius * 1.24, radius * 0.18);
                b.fillDown(lighter(metal, 0.2), darker(metal, 0.1));
            });
        b.circle(0, 0, radius * 0.2);
        b.line(darker(metal, 0.6), radius * 0.05);
        b.fill(lighter(metal, 0.2));
        b.clear();
    });
}
