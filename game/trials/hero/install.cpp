/*
 * Connects the hero trials to the rest of the game. It declares the fields of their four services
 * and gives Rooms the window, the guide, the step after a fight and the hooks for entering the
 * game and for red points. Installing asks the server for nothing; the requests sit in the
 * callbacks.
 */
#include "game/account/level_news.h"
#include "game/battle/fights.h"
#include "game/items/first_clear_award.h"
#include "game/link/service_meta.h"
#include "game/session/def_modules.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"
#include "game/trials/hero/hero_trial_view.h"
#include "game/trials/hero/model_hero_trial.h"

// What the first victory at a difficulty has brought.
static bool showFirstAwards(const Value& end, const std::function<void()>& closed) {
    constexpr double AFTER_THE_FIGHT = 0.2;
    const Value awards = end["asker"]["firstSomething"];
    // The awards were put into the asker by ModelHeroTrial::fight. A return of false leaves closed
    // uncalled, since no window was made that could call it.
    if (!(end["fightCause"] == FIGHT_REASON_YINXIONGSHILIAN) || awards.text().empty()) return false;
    viewsManager().getSystemLayer().after(AFTER_THE_FIGHT, [awards, closed] {
        createWithMask<HaremExporleFirstAward>(Record{{"awards", awards}}, {.opacity = 216, .popup = true})
            ->events.bind(StackedNode::GONE, closed);
    });
    // From here on closed depends on the window, which calls it once it is gone.
    return true;
}

void installHeroTrials(Rooms& rooms) {
    using ServiceMeta::add;
    add("18.0", "查询英雄试炼", {}, {"message", listOf("details", {"baseKey", "level", "fights", "open"})});
    add("18.1", "查询试炼伙伴", {"baseKey"},
        {"message", listOf("allows", {"fatherId", "heroKey", "level", "combat", "position"})});
    add("18.2", "试炼布阵", {"baseKey", "heroKey", "position"}, {"message"});
    add("18.3", "英雄试炼战斗", {"baseKey", "level"}, {"message", "fights", "level", "firstSomething"});
    rooms.add({.number = MODULE_HERO_TRIAL,
               .open = [] { createWithMask<HeroTrialView>({}, {.opacity = 216}); },
               .redPoint = "hao_15"});
    rooms.offer(OpeningGuide{MODULE_HERO_TRIAL, 304});
    rooms.offer(AfterFight{showFirstAwards});
    // Asks without regard to what is already known, unlike getBaseInfo_REQ, which a screen uses.
    // Whether the module is open is checked in the request itself.
    rooms.onEnterGame(DataTurn::HeroTrial, MODULE_HERO_TRIAL,
                      [] { model<ModelHeroTrial>().reqGetBaseInfo(); });
    rooms.onRefreshRedPoints(RedPointTurn::HeroTrial, [] { model<ModelHeroTrial>().updateTipData(); });
}
