#pragma once

#include "engine/base/value.h"
#include "engine/scene/node.h"

#include <functional>

class StoryFight;

// Somebody is in the way of the next step: the screen darkens, he comes flying in, says what he wants, and
// the player may fight him, again and again until he wins.
class Encounter : public Node {
public:
    // Takes the foe's row, and what he says.
    Encounter(const Value& foe, const std::string& words, Size room, std::function<void()> onChallenge);

    void offerAgain();

private:
    StoryFight* prompt;
};
