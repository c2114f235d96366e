#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installHiddenFamilies(Rooms& rooms);

void installTrials(Rooms& rooms) {
    using ServiceMeta::add;
    add("17.1", "查询日常挑战", {}, {"message", "lastCount", "buyCount"});
    add("18.0", "查询英雄试炼", {}, {"message", listOf("details", {"baseKey", "level", "fights", "open"})});
    add("18.1", "查询试炼伙伴", {"baseKey"},
        {"message", listOf("allows", {"fatherId", "heroKey", "level", "combat", "position"})});
    add("18.2", "试炼布阵", {"baseKey", "heroKey", "position"}, {"message"});
    add("18.3", "英雄试炼战斗", {"baseKey", "level"}, {"message", "fights", "level", "firstSomething"});
    installHiddenFamilies(rooms);
}
