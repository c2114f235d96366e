#pragma once

#include "engine/scene/node.h"
#include "game/battle/report.h"

#include <vector>

// The number that rises over somebody who is hit: damage, healing, a critical blow or a dodge, and below it
// what the elements add. Nothing for a kind of hit that has no number.
std::shared_ptr<Node> popNum(const Hit& hit, bool heals);
// The plain number of a healing.
std::shared_ptr<Node> healingNum(double amount);
// Lets a number rise from a place, fade and go. All of it stays within the field. Those of a group that is
// hit at once are smaller, and none covers another: each adds what it covers to `group`.
void doDamageEffect(Node& number, Vec2 from, const Rect& field, bool isCrit,
                    std::vector<Rect>* group = nullptr);
