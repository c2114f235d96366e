#pragma once

#include <functional>
#include <map>
#include <string>

#include "brush.h"

// How people and their clothes are drawn: fields with a fine dark edge, and lines.

// A line along a path.
void stroke(Brush&, const std::string& path, Colour, double width);
// A filled field, lighter above than below by the shares given.
void part(Brush&, const std::string& path, Colour, double light = 0.12, double dark = 0.22);
// Runs a drawing, and again mirrored at an upright line.
void mirrored(Brush&, const std::function<void()>& draw, double axis = 0);

// A place and a circle in the notation of paths.
std::string spot(double x, double y);
std::string disc(double x, double y, double radius);

using Palette = std::map<std::string, Colour>;

// Draws "colour: path | colour: path" from back to front. The colours are those of the palette and of
// pen.cpp.
//   robe-3:     darker by three tenths; +3 is lighter
//   robe/1.2:   a line of that width, no field
//   robe!:      flat and without an edge
//   >robe:      only inside the last field that stands without this sign
//   robe*:      and once more mirrored, at the upright line through `axis`
void sketch(Brush&, const std::string& notation, const Palette&, double axis = 0);
