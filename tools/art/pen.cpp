#include "pen.h"

void stroke(Brush& b, const char* path, Colour colour, double width) {
    b.path(path);
    b.line(colour, width);
    b.clear();
}

void part(Brush& b, const char* path, Colour colour, double light, double dark) {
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
