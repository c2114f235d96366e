#pragma once

#include "game/battle/report.h"
#include "game/stage/base_view.h"

// What a fight of the daily challenge has brought, won or lost. A tap ends the battle.
class DailychallengerResult : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.dailychallenger.DailychallengerResult";
    explicit DailychallengerResult(const FightReport& report);
};
