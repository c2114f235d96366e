#pragma once

#include "localserver/role.h"

// How far a role is in the dungeons, with every point and chapter.

// The "copyType" of a chest, and where the points of the other dungeons begin.
constexpr int BOX = 2, FIRST_ELITE = 5000, FIRST_HERO = 10001;
int tableOf(int point);

// What a role did here: "points" by their ids, the "claimed" chapters, and the last "elite" and "hero" point
// that it has won. The last normal one is its duplicateIndex.
Value deeds(Role& role);
// The last point that it has won in the dungeon of that one.
int lastOf(Role& role, int point);
void setLast(Role& role, int point);

// How a point stands: "maxStar" or "difficult", the "fights" and "resets" of the day, and "losses" before the
// first victory. Whoever has come past it without an entry has won it with every star.
Value standing(Role& role, int point);
// Its fights as the client is told: below 0 how often it was lost and never won.
int fightsTold(const Value& entry);
// The chapters of the dungeon that begins with that point, up to the last one that the role has won, or
// opened as a chest.
Value chapters(Role& role, int first);
