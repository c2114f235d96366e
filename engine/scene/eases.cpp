#include "engine/scene/actions.h"

#include <cmath>
#include <numbers>

namespace ease {

// How far the back eases swing beyond their ends.
static constexpr float OVERSHOOT = 1.70158f;
static constexpr float PI = std::numbers::pi_v<float>;

// The same curve run from the other end.
static Ease mirrored(Ease ease) {
    return [ease = std::move(ease)](float t) { return 1 - ease(1 - t); };
}
// The first half speeds up like `in`, the second slows down the same way.
static Ease both(Ease in) {
    return [in = std::move(in)](float t) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; };
}

Ease in(float rate) {
    return [=](float t) { return std::pow(t, rate); };
}
Ease out(float rate) {
    return in(1 / rate);
}
Ease inOut(float rate) {
    return both(in(rate));
}

Ease sineIn() {
    return [](float t) { return t == 1 ? 1 : 1 - std::cos(t * PI / 2); };
}
Ease sineOut() {
    return mirrored(sineIn());
}
Ease sineInOut() {
    return both(sineIn());
}

Ease backIn() {
    return [](float t) { return t * t * ((OVERSHOOT + 1) * t - OVERSHOOT); };
}
Ease backOut() {
    return mirrored(backIn());
}
Ease backInOut() {
    return both(backIn());
}

Ease exponentialIn() {
    return [](float t) { return t == 0 ? 0 : std::pow(2.f, 10 * (t - 1)); };
}
Ease exponentialOut() {
    return mirrored(exponentialIn());
}
Ease exponentialInOut() {
    return both(exponentialIn());
}

Ease elasticIn(float period) {
    return [=](float t) {
        if (t == 0 || t == 1) return t;
        return -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * PI / period);
    };
}
Ease elasticOut(float period) {
    return mirrored(elasticIn(period));
}
Ease elasticInOut(float period) {
    return both(elasticIn(period));
}

// Four ever lower hops, each a parabola about its middle.
static float bounce(float t) {
    struct Hop {
        float end, middle, height;
    };
    for (Hop hop :
         {Hop{1, 0, 0}, Hop{2, 1.5f, 0.75f}, Hop{2.5f, 2.25f, 0.9375f}, Hop{3, 2.625f, 0.984375f}}) {
        float away = t - hop.middle / 2.75f;
        if (t < hop.end / 2.75f) return 7.5625f * away * away + hop.height;
    }
    return 1;
}
Ease bounceOut() {
    return bounce;
}
Ease bounceIn() {
    return mirrored(bounce);
}
Ease bounceInOut() {
    return both(bounceIn());
}

} // namespace ease
