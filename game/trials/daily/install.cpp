/*
 * Registers the daily challenge with the game: its three services, its room, its guide, the result
 * of its fights and its part in entering the game and refreshing red points. The lambdas look the
 * model up only when they are called.
 */
#include "game/battle/fights.h"
#include "game/link/service_meta.h"
#include "game/session/def_modules.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"
#include "game/trials/daily/dailychallenger_result.h"
#include "game/trials/daily/dailychallenger_view.h"
#include "game/trials/daily/model_daily.h"

static void showResult(const FightReport& report) {
    openResult(std::make_shared<DailychallengerResult>(report), 230);
}

void installDailyChallenge(Rooms& rooms) {
    using ServiceMeta::add;
    // The service numbers must be the ones that ModelDaily sends.
    add("17.1", "查询日常挑战", {}, {"message", "lastCount", "buyCount"});
    add("17.2", "挑战日常首领", {"bossKey"}, {"message", "lastCount", "buyCount", "extraSomething"});
    add("17.3", "购买日常挑战次数", {"count"}, {"message"});
    rooms.add({.number = MODULE_DAILY,
               .open = [] { createWithMask<DailychallengerView>(); },
               .redPoint = "hao_15"});
    rooms.offer(OpeningGuide{MODULE_DAILY, 303});
    // ModelDaily puts the same cause into its request; that is what leads a finished fight to
    // showResult().
    rooms.offer(FightKind{.cause = FIGHT_REASON_RICHANGTIAOZHAN, .showResult = showResult});
    rooms.onEnterGame(DataTurn::Daily, [] { model<ModelDaily>().sendOpenBoss(); });
    rooms.onRefreshRedPoints(RedPointTurn::Daily, [] { model<ModelDaily>().updateRed(); });
}
