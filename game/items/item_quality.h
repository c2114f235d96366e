#pragma once

#include "engine/base/geometry.h"
#include "engine/base/value.h"

#include <string>

// How things of quality 1 to 5 look everywhere: white, green, blue, purple, orange.
namespace ItemQuality {
Color colorOf(const Value& quality);
// The rim of an item cell.
std::string frameOf(const Value& quality);
} // namespace ItemQuality
