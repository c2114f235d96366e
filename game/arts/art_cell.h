#pragma once

#include "game/arts/art.h"
#include "game/stage/base_view.h"

class PropItem;

// An art in a list: what it is, how far it has grown, and what it does. The buttons of all lists stand in its
// layout, out of sight until whoever derives from this shows his.
class ArtCell : public BaseView {
protected:
    explicit ArtCell(std::string moduleName);

    void show(const Art& art);
    // The same for a thing that becomes such an art: its pieces.
    void show(const BaseArt& art, const Value& thing, int level = 1, int stage = 1);

private:
    PropItem* cell;
};
