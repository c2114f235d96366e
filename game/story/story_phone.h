#pragma once

#include "game/stage/layout_owner.h"
#include "game/story/story_line.h"

class RichTextEX;
class ShowGirl;

// A call from far away: the shell rings, and whoever calls appears in rings of light and speaks.
class StoryPhone : public Cell {
public:
    StoryPhone(const StoryLine& line, Size room, std::function<void()> answered);

    const int caller;
    // What the caller says, until the player answers.
    void showContent(const std::string& content);
    void hideContent();
    // The caller's face, action and mood.
    void playSpeaker(const StoryLine& line);
    void exit(std::function<void()> ended);

private:
    // The caller's first words, which also stand where a line has none.
    const std::string greeting;
    RichTextEX* text;
    ShowGirl* girl;
};
