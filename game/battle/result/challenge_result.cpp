/*
 * Builds the window of victory or of defeat as the report says, and opens it over a mask as a
 * popup that raises FIGHT_RESULT_CLOSE once it is gone.
 */
#include "game/battle/result/challenge_fail.h"
#include "game/battle/result/challenge_win.h"

void openResult(const std::shared_ptr<BaseView>& view, float maskOpacity) {
    view->events.bind(StackedNode::GONE, [] { raise(Event::FIGHT_RESULT_CLOSE); });
    view->manners.inBattle = true;
    openOverMask(view, {.opacity = maskOpacity, .popup = true});
}

void showChallengeResult(const FightReport& report, const ChallengeLines& lines) {
    std::shared_ptr<BaseView> view;
    if (report.isWon())
        view = std::make_shared<ChallengeWin>(report, lines);
    else
        view = std::make_shared<ChallengeFail>(report);
    openResult(view);
}
