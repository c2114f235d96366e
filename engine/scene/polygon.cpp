/*
 * Keeps shapes and lines as a growing list of coloured triangles, which drawing and hit tests both
 * walk through. Filling cuts a polygon into triangles once, when it is added, and a line becomes
 * two of them. Coordinates stay in the node's space until drawing, so moving the node needs no new
 * cutting.
 */
#include "engine/scene/polygon.h"

// Above 0 when the way from a over b to c turns left.
static float turn(Vec2 a, Vec2 b, Vec2 c) {
    // This is twice the signed area of the triangle abc, and 0 when the three lie on one line.
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

static bool isInside(Vec2 point, const Vec2 (&t)[3]) {
    float a = turn(t[0], t[1], point), b = turn(t[1], t[2], point), c = turn(t[2], t[0], point);
    // The same sign on all three sides means inside, for either order of corners. Points on an
    // edge count as inside.
    return (a >= 0 && b >= 0 && c >= 0) || (a <= 0 && b <= 0 && c <= 0);
}

// Cuts off one corner after the other, each time one whose triangle holds no other corner.
void Polygon::fill(std::span<const Vec2> corners, Color color) {
    std::vector<Vec2> left(corners.begin(), corners.end());
    float area = 0;
    // The sum is twice the signed area, so its sign tells which way round the corners run.
    for (size_t i = 0; i < left.size(); i++) area += turn({0, 0}, left[i], left[(i + 1) % left.size()]);
    float direction = area < 0 ? -1.0f : 1.0f;
    while (left.size() >= 3) {
        size_t cut = 0, count = left.size();
        for (size_t i = 0; i < count; i++) {
            Vec2 ear[3] = {left[(i + count - 1) % count], left[i], left[(i + 1) % count]};
            // Multiplying by the direction makes outward corners positive for both orders; inward
            // and straight ones are passed over.
            bool good = turn(ear[0], ear[1], ear[2]) * direction > 0;
            for (size_t k = 0; good && k < count; k++)
                good = left[k] == ear[0] || left[k] == ear[1] || left[k] == ear[2] || !isInside(left[k], ear);
            if (!good) continue;
            cut = i;
            break;
        }
        // Without any such corner (a point given twice, a shape without area) the first one goes.
        triangles.push_back({{left[(cut + count - 1) % count], left[cut], left[(cut + 1) % count]}, color});
        // Each round removes one corner, so the loop ends even for bad shapes: n corners give n -
        // 2 triangles, a square 2.
        left.erase(left.begin() + static_cast<long>(cut));
    }
}

void Polygon::line(Vec2 from, Vec2 to, float width, Color color) {
    Vec2 way = to - from;
    float length = way.length();
    // Without a length there is no direction, and the next step would divide by zero.
    if (length == 0) return;
    // Half the width at a right angle to the line: for a way of (10, 0) and width 4 this is (0,
    // 2).
    Vec2 side{-way.y * width / length / 2, way.x * width / length / 2};
    triangles.push_back({{from - side, to - side, to + side}, color});
    triangles.push_back({{from - side, to + side, from + side}, color});
}

void Polygon::clear() {
    triangles.clear();
}

bool Polygon::covers(Vec2 point) const {
    for (const Triangle& triangle : triangles)
        if (isInside(point, triangle.corners)) return true;
    return false;
}

void Polygon::draw(Renderer& renderer) {
    for (const Triangle& triangle : triangles) {
        const Color color = triangle.color * shownColor;
        std::span<Vertex> quad = renderer.room(1, nullptr, blend, effect.get());
        for (size_t i = 0; i < 4; i++) {
            // The renderer takes quads, so the third corner is given twice.
            Vec2 p = shownTransform(triangle.corners[i < 3 ? i : 2]);
            quad[i] = {p.x, p.y, 0, 0, color};
        }
    }
}
