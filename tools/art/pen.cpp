/*
 * Turns short texts into layers of vector drawing. sketch() splits its notation at the bars, looks
 * up and shades the colour before each colon, and hands the path to stroke(), part() or a plain
 * fill, directly or through mirrored(). Layers are painted in the order they stand, and the last
 * field without '>' is kept as the clip for the layers that carry it.
 */
#include "pen.h"

#include <sstream>
#include <stdexcept>

void stroke(Brush& b, const std::string& path, Colour colour, double width) {
    b.path(path);
    b.line(colour, width);
    b.clear();
}

void part(Brush& b, const std::string& path, Colour colour, double light, double dark) {
    b.path(path);
    b.line(darker(colour, 0.62), 1.5);
    b.fillDown(lighter(colour, light), darker(colour, dark));
}

void mirrored(Brush& b, const std::function<void()>& draw, double axis) {
    draw();
    cairo_save(b.cr);
    // With the scale below this sends x to 2 * axis - x: at axis 50, a point at 30 lands at 70.
    cairo_translate(b.cr, 2 * axis, 0);
    cairo_scale(b.cr, -1, 1);
    draw();
    cairo_restore(b.cr);
}

std::string spot(double x, double y) {
    return std::to_string(x) + "," + std::to_string(y) + " ";
}

std::string disc(double x, double y, double radius) {
    // A cubic curve bulges to three quarters of its control points' distance: radius 3 gives reach
    // 4, and 4 * 3/4 is 3 again.
    const double reach = radius * 4 / 3;
    return "M" + spot(x, y - radius) + "C" + spot(x + reach, y - radius) + spot(x + reach, y + radius) +
           spot(x, y + radius) + "C" + spot(x - reach, y + radius) + spot(x - reach, y - radius) +
           spot(x, y - radius) + "Z ";
}

static Colour colourOf(const std::string& name, const Palette& own) {
    static const Palette HOUSE = {
        {"gold", rgb(0xe6bb58)},   {"silver", rgb(0xc9d6da)},      {"steel", rgb(0xb4c4cc)},
        {"wood", rgb(0x7a4a2c)},   {"leather", rgb(0x6e4a34)},     {"straw", rgb(0xd9b56a)},
        {"white", rgb(0xf8f5ec)},  {"paper", rgb(0xf3e6c4)},       {"ink", rgb(0x2a2530)},
        {"red", rgb(0xc8402e)},    {"rose", rgb(0xf292a6)},        {"orange", rgb(0xe88a3a)},
        {"green", rgb(0x5f9a4c)},  {"jade", rgb(0x6cc4a4)},        {"blue", rgb(0x4a8fd0)},
        {"purple", rgb(0x8a62b8)}, {"shade", rgb(0x1a1020, 0.22)}, {"shine", rgb(0xffffff, 0.3)}};
    for (const Palette* colours : {&own, &HOUSE})
        if (const auto found = colours->find(name); found != colours->end()) return found->second;
    throw std::runtime_error("no colour is called " + name);
}

void sketch(Brush& b, const std::string& notation, const Palette& palette, double axis) {
    std::string field;
    bool isFieldTwice = false;
    std::istringstream in(notation);
    for (std::string text; std::getline(in, text, '|');) {
        const size_t colon = text.find(':'), from = text.find_first_not_of(' ');
        if (colon == std::string::npos) throw std::runtime_error("a colour is missing before " + text);
        std::string name = text.substr(from, colon - from);
        const std::string path = text.substr(colon + 1);
        const auto marked = [&](char sign, size_t at) {
            const bool is = name[at] == sign;
            if (is) name.erase(at, 1);
            return is;
        };
        // Signs are peeled from the outside in, so '*' comes last: robe!* works, but robe*! keeps
        // its star and no colour is found.
        const bool isTwice = marked('*', name.size() - 1), isFlat = marked('!', name.size() - 1),
                   isInside = marked('>', 0);
        const size_t end = name.find_first_of("+-/"), slash = name.find('/');
        Colour colour = colourOf(name.substr(0, end), palette);
        // The two are equal without a shade: both npos in robe, both 4 in robe/1.2. In robe-3/1.2
        // they are 4 and 6, so the line is darkened by 0.3.
        if (end != slash) {
            const double share = (name[end + 1] - '0') * 0.1;
            colour = name[end] == '+' ? lighter(colour, share) : darker(colour, share);
        }
        if (!isInside) field = path, isFieldTwice = isTwice;
        // Saves even when nothing is clipped, so that the cairo_restore after it has its match.
        const auto clip = [&](bool isWanted) {
            cairo_save(b.cr);
            if (!isInside || !isWanted) return;
            b.path(field);
            cairo_clip(b.cr);
        };
        const auto draw = [&] {
            // A mirrored field has to clip in here, under the mirroring, so that the second copy
            // is cut by the field's second copy.
            clip(isFieldTwice);
            if (slash != std::string::npos) {
                stroke(b, path, colour, std::stod(name.substr(slash + 1)));
            } else if (isFlat) {
                b.path(path);
                b.fill(colour);
            } else {
                part(b, path, colour, 0.08, 0.16);
            }
            cairo_restore(b.cr);
            b.clear();
        };
        // What is mirrored inside a field that isn't stays inside all the same.
        clip(!isFieldTwice);
        isTwice ? mirrored(b, draw, axis) : draw();
        cairo_restore(b.cr);
    }
}
