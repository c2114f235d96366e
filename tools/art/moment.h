#pragma once

#include <algorithm>
#include <functional>

#include "brush.h"

// One moment of a frame animation, from 0 (begin) to 1 (end). It is drawn around the middle; `r` is the way
// from there to the nearer edge; `power` grows from movement to movement.
struct Moment {
    Brush& b;
    double t, r;
    Colour light;
    uint32_t seed;
    int power;

    // Runs a drawing for each of some particles; its chance is the same in every frame.
    void scatter(int count, const std::function<void(Chance&)>& draw) const {
        for (int i = 0; i < count; ++i) {
            Chance chance((seed + static_cast<uint32_t>(i) * 7919u) * 2654435761u >> 7);
            draw(chance);
            b.clear();
        }
    }
    void glow(double x, double y, double radius, Colour colour) const {
        if (radius <= 0.5) return;
        b.circle(x, y, radius);
        b.fillRound(x, y, radius, colour, colour.alpha(0));
        b.clear();
    }
};

inline double fadeOut(double t) {
    return t < 0.3 ? 1 : std::max(0.0, 1 - (t - 0.3) / 0.7);
}

// blows.cpp: what strikes in a fight, each element in its way
void metalBlow(const Moment&);
void woodBlow(const Moment&);
void waterBlow(const Moment&);
void fireBlow(const Moment&);
void earthBlow(const Moment&);
void clawBlow(const Moment&);
// A ball of light that waits, and a storm of blows that ends with a great one.
void orb(const Moment&);
void storm(const Moment&);
// What stays on whoever was hit: ice that closes around him, torn cloth.
void iceBlock(const Moment&);
void shreds(const Moment&);
// What flies past behind a figure, sideways and out of the depth.
void speedLines(const Moment&);
void tunnel(const Moment&);
// The stroke of a broad brush.
void brushStroke(const Moment&);

// feelings.cpp: what people in a story feel and do. A feeling is a thing by its name.
void feeling(const Moment&, const std::string& thing);
void heartbeat(const Moment&);
void quarrel(const Moment&);
void kiss(const Moment&);
void slap(const Moment&);
void butterfly(const Moment&);
void hearts(const Moment&);
// Two words that clash, and words that invite to a tap.
void encounter(const Moment&, const std::string& words);
void invitation(const Moment&, const std::string& words);
