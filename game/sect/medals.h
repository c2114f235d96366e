#pragma once

#include "game/rankings/rank_mark.h"

// What the first three have in the sect's rankings.
inline constexpr Cups SECT_MEDALS = {"#guild/zongmen_paihangbang_1.png", "#guild/zongmen_paihangbang_2.png",
                                     "#guild/zongmen_paihangbang_3.png"};
