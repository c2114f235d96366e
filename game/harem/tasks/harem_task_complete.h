#pragma once

#include "game/harem/girl.h"
#include "game/stage/base_view.h"

// Says over everything else that a companion's request is fulfilled, and goes by itself.
class HaremTaskComplete : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremTaskComplete";
    static void show(const Girl& girl);

    explicit HaremTaskComplete(const Girl& girl);
};
