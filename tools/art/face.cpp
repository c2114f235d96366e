// Heads: hair behind, a face with its moods, hair in front.
#include <array>
#include <cmath>

#include "pen.h"
#include "person.h"

namespace {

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

// A mask of porcelain, which laughs or weeps whatever happens behind it.
static void drawMask(Brush& b, Person::Mask mask) {
    const Colour ink = rgb(0x2a1a1c);
    b.path("M-20,-43 C-10,-48 10,-48 20,-43 C24,-28 14,-9 0,-7 C-14,-9 -24,-28 -20,-43 Z");
    b.fillDown(rgb(0xffffff), rgb(0xdcd6cc));
    b.inside([&] {
        b.oval(-7, -38, 12, 8);
        b.fillRound(-7, -38, 12, rgb(0xffffff), rgb(0xffffff, 0));
    });
    b.path("M-20,-43 C-10,-48 10,-48 20,-43 C24,-28 14,-9 0,-7 C-14,-9 -24,-28 -20,-43 Z");
    b.line(rgb(0x6a5a50), 1.1);
    b.clear();
    if (mask == Person::Mask::Blank) {
        // Neither brows nor a mouth: two slits, and the crack that runs through it.
        mirrored(b, [&] { part(b, "M4,-29 C8,-31.4 13,-32 16.4,-31 C13,-28 8,-27 4,-29 Z", ink); });
        stroke(b, "M-7,-46 L-4.6,-38 L-8.4,-33 M-8.6,-27 L-6,-20 L-10,-13", rgb(0x6a5a50), 1.1);
        b.path("M0,-43.4 L2.6,-39.6 L0,-35.8 L-2.6,-39.6 Z");
        b.fill(rgb(0x7a5aa6));
        return b.clear();
    }
    const bool smiles = mask == Person::Mask::Smiling;
    mirrored(b, [&] {
        if (smiles) {
            stroke(b, "M4,-30 C7,-36.4 13,-36.4 16,-30", ink, 2.4);
            b.oval(14.4, -24, 3.6, 2.4);
            b.fill(rgb(0xe8604a, 0.8));
        } else {
            stroke(b, "M4,-33.6 C7,-29 12,-28 16,-30", ink, 2.4);
            b.path("M10,-27.6 C12.6,-22 12.4,-19 10,-18.6 C7.6,-19 7.4,-22 10,-27.6 Z");
            b.fill(rgb(0x4b8fd8));
        }
        b.clear();
    });
    b.path(smiles ? "M-9,-20 C-4,-17.6 4,-17.6 9,-20 C7,-10.6 -7,-10.6 -9,-20 Z"
                  : "M-7,-12.4 C-4,-18 4,-18 7,-12.4 C4,-14.4 -4,-14.4 -7,-12.4 Z");
    b.fill(rgb(0xb8281c));
    b.line(ink, 0.8);
    b.clear();
}

void drawFace(Brush& b, const Person& p, Mood mood, bool shut) {
    if (p.mask != Person::Mask::None) return drawMask(b, p.mask);
    const Colour line = rgb(0x2a1a1c);
    const double blush = mood == Mood::Shy ? 0.75 : p.woman ? 0.34 : 0.16;
    mirrored(b, [&] {
        b.oval(13.5, -22.5, 6.5, 4);
        b.fillRound(13.5, -22.5, 6.5, rgb(0xff7a70, blush), rgb(0xff7a70, 0));
        b.clear();
        const bool laughing = mood == Mood::Happy;
        b.at(10.4, -31.5, p.slant, p.woman ? 0.88 : 0.76, [&] {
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
    if (p.bun == 3) part(b, "M-2,-66 C-4,-92 34,-98 35,-74 C35,-62 20,-56 12,-58 Z", p.locks, 0.2);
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
