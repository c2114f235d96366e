#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installRankings(Rooms&) {
    using ServiceMeta::add;
    add("19.1", "查询排行榜", {"rankType"},
        {"message", listOf("ranks", {"rankIndex", "roleKey", "roleName", "avatar", "current", "future"}),
         "lastTime"});
}
