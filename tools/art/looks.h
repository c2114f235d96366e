#pragma once

#include <string>
#include <vector>

// Where a part of somebody's looks is drawn.
enum class Place {
    // Everybody has one of each.
    Hair, // over the forehead
    Back, // the hair behind
    Top,  // a knot or a bun
    Hat,  // instead of that
    Brow, // above the right eye, around its own middle
    Nose,
    Skirt, // from the waist down
    Belt,
    Chest,   // from the waist up
    Forearm, // from the elbow down
    Thing,   // in a hand at (0, 0)
    Sheath,  // a weapon that is put away, likewise
    Neck,    // what lies around it
    // And as much of these as his words name.
    Skin,  // marks and beards
    Over,  // before the eyes
    Lock,  // hair that falls over the shoulders
    Pin,   // in the hair
    Train, // behind the body
    OnSkirt,
    OnChest,
    OnArm, // on the upper arm
};

// What a word of a person draws at a place; pen.h tells the notation.
struct Look {
    std::string word;
    Place place;
    std::string parts;
};

const std::vector<Look>& looks();
// Those of them that stand in clothes.cpp.
std::vector<Look> clothes();
