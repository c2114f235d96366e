#pragma once

#include "engine/scene/sprite.h"
#include "game/session/def_modules.h"

struct BuildingPlace;

// One building of the town, with its name plate and the mark that says that something waits inside. Some are
// grey as long as they are closed.
class Building : public Sprite {
public:
    explicit Building(const BuildingPlace& place);

    const BuildingPlace& place;
    // Whether a tap opens what is inside.
    bool isOpen = false;
    // Opens or closes it for good; `celebrate` lets the player see it happen.
    void setOpen(bool open, bool celebrate = false);
    // Gives way under the finger, and springs back.
    void setPressed(bool pressed);

    // Lets the mark breathe while the town is alive.
    void breathe();
    void rest();

    // Whether a point of the screen lies on the building itself, not only in its picture's corners, or on its
    // name plate.
    bool isHit(Vec2 screenPoint) const;
    // A square in its middle, with round corners, that is hit everywhere.
    Rect getBody() const;
    // The plate, which lies over all roofs.
    const Node* plate = nullptr;

private:
    Sprite* mark = nullptr;
    ActionHandle pressing;
};

// Where a building stands: on the island's picture, or in the sky, over a map of the usual width.
struct BuildingPlace {
    int slot;
    Vec2 at;
    bool floats = false;
    const char* name = nullptr;
    // What has to be open before the player can enter; nothing for the trials, whose menu always is.
    int module = 0;
    // The name plate stands this part of the building's height below its middle.
    float plateShare = 2;
    // Where its mark hangs on the building's own picture, and how it leans.
    Vec2 mark{};
    float markTurn = 0;
    bool greyWhenClosed = false;
};

// The places that have a building, in the order in which they are drawn.
inline constexpr BuildingPlace BUILDING_PLACES[] = {
    {.slot = 1, .at = {269, 576}, .floats = true},
    {.slot = 17, .at = {1005, 577}, .floats = true},
    {.slot = 2, .at = {191.5f, 331}},
    {.slot = 4,
     .at = {293.5f, 569},
     .name = "商店",
     .module = MODULE_SHOP,
     .plateShare = 3,
     .mark = {130, 110},
     .markTurn = -35},
    {.slot = 5,
     .at = {497.5f, 678.5f},
     .name = "副本",
     .module = MODULE_COPY,
     .mark = {130, 110},
     .markTurn = -15},
    {.slot = 6, .at = {741, 796.5f}, .name = "寻宝", .module = MODULE_CARD, .mark = {80, 80}},
    {.slot = 15, .at = {1019.5f, 780}, .name = "试炼", .mark = {50, 140}},
    {.slot = 16, .at = {1258.5f, 701}, .greyWhenClosed = true},
    {.slot = 8,
     .at = {825.5f, 532},
     .name = "宗门",
     .module = MODULE_GUILD,
     .mark = {130, 110},
     .greyWhenClosed = true},
    {.slot = 9,
     .at = {1092, 548},
     .name = "竞技场",
     .module = MODULE_ARENA,
     .mark = {175, 90},
     .greyWhenClosed = true},
    {.slot = 11,
     .at = {1449.5f, 509},
     .name = "后宫",
     .module = MODULE_HAREM,
     .plateShare = 6,
     .mark = {30, 160},
     .greyWhenClosed = true},
    {.slot = 13, .at = {2418.5f, -312}},
};
