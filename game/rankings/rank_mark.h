#pragma once

#include "game/stage/layout_owner.h"

#include <array>
#include <string>

// "15", or "未上榜" for somebody without a rank.
inline std::string rankText(int rank) {
    return rank > 0 ? std::to_string(rank) : "未上榜";
}

using Cups = std::array<const char*, 3>;
inline constexpr Cups CUPS = {"res/icon/jingjichang-icon-diyi.png", "res/icon/jingjichang-icon-dier.png",
                              "res/icon/jingjichang-icon-disan.png"};

// Shows a rank in a list: a cup for the first three, a plate with its number for the others. The style
// "rank_mark" has what that takes.
inline void showRankMark(const LayoutOwner& row, int rank, const Cups& cups = CUPS) {
    const bool hasCup = rank >= 1 && rank <= static_cast<int>(cups.size());
    if (hasCup) row.setPicture("cup", cups[static_cast<size_t>(rank - 1)]);
    row.setVisible("cup", hasCup);
    row.setVisible("rankPlate", !hasCup);
    row.setText("labRank", rank);
}
