#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installDestiny(Rooms&) {
    using ServiceMeta::add;
    add("2.18", "点亮天命", {}, {"message", "skyfateIndex"});
}
