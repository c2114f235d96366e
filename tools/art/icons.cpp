// Icons: a thing, alone or on a plate, with a word below it if the line has one.
#include <sstream>

#include "kinds.h"
#include "things.h"

namespace {

Colour material(const std::string& name, Colour tint) {
    static const std::map<std::string, uint32_t> MATERIALS = {
        {"gold", 0xe8b548},  {"steel", 0xa9bcc4}, {"wood", 0x8f5a33},  {"red", 0xcf4230},
        {"jade", 0x3fa88a},  {"blue", 0x4b9be0},  {"paper", 0xf2e3bd}, {"dark", 0x2b2f38},
        {"white", 0xf4f6f2}, {"skin", 0xf3cfa8},  {"green", 0x63b83e}, {"rose", 0xf08aa0},
        {"purple", 0x9a62c8}};
    if (name == "tint") return tint;
    if (name == "light") return lighter(tint, 0.5);
    if (name == "pale") return rgb(0xffffff, 0.55);
    if (name == "shade") return rgb(0x2a1608, 0.28);
    auto found = MATERIALS.find(name);
    if (found == MATERIALS.end()) throw std::runtime_error("no material is called " + name);
    return rgb(found->second);
}

std::string trimmed(const std::string& text) {
    const size_t from = text.find_first_not_of(' '), to = text.find_last_not_of(' ');
    return from == std::string::npos ? "" : text.substr(from, to - from + 1);
}

} // namespace

void drawParts(Brush& b, const std::string& notation, double x, double y, double size, Colour tint,
               bool isChosen) {
    struct Part {
        Colour colour;
        std::string path;
        bool overlay, mirrored;
    };
    std::vector<Part> parts;
    std::istringstream in(notation);
    for (std::string text; std::getline(in, text, '|');) {
        const size_t colon = text.find(':');
        std::string kind = trimmed(text.substr(0, colon));
        const bool isOpen = kind.back() == '?';
        if (isOpen) kind.pop_back();
        const bool twice = kind.back() == '*';
        if (twice) kind.pop_back();
        const bool overlay = kind == "pale" || kind == "shade" || kind == "light";
        const Colour colour = isOpen && isChosen ? tint : material(kind, tint);
        parts.push_back({colour, text.substr(colon + 1), overlay, false});
        if (twice) parts.push_back({colour, text.substr(colon + 1), overlay, true});
    }
    b.at(x, y, 0, size / 100, [&] {
        auto path = [&](const Part& part) {
            cairo_save(b.cr);
            if (part.mirrored) {
                cairo_translate(b.cr, 100, 0);
                cairo_scale(b.cr, -1, 1);
            }
            b.path(part.path);
            cairo_restore(b.cr);
        };
        for (const Part& part : parts) {
            path(part);
            b.line(rgb(0x1a1210), 8);
        }
        for (const Part& part : parts) {
            path(part);
            b.fillDown(lighter(part.colour, part.overlay ? 0 : 0.32),
                       part.overlay ? part.colour : darker(part.colour, 0.3));
            if (part.overlay) continue;
            b.inside([&] {
                cairo_translate(b.cr, 2.2, 2.6);
                path(part);
                b.line(rgb(0xffffff, 0.4), 2.4);
                cairo_translate(b.cr, -4.6, -5.2);
                path(part);
                b.line(rgb(0x120a06, 0.3), 2.4);
            });
            b.line(rgb(0x1a1210, 0.75), 1.4);
        }
    });
}

bool drawThing(Brush& b, const std::string& name, double x, double y, double size, Colour tint,
               bool isChosen) {
    const auto found = things().find(name);
    if (found == things().end()) return false;
    drawParts(b, found->second, x, y, size, tint, isChosen);
    return true;
}

// looks: the thing's name, then plate, disc or nothing below it; tint=RRGGBB colours what has no colour of
// its own, and arrows and locks; of=THING draws another thing on it, as on a recipe.
void paintIcon(Brush& b, const Piece& piece) {
    if (piece.looks.empty()) throw ArtError(piece.place, "an icon names a thing first");
    static const uint32_t TINTS[] = {0xd8963c, 0x4f9fd8, 0x4fb07c, 0xc85a4a,
                                     0x9a6cc8, 0x5fb8b4, 0xd87a9c, 0xa8a24a};
    const auto set = piece.settings.find("tint");
    const bool isChosen = set != piece.settings.end();
    const Colour tint = !isChosen ? rgb(TINTS[Chance(piece.seed()).below(8)])
                                  : rgb(static_cast<uint32_t>(std::stoul(set->second, nullptr, 16)));
    const bool word = !piece.texts.empty();
    const double side = std::min(b.w, b.h);
    double size = side * 0.9, x = (b.w - size) / 2, y = (b.h - size) / 2;
    if (piece.is("disc")) {
        // The rim stands half outside.
        const double rim = 0.8 + side * 0.018, r = side / 2 - rim, cy = word ? r + rim : b.h / 2;
        b.circle(b.w / 2, cy, r);
        b.fillRound(b.w / 2, cy - r * 0.4, r * 1.5, rgb(0x3b7680), rgb(0x0d2027));
        b.goldLine(std::max(1.6, r * 0.07));
        b.circle(b.w / 2, cy, r * 0.86);
        b.line(GOLD.alpha(0.4), 0.9);
        size = r * 1.24;
        x = b.w / 2 - size / 2;
        y = cy - size / 2 - (word ? r * 0.06 : 0);
    } else if (piece.is("plate")) {
        b.box(0, 0, b.w, b.h);
        b.fillRound(b.w / 2, b.h * 0.4, b.w * 0.8, mix(tint, rgb(0x2c444c), 0.55), mix(tint, NIGHT, 0.85));
        size = side * 0.74;
        x = (b.w - size) / 2;
        y = (b.h - size) / 2;
    } else if (word) {
        size = std::min(b.w, b.h * 0.8);
        x = (b.w - size) / 2;
        y = 2;
    }
    b.soft(side * 0.03,
           [&] { b.at(0, side * 0.035, 0, 1, [&] { drawThing(b, piece.looks[0], x, y, size, tint); }); });
    if (!drawThing(b, piece.looks[0], x, y, size, tint, isChosen))
        throw ArtError(piece.place, "no thing is called " + piece.looks[0]);
    const auto of = piece.settings.find("of");
    if (of != piece.settings.end() &&
        !drawThing(b, of->second, x + size * 0.38, y + size * 0.28, size * 0.48, tint))
        throw ArtError(piece.place, "no thing is called " + of->second);
    if (word) {
        const double letters = piece.number("letters", b.h * 0.26);
        write(b, piece.text(), b.w / 2, b.h - letters * 0.62,
              {.size = letters,
               .top = rgb(0xfffbe0),
               .bottom = rgb(0xf5d78a),
               .outline = rgb(0x1a0f08),
               .outlineWidth = 2.4,
               .weight = 0.7},
              b.w - 4);
    }
}
