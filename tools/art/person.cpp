// People: grown, dressed in layered robes, with simple friendly faces.
#include "person.h"

#include <array>
#include <cmath>
#include <functional>
#include <map>

Person::Person(const Piece& piece) {
    Chance chance(piece.seed());
    static const Colour ROBES[] = {rgb(0x2f6f86), rgb(0x3f8f74), rgb(0xb5453a), rgb(0x7a5aa6), rgb(0xd8d2c0),
                                   rgb(0x3a4a66), rgb(0xc98a3c), rgb(0xc8688a), rgb(0x5a8fc0), rgb(0x54606a)};
    static const std::map<std::string, int> NAMED = {{"teal", 0},  {"jade", 1}, {"red", 2},  {"purple", 3},
                                                     {"white", 4}, {"ink", 5},  {"gold", 6}, {"rose", 7},
                                                     {"blue", 8},  {"grey", 9}};
    static const Colour TRIMS[] = {rgb(0xf0d48a), rgb(0xf4ead2), rgb(0x24343c), rgb(0xd86a4a), rgb(0xa8dcd0)};
    static const Colour LOCKS[] = {rgb(0x1c1c24), rgb(0x2a2026), rgb(0x33241e), rgb(0x20283a), rgb(0x4a2f26)};
    static const Colour EYES[] = {rgb(0x4a2d1c), rgb(0x2f4a6a), rgb(0x3a5a44), rgb(0x5a3a62), rgb(0x6a4a1e)};
    woman = piece.kind == "woman" || piece.is("woman");
    int colour = chance.below(10);
    for (const auto& [name, index] : NAMED)
        if (piece.is(name)) colour = index;
    robe = ROBES[colour];
    trim = TRIMS[chance.below(5)];
    if (colour == 4) trim = chance.next() < 0.5 ? rgb(0x3f7f96) : rgb(0xa84a4a);
    under = chance.next() < 0.7 ? rgb(0xfaf5e8) : mix(robe, rgb(0xffffff), 0.7);
    locks = LOCKS[chance.below(5)];
    eyes = EYES[chance.below(5)];
    skin = woman ? rgb(0xfde3cf) : rgb(0xf6d3b4);
    const int style = chance.below(4);
    hair = woman ? std::array{Hair::Parted, Hair::Fringe, Hair::Swept, Hair::Long}[style]
                 : std::array{Hair::Tail, Hair::Swept, Hair::Long, Hair::Crown}[style];
    bun = woman ? 2 + chance.below(3) : hair == Hair::Crown || chance.next() < 0.6;
    jewel = chance.below(4);
    garment = chance.below(3);
    slant = chance.between(-7, 5);
    wide = woman ? chance.between(0.93, 1.01) : chance.between(0.98, 1.07);
    beard = !woman && piece.is("beard");
    masked = piece.is("masked");
    if (piece.is("elder")) {
        hair = Hair::Elder;
        locks = rgb(0xdcdcd8);
        beard = !woman;
        bun = woman ? 2 : 1;
    }
    if (piece.is("monk")) {
        hair = Hair::Bald;
        bun = 0;
        robe = rgb(0xd08a34);
        trim = rgb(0x8a3a24);
    }
    prop = piece.oneOf(
        {"none", "sword", "fan", "flute", "spear", "blade", "staff", "umbrella", "zither", "bow"});
    if (prop == "none" && !piece.is("none"))
        prop = std::array{"sword", "fan", "sword", "flute"}[chance.below(4)];
}

namespace {

void stroke(Brush& b, const char* path, Colour colour, double width) {
    b.path(path);
    b.line(colour, width);
    b.clear();
}

// A filled part with a fine dark edge, lighter above than below.
void part(Brush& b, const char* path, Colour colour, double light = 0.12, double dark = 0.22) {
    b.path(path);
    b.line(darker(colour, 0.62), 1.5);
    b.fillDown(lighter(colour, light), darker(colour, dark));
}

void mirrored(Brush& b, const std::function<void()>& draw) {
    draw();
    cairo_save(b.cr);
    cairo_scale(b.cr, -1, 1);
    draw();
    cairo_restore(b.cr);
}

void flower(Brush& b, double x, double y, double size, Colour petal) {
    for (int i = 0; i < 5; ++i) {
        const double at = i * 2 * M_PI / 5 - M_PI / 2;
        b.circle(x + std::cos(at) * size * 0.52, y + std::sin(at) * size * 0.52, size * 0.46);
        b.line(darker(petal, 0.4), 0.8);
        b.fill(petal);
    }
    b.circle(x, y, size * 0.26);
    b.fill(rgb(0xffd766));
    b.clear();
}

} // namespace

Hold holdOf(const Person& p) {
    if (p.prop == "fan") return {-34, 26, false};
    if (p.prop == "flute") return {-36, -22, false};
    if (p.prop == "zither") return {-32, 84, false};
    if (p.prop == "umbrella") return {-20, 4, true};
    if (p.prop == "spear" || p.prop == "staff") return {10, -6, true};
    return {8, 26, false};
}

void drawTrain(Brush& b, const Person& p) {
    if (p.garment != 1) return;
    if (p.woman) {
        const Colour silk = lighter(p.trim, 0.25).alpha(0.82);
        for (const char* band :
             {"M-50,2 C-66,34 -52,70 -70,112 C-60,108 -56,104 -50,98 C-40,64 -50,34 -38,6 Z",
              "M50,2 C70,30 56,66 78,104 C66,102 60,98 55,92 C44,62 50,34 38,6 Z",
              "M-46,8 C-36,-60 36,-60 46,8 L40,6 C30,-46 -30,-46 -40,6 Z"}) {
            b.path(band);
            b.line(darker(silk, 0.4).alpha(0.6), 1.2);
            b.fillDown(lighter(silk, 0.3).alpha(0.85), silk);
        }
        b.clear();
        return;
    }
    const Colour cloth = darker(mix(p.robe, rgb(0x8a2f24), 0.35), 0.25);
    part(b,
         "M-26,-52 C-44,0 -50,60 -66,124 C-40,118 -20,130 0,122 C20,130 40,118 66,124 C50,60 44,0 26,-52 Z",
         cloth, 0.1, 0.35);
    stroke(b, "M-20,-40 C-34,20 -40,70 -46,118 M20,-40 C34,20 40,70 46,118", darker(cloth, 0.5), 1.3);
}

void drawHairBack(Brush& b, const Person& p) {
    if (p.hair == Person::Hair::Bald) return;
    const Colour dark = darker(p.locks, 0.25);
    if (p.hair == Person::Hair::Tail) {
        part(b,
             "M-6,-66 C-26,-76 -42,-52 -40,-20 C-39,4 -46,18 -54,28 C-38,26 -26,12 -25,-8 C-24,-28 -18,-46 "
             "-2,-58 Z",
             dark);
        part(b, "M-25,-44 C-28,-20 -22,-10 -14,-4 L14,-4 C22,-10 28,-20 25,-44 Z", dark);
    } else if (p.woman || p.hair == Person::Hair::Long) {
        part(b,
             "M-26,-48 C-34,-20 -36,20 -40,58 C-30,74 -16,66 -10,78 C-2,70 6,78 12,70 C22,74 32,68 38,56 "
             "C36,20 34,-20 26,-48 Z",
             dark);
        for (int i = -3; i <= 3; ++i) {
            cairo_move_to(b.cr, i * 6, -20);
            cairo_curve_to(b.cr, i * 8, 10, i * 9, 40, i * 10, 62);
        }
        b.line(lighter(p.locks, 0.16).alpha(0.7), 0.9);
        b.clear();
    } else {
        part(b, "M-26,-46 C-32,-20 -34,6 -30,26 C-20,32 -10,26 0,30 C10,26 20,32 30,26 C34,6 32,-20 26,-46 Z",
             dark);
    }
}

void drawHead(Brush& b, const Person& p) {
    cairo_save(b.cr);
    cairo_scale(b.cr, p.wide, 1);
    mirrored(b, [&] { part(b, "M20,-38 C27,-40 27,-26 20,-25 Z", p.skin, 0, 0.14); });
    part(b,
         p.woman ? "M-22,-46 C-24,-32 -21.5,-22 -13,-14.5 C-8,-10 -3.5,-7 0,-7 C3.5,-7 8,-10 13,-14.5 "
                   "C21.5,-22 24,-32 22,-46 C20,-68 -20,-68 -22,-46 Z"
                 : "M-22,-46 C-23.5,-32 -22,-22 -15,-14 C-9,-8.5 -4,-6 0,-6 C4,-6 9,-8.5 15,-14 C22,-22 "
                   "23.5,-32 22,-46 C20,-68 -20,-68 -22,-46 Z",
         p.skin, 0.1, 0.06);
    b.inside([&] {
        b.soft(3, [&] {
            b.path("M-26,-70 L26,-70 L26,-44 C10,-52 -10,-52 -26,-44 Z");
            b.fill(darker(p.skin, 0.5).alpha(0.4));
        });
    });
    b.clear();
    cairo_restore(b.cr);
}

void drawFace(Brush& b, const Person& p, Mood mood, bool shut) {
    const Colour line = rgb(0x2a1a1c);
    const double blush = mood == Mood::Shy ? 0.75 : p.woman ? 0.34 : 0.16;
    mirrored(b, [&] {
        b.oval(13.5, -22.5, 6.5, 4);
        b.fillRound(13.5, -22.5, 6.5, rgb(0xff7a70, blush), rgb(0xff7a70, 0));
        b.clear();
        const bool laughing = mood == Mood::Happy;
        b.at(10.4, -31.5, p.slant, p.woman ? 0.95 : 0.8, [&] {
            if (shut || laughing) {
                stroke(b, laughing ? "M-5.6,1.6 C-3,-3.6 3,-3.8 6,1" : "M-5.6,-0.4 C-3,2.8 3,2.8 6.2,-1",
                       line, 1.5);
                if (p.woman) stroke(b, laughing ? "M5,-0.5 L7.6,-1" : "M5.4,0 L7.8,1", line, 0.9);
            } else {
                const double tall = p.woman ? 1 : 0.78;
                cairo_save(b.cr);
                cairo_scale(b.cr, 1, mood == Mood::Shy ? tall * 0.82 : tall);
                b.path(
                    "M-5.8,0.4 C-4.4,-4.8 2.6,-5.8 5.8,-1.4 C5,3 2.6,4.6 -0.6,4.6 C-3.4,4.6 -5,3 -5.8,0.4 Z");
                b.fillDown(rgb(0xd9dde2), rgb(0xffffff));
                b.inside([&] {
                    b.oval(0.2, -0.2, 3.5, 4.7);
                    b.fillDown(darker(p.eyes, 0.6), lighter(p.eyes, 0.28));
                    b.line(darker(p.eyes, 0.75), 0.7);
                    b.oval(0.2, -0.4, 1.5, 2.2);
                    b.fill(rgb(0x0c0a0c));
                    b.circle(-1.1, -2.3, 1.25);
                    b.fill(rgb(0xffffff));
                    b.circle(1.5, 2.2, 0.7);
                    b.fill(rgb(0xffffff, 0.75));
                });
                b.path("M-6.6,0.8 C-4.8,-6 3,-7.2 7.4,-2.6 L6.2,-0.6 C2.6,-4.6 -3.4,-4 -5.6,0.6 Z");
                b.fill(line);
                b.clear();
                if (p.woman) stroke(b, "M6,-2.2 L8.8,-4 M5.2,-3.8 L7.4,-5.8", line, 0.9);
                stroke(b, "M-2.4,5 C0,5.6 2.4,5 4,3.4", line.alpha(0.45), 0.6);
                cairo_restore(b.cr);
            }
            b.at(0, -9.4,
                 mood == Mood::Angry ? 16
                 : mood == Mood::Sad ? -15
                 : p.woman           ? 0
                                     : 5,
                 1, [&] {
                     b.path(p.woman ? "M-5.6,1.4 C-2,-1.8 3,-2.2 7,0.4 C3,-1 -2,-0.4 -5.6,1.4 Z"
                                    : "M-7,2 C-2,-2.4 4,-3.8 10,-1.4 C4,-0.6 -2,1.2 -7,3.8 Z");
                     b.line(darker(p.locks, 0.2), p.woman ? 0.7 : 0.9);
                     b.fill(darker(p.locks, 0.2));
                 });
        });
    });
    stroke(b, "M0.6,-24.6 C1.6,-22.8 1.4,-21.8 -0.4,-21.6", darker(p.skin, 0.5), 0.9);
    const Colour lips = p.woman ? rgb(0xd0445a) : rgb(0xa85a50);
    switch (mood) {
    case Mood::Happy:
        b.path("M-5,-17.4 C-3,-16.4 3,-16.4 5,-17.4 C4,-11.6 -4,-11.6 -5,-17.4 Z");
        b.fill(rgb(0x9a2f3a));
        b.line(line, 0.8);
        b.clear();
        break;
    case Mood::Angry:
        stroke(b, "M-3.6,-14.6 C-1.6,-16.4 1.6,-16.4 3.6,-14.6", darker(lips, 0.2), 1.3);
        break;
    case Mood::Sad:
        stroke(b, "M-3.2,-14.8 C-1.2,-16 1.2,-16 3.2,-14.8", lips, 1.2);
        break;
    case Mood::Shy:
        b.oval(0, -15.4, 1.9, 1.5);
        b.fill(lips);
        b.clear();
        break;
    default:
        if (p.woman) {
            b.path("M-3.6,-16.2 C-1.8,-17.4 -0.8,-16.8 0,-16.6 C0.8,-16.8 1.8,-17.4 3.6,-16.2 C1.8,-13.6 "
                   "-1.8,-13.6 -3.6,-16.2 Z");
            b.fillDown(lips, lighter(lips, 0.3));
            b.clear();
        }
        stroke(b,
               mood == Mood::Smile ? "M-5,-16.8 C-2,-14.4 2,-14.4 5,-16.8"
                                   : "M-4,-16.2 C-1.6,-15 1.6,-15 4,-16.4",
               darker(lips, 0.35), 0.9);
    }
    if (p.masked) {
        const Colour cloth = darker(p.robe, 0.35);
        part(b, "M-23,-28 C-10,-24 10,-24 23,-28 C22,-18 12,-6 0,-4 C-12,-6 -22,-18 -23,-28 Z", cloth);
        stroke(b, "M-16,-20 C-6,-16 6,-16 16,-20 M-10,-12 C-4,-10 4,-10 10,-12", darker(cloth, 0.5), 0.9);
        return;
    }
    if (p.beard) {
        const Colour grey = lighter(p.locks, 0.08);
        part(b,
             "M-10,-17 C-6,-19.6 -2,-19 0,-18.2 C2,-19 6,-19.6 10,-17 C7,-15.6 3,-15.8 0,-16.8 C-3,-15.8 "
             "-7,-15.6 -10,-17 Z",
             grey);
        part(b, "M-6,-11 C-4,-9.4 4,-9.4 6,-11 C8,4 4,18 0,26 C-4,18 -8,4 -6,-11 Z", grey);
    }
}

void drawHairFront(Brush& b, const Person& p) {
    using Hair = Person::Hair;
    if (p.hair == Hair::Bald) {
        for (int i = 0; i < 6; ++i) {
            b.circle(i % 3 * 5 - 5, -58 + i / 3 * 4, 0.9);
            b.fill(darker(p.skin, 0.4));
        }
        b.clear();
        return;
    }
    const Colour metal = p.jewel % 2 ? rgb(0xe8c060) : rgb(0xc9d6da);
    const Colour petal = std::array{rgb(0xff9ab0), rgb(0xffffff), rgb(0xf0604a), rgb(0xb58ae0)}[p.jewel];
    if (p.bun == 2) part(b, "M-13,-66 C-22,-92 22,-92 13,-66 Z", p.locks, 0.2);
    if (p.bun == 3)
        mirrored(b, [&] { part(b, "M8,-64 C2,-84 28,-90 28,-72 C28,-62 16,-56 10,-60 Z", p.locks, 0.2); });
    if (p.bun == 4) {
        mirrored(b, [&] {
            stroke(b, "M4,-66 C0,-92 26,-96 22,-76 C20,-68 14,-66 12,-64", darker(p.locks, 0.5), 8.5);
            stroke(b, "M4,-66 C0,-92 26,-96 22,-76 C20,-68 14,-66 12,-64", lighter(p.locks, 0.08), 6.4);
        });
    }
    if (p.bun == 1) {
        part(b, "M-8,-66 C-12,-86 12,-86 8,-66 Z", p.locks, 0.2);
        part(b, "M-9.5,-67 L-8,-75 L-3,-72 L0,-79 L3,-72 L8,-75 L9.5,-67 Z", metal, 0.35, 0.3);
        stroke(b, "M-16,-70.5 L16,-70.5", darker(metal, 0.55), 2.6);
        stroke(b, "M-16,-70.5 L16,-70.5", lighter(metal, 0.3), 1.3);
    }
    const std::string crown = "M-25,-27 C-35,-78 35,-78 25,-27 ";
    std::string hairline;
    switch (p.hair) {
    case Hair::Fringe:
        hairline = "C24.6,-36 23,-42 20.5,-44 C20,-40 18,-38 15.5,-36.6 C15.6,-40 14.6,-43 13,-45 C11,-41 "
                   "7,-38.6 3,-37.6 C4,-40 3.6,-43 2.6,-45 "
                   "C0,-41 -5,-38.4 -9,-37.6 C-8,-40 -8.6,-43 -9.6,-45 C-12,-41 -15,-38 -18,-37 C-18,-40 "
                   "-19,-42 -20.5,-44 C-23,-42 -24.6,-36 -25,-27 Z";
        break;
    case Hair::Swept:
        hairline = "C24,-42 19,-52 9,-57 C7,-47 -6,-38.5 -19.5,-36.5 C-18,-39 -17,-41 -16.6,-43 C-20,-40 "
                   "-24,-34 -25,-27 Z";
        break;
    case Hair::Elder:
    case Hair::Crown:
    case Hair::Tail:
        hairline = "C25,-42 22,-50 14,-55 C8,-53.6 4,-55 0,-57.6 C-4,-55 -8,-53.6 -14,-55 C-22,-50 -25,-42 "
                   "-25,-27 Z";
        break;
    default:
        hairline = "C25,-40 20,-50 1,-59 C-2,-50 -19,-44 -22,-35 C-24,-33 -24.6,-30 -25,-27 Z";
        break;
    }
    part(b, (crown + hairline).c_str(), p.locks, 0.22, 0.1);
    b.path(crown + hairline);
    b.inside([&] {
        b.soft(1.6, [&] {
            b.path("M-24,-50 C-14,-64 14,-64 24,-50");
            b.line(lighter(p.locks, 0.6).alpha(0.5), 3);
        });
        for (int i = -4; i <= 4; ++i) {
            cairo_move_to(b.cr, i * 1.6, -66);
            cairo_curve_to(b.cr, i * 4.5, -60, i * 6.4, -50, i * 7, -34);
        }
        b.line(darker(p.locks, 0.5).alpha(0.6), 0.7);
        b.clear();
    });
    b.clear();
    if (p.hair == Hair::Long || p.hair == Hair::Parted || (p.woman && p.hair != Hair::Elder))
        mirrored(b, [&] {
            part(b, "M24.6,-40 C29,-22 27,-4 31,14 C25,8 21,-8 21.4,-26 C21.6,-32 22.6,-36 24.6,-40 Z",
                 p.locks, 0.1);
        });
    if (p.hair == Hair::Tail) part(b, "M8,-56 C16,-46 17,-36 21,-24 C14,-32 11,-44 5,-54 Z", p.locks, 0.1);
    if (p.woman) {
        if (p.jewel < 3) {
            flower(b, 19, -57, 7, petal);
            flower(b, 25, -49, 4.6, lighter(petal, 0.4));
        }
        if (p.jewel != 1) {
            stroke(b, "M-14,-62 L-31,-70", darker(metal, 0.5), 2.6);
            stroke(b, "M-14,-62 L-31,-70", metal, 1.5);
            stroke(b, "M-29,-69 L-29.4,-52", metal, 0.7);
            b.circle(-29.4, -50, 2.2);
            b.line(rgb(0x5a1a1a), 0.7);
            b.fillDown(rgb(0xff8a7a), rgb(0xb8322a));
            b.clear();
        }
        b.path("M0,-52.4 L1.7,-49.6 L0,-46.8 L-1.7,-49.6 Z");
        b.fill(rgb(0xd8323a));
        b.clear();
    }
}

// Around the waist.
void drawChest(Brush& b, const Person& p) {
    const double broad = p.woman ? 0.9 : 1.1;
    cairo_save(b.cr);
    cairo_scale(b.cr, broad, 1);
    part(b, "M-7.5,-78 L7.5,-78 C7,-66 10,-60 14,-54 L-14,-54 C-10,-60 -7,-66 -7.5,-78 Z",
         darker(p.skin, 0.16), 0, 0.06);
    part(b,
         "M-9,-62 C-14,-55 -27,-55 -31,-46 C-32,-30 -24,-14 -19,6 L19,6 C24,-14 32,-30 31,-46 C27,-55 14,-55 "
         "9,-62 Z",
         p.robe);
    b.inside([&] {
        b.path("M-9,-64 L9,-64 L2,-24 Z");
        b.fill(p.skin);
        b.path("M-13,-64 L-7,-64 L3,-28 L-2,-22 Z M13,-64 L7,-64 L-6,-20 L-1,-16 Z");
        b.line(darker(p.under, 0.4), 0.8);
        b.fill(p.under);
        b.path("M-17,-64 L-11,-62 C-8,-48 -3,-36 4,-24 L-2,-14 C-12,-30 -16,-46 -17,-64 Z");
        b.line(darker(p.trim, 0.55), 1);
        b.fillDown(lighter(p.trim, 0.1), darker(p.trim, 0.15));
        b.path("M17,-64 L10.6,-62 C8,-44 -4,-24 -22,-6 L-22,6 C0,-8 16,-34 17,-64 Z");
        b.line(darker(p.trim, 0.55), 1);
        b.fillDown(lighter(p.trim, 0.1), darker(p.trim, 0.15));
        stroke(b, "M14,-62 C12,-40 -2,-20 -22,0", darker(p.robe, 0.1), 1);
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
    mirrored(b,
             [&] { part(b, "M5,130 C4,142 24,143 23,136 C20,132 14,130 12,126 Z", darker(p.trim, 0.45)); });
    part(b,
         "M-18,-2 C-24,40 -32,90 -42,130 C-26,138 -12,134 0,138 C14,134 26,139 42,130 C32,90 24,40 18,-2 Z",
         p.robe, 0.1, 0.3);
    b.inside([&] {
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
        stroke(b, "M-44,126 C-26,134 -12,130 0,134 C14,130 26,135 44,126", p.trim, 4.2);
        stroke(b, "M-44,121 C-26,129 -12,125 0,129 C14,125 26,130 44,121", p.trim.alpha(0.6), 0.9);
    });
    b.clear();
    part(b, "M-20,-7 C-8,-3 8,-3 20,-7 L20.5,8 C8,12 -8,12 -20.5,8 Z", p.trim, 0.15, 0.25);
    stroke(b, "M-20,0 C-8,4 8,4 20,0", darker(p.robe, 0.25), 1.1);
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
    part(b, "M-17,73 C-22,77 -21,87 -15,89 C-9,90 -6,83 -8,75 Z", p.skin, 0.05, 0.12);
    part(b, "M-7,-5 C-14,8 -24,40 -36,70 C-30,82 -14,84 0,78 C6,52 10,24 9,2 C8,-8 -2,-10 -7,-5 Z",
         near ? lighter(p.robe, 0.06) : darker(p.robe, 0.1));
    b.inside([&] {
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
    if (p.prop == "sword") {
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
        part(b, "M-2.2,-110 L2.2,-110 L2.2,90 L-2.2,90 Z", wood, 0.25);
        if (p.prop == "spear") {
            part(b, "M0,-146 L7,-124 L0,-108 L-7,-124 Z", steel, 0.5, 0.2);
            part(b, "M-6,-110 L6,-110 L10,-92 L0,-98 L-10,-92 Z", rgb(0xc8402e));
        } else {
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
        part(b,
             "M-78,-142 C-50,-200 50,-200 78,-142 C60,-150 44,-148 28,-142 C14,-150 -14,-150 -28,-142 "
             "C-44,-148 -60,-150 -78,-142 Z",
             mix(p.trim, rgb(0xe8604a), 0.5), 0.3);
        stroke(b, "M0,-186 C-14,-172 -24,-160 -28,-143 M0,-186 C14,-172 24,-160 28,-143", rgb(0x5a2a1c, 0.7),
               1.2);
    } else if (p.prop == "zither") {
        b.at(0, 0, 24, 1, [&] {
            part(b, "M-12,-50 C-4,-54 6,-54 12,-50 L10,60 L-10,60 Z", wood, 0.2);
            stroke(b, "M-6,-46 L-5,54 M-2,-46 L-2,54 M2,-46 L2,54 M6,-46 L5,54", rgb(0xf0e0b0), 0.6);
        });
    } else if (p.prop == "bow") {
        stroke(b, "M-8,-52 C24,-30 24,30 -8,52", rgb(0x3a2214), 5.4);
        stroke(b, "M-8,-52 C24,-30 24,30 -8,52", rgb(0xa0663a), 3.4);
        stroke(b, "M-8,-52 L-8,52", rgb(0xf0ead8), 0.8);
    }
    b.clear();
}
