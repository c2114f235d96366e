#pragma once

#include <set>
#include <string>

#include "looks.h"
#include "pen.h"
#include "piece.h"

// A face's outline: half the width at its cheeks, its jaw and its chin, and where the chin ends above the
// neck.
struct Jaw {
    double cheek, corner, chin, end;
};
// The tilt in degrees, and the share of an eye's full width and height.
struct Eyes {
    double tilt, width, height;
};
// How an arm is held, in degrees from hanging down; outwards is positive.
struct Arm {
    double upper, lower;
    bool operator==(const Arm&) const = default;
};
inline constexpr Arm HANGING = {13, 3};

// How somebody looks: read from a line's words, the rest drawn by lot from the name.
struct Person {
    explicit Person(const Piece&);
    bool wears(Place) const;

    bool woman;
    // The words of looks.cpp and clothes.cpp that are drawn.
    std::set<std::string> worn;
    Palette colours;
    Jaw jaw;
    Eyes eyes;
    double wide, broad; // the width of face and shoulders
    Arm near, far;
    double thing;     // how that in the near hand is turned
    bool isUpright;   // whether it is drawn standing on the hand, not hanging from it
    bool isBehind;    // whether it lies behind the body
    bool isFarBehind; // and the far arm

private:
    void dress(const Piece&);
};

// The faces of a figure's skins.
enum class Mood { Calm, Smile, Shy, Happy, Angry, Sad };

// Draws what somebody wears at a place.
void drawPlace(Brush&, const Person&, Place);
// Parts of a body, each around its own joint; lengths in units of which a grown figure has 330.
void drawHead(Brush&, const Person&);
void drawFace(Brush&, const Person&, Mood, bool shut);
void drawHairFront(Brush&, const Person&);
void drawChest(Brush&, const Person&);
void drawSkirt(Brush&, const Person&);
void drawArm(Brush&, const Person&);

// Where the joints lie: above the feet, the waist, the middle and along an arm.
inline constexpr double WAIST = 142, NECK = 56, SHOULDER = 45, SHOULDER_SIDE = 24, ELBOW = 38, HAND = 44;
// Heads are drawn larger than they are worn: a grown body is six or seven heads high.
inline constexpr double HEAD_WIDTH = 0.86, HEAD_HEIGHT = 0.9;
