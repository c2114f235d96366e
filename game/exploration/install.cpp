/*
 * Registers the exploration with the rest of the game: the fields of its services, the room that
 * opens its view, its guide, and the moments at which its data is asked for. The callbacks look
 * the model up only when they run.
 */
#include "game/exploration/harem_exporle.h"
#include "game/exploration/model_exporle.h"
#include "game/harem/model_harem.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

void installExploration(Rooms& rooms) {
    using ServiceMeta::add;
    add("25.0", "进入后宫探索地图", {"beautyKey"},
        {"message", listOf("explores", {"baseKey", "value", "rcount"}), "completes", "resetMax"});
    add("25.1", "", {"baseKey"}, {"message"});
    add("25.2", "后宫探索", {"eventKey"}, {"message", "something"});
    add("25.3", "后宫探索翻牌", {}, {"message", "something"});
    add("25.4", "后宫探索重置", {"baseKey"}, {"message"});
    rooms.add({.number = MODULE_EXPLORE, .open = [] { createWithMask<HaremExporle>(); }});
    rooms.offer(OpeningGuide{MODULE_EXPLORE, 318});
    // Whoever has been there sees what a new day brings.
    rooms.onEnterGame(DataTurn::Harem, MODULE_EXPLORE, [] {
        // The areas stay empty until 25.0 has been answered once, so nothing is sent for a player
        // who hasn't asked for them before.
        if (!model<ModelExporle>().getAreas().empty()) model<ModelExporle>().reqExporleData();
    });
    rooms.offer(WayOut{[] { model<ModelExporle>().reqExporleData(); }});
    rooms.showBars(HaremExporle::moduleName, {.resource = {1, 2, 4}});
}
