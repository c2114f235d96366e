#pragma once

#include "game/stage/layout_owner.h"
#include "game/story/story_line.h"

// A framed box for what the player's own character says, with his portrait if it is asked for. The story
// tells his lines in its bottom box, so only other screens open this one.
class SelfDialog : public Cell {
public:
    enum Kind { FRAME = 0, PORTRAIT = 3 };
    explicit SelfDialog(int wType = FRAME);
    // Writes the line.
    void initialize(const StoryLine& line);
};
