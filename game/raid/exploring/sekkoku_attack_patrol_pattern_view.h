#pragma once

#include "game/raid/stronghold.h"
#include "game/stage/base_view.h"

#include <functional>

class SekkokuAttackGarrisonCard;

// For how long somebody is to explore, what that costs, and what it may bring.
class SekkokuAttackPatrolPatternView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackPatrolPatternView";
    SekkokuAttackPatrolPatternView(const Stronghold& stronghold, std::function<void()> chooseAnother);
    // Begins anew with that partner, by the server's number.
    void show(int64_t heroKey);

private:
    void select(const Patrol& patrol);
    void showFinds();
    void start();

    const Stronghold& stronghold;
    Patrol selected;
    int64_t heroKey = 0;
    SekkokuAttackGarrisonCard* card;
};
