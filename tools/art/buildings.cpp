// Roofs, halls, pagodas, gates: what people built into the landscape.

#include "scenery.h"

namespace {

void point(Brush& b, double x, double y) {
    cairo_line_to(b.cr, x, y);
}

// Continues from the current point, so a move or line must come first. It converts to a cubic
// curve in the same way as Brush::path().
void quad(Brush& b, double cx, double cy, double x, double y) {
    double x0, y0;
    cairo_get_current_point(b.cr, &x0, &y0);
    cairo_curve_to(b.cr, x0 + (cx - x0) * 2 / 3, y0 + (cy - y0) * 2 / 3, x + (cx - x) * 2 / 3,
                   y + (cy - y) * 2 / 3, x, y);
}

void shape(Brush& b, double x, double y, double width, double height, Colour top, Colour bottom) {
    b.box(x, y, width, height);
    b.fillDown(top, bottom);
    // Leaves no path behind, so lines added straight to the context afterwards don't pick up this
    // box.
    b.clear();
}

} // namespace

// The place is the middle of the eaves, and the roof rises from there. With half 100 and height 50
// the ridge reaches 52 to either side at 50 up, and the tips curl up to 15 above the eaves.
void drawRoof(Brush& b, double x, double y, double half, double height, const Tiles& tiles) {
    const double ridge = half * 0.52, lift = height * 0.3;
    auto outline = [&] {
        b.clear();
        cairo_move_to(b.cr, x - half, y - lift);
        quad(b, x - half * 0.66, y - height * 0.14, x - ridge, y - height);
        point(b, x + ridge, y - height);
        quad(b, x + half * 0.66, y - height * 0.14, x + half, y - lift);
        quad(b, x + half * 0.8, y + height * 0.06, x + half * 0.5, y);
        point(b, x - half * 0.5, y);
        quad(b, x - half * 0.8, y + height * 0.06, x - half, y - lift);
        cairo_close_path(b.cr);
    };
    outline();
    // The fill that follows covers the inner half of this line, so only its outer half remains as
    // an edge.
    b.line(rgb(0x1a1210, 0.8), height * 0.08);
    b.fillDown(lighter(tiles.roof, 0.3), darker(tiles.roof, 0.42));
    b.inside([&] {
        // Small roofs still get 6 steps; a half width of 90 gives 20, and so 21 lines.
        const int rows = std::max(6, static_cast<int>(half / 4.5));
        for (int i = 0; i <= rows; ++i) {
            // Runs from -1 at the left to 1 at the right. The lines start close together on the
            // ridge and fan out to the eaves.
            const double at = 2.0 * i / rows - 1;
            b.clear();
            cairo_move_to(b.cr, x + ridge * at, y - height);
            quad(b, x + half * 0.7 * at, y - height * 0.2, x + half * at, y + height * 0.05);
            b.line(darker(tiles.roof, 0.55).alpha(0.55), half * 0.022);
        }
        b.clear();
        // The box only carries a patch of light, which fades to nothing at its radius; the clip
        // keeps it on the roof.
        b.box(x - half, y - height, half * 2, height * 1.2);
        b.fillRound(x - half * 0.5, y - height * 0.6, half, rgb(0xfff3c8, 0.16), rgb(0xfff3c8, 0));
    });
    b.clear();
    // Traces the lower edge again from tip to tip without closing it, so the trim doesn't run up
    // the slopes. The dark line is wider than the gold and shows on both sides of it.
    cairo_move_to(b.cr, x - half, y - lift);
    quad(b, x - half * 0.8, y + height * 0.06, x - half * 0.5, y);
    point(b, x + half * 0.5, y);
    quad(b, x + half * 0.8, y + height * 0.06, x + half, y - lift);
    b.line(rgb(0x2a1a08), height * 0.11);
    b.line(GOLD, height * 0.065);
    b.clear();
    // The ridge beam sticks out 8% past the ridge and dips in the middle, to 1.025 of the height
    // against 1.1 at the ends.
    cairo_move_to(b.cr, x - ridge * 1.08, y - height * 1.1);
    quad(b, x, y - height * 0.95, x + ridge * 1.08, y - height * 1.1);
    b.line(rgb(0x1a1210), height * 0.17);
    b.line(darker(tiles.roof, 0.25), height * 0.12);
    b.line(GOLD.alpha(0.8), height * 0.035);
    b.clear();
    for (int side : {-1, 1}) {
        b.circle(x + side * ridge * 1.08, y - height * 1.13, height * 0.075);
        b.fillDown(GOLD_LIGHT, GOLD_DARK);
        b.clear();
    }
}

// Paints from back to front: wall, openings, posts, beam, roof. It returns the height of the
// roof's ridge, on which a caller can set the next storey: height 46 and roof 36 from y = 0 give
// -79.24.
double drawStorey(Brush& b, double x, double y, double width, double height, double roof, const Tiles& tiles,
                  bool door) {
    shape(b, x - width / 2, y - height, width, height, darker(tiles.wall, 0.4), tiles.wall);
    // Both counts are odd, so there is a middle bay for the door: 5 / 2 is bay 2, counted from 0.
    const int bays = width > height * 1.7 ? 5 : 3;
    const double bay = width / bays;
    for (int i = 0; i < bays; ++i) {
        const double left = x - width / 2 + bay * i + bay * 0.16;
        const bool isDoor = door && i == bays / 2;
        // Doors and windows share their upper edge. The door reaches the foot, while a window
        // stops at 0.28 of the height above it.
        const double top = y - height * 0.74, tall = isDoor ? height * 0.74 : height * 0.46;
        b.box(left, top, bay * 0.68, tall);
        b.fillDown(rgb(0xffd98a), rgb(0xd97a2c));
        b.line(darker(tiles.beam, 0.45), height * 0.035);
        b.clear();
        // An opening is 0.68 of a bay wide, so three bars at steps of 0.17 split it into quarters.
        for (int bar = 1; bar < 4; ++bar) {
            cairo_move_to(b.cr, left + bay * 0.17 * bar, top);
            point(b, left + bay * 0.17 * bar, top + tall);
        }
        if (!isDoor) {
            cairo_move_to(b.cr, left, top + tall / 2);
            point(b, left + bay * 0.68, top + tall / 2);
        }
        // All bars are stroked as one path, so the see-through colour doesn't darken where they
        // cross.
        b.line(darker(tiles.beam, 0.35).alpha(0.8), height * 0.02);
        b.clear();
    }
    // There is one post more than there are bays. The lower limit of 1.4 keeps posts visible on
    // small buildings.
    for (int i = 0; i <= bays; ++i) {
        const double thick = std::max(1.4, height * 0.075);
        shape(b, x - width / 2 + bay * i - thick / 2, y - height, thick, height, darker(tiles.beam, 0.35),
              lighter(tiles.beam, 0.08));
    }
    shape(b, x - width / 2, y - height, width, height * 0.16, darker(tiles.beam, 0.5), tiles.beam);
    // The eaves sit a little below the top of the wall, so the roof overlaps the beam and leaves
    // no gap.
    drawRoof(b, x, y - height * 0.94, width * 0.5 + roof * 0.85, roof, tiles);
    return y - height * 0.94 - roof;
}

void drawHall(Brush& b, double x, double y, double size, int storeys, const Tiles& tiles) {
    // Picks the unit so that the base, the storeys and the top roof add up to about the size: 184
    // with two storeys gives 0.1 + 1.48 + 0.26 = 1.84, and so a unit of 100.
    const double unit = size / (0.1 + storeys * 0.74 + 0.26);
    double width = unit * 1.75, foot = y - unit * 0.1;
    shape(b, x - width * 0.62, foot, width * 1.24, unit * 0.1, rgb(0xe6dcc6), rgb(0x9c917c));
    shape(b, x - width * 0.16, foot, width * 0.32, unit * 0.11, rgb(0xf6eedc), rgb(0xb9ae98));
    for (int i = 0; i < storeys; ++i) {
        // The next storey starts 0.06 units below the ridge and is painted later, so it hides the
        // ridge it stands on. With a unit of 100 the foot climbs 73.24 per storey, close to the 74
        // reckoned above.
        foot = drawStorey(b, x, foot, width, unit * 0.46, unit * 0.36, tiles, i == 0) + unit * 0.06;
        width *= 0.72;
    }
}

void drawPagoda(Brush& b, double x, double y, double size, int storeys, const Tiles& tiles) {
    // Keeps 12% for the spire and shares out the rest: size 100 with four storeys gives 12 and 22.
    // The count divides here, so it must be at least 1.
    const double spire = size * 0.12, each = (size - spire) / storeys;
    double width = each * 1.75, foot = y;
    shape(b, x - width * 0.62, foot - each * 0.08, width * 1.24, each * 0.09, rgb(0xe6dcc6), rgb(0x9c917c));
    for (int i = 0; i < storeys; ++i) {
        drawStorey(b, x, foot, width, each * 0.62, each * 0.42, tiles, i == 0);
        // A storey is about 1.003 of its share high but the foot climbs only 0.98, so the storeys
        // overlap slightly. The returned height isn't needed for this.
        foot -= each * 0.98;
        width *= 0.87;
    }
    shape(b, x - spire * 0.05, foot - spire * 0.7, spire * 0.1, spire * 0.9, GOLD_LIGHT, GOLD_DARK);
    for (int i = 0; i < 3; ++i) {
        // The rings shrink on the way up, with half widths of 0.2, 0.155 and 0.11 of the spire.
        b.oval(x, foot - spire * (0.1 + i * 0.2), spire * (0.2 - i * 0.045), spire * 0.07);
        b.fillDown(GOLD_LIGHT, GOLD_DARK);
    }
    b.clear();
}

void drawPavilion(Brush& b, double x, double y, double size, const Tiles& tiles) {
    const double width = size * 0.86, wall = size * 0.5;
    shape(b, x - width * 0.56, y - size * 0.07, width * 1.12, size * 0.07, rgb(0xe6dcc6), rgb(0x9c917c));
    // Three gaps between four posts. They end at 0.06 of the size above the ground, just inside
    // the base of 0.07, so they don't seem to float.
    for (int i = 0; i < 4; ++i)
        shape(b, x - width * 0.44 + width * 0.88 / 3 * i - size * 0.02, y - wall, size * 0.04,
              wall - size * 0.06, darker(tiles.beam, 0.3), lighter(tiles.beam, 0.1));
    shape(b, x - width * 0.44, y - size * 0.2, width * 0.88, size * 0.03, lighter(tiles.beam, 0.1),
          tiles.beam);
    drawRoof(b, x, y - wall, width * 0.66, size * 0.32, tiles);
    b.circle(x, y - wall - size * 0.4, size * 0.045);
    b.fillDown(GOLD_LIGHT, GOLD_DARK);
    b.clear();
}

void drawGate(Brush& b, double x, double y, double size, const Tiles& tiles, const std::string& name) {
    const double width = size * 1.05;
    for (int side : {-1, 1}) {
        shape(b, x + side * width * 0.36 - size * 0.045, y - size * 0.74, size * 0.09, size * 0.74,
              darker(tiles.beam, 0.3), lighter(tiles.beam, 0.12));
        shape(b, x + side * width * 0.36 - size * 0.08, y - size * 0.08, size * 0.16, size * 0.08,
              rgb(0xe6dcc6), rgb(0x9c917c));
    }
    shape(b, x - width * 0.46, y - size * 0.66, width * 0.92, size * 0.07, lighter(tiles.beam, 0.15),
          darker(tiles.beam, 0.2));
    // Without a name the gate gets no board at all.
    if (!name.empty()) {
        shape(b, x - width * 0.22, y - size * 0.73, width * 0.44, size * 0.17, rgb(0x24505a), rgb(0x0f242c));
        // shape() has cleared its path, so the same box is set again for the gold edge.
        b.box(x - width * 0.22, y - size * 0.73, width * 0.44, size * 0.17);
        b.line(GOLD, size * 0.015);
        b.clear();
        // The text is centred on the board, at 0.73 - 0.17 / 2 = 0.645 of the size. Its limit of
        // 0.4 of the width keeps it inside the board's 0.44.
        write(b, name, x, y - size * 0.645, {.size = size * 0.13, .outlineWidth = 0, .weight = 0.5},
              width * 0.4);
    }
    // Comes last so that the eaves cover the tops of the posts, which end at the same height.
    drawRoof(b, x, y - size * 0.74, width * 0.56, size * 0.2, tiles);
}

void drawLantern(Brush& b, double x, double y, double size) {
    // The glow goes first and is larger than the body, so it shows only as a halo around it.
    b.soft(size * 0.25, [&] {
        b.circle(x, y, size * 0.62);
        b.fill(rgb(0xffa040, 0.4));
    });
    b.oval(x, y, size * 0.36, size * 0.3);
    b.fillRound(x, y, size * 0.4, rgb(0xffd070), rgb(0xd2331c));
    b.line(rgb(0x5a120a), size * 0.03);
    // Both caps overlap the body by 0.01 of the size, which closes the seam at its narrow ends.
    shape(b, x - size * 0.16, y - size * 0.36, size * 0.32, size * 0.07, GOLD_LIGHT, GOLD_DARK);
    shape(b, x - size * 0.16, y + size * 0.29, size * 0.32, size * 0.07, GOLD_LIGHT, GOLD_DARK);
    shape(b, x - size * 0.04, y + size * 0.35, size * 0.08, size * 0.3, rgb(0xe0452c), rgb(0x8a1a10));
}

void drawBanner(Brush& b, double x, double y, double size, Colour cloth) {
    shape(b, x - size * 0.02, y - size, size * 0.04, size, rgb(0xa87444), rgb(0x5a3820));
    b.clear();
    // The cloth starts and ends on the pole's middle line, from 0.95 down to 0.42 of its height;
    // the curves between make the free side wave.
    cairo_move_to(b.cr, x, y - size * 0.95);
    quad(b, x + size * 0.2, y - size * 1.03, x + size * 0.36, y - size * 0.92);
    quad(b, x + size * 0.3, y - size * 0.7, x + size * 0.38, y - size * 0.46);
    quad(b, x + size * 0.18, y - size * 0.56, x, y - size * 0.42);
    cairo_close_path(b.cr);
    b.fillDown(lighter(cloth, 0.2), darker(cloth, 0.25));
    b.line(GOLD, size * 0.02);
    b.clear();
}
