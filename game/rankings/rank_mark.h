#pragma once

#include "engine/widgets/list_view.h"
#include "game/stage/layout_owner.h"

#include <iterator>

// Shows a rank in a list: a cup for the first three, a plate with its number for the others. The style
// "rank_mark" has what that takes.
inline void showRankMark(const LayoutOwner& row, int rank) {
    static constexpr const char* CUPS[] = {"res/icon/jingjichang-icon-diyi.png",
                                           "res/icon/jingjichang-icon-dier.png",
                                           "res/icon/jingjichang-icon-disan.png"};
    const bool hasCup = rank >= 1 && rank <= static_cast<int>(std::size(CUPS));
    if (hasCup) row.setPicture("cup", CUPS[rank - 1]);
    row.setVisible("cup", hasCup);
    row.setVisible("rankPlate", !hasCup);
    row.setText("labRank", rank);
}

// Brings that row of a board into the middle: the player looks for himself first.
inline void goToRow(ListView& board, int row) {
    const Rect place = board.placeOf(row);
    board.showInMiddle({place.x + place.width / 2, place.y + place.height / 2});
}
