#pragma once

#include "game/raid/income/income_panel.h"

class SekkokuAttackGarrisonCard;

// Who explores from a stronghold, what he has found, and the chest that he brings back.
class SekkokuAttackPatrolRewardCell : public IncomePanel {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.render.SekkokuAttackPatrolRewardCell";
    SekkokuAttackPatrolRewardCell(const Stronghold& stronghold, bool isFriends, std::function<void()> leave);

private:
    void showCapture(const Capture& capture) override;

    SekkokuAttackGarrisonCard* card;
};
