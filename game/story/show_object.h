#pragma once

#include "engine/scene/node.h"

#include <functional>
#include <string>

// A thing that the story shows in the middle of the darkened screen: for a moment, or until the player taps.
// Whoever shows it takes it away when it calls back.
class ShowObject : public Node {
public:
    ShowObject(const std::string& icon, bool untilTapped, Size room, std::function<void()> gone);

private:
    bool leaving = false;
};
