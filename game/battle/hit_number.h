#pragma once

#include "engine/scene/node.h"
#include "game/battle/report.h"

// The number that rises over somebody who is hit: damage, healing, a critical blow or a dodge, and below it
// what the elements add. Nothing for a kind of hit that has no number.
std::shared_ptr<Node> popNum(const Hit& hit, bool heals);
// The plain number of a healing.
std::shared_ptr<Node> healingNum(double amount);
// Lets a number of that size rise from a place, fade and go. All of it stays within the field.
void doDamageEffect(Node& number, Vec2 from, const Rect& field, bool isCrit, float size = 1);
