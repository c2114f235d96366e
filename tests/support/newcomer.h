#pragma once

#include "tests/support/player.h"

// Somebody who has never seen the game: he reads what is said, does what the hand shows, and nothing else.
class Newcomer : public Player {
public:
    static constexpr const char* END_OF_TUTORIAL = "7:5";

    // Does what comes next.
    void goOn();
    bool isPointing() const { return sees("guideLight"); }
    void followHand();
    // How far he is in the main line, whatever else is shown to him.
    static std::string progress();

    // What lies on top.
    static std::string top();
    static bool isIn(const char* part) { return top().find(part) != std::string::npos; }
    static Vec2 middleOf(const Node& node);

private:
    // For how long nothing has pointed anywhere.
    int idle = 0;
};
