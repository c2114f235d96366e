// The town's buildings.
#include <cmath>

#include "kinds.h"
#include "scenery.h"

namespace {

// The buildings of the snow valley stand on snow, all others on grass.
thread_local bool isSnowy = false;
// What stands in the hall of a tower.
thread_local std::string held;

// Lays the ground under a building: a blurred shadow pushed right and down, a flat ellipse over
// it, and a smaller stone floor on top. All sizes are shares of `half`, so with half 100 the
// ground reaches 100 to each side and 20 above and below y. isSnowy has to be set before the call.
void mound(Brush& b, double half, double y) {
    b.soft(half * 0.06, [&] {
        b.oval(half * 0.05, y + half * 0.06, half * 1.02, half * 0.2);
        b.fill(rgb(0x16402c, 0.4));
    });
    b.oval(0, y, half, half * 0.2);
    b.fillDown(isSnowy ? rgb(0xffffff) : lighter(MEADOW, 0.15), isSnowy ? rgb(0xb4c8d8) : GRASS);
    b.clear();
    b.oval(0, y - half * 0.02, half * 0.78, half * 0.13);
    b.fillDown(lighter(STONE, 0.3), STONE);
    b.clear();
}

// A rock that floats in the air, grass on its top.
void floatingRock(Brush& b, double half, double y, Chance& chance) {
    // The outline below is laid with bare cairo calls, which add to the path at hand, so whatever
    // the caller left there has to go first.
    b.clear();
    cairo_move_to(b.cr, -half, y);
    // Nine points lie between the two upper corners. The sine makes the rock deepest in the middle
    // and shallow at its ends, and the changing factor sets odd and even points apart for a jagged
    // edge: if chance gives 0.5, point 5 hangs 0.89 of half deep and point 4 about 0.63.
    for (int i = 1; i <= 9; ++i) {
        const double at = i / 10.0,
                     depth = std::sin(at * M_PI) * half * (0.75 + 0.28 * chance.next() * (i % 2 ? 1 : -0.6));
        cairo_line_to(b.cr, -half + 2 * half * at, y + depth);
    }
    cairo_line_to(b.cr, half, y);
    cairo_close_path(b.cr);
    b.fillDown(rgb(0xc8b391), rgb(0x5d6f7c));
    b.inside([&] {
        for (int i = 0; i < 16; ++i) {
            const double x = chance.between(-half, half);
            cairo_move_to(b.cr, x, y);
            cairo_line_to(b.cr, x * 0.5, y + half);
            b.line(rgb(i % 2 ? 0x3c4a58 : 0xf4e6c6, 0.28), chance.between(2, 7));
            b.clear();
        }
    });
    b.clear();
    mound(b, half * 1.03, y);
}

using Build = void (*)(Brush&, double foot, double size, Chance&);

// The builders share these parameters because paintBuilding calls them through one table of Build
// pointers; one that leaves nothing to chance keeps the last parameter without a name. x 0 is the
// middle of the picture, y the ground line, and lengths are shares of s.
void buildShop(Brush& b, double y, double s, Chance&) {
    mound(b, s * 0.56, y);
    drawBanner(b, s * 0.36, y, s * 0.72, rgb(0xd2452e));
    drawHall(b, -s * 0.04, y, s * 0.94, 2, RED_TILES);
    for (int side : {-1, 1}) drawLantern(b, side * s * 0.3 - s * 0.04, y - s * 0.4, s * 0.11);
    for (int i = 0; i < 3; ++i) {
        // The middle box has its lower edge at 0.17 - 0.09 = 0.08 s above the ground, which is the
        // upper edge of the other two, so it rests on both.
        b.box(-s * 0.58 + i * s * 0.09, y - s * (i == 1 ? 0.17 : 0.08), s * 0.1, s * 0.09, 1);
        b.fillDown(rgb(0xc08a50), rgb(0x7a4c28));
        b.line(rgb(0x3a2214), 0.9);
    }
    b.clear();
}

void buildDungeon(Brush& b, double y, double s, Chance& chance) {
    for (auto [x, height] : {std::pair{-0.3, 0.66}, {0.32, 0.74}, {0.02, 1.0}})
        b.at(s * x, y, 0, 1, [&, height = height] {
            cairo_scale(b.cr, 0.42, 1);
            drawRock(b, 0, 0, s * height, chance, rgb(0x6f8a94));
        });
    b.circle(0, y - s * 0.24, s * 0.2);
    b.fillRound(0, y - s * 0.2, s * 0.22, rgb(0xb06cf0), rgb(0x160c2a));
    b.line(rgb(0x1a1430), s * 0.03);
    b.clear();
    // The cave's circle ends 0.04 s above the ground line while the mound rises to 0.108 s, so
    // painting the mound now covers the round bottom. The glow and the gate have to follow, or the
    // mound would cover them too.
    mound(b, s * 0.54, y);
    b.oval(0, y - s * 0.02, s * 0.2, s * 0.05);
    b.fill(rgb(0x8a50c8, 0.5));
    b.clear();
    drawGate(b, 0, y, s * 0.66, INK_TILES);
    for (int side : {-1, 1}) drawLantern(b, side * s * 0.33, y - s * 0.36, s * 0.1);
}

void buildTreasure(Brush& b, double y, double s, Chance&) {
    b.soft(s * 0.05, [&] {
        b.circle(0, y - s * 0.45, s * 0.44);
        b.fillRound(0, y - s * 0.45, s * 0.44, rgb(0xfff0a8, 0.85), rgb(0xffd060, 0));
    });
    mound(b, s * 0.56, y);
    drawPavilion(b, 0, y, s * 0.98, GOLD_TILES);
    drawThing(b, "chest", -s * 0.15, y - s * 0.34, s * 0.3, GOLD);
}

void buildSect(Brush& b, double y, double s, Chance& chance) {
    mound(b, s * 0.72, y);
    drawPine(b, -s * 0.58, y, s * 0.6, chance, rgb(0x2f7a58));
    drawHall(b, 0, y - s * 0.05, s, 2, TEAL_TILES);
    for (int side : {-1, 1})
        drawBanner(b, side * s * 0.5 - (side > 0 ? 0 : s * 0.06), y, s * 0.52, rgb(0x2f7f96));
    // The stairs lead down from the hall's foot, 0.05 s up. Each step is 0.04 s wider than the one
    // above and 0.018 s lower while being 0.02 s high, so they overlap and no gap shows.
    for (int step = 0; step < 4; ++step) {
        b.box(-s * (0.1 + step * 0.02), y - s * 0.05 + step * s * 0.018, s * (0.2 + step * 0.04), s * 0.02);
        b.fillDown(rgb(0xf6eedc), rgb(0xa89c86));
    }
    b.clear();
}

void buildArena(Brush& b, double y, double s, Chance&) {
    mound(b, s * 0.74, y);
    for (double x : {-0.56, -0.3, 0.24, 0.5})
        drawBanner(b, s * x, y - s * 0.18, s * 0.62, x < 0 ? rgb(0xc23a2a) : rgb(0x2f6fb0));
    // Built from the ground up, so that each tier covers part of the floor below it. Half widths
    // shrink from 0.62 to 0.53 and 0.44 s; a tier rises 0.085 s but its wall is 0.1 s high and so
    // reaches down into that floor.
    for (int tier = 0; tier < 3; ++tier) {
        const double half = s * (0.62 - tier * 0.09), top = y - s * (0.06 + tier * 0.085);
        b.box(-half, top, half * 2, s * 0.1, s * 0.03);
        b.fillDown(rgb(0xf0e2c2), rgb(0x8f7f64));
        b.oval(0, top, half, half * 0.16);
        b.fillDown(rgb(0xd8c7a4), rgb(0xfbf2da));
        b.line(rgb(0x6a5a44, 0.6), 1);
    }
    b.clear();
    drawThing(b, "drum", -s * 0.5, y - s * 0.5, s * 0.22, GOLD);
    drawThing(b, "swords", -s * 0.2, y - s * 0.68, s * 0.42, GOLD);
}

void buildHarem(Brush& b, double y, double s, Chance& chance) {
    mound(b, s * 0.72, y);
    drawBlossomTree(b, -s * 0.5, y, s * 0.72, chance, rgb(0xff9fba));
    drawBlossomTree(b, s * 0.52, y, s * 0.62, chance, rgb(0xffc0d0));
    drawHall(b, 0, y, s * 0.98, 2, ROSE_TILES);
    for (int side : {-1, 1}) drawLantern(b, side * s * 0.35, y - s * 0.38, s * 0.1);
}

void buildTrial(Brush& b, double y, double s, Chance& chance) {
    mound(b, s * 0.46, y);
    b.soft(s * 0.05, [&] {
        b.circle(0, y - s * 1.05, s * 0.2);
        b.fillRound(0, y - s * 1.05, s * 0.2, rgb(0xc8fff0, 0.9), rgb(0x60d0c0, 0));
    });
    drawPagoda(b, 0, y, s * 1.12, 5, JADE_TILES);
    drawPine(b, s * 0.34, y, s * 0.46, chance, rgb(0x2f7a58));
}

void buildHouse(Brush& b, double y, double s, Chance& chance) {
    mound(b, s * 0.66, y);
    drawPine(b, s * 0.42, y, s * 0.8, chance, rgb(0x2f7a58), isSnowy);
    drawHall(b, -s * 0.06, y, s * 0.56, 1, INK_TILES);
}

// A watchtower of dressed stone: a gate between lanterns, lit windows above it, a hall on top.
void buildTower(Brush& b, double y, double s, Chance& chance) {
    mound(b, s * 0.5, y);
    const double foot = s * 0.31, top = s * 0.235, high = s * 0.5;
    const auto place = [](double x, double y) { return std::to_string(x) + "," + std::to_string(y) + " "; };
    b.path("M" + place(-foot, y) + "L" + place(-top, y - high) + "L" + place(top, y - high) + "L" +
           place(foot, y) + "Z");
    // The stroke comes before the fill, which covers its inner half; of the 0.012 s only 0.006 s
    // stays visible, outside the wall.
    b.line(rgb(0x3a3026), s * 0.012);
    b.fillDown(rgb(0xe8dcc2), rgb(0x9a8b72));
    b.inside([&] {
        constexpr int ROWS = 11;
        // Rows count from the ground up, and odd ones shift by half a stone. Ten stones of 0.078 s
        // reach from -0.39 to 0.39 s, or from -0.351 to 0.429 s when shifted, which covers the
        // foot's 0.31 s on both sides; b.inside cuts off the rest.
        for (int row = 0; row < ROWS; ++row)
            for (int i = -5; i < 5; ++i) {
                const double wide = s * 0.078;
                b.box((i + (row % 2) * 0.5) * wide, y - high * (row + 1) / ROWS, wide, high / ROWS);
                b.fill(mix(rgb(0xfff4d8), rgb(0x6f604c), chance.next()).alpha(0.22));
                b.line(rgb(0x4a3e30, 0.55), s * 0.005);
            }
        b.clear();
        // The right side lies in shade.
        b.box(s * 0.1, y - high, s * 0.3, high);
        b.fillRound(s * 0.3, y - high * 0.5, s * 0.3, rgb(0x2a2018, 0.4), rgb(0x2a2018, 0));
    });
    b.clear();
    // Lays the outline of an arch and leaves the painting to the caller. The sides are straight up
    // to 0.6 of `tall`; the curve's control points lie at 1.13, so that its crown comes to 0.25 *
    // 0.6 + 0.75 * 1.13, almost exactly `tall`.
    const auto arch = [&](double x, double sill, double half, double tall) {
        b.path("M" + place(x - half, sill) + "L" + place(x - half, sill - tall * 0.6) + "C" +
               place(x - half, sill - tall * 1.13) + place(x + half, sill - tall * 1.13) +
               place(x + half, sill - tall * 0.6) + "L" + place(x + half, sill) + "Z");
    };
    arch(0, y, s * 0.115, s * 0.25);
    // Wide dark, narrower light, then the fill: around the doors this leaves 0.01 s of light frame
    // and outside it 0.007 s of dark rim. Another order would hide one of them.
    b.line(rgb(0x5a4c3a), s * 0.034);
    b.line(rgb(0xf2e8d2), s * 0.02);
    b.fillDown(rgb(0xb23c28), rgb(0x6e1e16));
    b.inside([&] {
        b.box(-s * 0.004, y - s * 0.3, s * 0.008, s * 0.3);
        b.fill(rgb(0x2c0c08));
        for (int row = 0; row < 4; ++row)
            for (double x : {-0.082, -0.048, 0.048, 0.082}) {
                b.circle(x * s, y - s * (0.035 + row * 0.05), s * 0.0085);
                b.fill(GOLD_LIGHT);
            }
        b.clear();
    });
    b.clear();
    for (double x : {-0.13, 0.0, 0.13}) {
        arch(x * s, y - s * 0.335, s * 0.034, s * 0.09);
        b.line(rgb(0x5a3a24), s * 0.018);
        b.fillDown(rgb(0xfff0b0), rgb(0xf0a040));
        // The arch is still part of the path, so this thin stroke runs around the window as well
        // as up its middle bar.
        cairo_move_to(b.cr, x * s, y - s * 0.335);
        cairo_line_to(b.cr, x * s, y - s * 0.42);
        b.line(rgb(0x5a3a24), s * 0.008);
        b.clear();
    }
    for (int side : {-1, 1}) drawLantern(b, side * s * 0.19, y - s * 0.2, s * 0.08);
    // battlements
    for (int i = -3; i <= 3; ++i) {
        // Seven teeth 0.078 s apart and 0.056 s wide end at 0.262 s on either side, just within
        // the ledge painted over their feet, which reaches 0.235 * 1.12 = 0.263 s.
        b.box(i * s * 0.078 - s * 0.028, y - high - s * 0.05, s * 0.056, s * 0.05);
        b.line(rgb(0x3a3026), s * 0.01);
        b.fillDown(rgb(0xf4ead4), rgb(0xb4a68c));
    }
    b.box(-top * 1.12, y - high - s * 0.012, top * 2.24, s * 0.03);
    b.line(rgb(0x3a3026), s * 0.01);
    b.fillDown(rgb(0xf4ead4), rgb(0xa4967c));
    b.clear();
    drawPavilion(b, 0, y - high - s * 0.01, s * 0.52, TEAL_TILES);
    drawThing(b, held, -s * 0.08, y - s * 0.72, s * 0.16, GOLD);
}

// --- Scenery, where nobody lives

// A hill with rocks and trees, in blossom or evergreen.
void grow(Brush& b, double y, double s, Chance& chance, bool blossoms) {
    b.oval(0, y, s * 0.5, s * 0.09);
    b.fillDown(lighter(MEADOW, 0.15), GRASS);
    b.clear();
    drawRock(b, s * 0.1, y - s * 0.01, s * 0.34, chance, rgb(0x8fa79a));
    drawRock(b, -s * 0.26, y + s * 0.01, s * 0.2, chance, rgb(0x7f9c90));
    for (auto [x, size] : {std::pair{0.3, 0.5}, {-0.14, 0.72}, {0.14, 0.42}, {-0.36, 0.4}})
        if (blossoms)
            drawBlossomTree(b, s * x, y, s * size, chance, x < 0 ? rgb(0xffa9be) : rgb(0xffc8d6));
        else
            drawPine(b, s * x, y, s * size * 1.1, chance, rgb(0x2f7a58));
}

// A Build pointer has no room for the blossoms flag, so each variety needs a function of its own.
void buildPines(Brush& b, double y, double s, Chance& chance) {
    grow(b, y, s, chance, false);
}
void buildOrchard(Brush& b, double y, double s, Chance& chance) {
    grow(b, y, s, chance, true);
}

// The same on a rock in the sky, from which a brook falls.
void floatingHill(Brush& b, double y, double s, Chance& chance, bool blossoms) {
    const double top = y - s * 0.3;
    floatingRock(b, s * 0.55, top, chance);
    const double foot = top + s * 0.46;
    auto at = [s](double x, double y) { return std::to_string(s * x) + "," + std::to_string(y); };
    // The brook starts 0.05 s below the middle of the hill, whose front rim, painted later by
    // grow, covers its head; it fades out in the air at 0.46 s.
    b.path("M" + at(0.2, top + s * 0.05) + " L" + at(0.28, top + s * 0.05) + " L" + at(0.3, foot) + " L" +
           at(0.19, foot) + " Z");
    b.fillDown(rgb(0xe8fbff), rgb(0xbfe8f4, 0));
    b.clear();
    grow(b, top, s * 0.9, chance, blossoms);
}

void buildSkyPines(Brush& b, double y, double s, Chance& chance) {
    floatingHill(b, y, s, chance, false);
}
void buildSkyOrchard(Brush& b, double y, double s, Chance& chance) {
    floatingHill(b, y, s, chance, true);
}

} // namespace

// One building in the middle of its picture: shop dungeon treasure sect arena harem trial house tower, or
// mere scenery: pines orchard skypines skyorchard. tilt= leans it as the wheel does at its place, foot= is
// how far below the middle it stands, size= its height; snow lays it on snow, and holds= is the thing in a
// tower's hall.
void paintBuilding(Brush& b, const Piece& piece) {
    static const std::map<std::string, Build> BUILDS = {{"shop", buildShop},
                                                        {"dungeon", buildDungeon},
                                                        {"treasure", buildTreasure},
                                                        {"sect", buildSect},
                                                        {"arena", buildArena},
                                                        {"harem", buildHarem},
                                                        {"trial", buildTrial},
                                                        {"house", buildHouse},
                                                        {"tower", buildTower},
                                                        {"pines", buildPines},
                                                        {"orchard", buildOrchard},
                                                        {"skypines", buildSkyPines},
                                                        {"skyorchard", buildSkyOrchard}};
    // Emptiness is tested first because looks[0] must not be read from an empty list.
    if (piece.looks.empty() || !BUILDS.contains(piece.looks[0]))
        throw ArtError(piece.place, "no building is called so");
    Chance chance(piece.seed());
    // Both variables outlive this call and are shared by the pieces painted on one thread, so they
    // are set anew each time, before the builder runs, and nothing of the previous piece remains.
    isSnowy = piece.is("snow");
    held = piece.settings.contains("holds") ? piece.settings.at("holds") : "lantern";
    // From here on the origin is the picture's middle, tilted. In a picture 200 high the defaults
    // put the foot 84 below the middle and the top of a building of size 160 at 76 above it.
    b.at(b.w / 2, b.h / 2, piece.number("tilt", 0), 1, [&] {
        BUILDS.at(piece.looks[0])(b, piece.number("foot", b.h * 0.42), piece.number("size", b.h * 0.8),
                                  chance);
    });
}

// A sampan with a lantern, on its way to the right.
void paintBoat(Brush& b, const Piece&) {
    // Drawn in units of a 200th of the width, around a point at 0.74 of the height. The height
    // plays no part in the scale: at width 200 the tip at -62 needs a picture at least 84 high.
    b.at(b.w / 2, b.h * 0.74, 0, b.w / 200, [&] {
        b.oval(0, 8, 88, 9);
        b.fill(rgb(0x1d5a70, 0.35));
        b.path("M-90,-14 C-50,6 50,6 92,-20 C70,16 -60,18 -90,-14 Z");
        b.fillDown(rgb(0xc48a50), rgb(0x6a4226));
        b.line(rgb(0x3a2214), 3);
        b.path("M-44,-4 C-42,-46 26,-48 32,-6 Z");
        b.fillDown(rgb(0xe8cf94), rgb(0xa8834a));
        b.line(rgb(0x5a3c20), 3);
        b.path("M56,-14 C54,-38 56,-46 62,-48 C70,-46 70,-32 68,-16 Z");
        b.fillDown(rgb(0x4a7fa8), rgb(0x2c4f70));
        b.path("M48,-46 L62,-62 L78,-46 Z");
        b.fillDown(rgb(0xf0dca8), rgb(0xb8925a));
        b.clear();
        drawLantern(b, -68, -34, 24);
    });
}
