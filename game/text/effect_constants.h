#pragma once

#include <string_view>

// Names of animations and pictures that battles and partner cards share.
namespace effect {
// How somebody reels under a hit: the prefix and how many hits it was, from 1 on.
inline constexpr std::string_view action_hit_name_prefix = "lianji_", action_hit_name_first = "lianji_1";

// The word above a fighter: burning, petrified, frozen, armour broken, pursuing.
inline constexpr std::string_view EFFECT_ZHUOSHAO = "#fight/zhandou-jinengtu-zhuoshao.png",
                                  EFFECT_SHIHUA = "#fight/zhandou-jinengtu-shihua.png",
                                  EFFECT_BINGDONG = "#fight/zhandou-jinengtu-bingdong.png",
                                  EFFECT_BAOYI = "#fight/zhandou-jinengtu-baoyi.png",
                                  EFFECT_ZHUIJI = "#fight/zhandou-jinengtu-zhuiji.png";

// The icon of a partner's type: 1 defends, 2 attacks, 3 supports.
inline constexpr std::string_view CHARACTERS_TYPE[] = {
    "", "res/icon/icon_fangyu.png", "res/icon/icon_zhandou.png", "res/icon/icon_fuzhu.png"};
} // namespace effect
