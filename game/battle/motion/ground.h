#pragma once

#include "engine/scene/mask_node.h"
#include "engine/scene/sprite.h"
#include "game/battle/report.h"

#include <array>

// A map without an end: beside each copy stands its mirror image, so that it can run past for ever.
class MapStrip : public Node {
public:
    explicit MapStrip(const std::string& picture);

    // How far it has moved from its place.
    float getOffset() const { return offset; }
    void setOffset(float x);
    // A movement of the whole map to that offset.
    Action moveMap(double seconds, float to) const;

    enum class Blur { None, Sideways, Upwards };
    void setBlur(Blur blur, float strength = 0);

private:
    float width = 1, offset = 0;
    std::array<Sprite*, 3> tiles;
};

// The ground on which a battle is shown. It is a split screen: each side stands in an area of its own, cut
// out by a mask, over a map that moves with what happens there, and the members of a group have an area each.
// All places are the field's: from the lower left corner of the screen.
class Ground : public Node {
public:
    Ground(Size size, const std::string& map);

    // --- Places

    // Where somebody of that side fights, and the corner from which he comes.
    Vec2 getSpot(Camp camp) const;
    Vec2 getCorner(Camp camp) const;
    // Where the members of a group have their heads, counted from 0.
    Vec2 getGroupSpot(Camp camp, int count, int index) const;

    // --- Areas

    // Everybody on stage by himself; or a group of 2 to 5 on that side, which shares it. The seam leans
    // towards it, and the ground of that side may rebound.
    void splitInTwo();
    void splitForGroup(Camp group, int count, bool rebounds);
    // One map for the whole screen, and who stands in getFront() before it.
    void join();
    bool isJoined() const { return whole->isVisible(); }

    // Where the figures of a side stand.
    Node& getArea(Camp camp) { return *sides[camp].area; }
    // A new area for one member of a group; it goes when the screen is split anew.
    Node& addGroupArea(Camp camp, int count, int index);
    Node& getFront() { return *front; }
    // Behind all figures and areas, before the plain map.
    Node& getBackground() { return *background; }

    // --- Maps

    // The map of a side rebounds as its fighters come.
    void bounce(Camp camp);
    // It slides outwards under somebody who dashes, and comes back.
    void slideOut(Camp camp);
    void slideBack(Camp camp);
    // The map behind the target runs past, so that he seems to be driven away from that side.
    void rush(Camp attacker, Camp target, bool isBlurred);
    void stopRush();
    // By how many units a thirtieth of a second.
    float rushSpeed = 0;
    // A flash dims the maps of both sides for a moment.
    void dim();
    // Puts the maps where they belong.
    void reset();
    // Without them the background is seen behind the fighters.
    void setMapsVisible(bool on);

private:
    struct Side {
        MaskNode* area;
        Sprite* mask;
        MapStrip* map;
    };
    Side makeSide(Camp camp);
    void split(int count, bool isMirrored);
    void lean(bool isMirrored);

    const float middle;
    // The plain map below everything, which a group shares.
    MapStrip* common;
    Node* background;
    ByCamp<Side> sides;
    std::vector<Node*> groupAreas;
    Sprite* seam;
    MapStrip* whole;
    Node* front;
    bool hasMaps = true;
    ActionHandle rushing;
    MapStrip* rushed = nullptr;
};
