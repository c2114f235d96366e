#pragma once

#include <map>
#include <string>
#include <vector>

#include "brush.h"
#include "piece.h"

// One part of a beast, drawn on a page 240 wide and 275 high on whose lower edge the beast stands, looking to
// the left. It turns around (x, y).
struct BeastPart {
    // The bone of a figure that moves it: hips, body, head, hair (a tail or a train), near and far, which are
    // arms, forelegs or wings, and nearhand and farhand.
    std::string bone;
    double x, y;
    void (*draw)(Brush&);
};

// An animal or a machine that fights.
struct Beast {
    // From back to front.
    std::vector<BeastPart> parts;
    // How far its near foreleg, arm or wing turns when it lifts it, and when it strikes; in degrees,
    // clockwise.
    double lifts = 0, strikes = 0;
    // Where its face is on the page, for small pictures.
    Extent face = {};
};

// The beast of that name, or nothing.
const Beast* beastCalled(const std::string& name);
// The one that a line names with beast=, or nothing.
const Beast* beastOf(const Piece&);
// The part that a bone moves, or nothing.
const BeastPart* partOf(const Beast&, const std::string& bone);
// One part in its place, the beast's feet at (0, 0).
void drawBeastPart(Brush&, const BeastPart&);
void drawBeast(Brush&, const Beast&);

// furred.cpp, scaled.cpp
Beast wolf();
Beast ape();
Beast apeKing();
Beast ox();
Beast lion();
Beast python();
Beast dragon();
Beast crow();
Beast scorpion();
Beast automaton();
