#pragma once

#include "engine/widgets/text.h"
#include "game/story/story_line.h"

#include <functional>

// What is told between two scenes, in white on a black screen.
class SceneDialog : public Node {
public:
    SceneDialog(const StoryLine& line, Size room, std::function<void()> closed);

    // The player has read it: fades and calls back.
    void finish();

private:
    // For whoever has read it and doesn't know yet how it goes on.
    void showWayOn();

    Node* black;
    Text* label;
    std::function<void()> closed;
    bool opened = false;
};
