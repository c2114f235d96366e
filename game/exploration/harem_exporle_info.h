#pragma once

#include "game/exploration/area.h"
#include "game/stage/base_view.h"

// What the player may expect in an area.
class HaremExporleInfo : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremExporleInfo";
    explicit HaremExporleInfo(const Area& area);
    static void show(const Area& area);
};
