#pragma once

#include <string>

#include "pen.h"

// How an arm is held, in degrees from hanging down; outwards is positive.
struct Arm {
    double upper, lower;
    bool operator==(const Arm&) const = default;
};
// How far a knee and a foot stand outwards from where a straight leg has them, how far back the foot is, and
// whether it points inwards.
struct Leg {
    double knee, foot, back = 0;
    bool isInwards = false;
    bool operator==(const Leg&) const = default;
};
// How somebody stands, seen on the picture: where his hips go, how his body leans over them, whereto his
// chest turns, how his head is tilted; to the right is positive. The near leg is on the left.
struct Stance {
    double hips, lean, turn, nod;
    Leg near, far;
    bool operator==(const Stance&) const = default;
};

// The arm whose hand is that far out from the middle of the body and that high above the waist; its elbow
// points outwards, or down.
Arm reaching(double out, double up, double shoulder, bool isElbowDown);

// The same notation for clothes on somebody who stands so: from the waist up, and from the waist down.
std::string turned(const std::string& parts, const Stance&);
std::string striding(const std::string& parts, const Stance&);
