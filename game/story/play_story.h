#pragma once

#include <functional>

// The story that a new player sees first.
constexpr int OPENING_STORY = 102;

// Tells a story that belongs to no chapter of the book, over whatever is on the screen; `ended` follows when
// it has closed:
//
//     playStory(OPENING_STORY, lifetime().guard([this] { enterGame(role); }));
void playStory(int group, std::function<void()> ended);
