#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installDraws(Rooms&) {
    using ServiceMeta::add;
    add("15.0", "查询寻宝", {},
        {"message", "supers", "generals", "coolTime", "tickets", "activitys", "activityType"});
}
