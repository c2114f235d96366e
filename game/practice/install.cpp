#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installPractice(Rooms&) {
    using ServiceMeta::add;
    add("14.0", "查询修炼位", {},
        {"message", listOf("details", {"siteId", "siteKey", "fatherId", "partnerId", "partnerLv",
                                       "partnerExps", "partnerQuality", "growExp", "history", "siteTime"})});
    add("14.100", "修炼进度变化", {}, {"message", listOf("changes", {"id", "heroLv", "heroExps"})});
}
