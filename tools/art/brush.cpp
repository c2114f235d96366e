/*
 * Draws pictures through cairo onto image surfaces in memory, and holds the colour mixing,
 * repeatable random numbers, blurring and halving that go with them. A Brush keeps one current
 * path: the outline methods replace it, while fills and lines keep it, so one outline can take
 * several coats until it is cleared. Blurred and see-through drawings are first recorded on a
 * separate page, for which the brush's context is swapped for a while. Drawing callbacks must
 * therefore go through the brush's current context and not hold on to an older one. Cairo's errors
 * stay in the context, so they are checked once, when the finished surface is asked for.
 */
#include "brush.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>
#include <utility>
#include <vector>

Colour mix(Colour from, Colour to, double share) {
    // Moves each channel, alpha too, the same share of the way: from 0.2 to 1 at share 0.25 gives
    // 0.4. Shares outside 0 to 1 overshoot, as nothing is clamped.
    return {from.r + (to.r - from.r) * share, from.g + (to.g - from.g) * share,
            from.b + (to.b - from.b) * share, from.a + (to.a - from.a) * share};
}
Colour darker(Colour colour, double share) {
    // The dark colour borrows the alpha of the given one, so mixing leaves the transparency as it
    // was.
    return mix(colour, rgb(0x0a1216, colour.a), share);
}
Colour lighter(Colour colour, double share) {
    return mix(colour, rgb(0xfffbe8, colour.a), share);
}

double Chance::next() {
    // Unsigned arithmetic wraps at 32 bits, and the chain relies on that. The same seed gives the
    // same numbers only if the calls also come in the same order, so an extra call shifts
    // everything drawn after it.
    state = state * 747796405u + 2891336453u;
    uint32_t word = ((state >> ((state >> 28u) + 4u)) ^ state) * 277803737u;
    // The largest word, 4294967295, still gives a little less than 1, which keeps below() under
    // its count.
    return ((word >> 22u) ^ word) / 4294967296.0;
}

Surface newSurface(int width, int height) {
    Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy);
    // Cairo reports failure through a surface in an error state, not a null pointer, so the status
    // has to be asked. The shared pointer releases that surface too when this throws.
    if (cairo_surface_status(surface.get()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("no memory for a picture of " + std::to_string(width) + "x" +
                                 std::to_string(height));
    return surface;
}

namespace {

// One pass of a running average over a row or column of pixels.
void average(const uint8_t* from, uint8_t* to, int count, int step, int radius) {
    const int span = 2 * radius + 1;
    for (int channel = 0; channel < 4; ++channel) {
        const uint8_t* in = from + channel;
        uint8_t* out = to + channel;
        int sum = 0;
        for (int i = -radius; i <= radius; ++i) sum += i < 0 || i >= count ? 0 : in[i * step];
        for (int i = 0; i < count; ++i) {
            out[i * step] = static_cast<uint8_t>(sum / span);
            const int gone = i - radius, next = i + radius + 1;
            sum += (next < count ? in[next * step] : 0) - (gone >= 0 ? in[gone * step] : 0);
        }
    }
}

} // namespace

void blur(cairo_surface_t* surface, double radius) {
    // Two passes of this window stand in for a smooth blur. A radius of 10 gives a reach of 6, a
    // window of 13 pixels and a spread of 12 over both passes. Radii below about 0.85 round to 0
    // and leave the picture alone.
    const int reach = static_cast<int>(std::lround(radius / 1.7));
    if (reach < 1) return;
    // Cairo must finish pending drawing before the pixels are touched directly, and be told
    // afterwards that they changed.
    cairo_surface_flush(surface);
    const int width = cairo_image_surface_get_width(surface),
              height = cairo_image_surface_get_height(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    uint8_t* data = cairo_image_surface_get_data(surface);
    if (!data) return;
    std::vector<uint8_t> other(static_cast<size_t>(stride) * height);
    for (int pass = 0; pass < 2; ++pass) {
        // Rows go from the picture into the spare buffer and columns come back, so a pass ends
        // with its result in the picture.
        for (int y = 0; y < height; ++y)
            average(data + y * stride, other.data() + y * stride, width, 4, reach);
        for (int x = 0; x < width; ++x) average(other.data() + x * 4, data + x * 4, height, stride, reach);
    }
    cairo_surface_mark_dirty(surface);
}

Surface halved(const Surface& surface) {
    cairo_surface_flush(surface.get());
    // Whole division drops the last row or column of a picture with an odd size.
    const int width = cairo_image_surface_get_width(surface.get()) / 2;
    const int height = cairo_image_surface_get_height(surface.get()) / 2;
    Surface small = newSurface(width, height);
    const int stride = cairo_image_surface_get_stride(surface.get());
    const int smallStride = cairo_image_surface_get_stride(small.get());
    const uint8_t* from = cairo_image_surface_get_data(surface.get());
    uint8_t* to = cairo_image_surface_get_data(small.get());
    for (int y = 0; y < height; ++y) {
        const uint8_t* upper = from + 2 * y * stride;
        const uint8_t* lower = upper + stride;
        uint8_t* out = to + y * smallStride;
        for (int x = 0; x < width * 4; ++x) {
            // Finds the byte of the same channel in the left pixel of the pair: byte 5 is pixel 1,
            // channel 1, so it reads from 9, and from 13 for the right neighbour.
            const int i = (x / 4) * 8 + x % 4;
            // Adding 2 rounds to the nearest value: 10, 11, 11, 11 sum to 43 and give 11, where
            // plain division would give 10.
            out[x] = static_cast<uint8_t>((upper[i] + upper[i + 4] + lower[i] + lower[i + 4] + 2) / 4);
        }
    }
    cairo_surface_mark_dirty(small.get());
    return small;
}

namespace {

cairo_t* newContext(const Surface& surface, double scale) {
    cairo_t* cr = cairo_create(surface.get());
    cairo_scale(cr, scale, scale);
    cairo_set_line_join(cr, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(cr, CAIRO_LINE_CAP_ROUND);
    return cr;
}

void source(cairo_t* cr, Colour c) {
    cairo_set_source_rgba(cr, c.r, c.g, c.b, c.a);
}

void stop(cairo_pattern_t* pattern, double at, Colour c) {
    cairo_pattern_add_color_stop_rgba(pattern, at, c.r, c.g, c.b, c.a);
}

void use(cairo_t* cr, cairo_pattern_t* pattern) {
    // The context takes its own reference to the pattern, so ours can go at once; callers must not
    // use the pattern after this.
    cairo_set_source(cr, pattern);
    cairo_pattern_destroy(pattern);
}

} // namespace

// The context is made from the target, so the target must stay declared before it. A width of 100
// at scale 2 with a rim of 6 makes 212 pixels.
Brush::Brush(double width, double height, double scale, int rim)
    : target(newSurface(static_cast<int>(std::ceil(width * scale)) + 2 * rim,
                        static_cast<int>(std::ceil(height * scale)) + 2 * rim)),
      w(width),
      h(height),
      cr(newContext(target, scale)) {
    // The scale is already in force, so the rim is divided by it: 6 pixels are 3 units at scale 2.
    cairo_translate(cr, rim / scale, rim / scale);
}

Brush::~Brush() {
    cairo_destroy(cr);
}

Surface Brush::surface() const {
    const cairo_status_t status = cairo_status(cr);
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error(std::string("the drawing stopped: ") + cairo_status_to_string(status));
    // Hands out the shared surface and not a copy, so drawing more with this brush still changes
    // it.
    return target;
}

void Brush::box(double x, double y, double width, double height, double radius) {
    clear();
    // Corners can't take more than half the shorter side: a 40 by 10 box with radius 8 gets 5, and
    // its ends become half circles.
    radius = std::min({radius, width / 2, height / 2});
    if (radius <= 0) {
        cairo_rectangle(cr, x, y, width, height);
        return;
    }
    cairo_arc(cr, x + width - radius, y + radius, radius, -M_PI / 2, 0);
    cairo_arc(cr, x + width - radius, y + height - radius, radius, 0, M_PI / 2);
    cairo_arc(cr, x + radius, y + height - radius, radius, M_PI / 2, M_PI);
    cairo_arc(cr, x + radius, y + radius, radius, M_PI, 3 * M_PI / 2);
    cairo_close_path(cr);
}

void Brush::plaque(double x, double y, double width, double height, double notch) {
    clear();
    // The arcs are centred on the corners themselves and run backwards, so they bite into the box
    // instead of rounding it.
    cairo_arc_negative(cr, x, y, notch, M_PI / 2, 0);
    cairo_arc_negative(cr, x + width, y, notch, M_PI, M_PI / 2);
    cairo_arc_negative(cr, x + width, y + height, notch, 3 * M_PI / 2, M_PI);
    cairo_arc_negative(cr, x, y + height, notch, 0, -M_PI / 2);
    cairo_close_path(cr);
}

void Brush::circle(double x, double y, double radius) {
    oval(x, y, radius, radius);
}

void Brush::oval(double x, double y, double radiusX, double radiusY) {
    clear();
    cairo_save(cr);
    cairo_translate(cr, x, y);
    // A unit circle is stretched, and the scale is undone before any stroke, so the line keeps an
    // even width. Neither radius may be 0, since cairo rejects such a scale and the context stays
    // failed.
    cairo_scale(cr, radiusX, radiusY);
    cairo_arc(cr, 0, 0, 1, 0, 2 * M_PI);
    cairo_close_path(cr);
    cairo_restore(cr);
}

void Brush::path(const std::string& notation) {
    clear();
    std::string spaced;
    // Sets letters apart and turns commas into blanks, so that "M1,2L3,4" can be read token by
    // token. An exponent such as 1e3 would be torn apart as well.
    for (char c : notation) {
        if (std::isalpha(static_cast<unsigned char>(c)))
            spaced += std::string(" ") + c + " ";
        else
            spaced += c == ',' ? ' ' : c;
    }
    std::istringstream in(spaced);
    char command = 'M';
    double x = 0, y = 0;
    while (in >> std::ws && !in.eof()) {
        if (std::isalpha(in.peek())) in >> command;
        if (command == 'Z') {
            cairo_close_path(cr);
            continue;
        }
        double n[6] = {};
        const int count = command == 'C' ? 6 : command == 'Q' ? 4 : 2;
        for (int i = 0; i < count; ++i)
            if (!(in >> n[i])) throw std::runtime_error("a path is incomplete: " + notation);
        if (command == 'M') {
            cairo_move_to(cr, n[0], n[1]);
            // Further pairs after a move are lines, as in SVG: "M0,0 5,0 5,5" draws two.
            command = 'L';
        } else if (command == 'L') {
            cairo_line_to(cr, n[0], n[1]);
        } else if (command == 'Q') {
            // Cairo has only cubic curves, so both control points go two thirds of the way from an
            // end to the single one. From (0,0), "Q3,3 6,0" gets (2,2) and (4,2).
            cairo_curve_to(cr, x + (n[0] - x) * 2 / 3, y + (n[1] - y) * 2 / 3, n[2] + (n[0] - n[2]) * 2 / 3,
                           n[3] + (n[1] - n[3]) * 2 / 3, n[2], n[3]);
        } else if (command == 'C') {
            cairo_curve_to(cr, n[0], n[1], n[2], n[3], n[4], n[5]);
        } else {
            throw std::runtime_error("unknown path command in " + notation);
        }
        x = n[count - 2];
        y = n[count - 1];
    }
}

void Brush::extents(double& x1, double& y1, double& x2, double& y2) const {
    cairo_path_extents(cr, &x1, &y1, &x2, &y2);
}

void Brush::fill(Colour colour) {
    source(cr, colour);
    cairo_fill_preserve(cr);
}

void Brush::fillDown(Colour top, Colour bottom) {
    double x1, y1, x2, y2;
    // The gradient is stretched over the bounds of the current path, so the path must be set
    // before this call.
    extents(x1, y1, x2, y2);
    cairo_pattern_t* pattern = cairo_pattern_create_linear(0, y1, 0, y2);
    stop(pattern, 0, top);
    stop(pattern, 1, bottom);
    use(cr, pattern);
    cairo_fill_preserve(cr);
}

void Brush::fillRound(double x, double y, double radius, Colour inner, Colour outer) {
    cairo_pattern_t* pattern = cairo_pattern_create_radial(x, y, 0, x, y, radius);
    stop(pattern, 0, inner);
    stop(pattern, 1, outer);
    use(cr, pattern);
    cairo_fill_preserve(cr);
}

void Brush::line(Colour colour, double width) {
    source(cr, colour);
    cairo_set_line_width(cr, width);
    cairo_stroke_preserve(cr);
}

void Brush::goldLine(double width) {
    double x1, y1, x2, y2;
    extents(x1, y1, x2, y2);
    // The wider dark line leaves a rim of 0.8 on both sides of the gold one.
    line(rgb(0x2a1a08, 0.9), width + 1.6);
    cairo_pattern_t* pattern = cairo_pattern_create_linear(x1, y1, x1 + (x2 - x1) * 0.25, y2);
    stop(pattern, 0, GOLD_LIGHT);
    stop(pattern, 0.25, GOLD);
    stop(pattern, 0.5, rgb(0xb98a3a));
    stop(pattern, 0.72, rgb(0xe9c677));
    stop(pattern, 1, GOLD_DARK);
    use(cr, pattern);
    cairo_set_line_width(cr, width);
    cairo_stroke_preserve(cr);
}

void Brush::inside(const std::function<void()>& draw) {
    // Clipping uses up the path, so a copy is kept and put back afterwards; the caller can then
    // still outline the same shape.
    cairo_path_t* outline = cairo_copy_path(cr);
    cairo_save(cr);
    cairo_clip(cr);
    draw();
    cairo_restore(cr);
    clear();
    cairo_append_path(cr, outline);
    cairo_path_destroy(outline);
}

void Brush::apart(double margin, double opacity, const std::function<void()>& draw,
                  const std::function<void(cairo_surface_t*)>& change) {
    cairo_matrix_t place;
    cairo_get_matrix(cr, &place);
    // An unbounded recording tells how far the drawing reaches before any pixels are set aside for
    // it. It uses the page's matrix, so its measures are in the page's pixels.
    Surface record(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, nullptr), cairo_surface_destroy);
    cairo_t* const page = cr;
    cr = newContext(record, 1);
    cairo_set_matrix(cr, &place);
    draw();
    cairo_destroy(cr);
    cr = page;
    clear();
    double x, y, width, height;
    cairo_recording_surface_ink_extents(record.get(), &x, &y, &width, &height);
    // Ink far outside the picture is cut off, with one margin kept beyond the edge and another for
    // the change to spread into. In a picture 200 wide with margin 10, ink from 150 to 900 gets a
    // layer from 140 to 220.
    const double right = std::min(x + width, cairo_image_surface_get_width(target.get()) + margin) + margin;
    const double bottom =
        std::min(y + height, cairo_image_surface_get_height(target.get()) + margin) + margin;
    // Must come after the right and bottom edges, which still need the old x and y. Whole numbers
    // make the layer land exactly on the pixels.
    x = std::floor(std::max(x, -margin) - margin);
    y = std::floor(std::max(y, -margin) - margin);
    if (width <= 0 || height <= 0 || right <= x || bottom <= y) return;
    const Surface layer =
        newSurface(static_cast<int>(std::ceil(right - x)), static_cast<int>(std::ceil(bottom - y)));
    cairo_t* const copy = cairo_create(layer.get());
    cairo_set_source_surface(copy, record.get(), -x, -y);
    cairo_paint(copy);
    cairo_destroy(copy);
    change(layer.get());
    cairo_save(cr);
    // The layer is already in pixels, so the scale and turn must not apply a second time.
    cairo_identity_matrix(cr);
    cairo_set_source_surface(cr, layer.get(), x, y);
    cairo_paint_with_alpha(cr, opacity);
    cairo_restore(cr);
}

void Brush::soft(double radius, const std::function<void()>& draw) {
    double dx = radius, dy = 0;
    cairo_user_to_device_distance(cr, &dx, &dy);
    const double reach = std::hypot(dx, dy);
    // The blur counts in pixels, hence the conversion above. The margin covers its spread: radius
    // 5 at scale 2 is 10 pixels, which spread by 12 within a margin of 15.
    apart(reach * 1.3 + 2, 1, draw, [&](cairo_surface_t* layer) { blur(layer, reach); });
}

void Brush::faint(double opacity, const std::function<void()>& draw) {
    // Strokes that overlap are joined at full strength first, so the crossings don't come out
    // denser than the rest.
    apart(1, opacity, draw, [](cairo_surface_t*) {});
}

void Brush::at(double x, double y, double turn, double size, const std::function<void()>& draw) {
    clear();
    cairo_save(cr);
    // Size applies first, then the turn, then the shift: (1,0) with size 2 and turn 90 at (10,5)
    // lands on (10,7).
    cairo_translate(cr, x, y);
    cairo_rotate(cr, turn * M_PI / 180);
    cairo_scale(cr, size, size);
    draw();
    cairo_restore(cr);
    clear();
}

Extent extentOf(const std::function<void(Brush&)>& draw) {
    Brush brush(1, 1);
    const Surface record(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, nullptr),
                         cairo_surface_destroy);
    // The tiny brush only lends its methods while the recording takes the drawing. Its own context
    // must be put back, because the destructor releases whatever is there.
    cairo_t* const page = std::exchange(brush.cr, newContext(record, 1));
    draw(brush);
    cairo_destroy(std::exchange(brush.cr, page));
    double x, y, width, height;
    cairo_recording_surface_ink_extents(record.get(), &x, &y, &width, &height);
    return {x, y, x + width, y + height};
}
