#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installArts(Rooms&) {
    using ServiceMeta::add;
    const AnswerField arts =
        listOf("awakes", {"wakeKey", "fatherKey", "level", "stage", "vitality", "ownerKey", "position"});
    add("24.0", "查询心法", {}, {"message", arts});
    add("24.100", "获得心法", {}, {"message", arts});
}
