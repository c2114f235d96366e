#pragma once

#include "engine/widgets/text.h"
#include "game/story/story_line.h"

#include <functional>

// What is told between two scenes, in white on a black screen. A tap closes it.
class SceneDialog : public Node {
public:
    SceneDialog(const StoryLine& line, Size room, std::function<void()> closed);

private:
    // Fades and calls back.
    void finish();
    // For whoever has read it and doesn't know yet how it goes on.
    void showWayOn();

    Node* black;
    Text* label;
    std::function<void()> closed;
    bool opened = false;
};
