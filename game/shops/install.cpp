#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installShops(Rooms&) {
    using ServiceMeta::add;
    add("16.0", "进入商店", {"mallType"},
        {"message",
         listOf("mallOutfits",
                {"baseMallKey", "fatherKey", "limitCount", "priceString", "stime", "etime", "haveCount"}),
         "lastTime", "moenyCount", "depleteCount"});
}
