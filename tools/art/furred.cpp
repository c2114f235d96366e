// Beasts on four legs and two: wolf, apes, ox and stone lion.
#include <cmath>

#include "beasts.h"
#include "coat.h"
#include "pen.h"

namespace {

// The table is built on the first call and then shared, so the reference stays good for the whole
// run. It holds just the names added for beasts: the sketches below also use gold, red, jade,
// leather, rose and shade, which are not listed here.
const Palette& paints() {
    static const Palette PAINTS = {{"dark", rgb(0x241f24)},   {"gum", rgb(0x7a2530)},
                                   {"tongue", rgb(0xc85a5e)}, {"tooth", rgb(0xf6efd8)},
                                   {"horn", rgb(0xcbb489)},   {"hide", rgb(0x57505c)}};
    return PAINTS;
}

// A paw with its toes and claws, the middle of its sole at (x, y).
void paw(Brush& b, double x, double y, double size, Colour fur, Colour claw) {
    // The shapes are drawn for a size of 10 and scaled by size / 10, so a paw of 8.5 comes out at
    // 0.85. The sole lies at y 0, which puts it on the caller's y.
    b.at(x, y, 0, size / 10, [&] {
        mass(b, "M-13,0 C-15,-8 -8,-13 2,-13 C10,-13 14,-8 13,0 Z", fur);
        // Each toe is laid over the one before it, outline first and fill after, so that the fill
        // hides the inner half of the line. The toe at -9 stands from -12.6 to -7, and its claw
        // runs on to -16.4 at the left, the way the beast faces.
        for (double toe : {-9.0, -2.0, 5.0}) {
            b.path("M" + spot(toe - 3.6, -1) + "C" + spot(toe - 6, -6) + spot(toe - 1, -8) +
                   spot(toe + 2, -6) + "L" + spot(toe + 2, 0) + "Z");
            b.line(darker(fur, 0.6), 1);
            b.fillDown(lighter(fur, 0.16), darker(fur, 0.05));
            b.path("M" + spot(toe - 4, -3) + "C" + spot(toe - 8, -2) + spot(toe - 8, 0) + spot(toe - 7.4, 2) +
                   "C" + spot(toe - 5, 1) + spot(toe - 3, 0) + spot(toe - 2, -0.6) + "Z");
            b.line(darker(claw, 0.6), 0.8);
            b.fill(claw);
        }
        b.clear();
    });
}

// --- The wolf

constexpr Colour GREY = rgb(0x8794a6), GREY_DARK = rgb(0x5d687a), GREY_LIGHT = rgb(0xe4e9ee);

// Both limbs end in the same point, 228,74 with thickness 4. Change it in both, or grey will show
// past the pale tip.
void wolfTail(Brush& b) {
    fur(b, limb({{196, 142, 9}, {216, 128, 14}, {230, 102, 15}, {228, 74, 4}}), GREY, {190, 160}, 13);
    fur(b, limb({{229, 96, 9}, {228, 74, 4}}), GREY_LIGHT, {226, 130}, 12);
}

// Painted from the far side to the near: the two far legs in dark grey, then the trunk over their
// tops, the belly, and the near hind leg. The near foreleg is missing here because wolfUpper and
// wolfLower paint it as parts of their own.
void wolfBody(Brush& b) {
    fur(b, limb({{112, 160, 20}, {118, 205, 12}, {112, 240, 8.5}, {110, 264, 8}}), GREY_DARK, {112, 90}, 8);
    paw(b, 106, 273, 8.5, GREY_DARK, rgb(0x2a2730));
    fur(b, limb({{200, 160, 26}, {216, 200, 14}, {222, 226, 8}, {212, 250, 7}, {210, 264, 7}}), GREY_DARK,
        {200, 90}, 8);
    paw(b, 207, 273, 8.5, GREY_DARK, rgb(0x2a2730));
    fur(b, limb({{86, 142, 40}, {120, 144, 44}, {158, 146, 35}, {196, 150, 31}}), GREY, {40, 120}, 11);
    // the pale belly
    fur(b, limb({{96, 176, 10}, {130, 184, 7}, {160, 178, 4}}), GREY_LIGHT, {50, 150}, 10);
    // The thigh has to follow trunk and belly to lie over them. The leg stops at y 264, and the
    // paw, whose top reaches up to about 262, hides its end.
    fur(b, limb({{184, 158, 32}, {186, 196, 20}, {206, 224, 10}, {192, 250, 8}, {188, 264, 8}}), GREY,
        {180, 90}, 10);
    paw(b, 184, 274, 9.5, GREY, rgb(0x2a2730));
}

// Ends at 74,204 with thickness 13, while wolfLower starts a little higher, at 75,198, with the
// same thickness. That overlap keeps the elbow closed when the two are turned against each other.
void wolfUpper(Brush& b) {
    fur(b, limb({{92, 150, 27}, {80, 180, 18}, {74, 204, 13}}), GREY, {110, 90}, 10);
}
void wolfLower(Brush& b) {
    fur(b, limb({{75, 198, 13}, {72, 232, 9.5}, {68, 262, 9}}), GREY, {80, 140}, 8);
    paw(b, 63, 274, 10, GREY, rgb(0x2a2730));
}

// The neck uses the coordinates of the whole beast, the head its own, set by b.at, so numbers from
// the two can't be compared. In the head the deeper things come first: far ear, mouth, lower
// teeth, jaw, and then the skull, which closes over the top of the mouth.
void wolfHead(Brush& b) {
    // Its hackles stand, and its head is low.
    fur(b, limb({{130, 122, 24}, {104, 118, 32}, {80, 122, 32}}), GREY, {40, 190}, 24);
    b.at(-2, 84, -5, 1.02, [&] {
        fur(b, "M58,22 L52,-12 L76,12 Z", GREY_DARK, {60, 40}, 5);
        sketch(
            b,
            "gum: M14,58 L54,56 L66,66 L44,82 L16,80 Z | tongue: M22,72 C32,66 44,64 56,66 L46,78 L26,80 Z",
            paints());
        // The lower teeth come before the jaw, so that its fur hides their roots.
        points(b, 38, 76, 17, 79, 5, 7, 0, rgb(0xf6efd8));
        fur(b, "M62,62 C54,76 36,92 16,90 C8,88 8,80 14,79 C30,80 44,72 54,60 Z", GREY_LIGHT, {10, 70}, 6);
        fur(b,
            "M2,49 C2,43 8,40 16,39 L40,31 C46,20 56,14 66,13 L76,-18 L90,14 C106,24 114,42 110,62 C104,82 "
            "90,92 74,86 C64,80 56,70 46,62 L14,60 C6,60 2,56 2,49 Z",
            GREY, {2, 46}, 9);
        // a pale cheek and the dark bridge of the nose
        fur(b, "M44,50 C56,48 76,56 86,66 C84,80 74,82 68,78 C60,70 52,64 44,61 L20,59 C24,52 34,50 44,50 Z",
            GREY_LIGHT, {10, 48}, 7);
        // These follow the cheek, as they hang over its lower edge: a row of six short teeth, then
        // a single fang more than twice as long.
        points(b, 42, 60, 16, 59, 6, 6, 0, rgb(0xf6efd8));
        points(b, 24, 59, 18, 58, 1, 14, -6, rgb(0xf6efd8));
        sketch(b,
               "dark: M1,44 C4,39 14,38 17,42 C16,49 8,52 2,50 Z | >shine!: M4,42 L10,40 L9,43 Z | dark/1.5: "
               "M20,44 C26,46 30,44 34,40 M24,49 C31,50 36,47 40,42 M16,52 C22,56 30,55 36,53 | "
               "rose-4: M72,8 L77,-8 L84,12 C80,16 76,14 72,8 Z | shade!: M44,40 C50,28 62,26 70,32 C62,32 "
               "54,38 50,46 Z",
               paints());
        beastEye(b, 53, 38, 8.5, -24, rgb(0xf0b93a), false);
    });
}

// --- The apes of the snow

constexpr Colour SNOW_FUR = rgb(0xdfe5ec), KING_FUR = rgb(0xcddcea), HIDE = rgb(0x6b6474);

// The fingers point down at turn 0, with the wrist above. An arm that hangs needs a turn near 0,
// and a raised one near 180, as in kingLower. The colour is HIDE for both apes, whatever their
// fur.
void fist(Brush& b, double x, double y, double size, double turn) {
    b.at(x, y, turn, size / 10, [&] {
        mass(b, "M-12,-8 C-6,-13 8,-13 13,-7 C16,2 12,11 2,12 C-9,12 -16,4 -12,-8 Z", HIDE);
        // A finger is 5.6 wide and the next stands 5.5 further on, so each one just covers the
        // edge of its neighbour and no gap shows between them.
        for (double finger : {-8.0, -2.5, 3.0, 8.5}) {
            b.path("M" + spot(finger - 2.8, 1) + "C" + spot(finger - 3, 11) + spot(finger + 3, 11) +
                   spot(finger + 2.8, 1) + "C" + spot(finger + 2, -2) + spot(finger - 2, -2) +
                   spot(finger - 2.8, 1) + "Z");
            b.line(darker(HIDE, 0.6), 1);
            b.fillDown(lighter(HIDE, 0.2), darker(HIDE, 0.1));
        }
        b.clear();
    });
}

// The toes lie at the left of the drawing. A turned of 1 keeps them there and -1 mirrors the foot;
// 0 is not allowed, since cairo can't use a matrix that flattens everything.
void apeFoot(Brush& b, double x, double turned) {
    b.at(x, 275, 0, 1, [&] {
        cairo_scale(b.cr, turned, 1);
        mass(b, "M-24,0 C-26,-8 -16,-13 -4,-15 C8,-17 16,-12 16,0 Z", HIDE);
        b.path("M-17,0 L-16,-7 M-10,0 L-9,-9 M-3,0 L-2,-9");
        b.line(darker(HIDE, 0.6), 1.2);
        b.clear();
    });
}

// Its legs are short, its chest is bare hide under long fur.
void apeTrunk(Brush& b, Colour coat, double lift) {
    // Legs and feet come first, so that the trunk's fur falls over their tops.
    fur(b, limb({{92, 206, 32}, {80, 234, 22}, {86, 252, 15}}), darker(coat, 0.1), {100, 130}, 12);
    apeFoot(b, 84, 1);
    fur(b, limb({{152, 206, 32}, {166, 234, 22}, {160, 252, 15}}), darker(coat, 0.14), {140, 130}, 12);
    apeFoot(b, 162, -1);
    // Only the two upper points and the fur's own point rise with lift; the hips stay where the
    // legs need them. With the king's lift of 8 the chest goes from y 138 to 130 and the shoulders
    // from 118 to 110.
    fur(b, limb({{122, 214, 42}, {121, 180, 47}, {117, 138 - lift, 58}, {112, 118 - lift, 50}}), coat,
        {114, 60 - lift}, 14);
    // The bare chest has fixed coordinates and does not follow lift. Only the fringe over its rim
    // does.
    b.path("M88,112 C98,104 112,112 115,118 C120,110 138,106 146,116 C152,140 140,160 118,162 C94,160 82,138 "
           "88,112 Z");
    b.fillDown(lighter(HIDE, 0.1), darker(HIDE, 0.15));
    b.path("M115,118 C114,132 115,146 117,160 M90,138 C98,146 108,146 115,142 M117,142 C126,148 138,144 "
           "144,134");
    b.line(darker(HIDE, 0.5), 1.5);
    b.clear();
    // fur falls over its rim
    fur(b, limb({{86, 108 - lift, 7}, {116, 112 - lift, 9}, {148, 108 - lift, 7}}), coat, {116, 60}, 15);
}

// Serves both apes and is drawn in its own coordinates, about 90 wide with its middle near x 45.
// The callers place it with b.at. What is mirrored, such as eyes and brows, has to stay even about
// that middle.
void apeFace(Brush& b, Colour coat, bool isRoaring) {
    fur(b, "M48,-4 C78,-6 94,20 97,50 C99,76 86,96 64,100 L34,98 C10,92 0,72 3,46 C6,18 24,-2 48,-4 Z", coat,
        {44, 52}, 13);
    mass(b,
         "M16,40 C22,30 36,31 44,37 C52,30 68,29 76,40 C84,54 82,74 74,86 C62,98 28,98 18,86 C8,74 8,54 "
         "16,40 Z",
         HIDE);
    // the muzzle stands out; eyes lie deep under the ridge
    mass(b, "M20,64 C26,52 36,50 44,50 C54,50 64,52 70,64 C76,80 64,94 45,94 C26,94 14,80 20,64 Z",
         lighter(HIDE, 0.14));
    sketch(b,
           "dark!: M16,45 C22,38 38,42 41,49 C36,55 20,54 16,45 Z M74,45 C68,38 52,42 49,49 C54,55 70,54 "
           "74,45 Z",
           paints());
    beastEye(b, 30, 48, 6.4, 14, rgb(0xf0a83a), false);
    beastEye(b, 60, 48, 6.4, -14, rgb(0xf0a83a), false);
    // The ridge is painted after the eyes on purpose: it cuts off their upper part and makes them
    // look out from below.
    mass(b, "M10,42 C16,26 36,26 45,38 C54,26 74,26 81,42 C72,38 58,40 50,47 L40,47 C32,40 18,38 10,42 Z",
         darker(HIDE, 0.1));
    sketch(b,
           "hide-5/1.2: M38,46 C40,52 40,56 37,60 M52,46 C50,52 50,56 53,60 | hide-3: M32,62 C34,55 41,56 "
           "45,59 C49,56 56,55 58,62 C54,67 49,64 45,66 C41,64 36,67 32,62 Z | "
           "dark!: M35,62 C37,58 42,60 42,63 C40,65 36,65 35,62 Z M55,62 C53,58 48,60 48,63 C50,65 54,65 "
           "55,62 Z",
           paints());
    // Both mouths fit on the same muzzle. The roaring one opens from y 74 down to 104 and has long
    // fangs in both jaws; the closed one is a narrow band, and its two tusks, with their negative
    // length, are turned the other way from the row above.
    if (isRoaring) {
        sketch(b,
               "gum: M22,74 C32,68 58,68 68,74 C72,92 62,104 45,104 C28,104 18,92 22,74 Z | >tongue: M32,96 "
               "C38,86 54,86 58,96 C56,106 34,106 32,96 Z",
               paints());
        points(b, 60, 73, 30, 73, 5, 6, 0, rgb(0xf6efd8));
        points(b, 68, 74, 60, 73, 1, 16, 0, rgb(0xf6efd8));
        points(b, 30, 73, 22, 74, 1, 16, 0, rgb(0xf6efd8));
        points(b, 28, 98, 62, 98, 6, 6, 0, rgb(0xf6efd8));
    } else {
        sketch(b, "gum: M24,76 C34,71 56,71 66,76 C62,88 28,88 24,76 Z", paints());
        points(b, 62, 76, 28, 76, 6, 5, 0, rgb(0xf6efd8));
        points(b, 28, 84, 62, 84, 5, 6, 0, rgb(0xf6efd8));
        points(b, 32, 86, 26, 84, 1, -13, 0, rgb(0xf6efd8));
        points(b, 64, 84, 58, 86, 1, -13, 0, rgb(0xf6efd8));
    }
}

// The far arm is a tenth darker than the near one, here and in apeFarLower, which sets it back
// behind the trunk. Keep the two shades equal, or the elbow will show a seam.
void apeFarUpper(Brush& b) {
    fur(b, limb({{158, 122, 30}, {190, 152, 22}, {200, 186, 19}}), darker(SNOW_FUR, 0.1), {140, 70}, 13);
}
void apeFarLower(Brush& b) {
    fur(b, limb({{200, 182, 20}, {204, 218, 18}, {198, 248, 13}}), darker(SNOW_FUR, 0.1), {190, 100}, 13);
    fist(b, 196, 262, 12, 4);
}
// A part of a beast is painted by a function that takes just a brush, so this one fixes the coat
// and the lift for apeTrunk.
void apeBody(Brush& b) {
    apeTrunk(b, SNOW_FUR, 0);
}
void apeUpper(Brush& b) {
    fur(b, limb({{72, 122, 34}, {46, 152, 25}, {36, 188, 21}}), SNOW_FUR, {100, 70}, 14);
}
void apeLower(Brush& b) {
    fur(b, limb({{36, 182, 22}, {30, 218, 20}, {38, 248, 14}}), SNOW_FUR, {50, 100}, 14);
    fist(b, 40, 262, 13, -4);
}
void apeHead(Brush& b) {
    b.at(54, 44, -4, 1, [&] { apeFace(b, SNOW_FUR, false); });
}

// The cloak fills the whole width behind the king. Only its sides and hem remain in sight once the
// trunk is painted, which is why the folds keep to the left and right and leave the middle bare.
void kingTrain(Brush& b) {
    mass(b,
         "M74,92 C40,140 20,200 8,262 L26,254 L34,268 L56,256 L70,271 L92,258 L116,272 L142,258 L164,271 "
         "L182,256 L204,268 L212,254 L232,262 C220,200 200,140 164,92 Z",
         rgb(0xa82f28));
    b.path("M64,130 C50,180 44,220 40,256 M84,130 C76,180 74,220 74,262 M154,130 C162,180 168,220 168,262 "
           "M176,130 C190,180 198,220 202,256");
    b.line(rgb(0x5c1517, 0.7), 2.4);
    b.clear();
}
// The ornaments lie in layers: the belt, the cloth that hangs from it, the gold lozenge over both,
// and the jade in the lozenge. The leather cord comes last and carries the teeth of kingNecklace.
void kingBody(Brush& b) {
    apeTrunk(b, KING_FUR, 8);
    sketch(
        b,
        "gold: M78,190 C100,204 144,204 166,190 L168,206 C144,220 100,220 76,206 Z | red: M104,208 L138,208 "
        "L136,246 L126,238 L120,252 L114,238 L104,246 Z | gold: M121,192 L134,204 L121,218 L108,204 Z | "
        ">jade: M121,198 L128,204 L121,211 L114,204 Z | leather/3: M74,98 C88,136 142,140 160,98",
        paints());
}
// Nine teeth along a parabola that follows the cord. At runs from -1 to 1 in steps of a quarter:
// the first tooth is at 75,100, the middle one at 117,134, and the last at 159,100. They shrink
// from 16 in the middle to 11 at the ends. A different number of teeth needs a different divisor
// as well.
void kingNecklace(Brush& b) {
    for (int i = 0; i < 9; ++i) {
        const double at = i / 4.0 - 1;
        points(b, 117 + at * 42 - 4, 134 - at * at * 34, 117 + at * 42 + 4, 134 - at * at * 34, 1,
               16 - std::abs(at) * 5, 0, rgb(0xf0e6c8));
    }
}
// Body and necklace share one part, so the teeth stay on their cord when the body moves.
void kingFront(Brush& b) {
    kingBody(b);
    kingNecklace(b);
}
void kingFarUpper(Brush& b) {
    fur(b, limb({{160, 112, 32}, {198, 126, 25}, {214, 156, 21}}), darker(KING_FUR, 0.1), {140, 60}, 14);
}
// The forearm turns back inwards, from x 214 at the elbow to 198, and the fist is turned by 40 to
// follow it.
void kingFarLower(Brush& b) {
    fur(b, limb({{214, 150, 22}, {214, 178, 20}, {198, 194, 14}}), darker(KING_FUR, 0.1), {214, 90}, 13);
    fist(b, 190, 204, 13, 40);
}
void kingUpper(Brush& b) {
    fur(b, limb({{74, 112, 35}, {38, 116, 27}, {18, 96, 22}}), KING_FUR, {110, 90}, 14);
}
// This arm is raised: it climbs from y 100 to 42, and the fist sits above its end, turned by 176
// so that its wrist meets the arm from below.
void kingLower(Brush& b) {
    fur(b, limb({{18, 100, 23}, {10, 70, 21}, {22, 42, 15}}), KING_FUR, {30, 150}, 14);
    fist(b, 26, 28, 14, 176);
}
void kingHead(Brush& b) {
    b.at(56, 22, -4, 1.04, [&] {
        apeFace(b, KING_FUR, true);
        // The crown has to follow the face, whose fur would otherwise cover its band. Its middle
        // spike stands 26 above the head's origin, and with the origin at y 22 it rises above y 0
        // of the beast.
        sketch(b,
               "red-3/2.4: M56,26 L72,62 | red-3/1.4: M58,38 L66,34 M64,52 L72,48 | gold: M12,18 L4,-14 "
               "L26,0 L46,-26 L66,-2 L88,-16 L84,16 C64,6 34,6 12,18 Z | >gold+3: M12,18 C34,6 64,6 84,16 "
               "L84,10 C64,1 34,1 12,12 Z | "
               "red: M46,-12 L53,-3 L46,6 L39,-3 Z | jade: M24,2 L29,7 L25,12 L20,8 Z M68,0 L73,5 L69,10 "
               "L64,6 Z",
               paints());
    });
}

// --- The iron ox

constexpr Colour IRON = rgb(0x5e6b78), IRON_DARK = rgb(0x434d58), RUST = rgb(0x9a5a34);

// The light sits 0.8 up and to the left of the middle. The outer shade has the same value as IRON,
// so that a rivet fades into its plate; change the two together.
void rivets(Brush& b, std::initializer_list<std::pair<double, double>> places) {
    for (const auto& [x, y] : places) {
        b.circle(x, y, 2.4);
        b.line(darker(IRON, 0.65), 1);
        b.fillRound(x - 0.8, y - 0.8, 3, rgb(0xc6d0d6), rgb(0x5e6b78));
    }
    b.clear();
}

// The foot is fixed to the ground at y 275, and x is the middle of the leg. Its top at 256 covers
// the end of the legs, which stop at 258, so a hoof is painted after its leg.
void hoof(Brush& b, double x, Colour iron) {
    mass(b,
         "M" + spot(x - 14, 275) + "L" + spot(x - 9, 256) + "L" + spot(x + 9, 256) + "L" + spot(x + 13, 275) +
             "Z",
         darker(iron, 0.45));
    b.path("M" + spot(x - 1, 275) + "L" + spot(x, 262));
    b.line(rgb(0x14161a), 1.6);
    b.clear();
}

void oxTail(Brush& b) {
    mass(b, limb({{206, 128, 6}, {226, 140, 4.5}, {230, 176, 4}, {222, 204, 3.5}}), IRON_DARK);
    fur(b, limb({{223, 200, 5}, {220, 218, 8}, {224, 238, 2}}), rgb(0x2d3038), {222, 180}, 10);
}
void oxBody(Brush& b) {
    // The far legs, in the dark iron. Foot and hoof stand 4 to the left of x, at 120 and 210.
    for (double x : {124.0, 214.0}) {
        mass(b, limb({{x - 4, 170, 24}, {x, 210, 15}, {x - 4, 258, 10}}), IRON_DARK);
        hoof(b, x - 4, IRON_DARK);
    }
    mass(b, limb({{88, 138, 50}, {126, 126, 58}, {168, 142, 46}, {194, 150, 40}}), IRON);
    // cast in plates, bolted where they meet
    b.path(limb({{88, 138, 50}, {126, 126, 58}, {168, 142, 46}, {194, 150, 40}}));
    b.inside([&] {
        b.path("M118,60 C138,100 138,150 120,200 M168,80 C184,120 182,160 166,200 M60,152 C100,170 180,172 "
               "240,150");
        b.line(darker(IRON, 0.6), 3);
        cairo_translate(b.cr, 2.4, 1);
        b.line(lighter(IRON, 0.45).alpha(0.7), 1);
        b.clear();
        // Rust fades to nothing at its rim and gets no outline, so the patches look like stains
        // and not like plates.
        for (const auto& [x, y, size] :
             {std::tuple{148.0, 176.0, 22.0}, {206.0, 130.0, 20.0}, {100.0, 92.0, 18.0}}) {
            b.oval(x, y, size, size * 0.5);
            b.fillRound(x, y, size, RUST.alpha(0.55), RUST.alpha(0));
        }
        b.clear();
    });
    rivets(b, {{126, 88},
               {130, 108},
               {132, 130},
               {128, 150},
               {174, 112},
               {177, 130},
               {174, 150},
               {150, 163},
               {196, 160}});
    // The near hind leg lies over the trunk and the rivets already there, and brings its own.
    mass(b, limb({{186, 164, 34}, {190, 204, 20}, {198, 230, 12}, {190, 258, 11}}), IRON);
    rivets(b, {{186, 148}, {176, 166}, {198, 168}, {189, 214}});
    hoof(b, 190, IRON);
}
void oxUpper(Brush& b) {
    mass(b, limb({{92, 156, 32}, {82, 190, 20}, {78, 214, 14}}), IRON);
    rivets(b, {{92, 140}, {78, 158}, {102, 160}});
}
// The single rivet sits on the knee, where this limb overlaps the end of oxUpper, and serves as
// its bolt.
void oxLower(Brush& b) {
    mass(b, limb({{78, 210, 15}, {78, 236, 11}, {76, 258, 11}}), IRON);
    rivets(b, {{78, 210}});
    hoof(b, 76, IRON);
}
void oxHead(Brush& b) {
    mass(b, limb({{110, 118, 42}, {76, 122, 36}}), IRON);
    b.at(8, 76, -8, 1, [&] {
        // the far horn, ears, then the near one
        mass(b, "M40,22 C14,22 -8,8 -4,-30 C4,-12 24,-4 48,4 Z", rgb(0xd9b468));
        mass(b, "M74,34 C90,26 106,30 114,44 C100,50 84,48 74,42 Z", IRON_DARK);
        mass(b,
             "M36,12 C52,0 74,4 80,18 C86,36 80,52 72,64 C66,80 58,96 40,98 C22,100 10,90 12,76 C14,62 22,56 "
             "24,42 C24,28 28,18 36,12 Z",
             IRON);
        mass(b, "M68,24 C100,26 124,6 116,-36 C108,-14 84,-8 58,2 C54,12 58,22 68,24 Z", rgb(0xe6bb58));
        sketch(b, "gold-3/2: M70,-2 C76,4 78,14 77,22 M84,-8 C92,-2 95,8 94,17 M14,-6 C10,0 10,8 14,15",
               paints());
        mass(b, "M14,74 C22,64 48,66 56,76 C58,92 48,100 36,101 C20,102 10,92 14,74 Z", darker(IRON, 0.18));
        sketch(b,
               "dark!: M19,78 C23,73 30,76 28,83 C24,86 18,84 19,78 Z M42,78 C47,74 53,78 50,84 C45,86 41,84 "
               "42,78 Z | dark/1.6: M18,95 C28,99 42,99 50,93 | gold/4: M26,84 C18,104 48,108 46,85 | "
               "dark/1.3: M36,20 C46,26 62,26 74,20 M30,52 C40,58 56,60 70,56",
               paints());
        // Dark sockets first, then the glowing eyes in them, so that a black rim is left around
        // each.
        b.path(
            "M26,40 C32,30 46,34 50,42 C46,52 30,52 26,40 Z M62,42 C66,34 76,32 80,36 C80,46 70,52 62,42 Z");
        b.fill(rgb(0x17130f));
        beastEye(b, 38, 42, 7, 16, rgb(0xff7a2a), false);
        beastEye(b, 70, 41, 6, -14, rgb(0xff7a2a), false);
        rivets(b, {{54, 14}, {54, 60}, {32, 62}, {72, 58}});
    });
    // breath
    for (const auto& [x, y, size] :
         {std::tuple{26.0, 172.0, 9.0}, {14.0, 180.0, 13.0}, {0.0, 190.0, 15.0}, {-12.0, 204.0, 11.0}}) {
        // The puffs are outside b.at and so use the beast's own coordinates, but they belong to
        // the head part and go where it goes. They drift down and to the left, as far as x -12.
        b.circle(x, y, size);
        b.fillRound(x, y, size, rgb(0xffffff, 0.6), rgb(0xffffff, 0));
    }
    b.clear();
}

// --- The stone lion

constexpr Colour ROCK = rgb(0x9fa99b), ROCK_DARK = rgb(0x7d887c), MOSS = rgb(0x6d9455);

// A knob of stone with a spiral cut into it, drawn with radius 10 and scaled to size. isLeft
// mirrors the whole knob, its light as well as its spiral.
void curl(Brush& b, double x, double y, double size, bool isLeft) {
    b.at(x, y, 0, size / 10, [&] {
        if (isLeft) cairo_scale(b.cr, -1, 1);
        b.circle(0, 0, 10);
        b.line(darker(ROCK, 0.65), 2.2);
        b.fillRound(-3, -4, 14, lighter(ROCK, 0.3), darker(ROCK, 0.18));
        b.path("M9,3 C6,9 -6,8 -6,0 C-6,-7 4,-7 5,-1 C5,3 0,4 -1,1");
        b.line(darker(ROCK, 0.55), 1.7);
        b.clear();
    });
}
// Draws the cracks twice, dark and then pale, the second time a little down and to the right, so
// that they look cut into the stone. The path is set again inside b.at because cairo fixes the
// points of a path when it is made, and a later shift would not move them.
void chips(Brush& b, const std::string& cracks) {
    b.path(cracks);
    b.line(darker(ROCK, 0.7).alpha(0.75), 1.3);
    b.at(1, 1.2, 0, 1, [&] {
        b.path(cracks);
        b.line(lighter(ROCK, 0.5).alpha(0.5), 0.8);
    });
}
void moss(Brush& b, double x, double y, double size) {
    // The seed comes from the place, so a patch looks the same on each run and two patches differ:
    // 178,190 gives 1436 and 64,270 gives 718. The sum must not be negative, as it is cast to an
    // unsigned number.
    Chance chance(static_cast<uint32_t>(x * 7 + y));
    for (int i = 0; i < 26; ++i) {
        b.circle(x + chance.between(-1, 1) * size, y + chance.between(-0.35, 0.35) * size,
                 chance.between(0.8, 2.6));
        b.fill(mix(MOSS, rgb(0x41663a), chance.next()).alpha(0.8));
    }
    b.clear();
}

// The curls are painted over a short stump and hide its end.
void lionTail(Brush& b) {
    mass(b, limb({{194, 214, 10}, {216, 190, 9}, {214, 160, 9}}), ROCK_DARK);
    for (const auto& [x, y, size] :
         {std::tuple{226.0, 150.0, 12.0}, {206.0, 146.0, 12.0}, {216.0, 128.0, 13.0}, {222.0, 170.0, 9.0}})
        curl(b, x, y, size, false);
}
// Haunch and chest come first, then the far foreleg in dark rock, then the near hind leg. The near
// foreleg belongs to lionUpper and lionLower, which reach down to the ball painted here.
void lionBody(Brush& b) {
    mass(b, limb({{170, 214, 44}, {140, 176, 46}, {112, 150, 46}}), ROCK);
    mass(b, limb({{136, 176, 24}, {140, 220, 17}, {138, 260, 16}}), ROCK_DARK);
    mass(b, "M116,275 C114,262 124,256 138,256 C152,256 160,264 158,275 Z", ROCK_DARK);
    mass(b, limb({{176, 222, 36}, {186, 250, 25}}), ROCK);
    mass(b, "M144,275 C142,262 154,254 174,254 C200,254 210,264 206,275 Z", ROCK);
    chips(b, "M154,275 L155,266 M166,275 L167,264 M126,275 L127,266 M137,275 L137,265 M170,190 L180,198 "
             "L178,210 L190,218 M196,236 L204,228 M120,186 L114,196 L118,206");
    for (const auto& [x, y] : {std::pair{200.0, 204.0}, {188.0, 190.0}, {206.0, 222.0}})
        curl(b, x, y, 8, false);
    // the ball under its paw, carved like brocade
    b.circle(54, 249, 26);
    b.line(darker(ROCK, 0.65), 2);
    b.fillRound(46, 240, 32, lighter(ROCK, 0.3), darker(ROCK, 0.3));
    b.inside([&] {
        // Seven pairs of opposite arcs, 14 apart, cross into a net. They run from y 220 to 280,
        // beyond the ball's 223 and 275, and the clip trims them to its rim.
        for (int i = -3; i < 4; ++i) {
            b.path("M" + spot(30 + i * 14, 220) + "C" + spot(46 + i * 14, 240) + spot(46 + i * 14, 260) +
                   spot(30 + i * 14, 280) + "M" + spot(78 + i * 14, 220) + "C" + spot(62 + i * 14, 240) +
                   spot(62 + i * 14, 260) + spot(78 + i * 14, 280));
            b.line(darker(ROCK, 0.5).alpha(0.7), 1.3);
        }
        b.clear();
    });
    b.clear();
    moss(b, 178, 190, 18);
    moss(b, 64, 270, 12);
}
void lionUpper(Brush& b) {
    mass(b, limb({{96, 166, 30}, {78, 190, 20}, {72, 206, 16}}), ROCK);
}
// The paw rests on the ball of lionBody: it reaches down to about y 237, and the ball's top is at
// 223. Move one and the other has to follow.
void lionLower(Brush& b) {
    mass(b, limb({{72, 200, 17}, {64, 216, 15}}), ROCK);
    mass(b, "M38,232 C36,216 50,208 66,210 C80,212 86,222 82,234 C70,238 50,238 38,232 Z", ROCK);
    chips(b, "M48,234 C46,228 47,222 50,219 M59,236 C57,229 58,222 61,218 M71,235 C70,229 71,224 73,220");
    curl(b, 80, 206, 7, true);
}
// The mane is laid down first and the face over it, then mouth, teeth, muzzle, nose and eyes. The
// muzzle comes after the upper teeth to hide their roots.
void lionHead(Brush& b) {
    for (int ring = 0; ring < 2; ++ring)
        for (int i = 0; i < 13 - ring * 2; ++i) {
            // The angle starts at 0.72 pi, low on the left, goes over the top and ends at 2.3 pi,
            // low on the right. The first curl of the outer ring lands near 52,139. Dividing by
            // one less than the number of curls, 12 for 13 and 10 for 11, puts the last one
            // exactly on the end. The gap below is for the chin.
            const double at = M_PI * (0.72 + 1.58 * i / (12 - ring * 2)), reach = 62 - ring * 15;
            curl(b, 92 + std::cos(at) * reach * 1.02, 92 + std::sin(at) * reach * 0.98, 13 - ring,
                 std::cos(at) < 0);
        }
    mass(b,
         "M50,66 C58,42 84,44 92,50 C102,42 128,42 134,66 C142,84 138,112 128,126 C112,144 72,144 56,126 "
         "C44,112 42,84 50,66 Z",
         ROCK);
    // the roaring mouth
    sketch(b,
           "gum-3: M56,108 C70,98 112,98 128,108 C130,128 116,142 92,142 C68,142 54,128 56,108 Z | tongue-2: "
           "M74,132 C80,120 104,120 110,132 C106,142 78,142 74,132 Z",
           paints());
    points(b, 122, 107, 62, 107, 8, 8, 0, lighter(ROCK, 0.55));
    points(b, 126, 107, 116, 106, 1, 20, 0, lighter(ROCK, 0.55));
    points(b, 68, 106, 58, 107, 1, 20, 0, lighter(ROCK, 0.55));
    points(b, 68, 136, 116, 136, 7, 7, 0, lighter(ROCK, 0.5));
    mass(b,
         "M52,102 C54,90 74,84 92,92 C110,84 130,90 132,102 C126,110 108,108 92,102 C76,108 58,110 52,102 Z",
         lighter(ROCK, 0.08));
    mass(b, "M74,90 C74,78 84,74 92,78 C100,74 110,78 110,90 C106,98 98,96 92,97 C86,96 78,98 74,90 Z",
         ROCK_DARK);
    sketch(b,
           "dark!: M79,90 C81,85 88,86 87,92 C84,94 80,93 79,90 Z M105,90 C103,85 96,86 97,92 C100,94 104,93 "
           "105,90 Z",
           paints());
    // Light and pupil are not mirrored: both eyes are lit from the left and look to the left. The
    // right eye has its middle at 114 and its pupil at 110, the left one 70 and 68.
    for (double side : {-1.0, 1.0}) {
        b.circle(92 + side * 22, 72, 12.5);
        b.line(darker(ROCK, 0.7), 3);
        b.fillRound(88 + side * 22, 68, 16, rgb(0xfff0b0), rgb(0xc98a2a));
        b.circle(89 + side * 21, 73, 4.6);
        b.fill(rgb(0x1c1612));
        // heavy lids that frown
        b.at(92, 0, 0, 1, [&] {
            // The lid is drawn once, for the right eye, with x counted from the middle of the face
            // at 92; a side of -1 flips it over to the left.
            cairo_scale(b.cr, side, 1);
            mass(b, "M4,74 C8,56 30,50 40,62 C42,66 42,70 40,72 C30,62 16,64 4,74 Z", ROCK_DARK);
        });
        curl(b, 92 + side * 14, 54, 8, side > 0);
        curl(b, 92 + side * 32, 56, 7, side > 0);
    }
    chips(b, "M122,80 L130,88 L126,98 M62,118 L56,124 M112,50 L118,58");
    b.clear();
    // These three close the mane under the chin, where the rings above leave their gap.
    curl(b, 92, 148, 9, false);
    curl(b, 76, 144, 8, true);
    curl(b, 108, 144, 8, false);
    // a bell on its collar
    sketch(b,
           "gold: M80,164 C80,150 104,150 104,164 C106,176 78,176 80,164 Z | dark/1.6: M80,166 L104,166 "
           "M92,168 L92,174",
           paints());
    moss(b, 120, 44, 14);
}

} // namespace

// Each part has a name, a point and the function that paints it. The points lie by the joints:
// nearhand has 76,202, and the limb of wolfLower starts at 75,198, so a joint that moves has to be
// changed in both places. The tail goes under the name hair.
Beast wolf() {
    return {{{"hair", 198, 145, wolfTail},
             {"hips", 130, 235, wolfBody},
             {"near", 92, 146, wolfUpper},
             {"nearhand", 76, 202, wolfLower},
             {"head", 108, 128, wolfHead}},
            58,
            4,
            {-6, 62, 114, 182}};
}
// The far arm has parts of its own here, listed before the hips so that the trunk can cover its
// shoulder.
Beast ape() {
    return {{{"far", 160, 118, apeFarUpper},
             {"farhand", 200, 184, apeFarLower},
             {"hips", 120, 235, apeBody},
             {"near", 70, 118, apeUpper},
             {"nearhand", 36, 185, apeLower},
             {"head", 112, 110, apeHead}},
            70,
            8,
            {50, 36, 156, 146}};
}
// The shoulders are at y 110, against 118 for the ape, which matches the lift of 8 in kingBody.
// The far forearm is listed after the hips, unlike the ape's, as it bends in towards the belt.
Beast apeKing() {
    return {{{"hair", 118, 100, kingTrain},
             {"far", 162, 110, kingFarUpper},
             {"hips", 120, 235, kingFront},
             {"farhand", 214, 154, kingFarLower},
             {"near", 72, 110, kingUpper},
             {"nearhand", 18, 100, kingLower},
             {"head", 112, 100, kingHead}},
            18,
            -70,
            {50, -8, 162, 138}};
}
// Only the near foreleg has parts of its own; the other three legs belong to oxBody and stay with
// the trunk.
Beast ox() {
    return {{{"hair", 206, 128, oxTail},
             {"hips", 130, 235, oxBody},
             {"near", 92, 150, oxUpper},
             {"nearhand", 78, 212, oxLower},
             {"head", 112, 118, oxHead}},
            34,
            4,
            {0, 40, 130, 184}};
}
Beast lion() {
    return {{{"hair", 194, 212, lionTail},
             {"hips", 120, 235, lionBody},
             {"near", 96, 162, lionUpper},
             {"nearhand", 72, 202, lionLower},
             {"head", 100, 130, lionHead}},
            34,
            6,
            {20, 20, 166, 162}};
}
