#pragma once

#include "game/battle/report.h"
#include "game/stage/base_view.h"

// The window of a defeat: what came of it all the same, and four ways to grow stronger.
class ChallengeFail : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.copy.ChallengeFail";
    explicit ChallengeFail(const FightReport& report);

private:
    void goTo(int module);
};
