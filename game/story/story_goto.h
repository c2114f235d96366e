#pragma once

#include "game/stage/layout_owner.h"
#include "game/story/story_line.h"

// Lets the player choose how the story goes on. When it goes on by itself, the first way is taken after a
// while.
class StoryGoto : public Cell {
public:
    StoryGoto(const StoryLine& line, Size room, std::function<void(int group)> chosen);

private:
    void take(const std::vector<std::string>& choice);
    void countDown(const std::vector<std::string>& first, int seconds);

    const std::function<void(int)> chosen;
    Node* firstButton = nullptr;
};
