#pragma once

#include "engine/scene/node.h"

#include <functional>
#include <string>

// A thing that the story shows in the middle of the darkened screen: for a moment, or until the player taps.
class ShowObject : public Node {
public:
    ShowObject(const std::string& icon, bool untilTapped, Size room, std::function<void()> gone);

private:
    void exit();

    const std::function<void()> gone;
    bool leaving = false;
};
