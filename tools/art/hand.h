#pragma once

#include <string>

#include "brush.h"

struct Person;

// Draws a free hand, its wrist at (0, 0) and its fingers down: rest, open, point, sign (two fingers), fist.
void drawHand(Brush&, const Person&, const std::string& pose);
// Draws a hand around a thing that goes through (0, 0) from above to below: hilt, fan, ladle, or plate for
// what stands on the fingers. The forearm comes in at that angle; the thumb points down or up.
void drawGrip(Brush&, const Person&, const std::string& pose, double forearm, bool isThumbUp);
