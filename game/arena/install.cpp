#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installArena(Rooms&) {
    using ServiceMeta::add;
    add("12.0", "进入竞技场", {},
        {"message", "location", "history", "lastFights", "lastBuyFights", "lastFightTime", "coolTime",
         "cooling",
         listOf("matchs", {"location", "name", "level", "combat", "isnpc", "basekey", "formations"}),
         "luckyNumber"});
    add("12.100", "竞技场排名变化", {}, {"message", "before", "current"});
    add("12.101", "竞技场历史最高排名", {}, {"message", "before", "current", "something"});
}
