#pragma once

#include "engine/scene/drawable.h"

#include <vector>

// Filled shapes and lines in the node's own space, drawn anew whenever one likes.
class Polygon : public Drawable {
public:
    // Adds a shape without crossing edges, its corners in order.
    void fill(std::span<const Vec2> corners, Color color = {});
    void line(Vec2 from, Vec2 to, float width, Color color = {});
    void clear();
    // Whether a point of the node's space lies in one of the shapes.
    bool covers(Vec2 point) const;

protected:
    void draw(Renderer& renderer) override;

private:
    struct Triangle {
        Vec2 corners[3];
        Color color;
    };
    std::vector<Triangle> triangles;
};
