#include "game/battle/result/challenge_fail.h"
#include "game/battle/result/challenge_win.h"

void showChallengeResult(const FightReport& report, const ChallengeLines& lines) {
    std::shared_ptr<BaseView> view;
    if (report.isWon())
        view = std::make_shared<ChallengeWin>(report, lines);
    else
        view = std::make_shared<ChallengeFail>(report);
    // However it goes, the battle is over then.
    view->events.bind("node_cleanup", [] { raise(Event::FIGHT_RESULT_CLOSE); });
    openOverMask(view, {.opacity = 216, .popup = true});
}
