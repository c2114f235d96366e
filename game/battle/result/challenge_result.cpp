#include "game/battle/result/challenge_fail.h"
#include "game/battle/result/challenge_win.h"

static constexpr MaskOptions OVER_THE_FIELD{.opacity = 216, .popup = true};

void showChallengeResult(const FightReport& report, const ChallengeLines& lines) {
    if (report.isWon())
        openOverMask(std::make_shared<ChallengeWin>(report, lines), OVER_THE_FIELD);
    else
        openOverMask(std::make_shared<ChallengeFail>(report), OVER_THE_FIELD);
}
