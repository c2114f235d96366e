// Clothes are drawn on somebody who stands straight; here they follow his chest and his legs.
#include "stance.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <sstream>
#include <vector>

#include "person.h"

namespace {

struct Point {
    double x, y;
};
// Where a point goes; of what everybody has twice, only one side moves it.
enum class Side { Both, Left, Right };
using Bend = std::function<Point(Point, Side)>;

// Copies a path and moves its points. Every two numbers are taken as one point, so commands with
// single numbers don't fit in. A mirrored x changes its sign before the bending, since `bend` must
// see the point on the side where it will be drawn.
std::string bent(const std::string& path, const Bend& bend, Side side, bool isMirrored) {
    std::string all;
    const char* at = path.c_str();
    const auto number = [&] {
        char* end = nullptr;
        const double value = std::strtod(at, &end);
        at = end;
        return value;
    };
    while (*at) {
        if (std::isdigit(static_cast<unsigned char>(*at)) || *at == '-' || *at == '.') {
            const double x = number();
            while (*at == ',' || *at == ' ') ++at;
            const double y = number();
            const Point to = bend({isMirrored ? -x : x, y}, side);
            char text[48];
            std::snprintf(text, sizeof text, "%.2f,%.2f", to.x, to.y);
            all += text;
        } else {
            all += *at++;
        }
    }
    return all;
}

// What is drawn twice is written out twice: its halves bend differently. A field keeps what lies inside it.
std::string bent(const std::string& parts, const Bend& bend) {
    struct Part {
        std::string colour, path;
        bool isTwice;
    };
    std::string all;
    // A field and the parts after it that begin with >, which lie inside it.
    std::vector<Part> group;
    const auto add = [&](const Part& part, Side side) {
        // Seams lie on the cloth between them.
        const bool isSeam = part.colour.find('/') != std::string::npos;
        all += (all.empty() ? "" : " | ") + part.colour + ":" +
               bent(part.path, bend, isSeam ? Side::Both : side, side == Side::Left);
    };
    const auto finish = [&] {
        if (group.empty()) return;
        // A doubled field must be followed by its own contents, so the whole group is written for
        // the right and then again for the left. In a single field, only the doubled parts inside
        // are repeated, each right after itself.
        const bool isTwice = group[0].isTwice;
        for (const Part& part : group) {
            add(part, part.isTwice ? Side::Right : Side::Both);
            if (!isTwice && part.isTwice) add(part, Side::Left);
        }
        if (isTwice)
            for (const Part& part : group) add(part, Side::Left);
        group.clear();
    };
    std::istringstream in(parts);
    for (std::string text; std::getline(in, text, '|');) {
        const size_t from = text.find_first_not_of(' '), colon = text.find(':');
        Part part = {text.substr(from, colon - from), text.substr(colon + 1), false};
        // The star is dropped because both halves are now written out; left in place, it would ask
        // for doubling again.
        part.isTwice = part.colour.back() == '*';
        if (part.isTwice) part.colour.pop_back();
        if (part.colour[0] != '>') finish();
        group.push_back(part);
    }
    // No further field comes to close the last group.
    finish();
    return all;
}

// What lies in the middle goes to the side that somebody turns to; the edges stay.
double aside(double x, double half, double turn) {
    // The shift falls off as a curve: all of `turn` in the middle, three quarters of it halfway
    // out, nothing from `half` on.
    const double share = std::min(1.0, std::abs(x) / half);
    return turn * (1 - share * share);
}

} // namespace

Arm reaching(double out, double up, double shoulder, bool isElbowDown) {
    // Measured from the shoulder, x outwards and y downwards.
    const double x = out - shoulder, y = SHOULDER - up;
    // A hand can't be farther away than both lengths together, nor nearer than their difference.
    // Keeping within that leaves a real triangle, for which acos has an answer; a goal out of
    // reach is only pointed at.
    const double way = std::clamp(std::hypot(x, y), std::abs(HAND - ELBOW) + 1.0, HAND + ELBOW - 0.5);
    // The angle between two sides of a triangle by the law of cosines: sides 3 and 4 opposite 5
    // give 90 degrees.
    const auto angle = [](double beside, double other, double opposite) {
        return std::acos((beside * beside + other * other - opposite * opposite) / (2 * beside * other)) *
               180 / M_PI;
    };
    const double at = std::atan2(x, y) * 180 / M_PI, lift = angle(ELBOW, way, HAND),
                 bend = 180 - angle(ELBOW, HAND, way);
    // Both arms put the hand in the same place, with the elbow on either side of the line to it.
    // The lower angle counts from the upper arm, so a straight arm has 0.
    const Arm outer = {at + lift, -bend}, inner = {at - lift, bend};
    // The larger the cosine, the lower the elbow hangs.
    const auto depth = [](const Arm& arm) { return std::cos(arm.upper * M_PI / 180); };
    return isElbowDown && depth(inner) > depth(outer) ? inner : outer;
}

std::string turned(const std::string& parts, const Stance& stance) {
    // Without a turn the text comes back as it was, its doubled parts still marked.
    if (stance.turn == 0) return parts;
    return bent(parts, [&](Point p, Side) -> Point {
        // The chest also narrows by 1.2 percent for each unit of turn. With a turn of 5, x = 16
        // goes to 15.04 + 3.75 = 18.79.
        return {p.x * (1 - 0.012 * std::abs(stance.turn)) + aside(p.x, 32, stance.turn), p.y};
    });
}

std::string striding(const std::string& parts, const Stance& stance) {
    // Heights below the waist, which is at 0; MIDDLE is how far out a boot's middle lies.
    constexpr double KNEE = 82, BOOT = 100, FOOT = 136, MIDDLE = 10;
    return bent(parts, [&](Point p, Side side) -> Point {
        const double down = std::max(0.0, p.y);
        // Between the legs the cloth hangs from both.
        const double far = side == Side::Both ? std::clamp(0.5 + p.x / 24, 0.0, 1.0) : side == Side::Right;
        const auto off = [&](const Leg& leg, double way) {
            // The hips' own shift is taken off again, half at the knee and whole at the foot. With
            // hips 4, knee 6 and foot 10 the near leg moves by -8 at the knee and -14 at the foot,
            // and by -11 midway between them.
            const double knee = way * leg.knee - stance.hips / 2, foot = way * leg.foot - stance.hips;
            return down < KNEE ? knee * down / KNEE
                               : knee + (foot - knee) * std::min(1.0, (down - KNEE) / (FOOT - KNEE));
        };
        if (side != Side::Both && down >= BOOT && (side == Side::Right ? stance.far : stance.near).isInwards)
            p.x = (side == Side::Right ? 2 : -2) * MIDDLE - p.x;
        const double back = stance.near.back * (1 - far) + stance.far.back * far;
        // A foot that stands back is drawn higher, by all of `back` at FOOT and half of it at 68.
        return {p.x + off(stance.near, -1) * (1 - far) + off(stance.far, 1) * far +
                    aside(p.x, 20 + down * 0.2, stance.turn * 0.8),
                p.y - back * down / FOOT};
    });
}
