#include "game/account/recovery.h"

#include <algorithm>
#include <cmath>

void Recovery::begin(double now, double untilNext, double amount, const Pace& pace) {
    next = amount >= pace.max ? 0 : now + std::max(0.0, std::floor(untilNext));
}

// A step that has begun goes on, whatever was spent or won meanwhile.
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
}

double Recovery::untilFull(double now, double amount, const Pace& pace) const {
    if (next == 0 || amount >= pace.max) return 0;
    const double stepsBehind = std::max(0.0, std::ceil((pace.max - amount - pace.points) / pace.points));
    return std::max(0.0, next - now + stepsBehind * pace.seconds);
}
