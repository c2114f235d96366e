/*
 * Covers shapes with shading, hair, scales or feathers, and builds limbs, wings, eyes and rows of
 * spikes. Path strings link the parts: limb() makes one out of joints, and mass(), fur(), scales()
 * and plumage() take one and set it again for each fill or clip. Its flattened corners give them
 * the extent, the direction of the outline and a test for what lies within. Scales and feathers
 * are tiled over a finished mass(), while fur() paints its own body so that the rim can grow out
 * of it. Hair, scales and feathers lie away from the point in Flow.
 */
#include "coat.h"

#include <algorithm>
#include <cmath>

#include "pen.h"

namespace {

// Serves both as a place and as a direction; directions are mostly of length 1.
struct Point {
    double x, y;
};

Point away(Flow flow, double x, double y) {
    // At the flow's own point the floor makes the result (0, 0) instead of a division by zero.
    // From a flow at (0, 0) the place (3, 4) gives (0.6, 0.8).
    const double dx = x - flow.x, dy = y - flow.y, far = std::max(1e-6, std::hypot(dx, dy));
    return {dx / far, dy / far};
}

// The outline as it is drawn, in short steps.
std::vector<Point> outlineOf(Brush& b, const std::string& path) {
    b.path(path);
    // Flattening leaves moves, lines and closings, so an element has one point or none. Each is a
    // header followed by its points, hence the stride by header.length. Several contours would run
    // together into one list, so the path should be a single outline.
    cairo_path_t* flat = cairo_copy_path_flat(b.cr);
    std::vector<Point> corners;
    for (int i = 0; i < flat->num_data; i += flat->data[i].header.length)
        if (flat->data[i].header.type != CAIRO_PATH_CLOSE_PATH)
            corners.push_back({flat->data[i + 1].point.x, flat->data[i + 1].point.y});
    // The copy belongs to the caller and has to be given back to cairo.
    cairo_path_destroy(flat);
    return corners;
}

// Which way round it runs: 1 or -1.
double senseOf(const std::vector<Point>& corners) {
    // The shoelace sum, twice the signed area. With y pointing down, a square running (0, 0), (1,
    // 0), (1, 1), (0, 1) gives 2, so 1 means clockwise on the screen.
    double area = 0;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Point &a = corners[i], &c = corners[(i + 1) % corners.size()];
        area += a.x * c.y - c.x * a.y;
    }
    return area < 0 ? -1 : 1;
}

// A lock of hair: broad where it grows, pointed where it ends, bent a little.
void lock(Brush& b, Point root, Point way, double length, double width, double bend, double sense) {
    // The side is flipped with the sense so that the lock runs the same way round as the outline.
    // Under the winding rule the two then merge; running against it, a lock would cut a hole where
    // it overlaps the body.
    const Point side = {-way.y * sense, way.x * sense};
    // Only the tip is moved by the bend, not the middle, which gives the lock its curve.
    const Point tip = {root.x + way.x * length + side.x * bend, root.y + way.y * length + side.y * bend};
    const Point middle = {root.x + way.x * length * 0.5, root.y + way.y * length * 0.5};
    // Adds a closed shape to the current path without painting it, so callers can gather many
    // locks and paint them in one go.
    cairo_move_to(b.cr, root.x + side.x * width / 2, root.y + side.y * width / 2);
    cairo_line_to(b.cr, root.x - side.x * width / 2, root.y - side.y * width / 2);
    cairo_line_to(b.cr, middle.x - side.x * width * 0.36, middle.y - side.y * width * 0.36);
    cairo_line_to(b.cr, tip.x, tip.y);
    cairo_line_to(b.cr, middle.x + side.x * width * 0.36, middle.y + side.y * width * 0.36);
    cairo_close_path(b.cr);
}

// Counts the edges that a ray to the right would cross; an odd number means inside. The test on
// the heights lets through just edges that span the place, so level edges never reach the
// division.
bool holds(const std::vector<Point>& corners, Point place) {
    bool inside = false;
    for (size_t i = 0, before = corners.size() - 1; i < corners.size(); before = i++) {
        const Point &a = corners[i], &c = corners[before];
        if ((a.y > place.y) != (c.y > place.y) && place.x < (c.x - a.x) * (place.y - a.y) / (c.y - a.y) + a.x)
            inside = !inside;
    }
    return inside;
}

struct Box {
    double left, top, right, bottom;
};
Box boxOf(const std::vector<Point>& corners) {
    // Starts inside out, so that the first corner sets all four sides.
    Box box = {1e9, 1e9, -1e9, -1e9};
    for (const Point& p : corners)
        box = {std::min(box.left, p.x), std::min(box.top, p.y), std::max(box.right, p.x),
               std::max(box.bottom, p.y)};
    return box;
}

// Light from the upper left and a shade along the lower right, inside the current path.
void shadeMass(Brush& b, const std::string& path, const Box& box, Colour colour) {
    const double wide = box.right - box.left, high = box.bottom - box.top, size = std::min(wide, high);
    b.path(path);
    b.inside([&] {
        // Each pass darkens what lies outside a copy of the shape shifted up and left, which
        // inside the clip is a crescent at the lower right. The shifts shrink from 0.18 to 0.026
        // of the smaller side, so the layers pile up towards the edge, where all seven make about
        // 37%.
        for (int i = 7; i > 0; --i) {
            const double step = size * 0.026 * i;
            cairo_save(b.cr);
            cairo_translate(b.cr, -step * 0.7, -step);
            b.path(path);
            cairo_restore(b.cr);
            // Added after the restore, so that the shift applies to the shape alone. With the
            // even-odd rule the large rectangle turns the shape into a hole.
            cairo_rectangle(b.cr, box.left - wide, box.top - high, wide * 3, high * 3);
            cairo_set_fill_rule(b.cr, CAIRO_FILL_RULE_EVEN_ODD);
            b.fill(darker(colour, 0.85).alpha(0.065));
            // The rule stays set in the context, and the merged locks of fur() rely on the winding
            // one.
            cairo_set_fill_rule(b.cr, CAIRO_FILL_RULE_WINDING);
        }
        b.box(box.left, box.top, wide, high);
        b.fillRound(box.left + wide * 0.34, box.top + high * 0.2, std::max(wide, high) * 0.5,
                    lighter(colour, 0.7).alpha(0.34), lighter(colour, 0.7).alpha(0));
        b.clear();
    });
    b.clear();
}

// Calls back for places within the path, in rows that are staggered and follow each other from far to near.
template <class Draw>
void tile(Brush& b, const std::string& path, const Box& box, double stepX, double stepY, Draw draw) {
    b.path(path);
    std::vector<Point> places;
    int row = 0;
    // Rows climb from below the box to above it, so an upper row overlaps the one beneath. One
    // step of margin on each side covers the edges; odd rows are moved by half a step.
    for (double y = box.bottom + stepY; y > box.top - stepY; y -= stepY, ++row)
        for (double x = box.left - stepX + (row % 2) * stepX / 2; x < box.right + stepX; x += stepX)
            places.push_back({x, y});
    b.inside([&] {
        // The path has done its work as a clip and must not mix with what draw() adds.
        b.clear();
        for (const Point& p : places) draw(p.x, p.y);
    });
    b.clear();
}

} // namespace

// Joints are centres with a radius. The outline runs along one side, round the far end, back along
// the other side and round the start. At least two joints are needed, as the spine is built
// between neighbours.
std::string limb(const std::vector<Joint>& joints) {
    constexpr int STEPS = 7;
    std::vector<Joint> spine;
    const int last = static_cast<int>(joints.size()) - 1;
    const auto at = [&](int i) { return joints[std::clamp(i, 0, last)]; };
    for (int i = 0; i < last; ++i)
        for (int step = 0; step < STEPS + (i == last - 1); ++step) {
            // The last span takes one more step to reach t = 1, so three joints give 7 + 8 = 15
            // points on the spine.
            const double t = static_cast<double>(step) / STEPS, t2 = t * t, t3 = t2 * t;
            const Joint p[] = {at(i - 1), at(i), at(i + 1), at(i + 2)};
            // One curve serves x, y and radius alike, so thickness changes as smoothly as the line
            // itself. The curve passes through each joint.
            const auto soft = [&](double Joint::*of) {
                return 0.5 * (2 * p[1].*of + (p[2].*of - p[0].*of) * t +
                              (2 * p[0].*of - 5 * p[1].*of + 4 * p[2].*of - p[3].*of) * t2 +
                              (3 * p[1].*of - p[0].*of - 3 * p[2].*of + p[3].*of) * t3);
            };
            // The curve can undershoot between a thick and a thin joint; the floor keeps the
            // radius from turning negative and the sides from crossing.
            spine.push_back({soft(&Joint::x), soft(&Joint::y), std::max(0.3, soft(&Joint::radius))});
        }
    std::string left, right;
    const int count = static_cast<int>(spine.size());
    const auto edge = [&](int i, double turn) {
        // The direction is taken from the neighbours on both sides; at the ends the point itself
        // stands in for the one that is lacking.
        const Joint &a = spine[std::max(i - 1, 0)], &c = spine[std::min(i + 1, count - 1)];
        const double along = std::atan2(c.y - a.y, c.x - a.x) + turn;
        return "L" + spot(spine[i].x + std::cos(along) * spine[i].radius,
                          spine[i].y + std::sin(along) * spine[i].radius);
    };
    // Both sides, and a round end at each.
    for (int i = 0; i < count; ++i) left += edge(i, -M_PI / 2);
    // Angles around straight ahead, 0, which join the side at -90 degrees to the one at 90. Those
    // for the start further down lie around pi in the same way.
    for (double turn : {-1.1, -0.55, 0.0, 0.55, 1.1}) left += edge(count - 1, turn);
    for (int i = count - 1; i >= 0; --i) right += edge(i, M_PI / 2);
    for (double turn : {2.04, 2.6, M_PI, 3.7, 4.24}) right += edge(0, turn);
    std::string path = left + right;
    // Every piece was written as a line, so the very first has to become the move that opens the
    // path.
    path[0] = 'M';
    return path + "Z";
}

void mass(Brush& b, const std::string& path, Colour colour) {
    const Box box = boxOf(outlineOf(b, path));
    b.path(path);
    // The line goes under the fill, so about half its width remains visible outside.
    b.line(darker(colour, 0.62), 1.6);
    b.fillDown(lighter(colour, 0.1), darker(colour, 0.2));
    shadeMass(b, path, box, colour);
}

void fur(Brush& b, const std::string& path, Colour colour, Flow flow, double length) {
    const std::vector<Point> corners = outlineOf(b, path);
    const Box box = boxOf(corners);
    const double sense = senseOf(corners);
    // Seeded by position and size, so the same shape in the same place gets the same coat each
    // time. The sum must not be negative when it becomes unsigned, which the 4000 allows for: left
    // -50, top -100 and right 50 give 1100.
    Chance chance(static_cast<uint32_t>(box.left * 31 + box.top * 17 + box.right * 7 + 4000));
    // The rim first: locks that grow outwards where the hair leaves the body.
    b.path(path);
    // Carried from one edge to the next, so that the spacing of locks does not depend on how
    // finely the outline was cut.
    double walked = 0;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Point &a = corners[i], &c = corners[(i + 1) % corners.size()];
        const double step = std::hypot(c.x - a.x, c.y - a.y);
        // Repeated corners have no direction, and the division below would fail on them.
        if (step < 1e-6) continue;
        // The edge turned by a right angle; the sense makes it point out of the body whichever way
        // the outline runs.
        const Point out = {(c.y - a.y) / step * sense, -(c.x - a.x) / step * sense};
        // walked is how far behind the edge's end the next lock grows. With length 10, a first
        // edge of 20 and steps of 5, locks stand 20, 15, 10 and 5 before the end; a rest of up to
        // 4.2 goes over to the next edge.
        for (walked += step; walked > length * 0.42; walked -= length * chance.between(0.34, 0.62)) {
            const double back = walked / step;
            const Point root = {c.x - (c.x - a.x) * back, c.y - (c.y - a.y) * back},
                        lie = away(flow, root.x, root.y);
            const double leaves = lie.x * out.x + lie.y * out.y;
            // Where the coat lies back into the body no rim lock is wanted; hair running along the
            // edge still passes.
            if (leaves < -0.2) continue;
            // Leans a little outwards and, as y points down, a little downwards.
            Point way = {lie.x + out.x * 0.22, lie.y + out.y * 0.22 + 0.1};
            const double size = std::hypot(way.x, way.y);
            way = {way.x / size, way.y / size};
            const double reach = length * chance.between(0.45, 1.1) * (0.6 + 0.4 * std::max(0.0, leaves));
            // Rooted 1.5 inside the outline, so that no gap opens between lock and body.
            lock(b, {root.x - out.x * 1.5, root.y - out.y * 1.5}, way, reach, length * 0.5,
                 chance.between(-0.25, 0.25) * length, sense);
        }
    }
    // Body and locks are one path here. The line is drawn first and the fill hides its inner
    // parts, which leaves a single ragged silhouette.
    b.line(darker(colour, 0.55).alpha(0.9), 1.4);
    b.fillDown(lighter(colour, 0.12), darker(colour, 0.2));
    shadeMass(b, path, box, colour);
    // Then the coat, dark hairs below light ones.
    const double area = (box.right - box.left) * (box.bottom - box.top);
    // Follows the density of hair over the box: 100 by 60 with length 10 gives 90, and a share of
    // 3 makes 67 tries. Roots outside the outline are dropped, so slender shapes get fewer.
    const int count = static_cast<int>(area / (length * length) * 1.5);
    const auto draw = [&](int share, Colour tone, double width) {
        std::vector<std::pair<Point, Point>> hairs;
        b.path(path);
        for (int i = 0; i < count * share / 4; ++i) {
            const Point root = {chance.between(box.left, box.right), chance.between(box.top, box.bottom)};
            if (holds(corners, root)) hairs.push_back({root, away(flow, root.x, root.y)});
        }
        b.inside([&] {
            b.clear();
            for (const auto& [root, lie] : hairs) {
                const double turn = std::atan2(lie.y + 0.12, lie.x) + chance.between(-0.22, 0.22);
                lock(b, root, {std::cos(turn), std::sin(turn)}, length * chance.between(0.7, 1.25), width,
                     chance.between(-0.14, 0.14) * length, 1);
            }
            // One fill for the whole layer, so the translucent tone does not deepen where hairs
            // cross.
            b.fill(tone);
            b.clear();
        });
        b.clear();
    };
    draw(3, darker(colour, 0.42).alpha(0.42), length * 0.2);
    draw(3, lighter(colour, 0.5).alpha(0.5), length * 0.17);
}

void scales(Brush& b, const std::string& path, Colour colour, Flow flow, double size) {
    mass(b, path, colour);
    const Box box = boxOf(outlineOf(b, path));
    // Rows are closer, 0.62 of the size, than a scale is long, 0.9, so they overlap.
    tile(b, path, box, size, size * 0.62, [&](double x, double y) {
        const Point lie = away(flow, x, y);
        // The scale is drawn pointing down, which is 90 degrees here, so that much is taken off: a
        // flow straight down leaves it unturned.
        b.at(x, y, std::atan2(lie.y, lie.x) * 180 / M_PI - 90, size / 10, [&] {
            b.path("M-5,-2 C-5,4 -2,6 0,7 C2,6 5,4 5,-2");
            b.line(darker(colour, 0.55).alpha(0.55), 1.1);
            b.path("M-3.4,-1 C-3.4,2 -1.6,4 -0.4,4.6");
            b.line(lighter(colour, 0.6).alpha(0.5), 0.9);
        });
    });
}

void plumage(Brush& b, const std::string& path, Colour colour, Flow flow, double size) {
    mass(b, path, colour);
    const Box box = boxOf(outlineOf(b, path));
    Chance chance(static_cast<uint32_t>(box.left * 13 + box.bottom * 7 + 900));
    // Feathers are filled, so each row hides the roots of the row below it. That depends on tile()
    // going upwards.
    tile(b, path, box, size * 0.8, size * 0.6, [&](double x, double y) {
        const Point lie = away(flow, x, y);
        const Colour tone = mix(darker(colour, 0.16), lighter(colour, 0.18), chance.next());
        b.at(x, y, std::atan2(lie.y, lie.x) * 180 / M_PI - 90, size / 10, [&] {
            b.path("M-4.6,-4 C-5.4,3 -2,8 0,10 C2,8 5.4,3 4.6,-4 Z");
            b.line(darker(colour, 0.6).alpha(0.7), 1);
            b.fillDown(darker(tone, 0.12), lighter(tone, 0.12));
            b.path("M0,-3 L0,8");
            b.line(darker(colour, 0.5).alpha(0.5), 0.6);
        });
    });
}

void pinions(Brush& b, double x, double y, double from, double to, double length, int count, Colour root,
             Colour tip) {
    for (int i = 0; i < count; ++i) {
        // A single feather takes the angle from, and the division by zero is avoided.
        const double share = count > 1 ? static_cast<double>(i) / (count - 1) : 0;
        // The longest feathers stand a little before the middle: the factor is 0.92 at the first,
        // 1 at a share of 0.42 and 0.86 at the last.
        const double reach = length * (0.74 + 0.26 * std::sin(M_PI * (0.25 + 0.6 * share)));
        b.at(x, y, from + (to - from) * share, reach / 100, [&] {
            b.path("M0,-3 C30,-9 74,-10 92,-5 C98,-3 101,1 102,4 C84,9 40,9 0,4 Z");
            // The feather is drawn at a scale of reach / 100, so this width comes out as 1.6
            // whatever the length.
            b.line(darker(root, 0.66), 160 / reach);
            cairo_pattern_t* blend = cairo_pattern_create_linear(0, 0, 100, 0);
            for (const auto& [at, tone] : {std::pair{0.0, darker(root, 0.1)}, {0.55, root}, {1.0, tip}})
                cairo_pattern_add_color_stop_rgba(blend, at, tone.r, tone.g, tone.b, tone.a);
            cairo_set_source(b.cr, blend);
            // The context holds its own reference to the source, so ours can go at once.
            cairo_pattern_destroy(blend);
            cairo_fill_preserve(b.cr);
            b.inside([&] {
                b.clear();
                // Barbs slant towards the tip on both sides of the shaft and are drawn too long;
                // the clip trims them to the vane.
                for (double barb = 14; barb < 100; barb += 7) {
                    cairo_move_to(b.cr, barb - 7, 0);
                    cairo_line_to(b.cr, barb + 5, -9);
                    cairo_move_to(b.cr, barb - 7, 0);
                    cairo_line_to(b.cr, barb + 5, 9);
                }
                b.line(darker(root, 0.5).alpha(0.3), 0.8);
                b.path("M0,0.5 C40,-1 80,-2 100,3");
                b.line(lighter(root, 0.5).alpha(0.7), 1.3);
                b.clear();
            });
        });
    }
}

void beastEye(Brush& b, double x, double y, double size, double tilt, Colour iris, bool slit) {
    b.at(x, y, tilt, size / 10, [&] {
        b.path("M-7,2 C-4,-5 4,-6 8,-3 C6,4 -2,6 -7,2 Z");
        // A heavy line under the iris, which leaves a dark rim around the eye.
        b.line(rgb(0x17130f), 3.4);
        b.fillRound(-1, -1, 8, lighter(iris, 0.35), darker(iris, 0.3));
        b.inside([&] {
            slit ? b.oval(0, -0.5, 1.3, 5) : b.circle(-0.5, -1, 2.5);
            b.fill(rgb(0x120e10));
            // The shadow of the upper lid falls over iris and pupil; the glint comes after it and
            // stays bright.
            b.path("M-8,-1 C-4,-7 4,-8 9,-4 L9,-8 L-8,-8 Z");
            b.fill(rgb(0x120e10, 0.45));
            b.circle(-2.6, -2.2, 1.1);
            b.fill(rgb(0xffffff, 0.95));
            b.clear();
        });
    });
}

void points(Brush& b, double x1, double y1, double x2, double y2, int count, double length, double turn,
            Colour colour) {
    const double wide = std::hypot(x2 - x1, y2 - y1) / count, along = std::atan2(y2 - y1, x2 - x1);
    for (int i = 0; i < count; ++i) {
        // Spikes are centred in equal parts of the line: four stand at 0.125, 0.375, 0.625 and
        // 0.875.
        const double share = (i + 0.5) / count;
        // Spikes grow towards the local y, so on a line from left to right they point down; with
        // the ends exchanged they point up.
        b.at(x1 + (x2 - x1) * share, y1 + (y2 - y1) * share, along * 180 / M_PI, 1, [&] {
            // Shifts the tip sideways while the height stays the same: 45 degrees at length 10
            // moves it by 10. The turn has to stay well short of 90, where the tangent runs away.
            const double lean = std::tan(turn * M_PI / 180) * length;
            b.path("M" + spot(-wide / 2, 0) + "Q" + spot(-wide * 0.3 + lean * 0.3, length * 0.6) +
                   spot(lean, length) + "Q" + spot(wide * 0.4 + lean * 0.4, length * 0.5) +
                   spot(wide / 2, 0) + "Z");
            b.line(darker(colour, 0.7), 1.2);
            b.fillDown(colour, darker(colour, 0.15));
        });
    }
}
