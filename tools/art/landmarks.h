#pragma once

#include <map>
#include <string>
#include <vector>

#include "brush.h"
#include "piece.h"

// What a place is known by: broken swords, towers with wheels, camels.
struct Landmark {
    // Its foot's middle stands on (x, y); `size` is its height.
    void (*draw)(Brush&, double x, double y, double size, Chance&);
    // Where it stands in a landscape: x in shares of the width, y from the horizon (0) to the front (1), and
    // its height in shares of the picture's.
    struct Spot {
        double x, y, size;
    };
    std::vector<Spot> spots;
    // Its height beside a tree, where many of its kind stand in a wide country.
    double tall = 1.5;
    // No haze dims what is made of light.
    bool isLight = false;
};

// Those that the line names.
std::vector<const Landmark*> landmarksOf(const Piece&);
// Draws one behind so much haze.
void drawLandmark(Brush&, const Landmark&, double x, double y, double size, Chance&, Colour haze);
// Draws all that the line names where they stand, the farthest first, each as hazy as it is far.
void drawLandmarks(Brush&, const Piece&, double horizon, Colour haze);

// A wheel with teeth around its middle.
void drawCog(Brush&, double x, double y, double radius, int teeth, Colour metal);
