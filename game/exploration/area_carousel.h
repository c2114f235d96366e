#pragma once

#include "game/exploration/area.h"
#include "game/stage/layout_owner.h"

#include <vector>

// An area as a picture in a round frame, with how much of it is left for today.
class HaremExporleItem : public Cell {
public:
    explicit HaremExporleItem(const Area& area);

    const int id;
    void show(const Area& area);
    // The one in the middle stands on a ring.
    void setChosen(bool on);
    // The way to it has just opened.
    void showTheNew();

private:
    Sprite* picture;
};

// All areas in a row, which the finger moves. The one in the middle is the largest, and the chosen one.
class AreaCarousel : public Node {
public:
    explicit AreaCarousel(Size size);

    // Shows the areas as the model has them, that one in the middle.
    void show(int chosen);
    int getChosen() const { return chosen; }
    // Glides on to the next; behind the last comes the first.
    void turnToNext();
    HaremExporleItem* find(int id) const;

    std::function<void()> onChosen;
    std::function<void(int id)> onTap;

private:
    void follow(float to);
    void settle();
    void place();
    void tap(Vec2 point);

    std::vector<HaremExporleItem*> items;
    int chosen = 1;
    // Which area the middle of the screen is at, between two while the finger moves them.
    float at = 1;
    bool hasMoved = false;
    ActionHandle settling;
};
