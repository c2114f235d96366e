#pragma once

#include "engine/base/value.h"

#include <vector>

// One of the things that another is made of.
struct Material {
    int id = 0, needed = 0;
    // How many of those in the bag are left for this place, when the thing has several in the recipe.
    int held = 0;
    bool isEnough() const { return held >= needed; }

    // What a table row asks for, "1201:2#8301:5". Empty for what can't be made.
    static std::vector<Material> of(const Value& row);
};
