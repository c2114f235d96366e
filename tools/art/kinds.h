#pragma once

#include <map>
#include <string>

#include "brush.h"
#include "piece.h"

// Draws one kind of picture; the brush is as large as the line says.
struct Painter {
    void (*paint)(Brush&, const Piece&);
    // Clean edges need twice the size; washed landscapes don't, and would take four times as long.
    double scale = 2;
};

// Every kind of picture that an art file may name.
const std::map<std::string, Painter>& painters();

// widgets.cpp: what windows are built of
void paintWindow(Brush&, const Piece&);
void paintPanel(Brush&, const Piece&);
void paintStrip(Brush&, const Piece&);
void paintButton(Brush&, const Piece&);
void paintTab(Brush&, const Piece&);
void paintInput(Brush&, const Piece&);
void paintTrack(Brush&, const Piece&);
void paintFilling(Brush&, const Piece&);
void paintSlot(Brush&, const Piece&);
void paintCheck(Brush&, const Piece&);
void paintPlain(Brush&, const Piece&);

// ornaments.cpp: small things around them
void paintClose(Brush&, const Piece&);
void paintKnob(Brush&, const Piece&);
void paintCorner(Brush&, const Piece&);
void paintOrnament(Brush&, const Piece&);
void paintGlow(Brush&, const Piece&);
void paintDivider(Brush&, const Piece&);
void paintDot(Brush&, const Piece&);
void paintBadge(Brush&, const Piece&);
void paintRing(Brush&, const Piece&);
void paintChosen(Brush&, const Piece&);
void paintClasp(Brush&, const Piece&);
void paintDisc(Brush&, const Piece&);
void paintDoor(Brush&, const Piece&);
void paintPlate(Brush&, const Piece&);
void paintMark(Brush&, const Piece&);
void paintBeam(Brush&, const Piece&);

// words.cpp: drawn texts and digits
void paintWord(Brush&, const Piece&);
void paintDigits(Brush&, const Piece&);
void paintStatement(Brush&, const Piece&);

// calligraphy.cpp: characters written with a brush
void paintCalligraphy(Brush&, const Piece&);

// icons.cpp: signs and things in a hundred units, scaled to the picture, with a dark edge of so many
inline constexpr double EDGE = 8;
void paintIcon(Brush&, const Piece&);
void paintCard(Brush&, const Piece&);
// Draws "material: path | material: path" within a square. What is of tint takes the colour given, "gold?"
// only one that somebody chose; "gold*" stands there mirrored, too, and "gold!" is flat and without an edge.
void drawParts(Brush&, const std::string& notation, double x, double y, double size, Colour tint,
               bool isChosen = false, double edge = EDGE);
// Draws a thing by its name within a square; says whether the name is known.
bool drawThing(Brush&, const std::string& name, double x, double y, double size, Colour tint,
               bool isChosen = false, double edge = EDGE);

// realm.cpp: how far a partner has come
void paintRealm(Brush&, const Piece&);

// scene.cpp: landscapes
void paintScene(Brush&, const Piece&);
// chapter.cpp: what the roads of the dungeons lead through
void paintChapter(Brush&, const Piece&);
// room.cpp: rooms
void paintRoom(Brush&, const Piece&);

// portrait.cpp: people
void paintPortrait(Brush&, const Piece&);

// town.cpp: the town's buildings
void paintBuilding(Brush&, const Piece&);
// island.cpp: the turning island and what lies and flies around it
void paintCrane(Brush&, const Piece&);
void paintBoat(Brush&, const Piece&);
void paintIsland(Brush&, const Piece&);
void paintPeaks(Brush&, const Piece&);
void paintCloud(Brush&, const Piece&);

// field.cpp: the areas of a fight
void paintArea(Brush&, const Piece&);
void paintSeam(Brush&, const Piece&);
void paintBubble(Brush&, const Piece&);

// mood.cpp: what lies over a whole screen
void paintVignette(Brush&, const Piece&);
void paintCrack(Brush&, const Piece&);
