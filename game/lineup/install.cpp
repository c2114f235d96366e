#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installLineup(Rooms&) {
    using ServiceMeta::add;
    add("2.11", "调整站位", {"partnerId", "position"}, {"message"});
}
