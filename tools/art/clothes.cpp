// Robes in layers, wide sleeves, and what a hand carries.
#include <cmath>

#include "pen.h"
#include "person.h"

// Garment 1 alone has something trailing: thin silk bands for a woman, a heavy cloak for others.
void drawTrain(Brush& b, const Person& p) {
    if (p.garment != 1) return;
    if (p.woman) {
        const Colour silk = lighter(p.trim, 0.25).alpha(0.82);
        for (const char* band :
             {"M-50,2 C-66,34 -52,70 -70,112 C-60,108 -56,104 -50,98 C-40,64 -50,34 -38,6 Z",
              "M50,2 C70,30 56,66 78,104 C66,102 60,98 55,92 C44,62 50,34 38,6 Z",
              "M-46,8 C-36,-60 36,-60 46,8 L40,6 C30,-46 -30,-46 -40,6 Z"}) {
            b.path(band);
            // The edge is drawn before the silk, which then covers its inner half; as the silk is
            // sheer, a trace of it still shows through.
            b.line(darker(silk, 0.4).alpha(0.6), 1.2);
            b.fillDown(lighter(silk, 0.3).alpha(0.85), silk);
        }
        b.clear();
        return;
    }
    // A share of red brown keeps the cloak related to the robe and yet apart from it, and the
    // darkening sets it back.
    const Colour cloth = darker(mix(p.robe, rgb(0x8a2f24), 0.35), 0.25);
    part(b,
         "M-26,-52 C-44,0 -50,60 -66,124 C-40,118 -20,130 0,122 C20,130 40,118 66,124 C50,60 44,0 26,-52 Z",
         cloth, 0.1, 0.35);
    stroke(b, "M-20,-40 C-34,20 -40,70 -46,118 M20,-40 C34,20 40,70 46,118", darker(cloth, 0.5), 1.3);
}

// Around the waist.
void drawChest(Brush& b, const Person& p) {
    // Only the breadth is scaled: shoulders drawn at 31 from the middle come to 27.9 or 34.1. The
    // waist changes with them, while heights stay as drawn.
    const double broad = p.woman ? 0.9 : 1.1;
    cairo_save(b.cr);
    cairo_scale(b.cr, broad, 1);
    // The neck reaches down to -54, below the robe's upper edge at -62, so that the robe painted
    // next covers its end without a gap.
    part(b, "M-7.5,-78 L7.5,-78 C7,-66 10,-60 14,-54 L-14,-54 C-10,-60 -7,-66 -7.5,-78 Z",
         darker(p.skin, 0.16), 0, 0.06);
    part(b,
         "M-9,-62 C-14,-55 -27,-55 -31,-46 C-32,-30 -24,-14 -19,6 L19,6 C24,-14 32,-30 31,-46 C27,-55 14,-55 "
         "9,-62 Z",
         p.robe);
    // Clipped to the robe's outline, so the pieces below can start above the collar and run past
    // the sides. They are layered as worn: skin, under-robe, then the two collar bands.
    b.inside([&] {
        b.path("M-9,-64 L9,-64 L2,-24 Z");
        b.fill(p.skin);
        b.path("M-13,-64 L-7,-64 L3,-28 L-2,-22 Z M13,-64 L7,-64 L-6,-20 L-1,-16 Z");
        b.line(darker(p.under, 0.4), 0.8);
        b.fill(p.under);
        b.path("M-17,-64 L-11,-62 C-8,-48 -3,-36 4,-24 L-2,-14 C-12,-30 -16,-46 -17,-64 Z");
        b.line(darker(p.trim, 0.55), 1);
        b.fillDown(lighter(p.trim, 0.1), darker(p.trim, 0.15));
        // Painted after its counterpart, so the band from the right of the picture crosses over
        // the left one and runs on to the waist.
        b.path("M17,-64 L10.6,-62 C8,-44 -4,-24 -22,-6 L-22,6 C0,-8 16,-34 17,-64 Z");
        b.line(darker(p.trim, 0.55), 1);
        b.fillDown(lighter(p.trim, 0.1), darker(p.trim, 0.15));
        stroke(b, "M14,-62 C12,-40 -2,-20 -22,0", darker(p.robe, 0.1), 1);
        // A blurred shade down both flanks makes the body look round; the clip keeps it off the
        // background.
        b.soft(4, [&] {
            b.path("M-34,-30 C-26,-20 -22,-4 -22,10 L-40,10 Z M34,-30 C26,-20 22,-4 22,10 L40,10 Z");
            b.fill(rgb(0x0a0a14, 0.35));
        });
    });
    b.clear();
    cairo_restore(b.cr);
}

// From the waist down, with sash and shoes.
void drawSkirt(Brush& b, const Person& p) {
    // Shoes come first, so that the hem hides their upper part and just the toes look out beneath
    // it.
    mirrored(b,
             [&] { part(b, "M5,130 C4,142 24,143 23,136 C20,132 14,130 12,126 Z", darker(p.trim, 0.45)); });
    part(b,
         "M-18,-2 C-24,40 -32,90 -42,130 C-26,138 -12,134 0,138 C14,134 26,139 42,130 C32,90 24,40 18,-2 Z",
         p.robe, 0.1, 0.3);
    b.inside([&] {
        // The lighter front panel goes down before the folds, which are drawn across it and the
        // robe alike.
        b.path("M-8,0 C-10,50 -12,100 -16,140 L14,140 C10,100 8,50 8,0 Z");
        b.fillDown(lighter(p.robe, 0.22), mix(p.robe, p.under, 0.35));
        b.line(darker(p.robe, 0.45), 0.9);
        for (const char* fold : {"M-14,10 C-20,60 -26,100 -30,134", "M14,10 C20,60 26,100 30,134",
                                 "M-3,14 C-4,60 -4,100 -5,136", "M4,20 C5,70 6,110 8,136"})
            stroke(b, fold, darker(p.robe, 0.5).alpha(0.55), 1.3);
        if (p.garment != 0)
            for (double at : {-27.0, -15.0, -1.0, 13.0, 26.0})
                b.at(at, 112 - std::abs(at) * 0.1, at * 0.4, 0.5, [&] {
                    stroke(b,
                           "M-10,4 C-12,-6 0,-8 0,0 C0,6 -6,5 -5,1 M10,4 C12,-6 0,-8 0,0 C0,6 6,5 5,1 M-12,8 "
                           "L12,8",
                           p.trim.alpha(0.8), 2);
                });
        // Both hem lines start and end at 44, beyond the skirt's corner at 42, so that the clip
        // cuts them flush with the cloth.
        stroke(b, "M-44,126 C-26,134 -12,130 0,134 C14,130 26,135 44,126", p.trim, 4.2);
        stroke(b, "M-44,121 C-26,129 -12,125 0,129 C14,125 26,130 44,121", p.trim.alpha(0.6), 0.9);
    });
    b.clear();
    // The sash is wider than the skirt's top, 20 against 18 to each side, and hides its upper
    // edge.
    part(b, "M-20,-7 C-8,-3 8,-3 20,-7 L20.5,8 C8,12 -8,12 -20.5,8 Z", p.trim, 0.15, 0.25);
    stroke(b, "M-20,0 C-8,4 8,4 20,0", darker(p.robe, 0.25), 1.1);
    // The hanging ends come after the sash and start at its lower part, so they seem to fall from
    // the knot that the jade then covers.
    part(b,
         "M-3,6 C-8,26 -6,46 -10,64 L-2,66 C0,44 2,24 3,6 Z M2,6 C6,20 8,34 7,52 L14,50 C14,30 10,16 6,5 Z",
         p.trim, 0.1, 0.2);
    b.circle(0, 3, 5);
    b.line(rgb(0x2a1a08), 1.2);
    b.fillRound(-1, 1, 6, rgb(0xd8fff0), rgb(0x3a9a7c));
    b.clear();
}

// An arm in its wide sleeve, hanging from the shoulder; the near one holds what the figure carries.
void drawSleeve(Brush& b, const Person& p, bool near) {
    // The hand is drawn first and the sleeve over it, so the wrist disappears into the cuff.
    part(b, "M-17,73 C-22,77 -21,87 -15,89 C-9,90 -6,83 -8,75 Z", p.skin, 0.05, 0.12);
    // Which arm it is changes just the shade of the cloth, so that the far one steps back. What is
    // carried is left to drawProp().
    part(b, "M-7,-5 C-14,8 -24,40 -36,70 C-30,82 -14,84 0,78 C6,52 10,24 9,2 C8,-8 -2,-10 -7,-5 Z",
         near ? lighter(p.robe, 0.06) : darker(p.robe, 0.1));
    b.inside([&] {
        // The trim is cut larger than the sleeve's mouth and clipped to it, so it follows the edge
        // exactly.
        b.path("M-38,64 C-28,76 -12,78 4,71 L4,90 L-40,90 Z");
        b.fillDown(lighter(p.trim, 0.1), darker(p.trim, 0.2));
        b.line(darker(p.trim, 0.5), 0.9);
        stroke(b, "M-2,8 C-8,30 -14,50 -20,68", darker(p.robe, 0.5).alpha(0.5), 1.3);
        stroke(b, "M4,14 C2,34 -2,52 -6,70", darker(p.robe, 0.5).alpha(0.4), 1.1);
    });
    b.clear();
}

// In a hand at (0, 0); blades point down and outwards.
void drawProp(Brush& b, const Person& p) {
    const Colour steel = rgb(0xc3d2d9), wood = rgb(0x7a4a2c), gold = rgb(0xe6bb58);
    // A prop that matches none of these names draws nothing.
    if (p.prop == "sword") {
        // The blade starts at 6 and the guard comes after it, so its root is covered. The grip
        // runs from -16 to 2, which puts the hand at (0, 0) on it.
        part(b, "M-3,6 L3,6 L2.4,92 L0,100 L-2.4,92 Z", steel, 0.5, 0.2);
        stroke(b, "M0,8 L0,94", rgb(0x7c929c), 0.8);
        part(b, "M-9,2 C-4,5 4,5 9,2 L8,8 C4,10 -4,10 -8,8 Z", gold, 0.3, 0.3);
        part(b, "M-2.4,2 L2.4,2 L2.4,-16 L-2.4,-16 Z", rgb(0x8a2f24));
        part(b, "M-4,-16 L4,-16 L2,-22 L-2,-22 Z", gold, 0.3, 0.3);
        stroke(b, "M0,-22 C4,-16 6,-8 4,4", rgb(0xd84a34), 1.8);
    } else if (p.prop == "blade") {
        part(b, "M-3,6 L4,6 C8,36 14,62 6,92 C0,70 -4,40 -3,6 Z", steel, 0.5, 0.2);
        part(b, "M-8,2 L9,2 L8,8 L-7,8 Z", gold, 0.3, 0.3);
        part(b, "M-2.6,2 L2.6,2 L1,-20 L-4,-20 Z", wood);
    } else if (p.prop == "spear" || p.prop == "staff") {
        // Spear and staff share this shaft; the hand holds it nearer the lower end, with 110 above
        // and 90 below.
        part(b, "M-2.2,-110 L2.2,-110 L2.2,90 L-2.2,90 Z", wood, 0.25);
        if (p.prop == "spear") {
            part(b, "M0,-146 L7,-124 L0,-108 L-7,-124 Z", steel, 0.5, 0.2);
            // The tassel is painted after the spearhead and hides the joint with the shaft.
            part(b, "M-6,-110 L6,-110 L10,-92 L0,-98 L-10,-92 Z", rgb(0xc8402e));
        } else {
            // Each cap is 9 long, so they cover -106 to -97 and 80 to 89, just inside the ends of
            // the shaft.
            for (double end : {-106.0, 80.0}) {
                b.box(-3, end, 6, 9, 1);
                b.line(rgb(0x2a1a08), 1);
                b.fillDown(lighter(gold, 0.3), darker(gold, 0.3));
            }
        }
    } else if (p.prop == "fan") {
        part(b, "M0,4 L-40,-22 C-26,-52 26,-52 40,-22 Z", rgb(0xf6efdc), 0.3, 0.06);
        b.inside([&] {
            stroke(b, "M-30,-24 C-16,-38 0,-20 14,-34 C20,-38 26,-30 34,-32", rgb(0x3a4a4c, 0.75), 2.2);
            // The ribs spread from (0, 4), the lower corner of the fan, where the handle painted
            // afterwards covers their meeting.
            stroke(b, "M0,4 L-26,-40 M0,4 L-12,-46 M0,4 L0,-48 M0,4 L12,-46 M0,4 L26,-40", rgb(0x8a7a5a, 0.6),
                   0.8);
        });
        b.clear();
        part(b, "M-2,-4 L2,-4 L1.4,16 L-1.4,16 Z", wood);
        stroke(b, "M0,16 L0,30", rgb(0xc8402e), 2.4);
    } else if (p.prop == "flute") {
        part(b, "M-2.6,-38 L2.6,-38 L2.6,42 L-2.6,42 Z", rgb(0x6fae7a), 0.35);
        for (int i = 0; i < 5; ++i) {
            b.circle(0, -20 + i * 9, 1.1);
            b.fill(rgb(0x1c2a1e));
        }
        stroke(b, "M0,42 C3,52 -3,58 0,68", rgb(0xc8402e), 2.2);
    } else if (p.prop == "umbrella") {
        part(b, "M-1.8,-186 L1.8,-186 L1.8,20 L-1.8,20 Z", wood);
        // The canopy goes over the upper pole, so the pole shows just below its rim.
        part(b,
             "M-56,-146 C-38,-194 38,-194 56,-146 C44,-153 32,-151 20,-146 C10,-152 -10,-152 -20,-146 "
             "C-32,-151 -44,-153 -56,-146 Z",
             mix(p.trim, rgb(0xe8604a), 0.5), 0.3);
        stroke(b, "M0,-184 C-10,-172 -17,-160 -20,-147 M0,-184 C10,-172 17,-160 20,-147", rgb(0x5a2a1c, 0.7),
               1.2);
    } else if (p.prop == "zither") {
        // The whole instrument leans by 24 degrees; the strings draw together downwards as the
        // body narrows.
        b.at(0, 0, 24, 1, [&] {
            part(b, "M-12,-50 C-4,-54 6,-54 12,-50 L10,60 L-10,60 Z", wood, 0.2);
            stroke(b, "M-6,-46 L-5,54 M-2,-46 L-2,54 M2,-46 L2,54 M6,-46 L5,54", rgb(0xf0e0b0), 0.6);
        });
    } else if (p.prop == "bow") {
        stroke(b, "M-8,-52 C24,-30 24,30 -8,52", rgb(0x3a2214), 5.4);
        // The same curve again, 2 narrower, which leaves a dark rim of 1 on each side of the wood.
        stroke(b, "M-8,-52 C24,-30 24,30 -8,52", rgb(0xa0663a), 3.4);
        stroke(b, "M-8,-52 L-8,52", rgb(0xf0ead8), 0.8);
    }
    // Leaves no path behind, so that the next drawing does not go on from this one.
    b.clear();
}
