/*
 * Compares the reward won so far with that for a full set of right answers, and leaves the game
 * only on confirmation.
 */
#include "game/harem/game/harem_game_exit.h"

#include "game/harem/harem_rules.h"

HaremGameExit::HaremGameExit(const Quiz& quiz, std::function<void()> confirmed) : BaseView(moduleName) {
    loadLayout("haremExit");
    setText("dropoutLabelMoney", quiz.countRight() * HaremRules::answerReward());
    setText("comLabelMoney", HaremRules::QUESTIONS * HaremRules::answerReward());
    setHandle("btnCanel", [this] { close(); });
    setHandle("btnSure", [this, confirmed] {
        // Copied, because the handler that holds it may go with the view.
        const auto leave = confirmed;
        close();
        leave();
    });
}
