#pragma once

#include "game/battle/fights.h"
#include "game/stage/base_view.h"

// The window of a victory: stars, the team's level and experience, the partners who fought, and what was won.
class ChallengeWin : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.copy.ChallengeWin";
    ChallengeWin(const FightReport& report, const ChallengeLines& lines);

protected:
    void onCleanup() override;

private:
    void setTeamExp(int cause);
    void setParners(const FightReport& report, const ChallengeLines& lines);
    void setAward(const Value& awards);
    void showStars(int count);
    void hideCoins();
    // Lets something appear in its turn, after the title.
    void showInTurn(Node& node, double seconds = 0.3);

    // What each partner has gained.
    double partnerExp = 0;
    double turn = 0;
};
