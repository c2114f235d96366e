#pragma once

#include "game/stage/base_view.h"

// What the first victory at a place has brought: popup<HaremExporleFirstAward>(Record{{"awards", text}}). The
// awards themselves have come already.
class HaremExporleFirstAward : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremExporleFirstAward";
    explicit HaremExporleFirstAward(Value config);
};
