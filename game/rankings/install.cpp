#include "game/link/service_meta.h"
#include "game/rankings/rank_main_view.h"
#include "game/session/rooms.h"

void installRankings(Rooms& rooms) {
    using ServiceMeta::add;
    add("19.1", "查询排行榜", {"rankType"},
        {"message", listOf("ranks", {"rankIndex", "roleKey", "roleName", "avatar", "current", "future"}),
         "lastTime"});
    rooms.add({.open = RankMainView::show, .button = "btnRank"});
    // Whoever is sent to this number finds the boards, too.
    rooms.add({.number = MODULE_VIP, .open = RankMainView::show});
}
