#pragma once

#include <cairo.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

struct Colour {
    double r, g, b, a = 1;
    Colour alpha(double value) const { return {r, g, b, value}; }
};

constexpr Colour rgb(uint32_t hex, double alpha = 1) {
    return {(hex >> 16 & 255) / 255.0, (hex >> 8 & 255) / 255.0, (hex & 255) / 255.0, alpha};
}
Colour mix(Colour from, Colour to, double share);
Colour darker(Colour colour, double share);
Colour lighter(Colour colour, double share);

// The house's colours: ink and deep teal, parchment, gold and cinnabar.
inline constexpr Colour INK = rgb(0x12100f), NIGHT = rgb(0x0e1f26), DEEP = rgb(0x16343c),
                        TEAL = rgb(0x2a5c64), JADE = rgb(0x3f9a82), PAPER = rgb(0xf3e7c9),
                        PAPER_SHADE = rgb(0xd8c296), GOLD = rgb(0xdcb45e), GOLD_LIGHT = rgb(0xfff0b8),
                        GOLD_DARK = rgb(0x86581d), CINNABAR = rgb(0xb8402e), CREAM = rgb(0xfffddb),
                        YELLOW = rgb(0xf1e981);

// A chain of numbers that is the same at every build.
class Chance {
public:
    explicit Chance(uint32_t seed) : state(seed * 747796405u + 2891336453u) {}
    // A number from 0 up to 1.
    double next();
    // A number between two others.
    double between(double low, double high) { return low + (high - low) * next(); }
    // A whole number from 0 up to `count`.
    int below(int count) { return static_cast<int>(next() * count); }

private:
    uint32_t state;
};

using Surface = std::shared_ptr<cairo_surface_t>;
Surface newSurface(int width, int height);
// Blurs a picture in place, radius in its own pixels.
void blur(cairo_surface_t* surface, double radius);
// A picture at half its width and height.
Surface halved(const Surface& surface);

// Draws one picture at twice its size. Places count from the upper left corner, y down, in the picture's own
// pixels. A `rim` of so many drawn pixels has room for what reaches over its edges.
class Brush {
    const Surface target;

public:
    Brush(double width, double height, double scale = 2, int rim = 0);
    ~Brush();
    Brush(const Brush&) = delete;
    Brush& operator=(const Brush&) = delete;

    const double w, h;
    // Where things are drawn; another page for a while inside soft() and faint().
    cairo_t* cr;
    // The picture as drawn, not yet scaled down. Fails if any step of the drawing did.
    Surface surface() const;

    // Paths; each starts a new one.
    void box(double x, double y, double width, double height, double radius = 0);
    void plaque(double x, double y, double width, double height, double notch);
    void circle(double x, double y, double radius);
    void oval(double x, double y, double radiusX, double radiusY);
    // A path in the notation of SVG's M, L, C, Q and Z with absolute places.
    void path(const std::string& notation);

    // Fill or outline the current path and keep it.
    void fill(Colour colour);
    void fillDown(Colour top, Colour bottom);
    void fillRound(double x, double y, double radius, Colour inner, Colour outer);
    void line(Colour colour, double width);
    void goldLine(double width);
    void clear() { cairo_new_path(cr); }

    // Runs a drawing inside the current path only.
    void inside(const std::function<void()>& draw);
    // Runs a drawing and lays it down blurred.
    void soft(double radius, const std::function<void()>& draw);
    // Runs a drawing as a whole at this opacity.
    void faint(double opacity, const std::function<void()>& draw);
    // Runs a drawing with its own origin, turn in degrees (clockwise) and size.
    void at(double x, double y, double turn, double size, const std::function<void()>& draw);

private:
    void extents(double& x1, double& y1, double& x2, double& y2) const;
    // Runs a drawing on a page of its own, no larger than what it drew and a margin, changes it and lays it
    // down.
    void apart(double margin, double opacity, const std::function<void()>& draw,
               const std::function<void(cairo_surface_t*)>& change);
};

// The box that a drawing fills, in its own units. What it draws soft() or faint() doesn't count.
struct Extent {
    double left, top, right, bottom;
};
Extent extentOf(const std::function<void(Brush&)>& draw);

// How a text is written.
struct Lettering {
    double size = 24;
    Colour top = CREAM, bottom = CREAM;
    Colour outline = rgb(0x12100f);
    double outlineWidth = 2;
    double weight = 0; // thickens the strokes
    double width = 0;  // > 0: breaks lines at this width
    double lineSpacing = 0;
    int align = 0;        // -1 left, 0 centred, 1 right
    bool upright = false; // one character below the other
};

// Writes a text with its middle at (x, y) and shrinks it to fit `maxWidth` if that is above 0.
void write(Brush& brush, const std::string& text, double x, double y, const Lettering& look,
           double maxWidth = 0);
// A text's width and height.
std::pair<double, double> measure(Brush& brush, const std::string& text, const Lettering& look);
