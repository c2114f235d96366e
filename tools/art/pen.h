#pragma once

#include <functional>

#include "brush.h"

// How people and their clothes are drawn: soft fields with a fine dark edge, and lines.

// A line along a path.
void stroke(Brush&, const char* path, Colour, double width);
// A filled field, lighter above than below by the shares given.
void part(Brush&, const char* path, Colour, double light = 0.12, double dark = 0.22);
// Runs a drawing, and again mirrored at its upright axis.
void mirrored(Brush&, const std::function<void()>& draw);
