#pragma once

#include "game/stage/layout_owner.h"

// One of the two doors behind which the draws wait. Light shines through its gap.
class Door {
public:
    // A panel of the layout with the widgets "light", "left", "right" and "seal", and the effect that is its
    // light.
    Door(Widget& panel, const char* light);

    // Opens in the middle of the screen, lets the player through, and is gone.
    void open(Vec2 middle);
    void fade();
    // Stands closed in its place again.
    void close();

private:
    Widget& panel;
    Node &left, &right, &seal;
    const Vec2 place;
};
