#pragma once

#include <map>
#include <string>

#include "brush.h"
#include "piece.h"

// An animal or a machine that fights: parts in the notation of pen.h, in boxes of a hundred units.
struct Beast {
    uint32_t tint;
    // What shows behind the body, the body, and the head.
    std::string behind, body, head;
    // The boxes' sizes, and how high the head's middle stands, in a figure's units.
    double behindSize, bodySize, headSize, headHeight;
};

const std::map<std::string, Beast>& beasts();
// The beast that a line names with beast=, or nothing.
const Beast* beastOf(const Piece&);
// One of its parts in a box of that size, whose middle stands that high.
void drawBeastPart(Brush&, const Beast&, const std::string& parts, double size, double height);
// A whole beast, feet at (0, 0).
void drawBeast(Brush&, const Beast&);
