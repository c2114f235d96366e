/*
 * Supplies the defence's part of IncomePanel: the base calls showCapture() whenever a refresh
 * finds the capture, and claimed() after the server has agreed to a claim.
 */
#pragma once

#include "game/raid/income/income_panel.h"

// Who defends a stronghold, and what the enemy has left there.
class SekkokuAttackDefenseRewardCell : public IncomePanel {
public:
    static constexpr const char* moduleName =
        "game.views.sekkokuAttack.render.SekkokuAttackDefenseRewardCell";
    SekkokuAttackDefenseRewardCell(const Stronghold& stronghold, bool isFriends, std::function<void()> leave);

private:
    void showCapture(const Capture& capture) override;
    void showDefenders(const Capture& capture);
    void showTimes(const Capture& capture);
    void askForEnemy() const;
    void claimed() override;
};
