#pragma once

#include "engine/scene/node.h"
#include "game/battle/report.h"

#include <vector>

// The number that rises over somebody who is hit: damage, healing, a critical blow or a dodge, and below it
// what the elements add. Nothing for a kind of hit that has no number.
std::shared_ptr<Node> popNum(const Hit& hit, bool heals);
// The plain number of a healing.
std::shared_ptr<Node> healingNum(double amount);
// What a number covers as it begins, and how far from there it stands and fades.
struct MovingNumber {
    std::vector<Rect> parts;
    Vec2 standing, fading;
};
// Lets a number rise from a place, fade and go. All of it stays within the field. Those of a group that is
// hit at once are smaller, and begin higher or lower where they would cover one that `group` has already.
void doDamageEffect(Node& number, Vec2 from, const Rect& field, bool isCrit,
                    std::vector<MovingNumber>* group = nullptr);
