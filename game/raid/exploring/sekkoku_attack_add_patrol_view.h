#pragma once

#include "game/stage/base_view.h"

#include <functional>

struct Stronghold;

// A stronghold from which nobody explores: what might be found there, and the place of the one who goes.
class SekkokuAttackAddPatrolView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackAddPatrolView";
    SekkokuAttackAddPatrolView(const Stronghold& stronghold, std::function<void()> chooseExplorer);
};
