#pragma once

#include "engine/scene/polygon.h"
#include "game/stage/layout_owner.h"

// The alchemy panel: from wherever the finger comes down a line follows it, and stays when it ends in the
// first bottle. It has no aim and no end yet, so the story opens the cure in its place; whoever opens this
// one takes it away as well.
class Refine : public Cell {
public:
    Refine();

private:
    Polygon *drawn, *kept;
};
