#pragma once

#include "game/items/source.h"
#include "game/stage/layout_owner.h"

#include <optional>

class Text;

// One place where a thing can be had, with the way there: a row of every list that answers "where do I get
// this?". It follows the fights that the player has left.
//
//     {"kind": "list", "name": "listSources", "column": 6, "cell": "source"}
//
//     fillList<SourceCell>("listSources", Source::of(row),
//                          [this](SourceCell& cell, const Source& source) { cell.show(source, [this] {
//                          close(); }); });
class SourceCell : public Cell {
public:
    using Cell::Cell;
    // `leave` closes what lies over the town, when the player goes elsewhere. Where the layout has a
    // "labelRest", a point is called by its kind first, with the fights that are left beside it.
    void show(const Source& source, const std::function<void()>& leave);

private:
    void refresh();

    Source source;
    Text* rest = nullptr;
    // Where the layout puts the name.
    std::optional<float> nameHeight;
};
