#include "game/battle/motion/battlefield.h"

#include "game/battle/fight_view.h"
#include "game/battle/tuning.h"

Script Battlefield::play(const FightAction& action) {
    for (const Hit& hit : action.skillReports) {
        view.calculateSingleHP(hit, nullptr);
        co_await timeDelayAfterNormalAttack;
    }
    view.updateFighterMP();
    co_await timeDelayAfterNormalAttackToNextUnit;
}

void Battlefield::stop() {
    stopActions();
}
