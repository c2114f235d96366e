/*
 * Declares the request that saves the guide record, and offers the rooms the tutorial's start and
 * the dungeon hints.
 */
#include "game/guide/dungeon_hints.h"
#include "game/guide/guide_driver.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/town/entering.h"

void installGuide(Rooms& rooms) {
    using ServiceMeta::add;
    add("2.17", "保存引导进度", {"guideString"}, {"message"});
    rooms.offer(Tutorial{[] { session().get<GuideDriver>().begin(); }});
    giveHintsInDungeon(rooms);
}
