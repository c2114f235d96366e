#pragma once

class Value;

// Whether the player can go there: the module is open for him, and there is a room behind it. Whoever offers
// the way to a module asks this first.
bool canEnter(const Value& module);

// The dungeons' map, as the stack of views and the guide's data name it.
constexpr const char* DUNGEON_MAP = "game.views.copy.CopyView";
