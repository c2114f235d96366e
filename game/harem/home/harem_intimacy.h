#pragma once

#include "game/stage/base_view.h"

// The levels of intimacy, and what each of them means with a companion. Takes her "beautyKey".
class HaremIntimacy : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremIntimacy";
    explicit HaremIntimacy(Value config);
};
