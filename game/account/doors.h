#pragma once

#include <string>

class Value;

// Whether the player can go there: the module is open for him, and there is a room behind it. Whoever offers
// the way to a module asks this first.
bool canEnter(const Value& module);

// What the player reads of a closed module: the room's own words with the team level that opens it, such as
// "{0}级以后开放", or that it isn't there yet.
std::string whenOpen(const Value& module, const char* words);

// The dungeons' map, as the stack of views and the guide's data name it.
constexpr const char* DUNGEON_MAP = "game.views.copy.CopyView";
