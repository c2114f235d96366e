// Texts, set by Pango and drawn as shapes.
#include <pango/pangocairo.h>

#include <memory>
#include <stdexcept>

#include "brush.h"

namespace {

// Words in another font would make other pictures.
constexpr const char* FONT = "WenQuanYi Micro Hei";

using Layout = std::unique_ptr<PangoLayout, decltype(&g_object_unref)>;

// Puts a line break before each character but the first. Bytes of the form 10xxxxxx continue a
// UTF-8 character and get no break, so a character of three bytes stays whole.
std::string stacked(const std::string& text) {
    std::string lines;
    for (size_t i = 0; i < text.size(); ++i) {
        if (i > 0 && (text[i] & 0xC0) != 0x80) lines += '\n';
        lines += text[i];
    }
    return lines;
}

Layout newLayout(Brush& brush, const std::string& text, const Lettering& look) {
    // Looked up once and remembered. Pango would quietly take another font for a missing one, so
    // this throws before a layout is made.
    static const bool isThere = pango_font_map_get_family(pango_cairo_font_map_get_default(), FONT);
    if (!isThere)
        throw std::runtime_error(std::string("the font ") + FONT + " is missing (fonts-wqy-microhei)");
    Layout layout(pango_cairo_create_layout(brush.cr), g_object_unref);
    PangoFontDescription* font = pango_font_description_from_string(FONT);
    // An absolute size isn't scaled by the resolution as points are. Pango counts in 1024ths: size
    // 20 becomes 20480.
    pango_font_description_set_absolute_size(font, look.size * PANGO_SCALE);
    pango_layout_set_font_description(layout.get(), font);
    pango_font_description_free(font);
    const std::string shown = look.upright ? stacked(text) : text;
    pango_layout_set_text(layout.get(), shown.c_str(), -1);
    if (look.width > 0) {
        pango_layout_set_width(layout.get(), static_cast<int>(look.width * PANGO_SCALE));
        pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
    }
    pango_layout_set_spacing(layout.get(), static_cast<int>(look.lineSpacing * PANGO_SCALE));
    pango_layout_set_alignment(layout.get(), look.align < 0   ? PANGO_ALIGN_LEFT
                                             : look.align > 0 ? PANGO_ALIGN_RIGHT
                                                              : PANGO_ALIGN_CENTER);
    return layout;
}

} // namespace

std::pair<double, double> measure(Brush& brush, const std::string& text, const Lettering& look) {
    int width = 0, height = 0;
    pango_layout_get_size(newLayout(brush, text, look).get(), &width, &height);
    return {static_cast<double>(width) / PANGO_SCALE, static_cast<double>(height) / PANGO_SCALE};
}

void write(Brush& brush, const std::string& text, double x, double y, const Lettering& look,
           double maxWidth) {
    if (text.empty()) return;
    Layout layout = newLayout(brush, text, look);
    PangoRectangle box;
    pango_layout_get_extents(layout.get(), nullptr, &box);
    const double width = static_cast<double>(box.width) / PANGO_SCALE;
    const double height = static_cast<double>(box.height) / PANGO_SCALE;
    // Only shrinks: text 300 wide with maxWidth 240 gets 0.8. A maxWidth of 0 or less sets no
    // limit.
    const double size = maxWidth > 0 && width > maxWidth ? maxWidth / width : 1;
    brush.at(x, y, 0, size, [&] {
        cairo_t* cr = brush.cr;
        // Moves the text's middle to the origin. box.x matters when the layout has a width: text
        // 100 wide, centred in 400, has box.x 150 and so moves by -50 - 150 = -200.
        cairo_translate(cr, -width / 2 - static_cast<double>(box.x) / PANGO_SCALE, -height / 2);
        cairo_move_to(cr, 0, 0);
        pango_cairo_layout_path(cr, layout.get());
        // Half of a stroke falls inside the letters, where the ink goes over it. With outlineWidth
        // 3 and weight 2 the stroke is 8 wide, 4 of it outside; the weight covers 1 and 3 remain.
        // The path has to outlast this call, since the ink still needs it.
        if (look.outlineWidth > 0) brush.line(look.outline, look.outlineWidth * 2 + look.weight);
        cairo_pattern_t* ink = cairo_pattern_create_linear(0, 0, 0, height);
        cairo_pattern_add_color_stop_rgba(ink, 0.15, look.top.r, look.top.g, look.top.b, look.top.a);
        cairo_pattern_add_color_stop_rgba(ink, 0.85, look.bottom.r, look.bottom.g, look.bottom.b,
                                          look.bottom.a);
        cairo_set_source(cr, ink);
        cairo_pattern_destroy(ink);
        if (look.weight > 0) {
            cairo_set_line_width(cr, look.weight);
            cairo_stroke_preserve(cr);
        }
        cairo_fill(cr);
    });
}
