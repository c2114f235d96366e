#pragma once

#include "game/stage/layout_owner.h"

#include <iterator>
#include <string>

// "15", or "未上榜" for somebody without a rank.
inline std::string rankText(int rank) {
    return rank > 0 ? std::to_string(rank) : "未上榜";
}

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
