#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>
#include <string_view>

// Places, sizes, rectangles, colours and the transform of a node. x runs right and y up, from the lower left
// corner.
struct Vec2 {
    float x = 0, y = 0;
    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator*(float f) const { return {x * f, y * f}; }
    bool operator==(const Vec2&) const = default;
    float length() const { return std::hypot(x, y); }
};

constexpr float radiansToDegrees(float angle) {
    return angle * 180 / std::numbers::pi_v<float>;
}
constexpr float degreesToRadians(float angle) {
    return angle * std::numbers::pi_v<float> / 180;
}

struct Size {
    float width = 0, height = 0;
    bool operator==(const Size&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool contains(Vec2 p) const { return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height; }
    bool operator==(const Rect&) const = default;
};

// Red, green, blue and how opaque, each 0 to 255.
struct Color {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    bool operator==(const Color&) const = default;
    Color withAlpha(int alpha) const { return {r, g, b, static_cast<uint8_t>(alpha)}; }
    // As it looks in that light.
    Color operator*(Color light) const {
        auto times = [](int a, int b) { return static_cast<uint8_t>(a * b / 255); };
        return {times(r, light.r), times(g, light.g), times(b, light.b), times(a, light.a)};
    }
};

// Turns points of one space into points of another: (x, y) -> (a x + c y + tx, b x + d y + ty).
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // First `inner`, then this one.
    Transform operator*(const Transform& inner) const {
        return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    // The way back. A transform that flattens everything has none and gives the identity.
    Transform inverse() const {
        float det = a * d - b * c;
        if (det == 0) return {};
        float f = 1 / det;
        return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
    }
    static Transform translation(Vec2 to) { return {1, 0, 0, 1, to.x, to.y}; }
};
