#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installTrials(Rooms&) {
    using ServiceMeta::add;
    add("17.1", "查询日常挑战", {}, {"message", "lastCount", "buyCount"});
    add("18.0", "查询英雄试炼", {}, {"message", listOf("details", {"baseKey", "level", "fights", "open"})});
}
