#pragma once

#include "brush.h"

// Things that stand in a landscape. Each stands on (x, y), its foot's middle; `size` is its height in pixels.

struct Tiles {
    Colour roof, wall, beam;
};
inline constexpr Tiles TEAL_TILES = {rgb(0x2b7d86), rgb(0xf0e0bd), rgb(0xa83a28)};
inline constexpr Tiles RED_TILES = {rgb(0xb4513a), rgb(0xf2e6c8), rgb(0x7a2d1f)};
inline constexpr Tiles GOLD_TILES = {rgb(0xd9a53f), rgb(0xf6ead0), rgb(0xb23a26)};
inline constexpr Tiles JADE_TILES = {rgb(0x4c9a78), rgb(0xf0e8cf), rgb(0x8c3a2a)};
inline constexpr Tiles ROSE_TILES = {rgb(0xb9688a), rgb(0xfbeee0), rgb(0xa8405a)};
inline constexpr Tiles INK_TILES = {rgb(0x4a5a68), rgb(0xd9d2c0), rgb(0x5a3a2c)};

inline constexpr Colour GRASS = rgb(0x6fae5c), MEADOW = rgb(0x9fcb6a), STONE = rgb(0xcdbf9f),
                        RIVER = rgb(0x4fb3cf);

// One curved roof: `y` is the height of its eaves.
void drawRoof(Brush&, double x, double y, double halfWidth, double height, const Tiles&);
// One storey with columns, doors and its roof; returns the height of its ridge.
double drawStorey(Brush&, double x, double y, double width, double height, double roof, const Tiles&,
                  bool door);
void drawHall(Brush&, double x, double y, double size, int storeys, const Tiles&);
void drawPagoda(Brush&, double x, double y, double size, int storeys, const Tiles&);
void drawPavilion(Brush&, double x, double y, double size, const Tiles&);
// With what its sign says; without a name it has none.
void drawGate(Brush&, double x, double y, double size, const Tiles&, const std::string& name = "");
void drawLantern(Brush&, double x, double y, double size);
void drawBanner(Brush&, double x, double y, double size, Colour cloth);

void drawPine(Brush&, double x, double y, double size, Chance&, Colour needles, bool snowy = false);
void drawBlossomTree(Brush&, double x, double y, double size, Chance&, Colour blossom, bool snowy = false);
// A branch that reaches in from a picture's edge, blossoms on it.
void drawBranch(Brush&, double x, double y, double size, Chance&, Colour blossom);
void drawBamboo(Brush&, double x, double y, double size, Chance&, Colour leaves);
void drawRock(Brush&, double x, double y, double size, Chance&, Colour stone);
void drawBoat(Brush&, double x, double y, double size, Colour ink);
void drawBirds(Brush&, double x, double y, double size, Chance&, Colour ink);
// A man with sword and wind in his robe, seen from behind, as a shape of one colour with a lit edge.
void drawWanderer(Brush&, double x, double y, double size, Colour ink, Colour light);
// A cloud with scrolled edges or, soft, of mist.
void drawCloud(Brush&, double x, double y, double width, double height, Chance&, Colour lit, Colour shade);
