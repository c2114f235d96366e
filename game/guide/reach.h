#pragma once

#include "engine/scene/node.h"

// What the tutorial itself lays over the screen. It keeps touches from the game, but never counts as being in
// the way.
class GuideCover : public Node {};

// Whether the player can touch something: a finger that comes down in its middle would reach it, or it is out
// of sight, or something else lies over it.
enum class Reach { Free, Hidden, Covered };
Reach reachOf(const Node& target);
// The same for a finger that comes down at that point of it.
Reach reachOf(const Node& target, Vec2 point);

// What answers a finger in its middle: that itself, or something within.
Node& answeringPartOf(Node& target);

// Whether the finger that is on the screen, or just leaves it, is at that node and nowhere else.
bool isTouched(const Node& target);
