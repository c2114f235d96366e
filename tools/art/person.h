#pragma once

#include <set>
#include <string>

#include <vector>

#include "looks.h"
#include "pen.h"
#include "piece.h"
#include "stance.h"

// A face's outline: half the width at its cheeks, its jaw and its chin, and where the chin ends above the
// neck.
struct Jaw {
    double cheek, corner, chin, end;
};
// The tilt in degrees, and the share of an eye's full width and height.
struct Eyes {
    double tilt, width, height;
};
inline constexpr Arm HANGING = {13, 3};
// Where an arm is drawn: an elbow behind the back, a hand before the chest or before the face.
enum class Layer { Behind, Front, Over };

// How somebody stands and what his arms do; `thing` is how that in the near hand is turned.
struct Pose {
    Stance stance;
    Arm near, far;
    double thing;
};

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
    // At home, and ready to fight.
    Pose home, ready;
    Layer nearLayer, farLayer;
    // What the hands do, in the words of hand.h.
    std::string nearHand, farHand, raisedHand;
    bool holds;     // whether there is a thing in the near hand
    bool isDrawn;   // whether that is a weapon out of its sheath
    bool isUpright; // whether it is drawn standing on the hand, not hanging from it
    bool isBehind;  // whether it lies behind the body
    // Where the hand takes it, and where it takes a sheath.
    double gripAside, grip, sheath;

private:
    void dress(const Piece&);
    // What his hands, arms and legs do; the far arm by lot if the line doesn't say it.
    void stand(const Piece&, const std::string& farArm);
};

// Whether a word of a line tells what the far arm does.
bool isPose(const std::string& word);

// The faces of a figure's skins.
enum class Mood { Calm, Smile, Shy, Happy, Angry, Sad };

// Draws what somebody wears at a place.
void drawPlace(Brush&, const Person&, Place);
void drawFace(Brush&, const Person&, Mood, bool shut);
// Parts of a body, each around its own joint; lengths in units of which a grown figure has 330.
void drawHead(Brush&, const Person&);
void drawHairFront(Brush&, const Person&);
// Whether a wide sleeve falls to the arm's other side.
inline bool isRaised(const Arm& arm) {
    return arm.upper + arm.lower > 60;
}
// A hand that holds nothing, at the near forearm.
void drawFreeHand(Brush&, const Person&, const std::string& pose);

// A joint, counted upwards from the one that it hangs on.
struct Bone {
    std::string name, parent;
    double x, y, turn = 0, wide = 1, high = 1;
};
std::vector<Bone> bonesOf(const Person&);
// What is drawn at a joint, from back to front. A face is left to drawFace().
struct BodyPart {
    std::string slot, bone;
    void (*draw)(Brush&, const Person&);
};
std::vector<BodyPart> partsOf(const Person&);

// Where the joints lie: above the feet, the waist, the middle and along an arm.
inline constexpr double WAIST = 142, NECK = 56, SHOULDER = 45, SHOULDER_SIDE = 24, ELBOW = 38, HAND = 44,
                        WRIST = 36;
// Heads are drawn larger than they are worn: a grown body is six or seven heads high.
inline constexpr double HEAD_WIDTH = 0.86, HEAD_HEIGHT = 0.9;
