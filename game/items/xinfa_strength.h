#pragma once

#include "engine/base/value.h"

#include <cmath>

// How much an art does at a level, from the row of its effect and that of its stage. One that doesn't grow
// with its level stays as it began.
inline double xinfaStrength(const Value& effect, const Value& stage, int level) {
    const double first = effect["initValue"].number();
    if (effect["levelUp"].isNothing()) return first;
    // In just this order, as the server works it out: 110 % of 50 comes to 56.
    return std::ceil((first + (level - 1) * effect["levelUp"].number() / 10) *
                     (1 + stage["percentage"].number() / 100));
}
