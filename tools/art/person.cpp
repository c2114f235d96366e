// Who somebody is: what a line says of him, and the rest by lot.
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
    mask = piece.is("smiling")    ? Mask::Smiling
           : piece.is("weeping")  ? Mask::Weeping
           : piece.is("faceless") ? Mask::Blank
                                  : Mask::None;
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

Hold holdOf(const Person& p) {
    if (p.prop == "fan") return {-34, 26, false};
    if (p.prop == "flute") return {-36, -22, false};
    if (p.prop == "zither") return {-32, 84, false};
    if (p.prop == "umbrella") return {-20, 4, true};
    if (p.prop == "spear" || p.prop == "staff") return {10, -6, true};
    return {8, 26, false};
}
