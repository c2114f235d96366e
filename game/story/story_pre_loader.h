#pragma once

#include "game/stage/texture_loader.h"
#include "game/story/story_line.h"

#include <functional>
#include <vector>

// Brings the pictures of a story into memory before they are needed: of everybody who comes in and of the
// places, the largest first. FIGHT_PROCESS tells how far it is.
namespace StoryPreLoader {
std::vector<PreloadEntry> gather(const std::vector<StoryLine>& lines);
// Calls back when everything is there. Another's load is not disturbed: then it calls back at once.
void loadArmatures(const std::vector<StoryLine>& lines, std::function<void()> loaded = {});
} // namespace StoryPreLoader
