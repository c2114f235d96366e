#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installRankings(Rooms&) {
    using ServiceMeta::add;
    add("19.1", "查询排行榜", {"rankType"},
        {"message", listOf("ranks", {"rankIndex", "roleKey", "roleName", "avatar", "current", "future"}),
         "lastTime"});
}
