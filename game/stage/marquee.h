#pragma once

#include "engine/scene/node.h"

#include <deque>
#include <string>

class Sprite;

// The strip near the top of the screen over which notices wander, one at a time. It goes when none is left.
class Marquee : public Node {
public:
    static constexpr const char* NAME = "marquee";
    Marquee();

    // Shows a notice, or keeps it until those before it have gone.
    void show(const std::string& msg, Color color);

private:
    struct Notice {
        std::string msg;
        Color color;
    };
    void showNext();

    std::deque<Notice> waiting;
    Sprite* backing = nullptr;
    bool busy = false;
};
