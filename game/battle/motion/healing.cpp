#include "game/battle/fight_view.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"

// The healer casts where he stands, and the team is healed in its formation.
Script heal(Battlefield& field, const FightAction& action) {
    constexpr double SHOWN = 1.7;
    co_await enter(field, action);
    castFlash(field, field.attacker->getPosition());
    field.attacker->playAttack();
    field.view.updateFighterMP();
    co_await timeDelayAfterSpecialEffect5Start;
    for (const Hit& hit : action.skillReports) {
        field.view.showHealing(*hit.target, hit.total());
        field.view.calculateSingleHP(hit, nullptr);
    }
    field.playSound(action.skill.hitEffSound);
    co_await SHOWN;
}
