#pragma once

#include <string>
#include <vector>

#include "brush.h"

// What grows on a beast: fur, scales and feathers, stroke by stroke.

// A place along a limb, and how thick the limb is there.
struct Joint {
    double x, y, radius;
};
// The outline of a limb that bends softly through its joints.
std::string limb(const std::vector<Joint>& joints);

// Hair, scales and feathers lie away from this place.
struct Flow {
    double x, y;
};
// A field of fur, shaggy at its rim. `length` is that of a hair.
void fur(Brush&, const std::string& path, Colour, Flow, double length = 9);
// A field of scales that overlap like tiles.
void scales(Brush&, const std::string& path, Colour, Flow, double size = 8);
// A field of short feathers.
void plumage(Brush&, const std::string& path, Colour, Flow, double size = 11);
// Long feathers that spread from a joint like a fan, from one angle to the other (degrees, 0 is to the right,
// clockwise).
void pinions(Brush&, double x, double y, double from, double to, double length, int count, Colour root,
             Colour tip);
// A smooth field with weight: lit from the upper left, in shade below.
void mass(Brush&, const std::string& path, Colour);

// An animal's eye under its lid, looking to the left.
void beastEye(Brush&, double x, double y, double size, double tilt, Colour iris, bool slit);
// Claws, teeth or spikes side by side along a line, each so long; they point away from `from`.
void points(Brush&, double x1, double y1, double x2, double y2, int count, double length, double turn,
            Colour);
