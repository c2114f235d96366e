#pragma once

#include "game/arts/art_cell.h"
#include "game/arts/model_xinfa.h"

// One of the player's arts. A tap unfolds the ways to let it grow in place of what it does.
class XinfaItem : public ArtCell {
public:
    static constexpr const char* moduleName = "game.views.xinfa.renderer.XinfaItem";
    explicit XinfaItem(const Art& art);

private:
    void refresh();

    const int64_t wakeKey;
    bool isUnfolded = false;
};

// The pieces of an art: they become one when there are enough, and otherwise lead to where more can be had.
class XinfaPieceItem : public ArtCell {
public:
    static constexpr const char* moduleName = "game.views.xinfa.renderer.XinfaPieceItem";
    // `window` closes when the player goes elsewhere.
    XinfaPieceItem(const ModelXinfa::Piece& piece, BaseView& window);
};
