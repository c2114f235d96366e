// Icons: a thing, alone or on a plate, with a word below it if the line has one.
#include <sstream>

#include "kinds.h"
#include "things.h"

namespace {

// Four names come before the table because they are no fixed materials: tint and light depend on
// the icon's colour, and pale and shade are half transparent. An unknown name throws.
Colour material(const std::string& name, Colour tint) {
    static const std::map<std::string, uint32_t> MATERIALS = {
        {"gold", 0xe8b548},   {"steel", 0xa9bcc4}, {"wood", 0x8f5a33},  {"red", 0xcf4230},
        {"jade", 0x3fa88a},   {"blue", 0x4b9be0},  {"paper", 0xf2e3bd}, {"dark", 0x2b2f38},
        {"white", 0xf4f6f2},  {"skin", 0xf3cfa8},  {"green", 0x63b83e}, {"rose", 0xf08aa0},
        {"purple", 0x9a62c8}, {"orange", 0xf08c34}};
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

// The notation is a list of parts split by bars, each a material, a colon and a path in a square
// of 100 by 100. A star adds a mirrored copy, an exclamation mark makes the part flat, and a
// question mark lets a chosen tint replace the material.
void drawParts(Brush& b, const std::string& notation, double x, double y, double size, Colour tint,
               bool isChosen, double edge) {
    struct Part {
        Colour colour;
        std::string path;
        bool overlay, mirrored, flat;
    };
    std::vector<Part> parts;
    std::istringstream in(notation);
    for (std::string text; std::getline(in, text, '|');) {
        const size_t colon = text.find(':');
        std::string kind = trimmed(text.substr(0, colon));
        // The marks are taken off the end one by one, so they must be written in the order !*? as
        // in "gold!*?". With "gold*!" the star would stay in the name, and material() would throw.
        // A part needs a name, since back() must not meet an empty string.
        const bool isOpen = kind.back() == '?';
        if (isOpen) kind.pop_back();
        const bool twice = kind.back() == '*';
        if (twice) kind.pop_back();
        const bool isFlat = kind.back() == '!';
        if (isFlat) kind.pop_back();
        const bool overlay = kind == "pale" || kind == "shade" || kind == "light";
        const Colour colour = isOpen && isChosen ? tint : material(kind, tint);
        parts.push_back({colour, text.substr(colon + 1), overlay, false, isFlat});
        if (twice) parts.push_back({colour, text.substr(colon + 1), overlay, true, isFlat});
    }
    b.at(x, y, 0, size / 100, [&] {
        // Mirroring sends x to 100 - x. Cairo does not keep the path in its saved state, so the
        // path outlives the restore, while line widths and shades that follow are not mirrored.
        auto path = [&](const Part& part) {
            cairo_save(b.cr);
            if (part.mirrored) {
                cairo_translate(b.cr, 100, 0);
                cairo_scale(b.cr, -1, 1);
            }
            b.path(part.path);
            cairo_restore(b.cr);
        };
        // The outlines are drawn in a pass of their own, before the fills. Parts that touch then
        // cover each other's outlines and share one contour around the whole thing.
        for (const Part& part : parts) {
            if (part.flat) continue;
            path(part);
            b.line(rgb(0x1a1210), edge);
        }
        const double fine = edge / EDGE;
        for (const Part& part : parts) {
            path(part);
            if (part.flat) {
                b.fill(part.colour);
                continue;
            }
            b.fillDown(lighter(part.colour, part.overlay ? 0 : 0.32),
                       part.overlay ? part.colour : darker(part.colour, 0.3));
            if (part.overlay) continue;
            // Clipped to the part, a pale line shifted down and to the right lights its upper left
            // edge. The second shift starts from the first and ends at -2.4,-2.6, which darkens
            // the lower right.
            b.inside([&] {
                cairo_translate(b.cr, 2.2 * fine, 2.6 * fine);
                path(part);
                b.line(rgb(0xffffff, 0.4), 2.4 * fine);
                cairo_translate(b.cr, -4.6 * fine, -5.2 * fine);
                path(part);
                b.line(rgb(0x120a06, 0.3), 2.4 * fine);
            });
            b.line(rgb(0x1a1210, 0.75), 1.4 * fine);
        }
    });
}

bool drawThing(Brush& b, const std::string& name, double x, double y, double size, Colour tint, bool isChosen,
               double edge) {
    static const std::map<std::string, std::string> EMBLEMS = emblems();
    // A thing wins over an emblem of the same name. For an unknown name nothing is drawn, and the
    // caller has to deal with the false.
    for (const auto* known : {&things(), &EMBLEMS})
        if (const auto found = known->find(name); found != known->end()) {
            drawParts(b, found->second, x, y, size, tint, isChosen, edge);
            return true;
        }
    return false;
}

// Draws a thing with its emblem, if the line has one: on it, or before a vessel's foot, away from the corner
// for the amount.
static bool drawWithEmblem(Brush& b, const std::string& name, const Piece& piece, double x, double y,
                           double size, Colour tint, bool isChosen) {
    const double edge = piece.number("edge", EDGE);
    const auto with = piece.settings.find("with");
    if (with == piece.settings.end()) return drawThing(b, name, x, y, size, tint, isChosen, edge);
    struct Place {
        double thing, x, y, emblem;
    };
    static const std::map<std::string, Place> PLACES = {{"pill", {1, 0.19, 0.19, 0.62}},
                                                        {"cauldron", {1, 0.23, 0.01, 0.54}},
                                                        {"lotuspill", {1, 0.23, 0.02, 0.54}},
                                                        {"ticket", {1, 0.25, 0.24, 0.5}},
                                                        {"token", {1, 0.24, 0.26, 0.52}}};
    const auto found = PLACES.find(name);
    // The numbers are shares of size. By default a thing of 100 shrinks to 88 and moves 12 to the
    // right, and its emblem of 58 sits at 0,40, over the lower left. The names in the table keep
    // their full size and carry the emblem on them.
    const Place place = found == PLACES.end() ? Place{0.88, 0, 0.4, 0.58} : found->second;
    // The emblem is drawn smaller, so its edge is made wider to stay in sight. It counts as
    // chosen, so its open parts take the tint even if the line sets none.
    return drawThing(b, name, x + size * (1 - place.thing), y, size * place.thing, tint, isChosen, edge) &&
           drawThing(b, with->second, x + size * place.x, y + size * place.y, size * place.emblem, tint, true,
                     edge / 0.7);
}

// looks: the thing's name, then plate, disc or nothing below it; tint=RRGGBB colours what has no colour of
// its own, and arrows and locks; with=THING gives it an emblem, of=THING draws another thing on it, as on a
// recipe; edge=1 makes fine edges for something large.
void paintIcon(Brush& b, const Piece& piece) {
    if (piece.looks.empty()) throw ArtError(piece.place, "an icon names a thing first");
    static const uint32_t TINTS[] = {0xd8963c, 0x4f9fd8, 0x4fb07c, 0xc85a4a,
                                     0x9a6cc8, 0x5fb8b4, 0xd87a9c, 0xa8a24a};
    const auto set = piece.settings.find("tint");
    const bool isChosen = set != piece.settings.end();
    // Without a setting the tint is picked by the piece's seed, so it stays the same from run to
    // run. A set tint is read as hex digits, and stoul throws if there are none.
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
    // With of=, the first thing is the ground and gets no emblem; the second, at 62 percent, takes
    // both the emblem and the edge setting.
    const auto draw = [&] {
        const auto of = piece.settings.find("of");
        if (of == piece.settings.end())
            return drawWithEmblem(b, piece.looks[0], piece, x, y, size, tint, isChosen);
        return drawThing(b, piece.looks[0], x, y, size, tint, isChosen) &&
               drawWithEmblem(b, of->second, piece, x + size * 0.1, y + size * 0.22, size * 0.62, tint, true);
    };
    const double shadow = side * piece.number("edge", EDGE) / EDGE;
    // The same drawing runs twice, first blurred and moved down as the shadow, then sharp on top.
    // Only the second run is checked for a missing name.
    b.soft(shadow * 0.03, [&] { b.at(0, shadow * 0.035, 0, 1, draw); });
    if (!draw()) throw ArtError(piece.place, "a thing that " + piece.name + " shows has no drawing");
    if (word) {
        const double letters = piece.number("letters", b.h * 0.26);
        // Amounts and marks lie on the other corners of a plate. A word has no room there.
        constexpr std::string_view CHARACTER = "字";
        // Compares bytes: one such character takes three in UTF-8, so "99" or a single character
        // goes to the upper right corner, and two characters go below.
        const bool isInCorner = piece.is("plate") && piece.text().size() <= CHARACTER.size();
        write(b, piece.text(), isInCorner ? b.w - letters * 0.74 : b.w / 2,
              isInCorner ? letters * 0.74 : b.h - letters * 0.62,
              {.size = letters,
               .top = rgb(0xfffbe0),
               .bottom = rgb(0xf5d78a),
               .outline = rgb(0x1a0f08),
               .outlineWidth = 2.4,
               .weight = 0.7},
              b.w - 4);
    }
}

// looks: sign=THING stands on a disc, the word below it; the rest is the scene behind them.
void paintCard(Brush& b, const Piece& piece) {
    constexpr double RIM = 4, SIGN = 0.74;
    // Two copies share the settings but split the work: the scene loses the word, and the sign
    // keeps it and is drawn as a disc. A line without sign= makes at() throw.
    Piece behind = piece, sign = piece;
    behind.texts.clear();
    sign.looks = {piece.settings.at("sign"), "disc"};
    Brush scene(b.w, b.h, 1);
    paintScene(scene, behind);
    b.box(RIM, RIM, b.w - 2 * RIM, b.h - 2 * RIM, 10);
    b.inside([&] {
        cairo_set_source_surface(b.cr, scene.surface().get(), 0, 0);
        cairo_paint(b.cr);
    });
    // The dark line is wider than the gold one over it, which leaves 1.5 of it on either side.
    b.line(rgb(0x12100f), 8);
    b.goldLine(5);
    b.clear();
    // The icon is laid out for the full card and shrunk to 74 percent, centred across and raised
    // by 8. On a card of 100 by 100 it starts at 13,5.
    b.at(b.w * (1 - SIGN) / 2, b.h * (1 - SIGN) / 2 - 2 * RIM, 0, SIGN, [&] { paintIcon(b, sign); });
}
