#pragma once

#include "engine/base/geometry.h"
#include "engine/base/value.h"

#include <string>

class Widget;

// How things of quality 1 to 5 look everywhere: white, green, blue, purple, orange.
namespace ItemQuality {
Color getQualityColor(const Value& quality);
// Shows the name of the thing in that row, in its colour.
void showName(Widget& text, const Value& row);
// The colour of its name within a sentence, where money has no quality.
Color inSentence(const Value& quality);
// The rim of an item cell, and what stands behind a face in it.
std::string getQualityBorder(const Value& quality);
std::string backingOf(const Value& quality);
} // namespace ItemQuality

// The same for partners, who rise from quality 1 to 11 in steps of one colour.
namespace PartnerQuality {
Color getQualityColor(const Value& quality);
std::string getQualityBorder(const Value& quality);
std::string backingOf(const Value& quality);
// What follows the name: " +2", or nothing at the first step of a colour.
std::string getQualityNameEx(const Value& quality);
} // namespace PartnerQuality
