#include "game/account/recovery.h"

#include <algorithm>
#include <cmath>

// What the steps after the next one take.
static double restOf(double amount, const Recovery::Pace& pace) {
    return std::max(0.0, std::ceil((pace.max - amount - pace.points) / pace.points) * pace.seconds);
}

void Recovery::begin(double now, double untilNext, double amount, const Pace& pace) {
    const bool isFull = amount >= pace.max;
    next = isFull ? 0 : now + std::max(0.0, std::floor(untilNext));
    rest = isFull ? 0 : restOf(amount, pace);
}

void Recovery::change(double now, double before, double after, const Pace& pace, bool isStep) {
    const double missing = pace.max - after;
    if (isStep) {
        // The last step may bring less than the others, and comes sooner then.
        const double step =
            missing > pace.points ? pace.seconds : std::ceil(missing * pace.seconds / pace.points);
        next = missing > 0 ? now + step : 0;
    } else if (before >= pace.max && after < pace.max) {
        next = now + pace.seconds;
    } else if (after > before && after > pace.max) {
        next = 0;
    }
    // A step that has begun goes on, whatever was spent or won meanwhile.
    rest = restOf(after, pace);
}
