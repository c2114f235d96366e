/*
 * Ties the arena to the rest of the game: it describes the services and registers when the model
 * and the views are called. The services are added first, so that they are known before a hook can
 * send or receive one. All pushes and data hooks lead to the one ModelCompetitionRoom.
 */
#include "game/account/level_news.h"
#include "game/arena/competition_room_main_view.h"
#include "game/arena/duel.h"
#include "game/arena/model_competition_room.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

static void addServices() {
    using ServiceMeta::add;
    // Three services answer with this same list. The constructor of Opponent reads its fields by
    // these names, so both have to change together.
    const AnswerField matches =
        listOf("matchs", {"location", "name", "level", "combat", "isnpc", "basekey", "formations"});
    add("12.0", "进入竞技场", {},
        {"message", "location", "history", "lastFights", "lastBuyFights", "lastFightTime", "coolTime",
         "cooling", matches, "luckyNumber"});
    // Rank and fights used aren't in this answer; the model's take() keeps the old values for
    // them.
    add("12.1", "刷新对手", {},
        {"message", "lastFightTime", "coolTime", "cooling", "lastBuyFights", matches});
    // Brings every field that take() reads, so the ladder is up to date after a challenge without
    // another "12.0".
    add("12.2", "挑战对手", {"location"},
        {"message", "location", "history", "lastFights", "lastFightTime", "coolTime", "cooling",
         "lastBuyFights", matches});
    add("12.3", "查询竞技场排行", {},
        {"message",
         listOf("rankDetails", {"location", "name", "level", "combat", "avatar", "isnpc", "formations"})});
    add("12.4", "查询竞技场战报", {},
        {"message", listOf("records", {"type", "name", "location", "reportId", "ctime"})});
    add("12.5", "购买挑战次数", {"count"}, {"message", "lastBuyFights", "lastFights"});
    // No times come back, so the model itself sets the end of the cooling to 0.
    add("12.6", "清除刷新冷却", {}, {"message"});
    // These two are pushes, handled by onPush() below, and so have no request fields.
    add("12.100", "竞技场排名变化", {}, {"message", "before", "current"});
    add("12.101", "竞技场历史最高排名", {}, {"message", "before", "current", "something"});
}

void installArena(Rooms& rooms) {
    addServices();
    rooms.add(
        {.number = MODULE_ARENA, .open = CompetitionRoomMainView::show, .building = 9, .redPoint = "hao_9"});
    rooms.offer(OpeningGuide{MODULE_ARENA, 301});
    rooms.offer(AfterFight{showDuelNews});
    rooms.onPush("12.100", [](const Value& push) { model<ModelCompetitionRoom>().updateLocation(push); });
    rooms.onPush("12.101", [](const Value& push) { model<ModelCompetitionRoom>().updateBest(push); });
    rooms.onEnterGame(DataTurn::Arena, MODULE_ARENA, [] { model<ModelCompetitionRoom>().getEnter_REQ(); });
    rooms.onRefreshRedPoints(RedPointTurn::Arena,
                             [] { model<ModelCompetitionRoom>().resetShowExclamationMark(); });
}
