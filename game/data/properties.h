#pragma once

#include "engine/base/value.h"

#include <string>
#include <vector>

// One thing that a partner gains: "防御" and "+16", or "免伤" and "+0.4%".
struct Property {
    int id = 0;
    std::string name;
    double value = 0;
    bool isPercentage = false;
    // How a partner's record calls it: Partner::get("defense"). Empty for what only counts in a fight.
    std::string varName{};

    std::string getText() const;
    Property operator*(double times) const { return {id, name, value * times, isPercentage, varName}; }
};

// An attribute list of the tables, "3:16#26:0.4", in its order. Properties that nobody knows are left out.
std::vector<Property> readProperties(const Value& list);
// Both together. What both have adds up.
std::vector<Property> addProperties(std::vector<Property> some, const std::vector<Property>& more);
