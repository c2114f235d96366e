#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installEquipment(Rooms&) {
    using ServiceMeta::add;
    const AnswerField pieces = listOf("panoplys", {"panoplyKey", "fatherKey", "level", "stage", "combat",
                                                   "vitality", "ownerKey", "attributes"});
    add("7.2", "查询神装", {}, {"message", pieces});
    add("7.100", "获得神装", {}, {"message", pieces});
}
