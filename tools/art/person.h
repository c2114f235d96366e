#pragma once

#include <string>

#include "brush.h"
#include "piece.h"

// How somebody looks: read from a line's words, the rest drawn by lot from the name.
struct Person {
    enum class Hair { Long, Parted, Fringe, Swept, Tail, Crown, Elder, Bald };

    explicit Person(const Piece&);

    bool woman;
    bool beard;
    bool masked;
    // One of porcelain, before the whole face.
    enum class Mask { None, Smiling, Weeping, Blank } mask;
    Hair hair;
    int bun;            // 0 none, 1 topknot with crown, 2 high bun, 3 two buns, 4 loop
    int jewel;          // what the hair is pinned with
    int garment;        // 0 plain, 1 a long ribbon or a cape, 2 embroidered
    double slant, wide; // the eyes' tilt in degrees, the face's width
    Colour robe, trim, under, locks, skin, eyes;
    std::string prop;
};

// The faces of a figure's skins.
enum class Mood { Calm, Smile, Shy, Happy, Angry, Sad };

// Parts of a body, each around its own joint; lengths in units of which a grown figure has 330.
void drawHairBack(Brush&, const Person&);
void drawHead(Brush&, const Person&);
void drawFace(Brush&, const Person&, Mood, bool shut);
void drawHairFront(Brush&, const Person&);
void drawChest(Brush&, const Person&);
void drawSkirt(Brush&, const Person&);
void drawSleeve(Brush&, const Person&, bool near);
void drawProp(Brush&, const Person&);
// What flows behind the body: a ribbon or a cape.
void drawTrain(Brush&, const Person&);

// How a thing is carried: turns of the near arm and of the thing in its hand, and whether it lies behind the
// body.
struct Hold {
    double arm, thing;
    bool behind;
};
Hold holdOf(const Person&);

// Where the joints lie: above the feet, and a sleeve's distance from the middle.
inline constexpr double WAIST = 142, NECK = 56, SHOULDER = 50, SHOULDER_SIDE = 25, HAND_X = -14, HAND_Y = 81;
// Heads are drawn larger than they are worn: a grown body is six or seven heads high.
inline constexpr double HEAD_WIDTH = 0.8, HEAD_HEIGHT = 0.85;
