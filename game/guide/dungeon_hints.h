#pragma once

class Rooms;

// The small assistant gives advice around the dungeon's hard fights, and guides lead to what helps there.
void giveHintsInDungeon(Rooms& rooms);
