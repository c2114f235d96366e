#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installRewards(Rooms&) {
    using ServiceMeta::add;
    add("19.3", "查询领奖大厅", {},
        {"message", listOf("gifts", {"giftKey", "giftName", "description", "modifyTime", "something"})});
}
