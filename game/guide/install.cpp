#include "game/guide/dungeon_hints.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installGuide(Rooms& rooms) {
    using ServiceMeta::add;
    add("2.17", "保存引导进度", {"guideString"}, {"message"});
    giveHintsInDungeon(rooms);
}
