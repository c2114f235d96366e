// Beasts without fur: snake and water dragon, crow, scorpion, and the wooden fighter of the mechanics.
#include <cmath>

#include "beasts.h"
#include "coat.h"
#include "landmarks.h"
#include "pen.h"

namespace {

// Built at the first call and shared from then on. The drawing strings below name these colours by
// key, so a key can't be renamed here alone.
const Palette& paints() {
    static const Palette PAINTS = {
        {"dark", rgb(0x241f24)},  {"gum", rgb(0x7a2530)},   {"tongue", rgb(0xc84a50)},
        {"tooth", rgb(0xf6efd8)}, {"ice", rgb(0xbfe6f2)},   {"brass", rgb(0xd8a848)},
        {"beam", rgb(0xa8763f)},  {"plank", rgb(0xc4935a)}, {"rope", rgb(0xd9c08a)}};
    return PAINTS;
}

// --- Snake and dragon lie in coils

struct Skin {
    Colour back, belly;
};
constexpr Skin BAMBOO_SNAKE = {rgb(0x4f9a4e), rgb(0xe6e2a0)}, WATER_DRAGON = {rgb(0x3d92b8), rgb(0xd6eef2)};

// A length of the body with the broad plates of its belly along one side.
void length(Brush& b, const std::vector<Joint>& joints, const Skin& skin, double shade, double bellySide) {
    // joints run along the middle of the body, each with its radius. bellySide picks by its sign
    // the side on which the belly shows, and 0 leaves it out, as for the coils and tails.
    const std::string path = limb(joints);
    const Colour back = darker(skin.back, shade);
    scales(b, path, back, {joints[0].x, joints[0].y - 60}, 9);
    if (bellySide == 0) return;
    b.path(path);
    b.inside([&] {
        std::vector<Joint> under = joints;
        for (size_t i = 0; i < under.size(); ++i) {
            // The direction at a joint is taken from its two neighbours, and at either end from
            // the joint itself and its one neighbour. So a length with a belly needs at least two
            // joints in different places.
            const Joint &a = joints[i ? i - 1 : 0], &c = joints[std::min(i + 1, joints.size() - 1)];
            // A quarter turn from the body's direction. In the snake's neck the first joint (182,
            // 216) looks towards (190, 196), and with bellySide -1 its belly moves by about (-12,
            // -5), to the left.
            const double way = std::atan2(c.y - a.y, c.x - a.x) + M_PI / 2 * (bellySide > 0 ? 1 : -1);
            under[i].x += std::cos(way) * under[i].radius * 0.8;
            under[i].y += std::sin(way) * under[i].radius * 0.8;
            // Must come after the two shifts, which still need the full radius.
            under[i].radius *= 0.55;
        }
        const std::string belly = limb(under);
        // The belly is drawn inside the body's outline, so whatever of it sticks out at the side
        // is cut off there.
        b.path(belly);
        b.line(darker(skin.back, 0.5), 1.6);
        b.fill(darker(skin.belly, shade));
        b.inside([&] {
            b.clear();
            // Six ribs for each stretch between joints, at t from 0 to 5/6. The one at t = 1 is
            // left to the next stretch as its first, so no rib is drawn twice.
            for (size_t i = 0; i + 1 < under.size(); ++i)
                for (int step = 0; step < 6; ++step) {
                    const double t = step / 6.0, x = under[i].x + (under[i + 1].x - under[i].x) * t,
                                 y = under[i].y + (under[i + 1].y - under[i].y) * t,
                                 r = under[i].radius * 1.6,
                                 way = std::atan2(under[i + 1].y - under[i].y, under[i + 1].x - under[i].x) +
                                       M_PI / 2;
                    // Each rib reaches 1.6 radii to both sides, more than the belly is wide, and
                    // the clip trims it to the edge.
                    cairo_move_to(b.cr, x - std::cos(way) * r, y - std::sin(way) * r);
                    cairo_line_to(b.cr, x + std::cos(way) * r, y + std::sin(way) * r);
                }
            b.line(darker(skin.belly, 0.45).alpha(0.8), 1.2);
            b.clear();
        });
        b.clear();
    });
    b.clear();
}

// The order gives the depth: the rear of the lower ring, its front, then the rear and the front of
// the upper one. Both rear lengths are darkened by about 0.4, so they seem to lie in shadow.
void coils(Brush& b, const Skin& skin) {
    length(b, {{30, 236, 18}, {70, 216, 20}, {120, 208, 20}, {172, 216, 20}, {212, 236, 18}}, skin, 0.4, 0);
    length(b, {{28, 238, 18}, {58, 254, 20}, {120, 258, 22}, {184, 254, 20}, {214, 236, 18}}, skin, 0.04, 0);
    length(b, {{56, 204, 14}, {90, 190, 17}, {130, 186, 18}, {186, 204, 14}}, skin, 0.42, 0);
    length(b, {{54, 206, 15}, {82, 222, 18}, {122, 226, 20}, {164, 222, 18}, {190, 204, 16}}, skin, 0, 0);
}

// Starts at (196, 244), the very joint that python gives for this part, so the tail swings from
// its root. The radius falls from 14 to 1 for a pointed end.
void snakeTail(Brush& b) {
    length(b, {{196, 244, 14}, {226, 222, 9}, {230, 190, 6}, {220, 168, 1}}, BAMBOO_SNAKE, 0.1, 0);
}
void snakeBody(Brush& b) {
    coils(b, BAMBOO_SNAKE);
}

// An open mouth from the side: the fangs, the tongue, the jaws.
void snakeHead(Brush& b) {
    // The neck rises from the coils to the skull, with the belly on the left, where the mouth
    // opens. It comes first so that the head covers its upper end.
    length(b,
           {{182, 216, 16},
            {190, 196, 18},
            {172, 168, 21},
            {132, 146, 22},
            {116, 112, 21},
            {126, 78, 19},
            {108, 58, 17}},
           BAMBOO_SNAKE, 0, -1);
    // The head has coordinates of its own from here on: its eye at (50, 14) lands at (6 + 50 *
    // 1.1, 22 + 14 * 1.1), which is (61, 37.4) in the beast.
    b.at(6, 22, 0, 1.1, [&] {
        sketch(b,
               "tongue/3: M46,52 C30,56 18,52 8,60 M8,60 L-6,56 M8,60 L-2,70 | gum: M16,28 C40,24 66,30 "
               "84,44 C76,62 52,78 30,78 C44,68 50,54 44,44 Z | >tongue: M44,50 C60,48 70,52 76,56 L54,70 Z",
               paints());
        scales(b, "M88,38 C92,58 74,80 50,86 C36,90 22,86 20,80 C34,80 48,70 56,58 C64,48 76,42 88,38 Z",
               lighter(BAMBOO_SNAKE.belly, 0.1), {20, 84}, 7);
        // The fangs come before the upper skull, which then hides their roots.
        points(b, 24, 27, 18, 26, 1, 24, -12, rgb(0xf6efd8));
        points(b, 36, 31, 30, 29, 1, 17, -12, rgb(0xf6efd8));
        points(b, 28, 80, 35, 77, 1, 9, 0, rgb(0xf6efd8));
        scales(b,
               "M8,18 C10,8 26,0 48,-4 C74,-8 98,6 104,28 C106,42 98,52 86,50 C70,40 50,34 28,32 C14,32 6,28 "
               "8,18 Z",
               BAMBOO_SNAKE.back, {8, 20}, 7);
        sketch(b, "dark!: M14,18 C16,14 21,15 20,19 C18,21 15,21 14,18 Z", paints());
        b.path("M46,26 C62,28 80,36 96,44 M34,12 C42,4 58,0 72,4");
        b.line(darker(BAMBOO_SNAKE.back, 0.6).alpha(0.8), 2);
        b.path("M60,-3 L70,6 L80,-1 M80,0 L88,10 L98,12");
        b.line(rgb(0xd8d66a), 2.4);
        b.clear();
        beastEye(b, 50, 14, 8.5, -16, rgb(0xf6c936), true);
        // The brow has to follow the eye, since it overlaps its upper rim and gives it its angry
        // look.
        mass(b, "M36,10 C42,2 56,0 66,8 C58,6 46,8 36,14 Z", darker(BAMBOO_SNAKE.back, 0.25));
    });
}

// The shape is drawn for a size of 10 with its root at (0, 0), and reaches 32 from there. A size
// of 14 thus makes it 44.8 long.
void fin(Brush& b, double x, double y, double turn, double size) {
    b.at(x, y, turn, size / 10, [&] {
        b.path("M0,-8 C8,-14 20,-18 30,-16 L22,-9 L32,-5 L22,-1 L30,5 C20,8 8,8 0,6 Z");
        b.line(darker(WATER_DRAGON.back, 0.6), 1.6);
        b.fillDown(rgb(0xe8fbff, 0.95), rgb(0x7cc8e0, 0.95));
        b.path("M2,-4 L24,-14 M2,-1 L27,-5 M2,2 L24,3");
        b.line(rgb(0x3d92b8, 0.7), 1.1);
        b.clear();
    });
}

void dragonTail(Brush& b) {
    length(b, {{196, 244, 14}, {226, 218, 10}, {222, 180, 7}, {232, 156, 3}}, WATER_DRAGON, 0.1, 0);
    // Two fins from almost the same spot, turned 40 apart, make the fork at the end of the tail.
    fin(b, 230, 164, -70, 14);
    fin(b, 230, 162, -110, 12);
}
void dragonBody(Brush& b) {
    // The fins come before the coils, which cover their roots.
    fin(b, 186, 190, -40, 13);
    fin(b, 206, 226, -20, 13);
    coils(b, WATER_DRAGON);
    // it rises from broken ice
    for (const auto& [x, high, wide] : {std::tuple{18.0, 34.0, 15.0},
                                        {46.0, 22.0, 15.0},
                                        {94.0, 15.0, 20.0},
                                        {150.0, 18.0, 20.0},
                                        {196.0, 28.0, 16.0},
                                        {222.0, 40.0, 12.0}}) {
        // A shard stands on the line at 276 and has its peak left of its middle. The first one
        // runs from 3 to 33 with the peak at (12, 242). All of them are drawn after the coils and
        // so stand before them.
        b.path("M" + spot(x - wide, 276) + "L" + spot(x - wide * 0.4, 276 - high) + "L" +
               spot(x + wide * 0.3, 276 - high * 0.8) + "L" + spot(x + wide, 276) + "Z");
        b.line(rgb(0x4a86a2), 1.5);
        b.fillDown(rgb(0xf6feff, 0.95), rgb(0x9ed2e6, 0.95));
        // An edge from the peak down to the base divides the shard into two faces.
        b.path("M" + spot(x - wide * 0.4, 276 - high) + "L" + spot(x - wide * 0.1, 276));
        b.line(rgb(0x5c9ab4, 0.7), 1.1);
    }
    b.clear();
}
void dragonClaw(Brush& b) {
    // Ends near (74, 190), where dragonTalons begins. The two overlap there, so that no gap opens
    // when the foot turns about its own joint.
    scales(b, limb({{118, 150, 13}, {88, 168, 10}, {74, 190, 8}}), WATER_DRAGON.back, {130, 120}, 7);
}
void dragonTalons(Brush& b) {
    scales(b, limb({{76, 184, 8}, {60, 200, 7}, {50, 204, 8}}), WATER_DRAGON.back, {90, 170}, 7);
    for (const auto& [turn, size] : {std::pair{150.0, 17.0}, {185.0, 19.0}, {220.0, 17.0}, {80.0, 14.0}})
        b.at(48, 204, turn, size / 20, [&] {
            mass(b, "M0,-5 C8,-8 14,-6 16,-2 L14,5 C8,7 2,6 0,4 Z", WATER_DRAGON.back);
            b.path("M14,-4 C24,-6 30,0 32,8 C26,4 20,5 13,5 Z");
            b.line(rgb(0x1c2a30), 1.5);
            b.fill(rgb(0xf0f4ee));
            b.clear();
        });
}
void dragonHead(Brush& b) {
    for (const auto& [x, y, turn, size] : {std::tuple{206.0, 190.0, -10.0, 13.0},
                                           {190.0, 158.0, -34.0, 15.0},
                                           {156.0, 132.0, -50.0, 14.0},
                                           {140.0, 100.0, -8.0, 14.0},
                                           {146.0, 76.0, -16.0, 13.0}})
        fin(b, x, y, turn, size);
    // Follows the fins on the back of the neck and hides their roots. The joints are nearly those
    // of the snake, with the belly on the same side.
    length(b,
           {{182, 216, 16},
            {190, 196, 18},
            {172, 168, 21},
            {134, 146, 22},
            {118, 112, 20},
            {126, 82, 19},
            {108, 62, 18}},
           WATER_DRAGON, 0, -1);
    b.at(4, 26, 0, 1.08, [&] {
        // mane and antlers stream backwards
        fur(b, "M78,-4 C100,-8 118,6 120,30 C122,54 108,74 90,78 C92,56 84,30 78,-4 Z", rgb(0xe6f6fa),
            {40, 26}, 22);
        // The far antler is the same shape moved 10 to the left and darker. It comes first, so the
        // near one lies over it.
        for (double far : {10.0, 0.0})
            mass(b,
                 "M" + spot(62 - far, 2) + "C" + spot(64 - far, -14) + spot(72 - far, -24) +
                     spot(74 - far, -42) + "C" + spot(82 - far, -34) + spot(82 - far, -26) +
                     spot(80 - far, -20) + "C" + spot(92 - far, -26) + spot(108 - far, -30) +
                     spot(124 - far, -42) + "C" + spot(120 - far, -28) + spot(110 - far, -20) +
                     spot(100 - far, -15) + "L" + spot(120 - far, -12) + "C" + spot(104 - far, -6) +
                     spot(88 - far, -4) + spot(76 - far, 8) + "Z",
                 far > 0 ? rgb(0xa88a4a) : rgb(0xe2c274));
        sketch(b,
               "gum: M14,34 C36,32 60,38 78,46 C70,64 48,78 28,78 C42,66 46,54 40,46 Z | >tongue: M22,70 "
               "C34,60 46,52 66,54 L54,72 Z",
               paints());
        scales(b, "M84,42 C86,62 70,82 46,86 C32,88 20,84 18,76 C32,78 46,68 52,58 C60,48 74,44 84,42 Z",
               WATER_DRAGON.belly, {16, 80}, 7);
        // Teeth of the lower jaw, drawn before the skull. Those of the upper jaw follow after it
        // and hang down in front.
        points(b, 52, 66, 24, 77, 5, 7, 0, rgb(0xf6efd8));
        fur(b, "M50,84 C60,84 74,76 80,66 L84,78 C78,92 66,98 52,98 Z", rgb(0xe6f6fa), {40, 60}, 12);
        scales(b,
               "M2,22 C0,12 10,6 20,8 C28,10 34,12 40,4 C52,-8 78,-8 92,10 C100,24 98,44 86,50 C70,42 50,38 "
               "30,38 C14,40 4,34 2,22 Z",
               WATER_DRAGON.back, {4, 24}, 7);
        points(b, 52, 40, 16, 38, 6, 7, 0, rgb(0xf6efd8));
        points(b, 20, 38, 13, 37, 1, 15, -8, rgb(0xf6efd8));
        mass(b, "M4,18 C6,8 18,6 22,14 C22,20 10,24 4,18 Z", lighter(WATER_DRAGON.back, 0.2));
        sketch(b, "dark!: M8,17 C10,13 16,13 15,18 C13,20 9,20 8,17 Z", paints());
        beastEye(b, 54, 18, 9, -18, rgb(0xffd24a), true);
        // Fur for a brow, laid over the upper part of the eye that was just drawn.
        fur(b, "M36,10 C44,0 60,-2 70,8 C60,6 46,8 36,14 Z", rgb(0xe6f6fa), {34, 14}, 9);
        // whiskers
        sketch(b,
               "ice-3/4.4: M14,26 C-6,34 -4,52 -16,64 | ice/2.6: M14,26 C-6,34 -4,52 -16,64 | ice-3/4.4: "
               "M22,28 C10,52 18,74 4,96 | ice/2.6: M22,28 C10,52 18,74 4,96",
               paints());
    });
}

// --- The crow of fire

constexpr Colour EMBER = rgb(0xc23a20), COAL = rgb(0x4a2026), BLAZE = rgb(0xffc04a);

void crowTail(Brush& b) {
    // The two angles are the first and the last of the fan, here 20 and 100, followed by the
    // length of the feathers and their number.
    pinions(b, 156, 192, 20, 100, 84, 7, EMBER, BLAZE);
}
void crowFarWing(Brush& b) {
    // The long feathers first, then a shorter row from the same root that covers where they begin.
    // Both are darker than in crowWing, since this wing is on the far side.
    pinions(b, 112, 122, -178, -112, 128, 8, darker(EMBER, 0.25), darker(BLAZE, 0.12));
    pinions(b, 112, 122, -172, -114, 76, 6, COAL, darker(EMBER, 0.1));
}
void crowBody(Brush& b) {
    for (const auto& [x, way] : {std::pair{112.0, -1.0}, {146.0, 1.0}}) {
        // The thighs are drawn before the trunk, whose plumage covers their upper ends.
        plumage(b, limb({{x + 6, 200, 17}, {x, 222, 8}}), darker(EMBER, 0.3), {x, 150}, 9);
        sketch(b,
               "brass-3/6: M" + spot(x, 224) + "L" + spot(x - 4, 258) + "| brass/3.4: M" + spot(x, 224) +
                   "L" + spot(x - 4, 258),
               paints());
        // Toes are counted from the ankle at x - 4: for the leg at 112 they end at 84, 96, 112 and
        // 123. Each ends in a dark claw that bends further down.
        for (double toe : {-24.0, -12.0, 4.0, 15.0})
            sketch(b,
                   "brass-3/7: M" + spot(x - 4, 257) + "Q" + spot(x - 4 + toe * 0.6, 254) +
                       spot(x - 4 + toe, 268) + "| brass/4: M" + spot(x - 4, 257) + "Q" +
                       spot(x - 4 + toe * 0.6, 254) + spot(x - 4 + toe, 268) + "| dark/3: M" +
                       spot(x - 4 + toe, 268) + "Q" + spot(x - 6 + toe * 1.1, 270) +
                       spot(x - 7 + toe * 1.1, 275),
                   paints());
    }
    plumage(b, limb({{112, 122, 28}, {124, 152, 38}, {142, 184, 30}, {158, 204, 14}}), EMBER, {104, 40}, 13);
    // A lighter breast on top of the trunk, drawn as a limb of its own.
    plumage(b, limb({{98, 138, 14}, {104, 164, 18}, {124, 190, 12}}), BLAZE, {100, 60}, 10);
}
void crowWing(Brush& b) {
    // Three rows of feathers, 134, 88 and 50 long, are laid from the longest to the shortest, so
    // each row covers the roots of the one below it. The shoulder then hides where the last row
    // starts.
    pinions(b, 132, 128, -78, 22, 134, 11, EMBER, BLAZE);
    pinions(b, 132, 128, -70, 12, 88, 9, darker(EMBER, 0.22), EMBER);
    pinions(b, 130, 128, -70, 10, 50, 7, COAL, darker(EMBER, 0.2));
    plumage(b, limb({{124, 134, 14}, {140, 122, 13}, {154, 108, 8}}), COAL, {116, 130}, 9);
}
void crowHead(Brush& b) {
    // a crest of flames
    for (const auto& [turn, size] : {std::pair{-62.0, 44.0}, {-40.0, 54.0}, {-18.0, 46.0}})
        pinions(b, 104, 74, turn, turn, size, 1, EMBER, BLAZE);
    // Drawn over the crest, whose feathers start at (104, 74) within the head. Each flame there is
    // a fan of a single feather, with the same angle at both ends.
    plumage(b, limb({{112, 128, 24}, {102, 100, 22}, {94, 82, 25}}), EMBER, {76, 70}, 10);
    plumage(b, "M66,74 C68,56 86,50 102,56 C118,64 120,86 108,98 C94,104 74,98 66,88 Z", COAL, {60, 80}, 8);
    sketch(b,
           "gum: M70,82 L36,84 L38,98 L72,94 Z | >tongue: M66,88 L44,90 L46,94 L66,94 Z | dark: M74,92 "
           "C60,100 46,104 34,106 C44,98 56,92 66,88 Z | dark: M76,68 C58,62 36,68 22,88 C34,82 52,84 72,86 "
           "C78,82 80,74 76,68 Z | >shine!: M72,70 C56,66 42,70 30,80 L34,78 C46,74 60,72 74,74 Z | "
           "ink+3/1.4: M60,74 L52,75",
           paints());
    beastEye(b, 86, 74, 8, -14, rgb(0xffc030), false);
    // A lid that cuts across the top of the eye, so it must come after beastEye.
    b.path("M74,66 C82,60 94,62 100,70 C92,66 82,66 74,70 Z");
    b.line(darker(COAL, 0.6), 1);
    b.fill(lighter(COAL, 0.1));
    b.clear();
}

// --- The scorpion of the sands

constexpr Colour SHELL = rgb(0xc08a3e), SHELL_DARK = rgb(0x8a5a2a);

// A bulging plate around (x, y), with wide as half its width. The curves don't reach their
// handles: it rises 0.75 of high above the middle line and falls 0.6 below it. With high at 42
// that is 31.5 and 25.2.
void plate(Brush& b, double x, double y, double turn, double wide, double high, Colour shell) {
    b.at(x, y, turn, 1, [&] {
        mass(b,
             "M" + spot(-wide, 0) + "C" + spot(-wide, -high) + spot(wide, -high) + spot(wide, 0) + "C" +
                 spot(wide, high * 0.8) + spot(-wide, high * 0.8) + spot(-wide, 0) + "Z",
             shell);
        // A gleam left of the middle along the upper side. It turns with the plate, so it shows
        // the plate's own upper side rather than a fixed light.
        b.path("M" + spot(-wide * 0.6, -high * 0.42) + "C" + spot(-wide * 0.3, -high * 0.66) +
               spot(wide * 0.1, -high * 0.68) + spot(wide * 0.4, -high * 0.56));
        b.line(rgb(0xfff4d0, 0.65), 2.2);
        b.clear();
    });
}

void scorpionTail(Brush& b) {
    // A dark core for the whole tail. It shows between the rings and joins them.
    mass(b, limb({{176, 216, 18}, {212, 186, 15}, {224, 136, 14}, {204, 84, 13}, {160, 60, 12}}), SHELL_DARK);
    constexpr struct {
        double x, y, turn, size;
    } RINGS[] = {{188, 208, 56, 21}, {209, 185, 40, 20}, {221, 154, 14, 19}, {223, 124, -8, 18},
                 {212, 97, -34, 17}, {189, 75, -58, 16}, {164, 62, -78, 15}};
    // The rings go from root to tip and shrink from 21 to 15. Each lies over the end of the one
    // before, and the sting drawn next covers the last.
    for (const auto& ring : RINGS)
        plate(b, ring.x, ring.y, ring.turn, ring.size * 1.25, ring.size * 1.15, SHELL);
    mass(b,
         "M150,54 C134,46 114,54 108,70 C104,84 96,94 84,100 C104,104 124,98 134,86 C146,84 156,72 150,54 Z",
         rgb(0x9c3a24));
    b.path("M142,58 C130,54 120,60 116,70");
    b.line(rgb(0xffe0c0, 0.7), 2.4);
    b.clear();
    // A drop just under the sting, whose tip is at (84, 100).
    b.circle(84, 106, 3);
    b.fillRound(84, 106, 4, rgb(0xe6ff9a), rgb(0x86c040));
    b.clear();
}
// A leg in three pieces whose foot stands `reach` beside its root.
void scorpionLeg(Brush& b, double x, double y, double reach, Colour shell) {
    // The knee stands above the root and the shin below it, while the foot is at 274 whatever y
    // is, so all legs share one ground. With x = 92, y = 208 and reach = -54 the knee is at about
    // (69, 192) and the foot at x = 38.
    const double knee = x + reach * 0.42, shin = x + reach * 0.8;
    // From the foot upwards, so that each upper piece covers the joint with the one below.
    mass(b, limb({{shin, y + 8, 4.6}, {x + reach * 0.94, 258, 3.2}, {x + reach, 274, 0.8}}), shell);
    mass(b, limb({{knee, y - 16, 5.4}, {shin, y + 8, 4.6}}), shell);
    mass(b, limb({{x, y, 7}, {knee, y - 16, 6}}), shell);
}
void scorpionBody(Brush& b) {
    // The legs of the far side are darker, have their roots higher up, and are drawn before the
    // body. Those of the near side follow after it.
    for (const auto& [x, reach] : {std::pair{92.0, -54.0}, {116.0, -30.0}, {150.0, 54.0}, {170.0, 74.0}})
        scorpionLeg(b, x, 208, reach, SHELL_DARK);
    // Counted down from the tail so that each plate overlaps the one behind it. They stand on edge
    // by the turn of 90 and grow towards the head: half their width is 26 at (188.5, 213) and 38
    // at (116, 220).
    for (int i = 5; i >= 0; --i)
        plate(b, 116 + i * 14.5, 220 - i * 1.4, 90, 38 - i * 2.4, 22, i % 2 ? SHELL : lighter(SHELL, 0.07));
    for (const auto& [x, reach] : {std::pair{100.0, -44.0}, {124.0, -24.0}, {150.0, 40.0}, {172.0, 62.0}})
        scorpionLeg(b, x, 240, reach, SHELL);
}
// A pincer whose joint is at (0, 0), opening to the left.
void pincer(Brush& b, Colour shell) {
    mass(b, "M0,-12 C-16,-26 -42,-26 -58,-12 C-64,-4 -72,0 -82,0 C-68,8 -54,4 -44,2 C-34,6 -14,12 0,10 Z",
         shell);
    // The lower finger is darker and lies over the palm. The teeth come last, in the gap between
    // both fingers.
    mass(b, "M-18,8 C-30,18 -50,22 -74,14 C-62,12 -52,8 -44,4 C-34,0 -24,0 -18,8 Z", darker(shell, 0.14));
    points(b, -46, 3, -68, 3, 4, 4, 0, rgb(0xf2e2b8));
    b.path("M-10,-12 C-22,-20 -38,-20 -50,-12");
    b.line(rgb(0xfff4d0, 0.65), 2.6);
    b.clear();
}
void scorpionFarArm(Brush& b) {
    mass(b, limb({{100, 200, 11}, {96, 172, 10}, {78, 158, 11}}), SHELL_DARK);
}
void scorpionFarPincer(Brush& b) {
    // The joint of the pincer is set near the end of the arm at (78, 158), and scorpion names the
    // same spot as the joint of this part.
    b.at(80, 158, 20, 0.92, [&] { pincer(b, SHELL_DARK); });
}
void scorpionArm(Brush& b) {
    mass(b, limb({{90, 238, 12}, {66, 250, 11}, {50, 236, 12}}), SHELL);
}
void scorpionPincer(Brush& b) {
    b.at(50, 234, 4, 1.02, [&] { pincer(b, SHELL); });
}
void scorpionHead(Brush& b) {
    // The turn of 96 sets the plate almost upright, as those of the body are, and its size of 42
    // lets it cover the foremost of them.
    plate(b, 92, 218, 96, 42, 42, lighter(SHELL, 0.08));
    // eyes on its crown and along the rim, jaws below
    for (const auto& [x, y, size] : {std::tuple{86.0, 202.0, 5.4},
                                     {80.0, 214.0, 6.2},
                                     {74.0, 194.0, 2.8},
                                     {69.0, 201.0, 2.8},
                                     {66.0, 209.0, 2.8}}) {
        // The bright middle and the white gleam are both moved up and left by a share of the size,
        // so large and small eyes seem lit from one side.
        b.circle(x, y, size);
        b.line(rgb(0x2a1a10), 1.6);
        b.fillRound(x - size * 0.3, y - size * 0.4, size * 1.4, rgb(0xff7a4a), rgb(0x3a0e0a));
        b.circle(x - size * 0.35, y - size * 0.4, size * 0.28);
        b.fill(rgb(0xffffff, 0.9));
    }
    b.clear();
    // The jaws overlap the lower rim of the head plate and so have to be drawn after it.
    mass(b, "M68,226 C54,224 46,232 48,244 C56,240 66,242 74,236 Z", SHELL_DARK);
    mass(b, "M78,232 C68,236 64,246 70,254 C76,248 84,246 88,238 Z", SHELL_DARK);
}

// --- The wooden fighter

constexpr Colour BEAM = rgb(0xa8743e), PLANK = rgb(0xc8955a), BRASS = rgb(0xdcae50);

// A field of wood with its grain along x, or down.
void wood(Brush& b, const std::string& path, Colour tone, bool isUpright) {
    mass(b, path, tone);
    // The outline is set again, because its extents are measured next and inside cuts the grain to
    // it.
    b.path(path);
    double left, top, right, bottom;
    cairo_path_extents(b.cr, &left, &top, &right, &bottom);
    // The grain depends on the upper left corner alone: slab(62, 80, ...) gives 310 + 880 + 700,
    // about 1890. The 700 keeps the sum above zero for parts near the origin, as turning a
    // negative double into uint32_t is undefined.
    Chance chance(static_cast<uint32_t>(left * 5 + top * 11 + 700));
    b.inside([&] {
        b.clear();
        // from and to run across the grain and length along it, so one loop serves both
        // directions.
        const double from = isUpright ? left : top, to = isUpright ? right : bottom,
                     length = isUpright ? bottom - top : right - left;
        for (double at = from + 2; at < to; at += chance.between(3, 6)) {
            // Both handles bend by the same amount in opposite directions, which makes a slight
            // wave whose ends stay at the same distance from the edge.
            const double bend = chance.between(-2.5, 2.5);
            if (isUpright) {
                cairo_move_to(b.cr, at, top);
                cairo_curve_to(b.cr, at + bend, top + length * 0.3, at - bend, top + length * 0.7, at,
                               bottom);
            } else {
                cairo_move_to(b.cr, left, at);
                cairo_curve_to(b.cr, left + length * 0.3, at + bend, left + length * 0.7, at - bend, right,
                               at);
            }
        }
        b.line(darker(tone, 0.5).alpha(0.4), 0.9);
        b.clear();
    });
    b.clear();
}
// Takes a corner and a size, not two corners: slab(62, 80, 120, 20) ends at (182, 100).
std::string slab(double x, double y, double wide, double high) {
    return "M" + spot(x, y) + "L" + spot(x + wide, y) + "L" + spot(x + wide, y + high) + "L" +
           spot(x, y + high) + "Z";
}
// The end of a tenon that looks out of its mortise, with the wedge that holds it.
void tenon(Brush& b, double x, double y, double size) {
    // Centred on (x, y) and 2 * size wide by 1.4 * size high. The wedge is as high as the tenon,
    // so it seems to split it from edge to edge.
    b.path(slab(x - size, y - size * 0.7, size * 2, size * 1.4));
    b.line(darker(BEAM, 0.7), 1.6);
    b.fillDown(lighter(PLANK, 0.3), PLANK);
    b.path(slab(x - size * 0.22, y - size * 0.7, size * 0.44, size * 1.4));
    b.fill(darker(BEAM, 0.45));
    b.clear();
}
// Besides fixing a joint to the eye, a peg hides where two pieces of wood meet. It is therefore
// drawn after them.
void peg(Brush& b, double x, double y, double size) {
    b.circle(x, y, size);
    b.line(darker(BEAM, 0.7), 1.6);
    b.fillRound(x - size * 0.3, y - size * 0.3, size * 1.4, lighter(PLANK, 0.35), BEAM);
    b.circle(x, y, size * 0.45);
    b.line(darker(BEAM, 0.5), 1);
    b.clear();
}
// Each turn lies 4 below the last and rises by 2 to the right. Three turns need 8 in height,
// besides the thickness of the rope.
void lashing(Brush& b, double x, double y, double wide, int turns) {
    for (int i = 0; i < turns; ++i)
        sketch(b,
               "rope-4/4.6: M" + spot(x, y + i * 4) + "L" + spot(x + wide, y + i * 4 - 2) + "| rope/2.8: M" +
                   spot(x, y + i * 4) + "L" + spot(x + wide, y + i * 4 - 2),
               paints());
}

void automatonLegs(Brush& b) {
    // foot is the left measure of the lower leg: for the leg from 88 to 70 the knee's peg sits at
    // (85, 226). Thigh and shin overlap between 224 and 228, under that peg.
    for (const auto& [x, foot] : {std::pair{88.0, 70.0}, {140.0, 138.0}}) {
        wood(b,
             "M" + spot(x, 184) + "L" + spot(x + 22, 184) + "L" + spot(foot + 26, 228) + "L" +
                 spot(foot + 4, 228) + "Z",
             BEAM, true);
        wood(b,
             "M" + spot(foot + 4, 224) + "L" + spot(foot + 26, 224) + "L" + spot(foot + 30, 264) + "L" +
                 spot(foot + 6, 264) + "Z",
             PLANK, true);
        lashing(b, foot + 4, 242, 24, 3);
        wood(b,
             "M" + spot(foot - 12, 275) + "L" + spot(foot - 8, 260) + "L" + spot(foot + 36, 260) + "L" +
                 spot(foot + 38, 275) + "Z",
             BEAM, false);
        peg(b, foot + 15, 226, 9);
    }
    // The hip beam follows the legs and covers the tops of the thighs, which begin at 184.
    wood(b, slab(78, 174, 90, 20), BEAM, false);
    tenon(b, 84, 184, 9);
    tenon(b, 162, 184, 9);
}
void automatonTrunk(Brush& b) {
    // The legs are no part of their own in automaton. Drawn from here, they belong to the hips and
    // move with them, behind the trunk.
    automatonLegs(b);
    // An open frame, and what drives it behind the bars.
    b.path(slab(80, 92, 84, 88));
    b.fill(rgb(0x2a1b12));
    b.clear();
    // The cogs are painted on the dark field before any wood, so that posts, beams and brace pass
    // in front of them.
    drawCog(b, 108, 126, 25, 12, BRASS);
    drawCog(b, 144, 146, 19, 10, lighter(BEAM, 0.1));
    drawCog(b, 110, 166, 15, 8, rgb(0x9fb0b6));
    // Posts first, then the beams across their ends, then the slanting brace. The tenons sit where
    // beams and posts cross and have to come last.
    for (double x : {74.0, 154.0}) wood(b, slab(x, 82, 16, 102), PLANK, true);
    wood(b, slab(62, 80, 120, 20), BEAM, false);
    wood(b, slab(76, 168, 92, 14), BEAM, false);
    wood(b, "M86,100 L96,100 L160,168 L150,168 Z", PLANK, true);
    for (double x : {82.0, 162.0}) {
        tenon(b, x, 90, 8);
        tenon(b, x, 175, 7);
    }
    lashing(b, 110, 128, 26, 3);
    peg(b, 122, 90, 6);
}
void automatonFarUpper(Brush& b) {
    wood(b, limb({{180, 96, 10}, {206, 134, 9}}), BEAM, true);
    // The peg sits at (178, 94), the joint that automaton gives for this arm, so it stays in place
    // while the arm turns.
    peg(b, 178, 94, 13);
}
// A shield made of a door's planks.
void automatonFarLower(Brush& b) {
    wood(b, limb({{206, 132, 9}, {196, 168, 8}}), PLANK, true);
    peg(b, 206, 133, 9);
    // The shield hides most of the forearm. Its planks run upright, and the bands and the boss are
    // laid over them.
    wood(b, "M178,138 L218,132 L226,196 L204,214 L182,200 Z", BEAM, true);
    sketch(b,
           "brass/4: M180,152 L220,146 M182,186 L224,180 | brass: " + disc(202, 168, 8) +
               "| brass+4: " + disc(202, 168, 3),
           paints());
}
void automatonUpper(Brush& b) {
    wood(b, limb({{64, 96, 11}, {36, 124, 10}}), BEAM, true);
    peg(b, 64, 95, 14);
    // A cog on the shoulder's peg shares its centre, which is also the joint of this part.
    drawCog(b, 64, 95, 9, 8, BRASS);
}
// The blade and its guard are drawn first, and the forearm then covers the end where they are
// fixed. Arm and peg start at (36, 124), the elbow where automatonUpper ends.
void automatonLower(Brush& b) {
    // a sabre in place of a hand
    sketch(b,
           "steel: M20,74 C6,50 2,24 12,-6 C20,16 26,42 34,70 Z | steel+5/1.6: M14,8 C14,34 20,54 26,70 | "
           "brass: M10,80 L10,72 L44,66 L46,74 Z",
           paints());
    wood(b, limb({{36, 124, 10}, {28, 82, 9}}), PLANK, true);
    lashing(b, 20, 92, 20, 3);
    peg(b, 36, 124, 10);
}
// Carved from a block like a mask of the stage: no more than brows, eyes and a jaw that claps.
void automatonHead(Brush& b) {
    wood(b, slab(108, 64, 20, 22), BEAM, true);
    wood(b, "M88,8 C96,-2 134,-4 146,10 C152,30 150,52 142,66 L134,74 L100,74 L90,64 C82,48 82,26 88,8 Z",
         PLANK, true);
    // The jaw is a piece of its own over the lower part of the mask, with its grain across while
    // that of the mask runs down. The teeth are set along its upper edge.
    wood(b, "M96,56 L138,56 L134,82 C124,88 108,88 100,80 Z", BEAM, false);
    points(b, 104, 57, 130, 57, 5, 6, 0, rgb(0xf0dfb0));
    sketch(b,
           "dark!: M92,30 C98,26 108,30 110,38 C104,42 94,40 92,30 Z M140,28 C134,26 124,30 122,38 C128,42 "
           "138,38 140,28 Z | beam-1: M88,24 L112,33 L111,26 L92,18 Z M146,22 L120,33 L121,26 L140,17 Z | "
           "beam: M113,32 L119,32 L123,50 L109,50 Z | "
           "dark/1.2: M94,46 C98,52 98,56 94,60 M140,44 C136,50 136,56 139,60 | red: M112,6 L120,6 L118,20 "
           "L114,20 Z",
           paints());
    // Glowing pupils inside the dark sockets, so they can only follow the sketch of the face.
    for (double x : {102.0, 131.0}) {
        b.circle(x, 34.5, 3);
        b.fillRound(x, 34.5, 4, rgb(0xfff2a8), rgb(0xf08a2a));
    }
    b.clear();
    // Two pegs at the upper corners of the jaw look like its hinges.
    peg(b, 96, 62, 4.5);
    peg(b, 138, 62, 4.5);
}

} // namespace

// The parts are listed from back to front, each with its slot, its joint and what draws it. Tail
// and body use the slots hair and hips. The last four numbers frame the face: 124 wide and 108
// high, so paintBeast scales a head by 124.
Beast python() {
    return {{{"hair", 196, 244, snakeTail}, {"hips", 120, 235, snakeBody}, {"head", 186, 204, snakeHead}},
            0,
            0,
            {0, 14, 124, 122}};
}
// The near leg follows the head, so it lies in front of the neck. Its joints are those where the
// limbs of dragonClaw and dragonTalons begin, give or take a few units.
Beast dragon() {
    return {{{"hair", 196, 244, dragonTail},
             {"hips", 120, 235, dragonBody},
             {"head", 186, 204, dragonHead},
             {"near", 118, 150, dragonClaw},
             {"nearhand", 76, 186, dragonTalons}},
            26,
            -24,
            {-8, -16, 134, 126}};
}
// The far wing comes before tail and body and the near wing after them, which puts the body
// between the two. The head is last and covers the shoulder.
Beast crow() {
    return {{{"far", 112, 122, crowFarWing},
             {"hair", 154, 190, crowTail},
             {"hips", 130, 235, crowBody},
             {"near", 130, 128, crowWing},
             {"head", 110, 118, crowHead}},
            -22,
            46,
            {20, 40, 130, 124}};
}
// The frame for the face takes in nearly the whole animal, 236 by 240, so the picture of a head
// shows pincers and sting as well.
Beast scorpion() {
    return {{{"hair", 184, 200, scorpionTail},
             {"far", 100, 198, scorpionFarArm},
             {"farhand", 80, 158, scorpionFarPincer},
             {"hips", 120, 235, scorpionBody},
             {"head", 104, 208, scorpionHead},
             {"near", 90, 238, scorpionArm},
             {"nearhand", 50, 235, scorpionPincer}},
            24,
            -12,
            {0, 36, 236, 276}};
}
// The far upper arm is behind the trunk, but its lower half with the shield comes after the trunk
// and is seen in front of it. Moving farhand before hips would put the shield behind the frame.
Beast automaton() {
    return {{{"far", 178, 94, automatonFarUpper},
             {"hips", 120, 235, automatonTrunk},
             {"farhand", 206, 133, automatonFarLower},
             {"head", 118, 78, automatonHead},
             {"near", 64, 95, automatonUpper},
             {"nearhand", 36, 124, automatonLower}},
            22,
            -62,
            {78, -2, 158, 92}};
}
