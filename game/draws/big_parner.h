#pragma once

#include "game/partners/partner_tables.h"
#include "game/stage/base_view.h"

// A partner steps out of the light, large, and is introduced. It stands by the middle of its lower edge.
class BigParner : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.popCards.render.BigParner";
    explicit BigParner(const BasePartner& partner);

protected:
    void onEnter() override {}
};
