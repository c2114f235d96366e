#pragma once

#include "brush.h"
#include "piece.h"

// The colours of an hour of the day or a season.
struct Light {
    Colour top, middle, horizon, mist, far, near, orb;
    bool night;
};

// The light that a line names: dusk night dawn day autumn snow ink.
const Light& lightOf(const Piece&);

// Fills the whole picture with sky, sun or moon, and mountains; with "lake" water mirrors them, and court,
// meadow, sand, snowfield or earth is level ground. shore= is where that begins. The brush draws at the
// picture's own size.
void paintLandscape(Brush&, const Piece&);
