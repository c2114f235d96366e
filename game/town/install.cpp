/*
 * Registers the town's scene and bars, and offers the way in as callbacks that look up the
 * Entering model when they are called, not while installing.
 */
#include "game/account/entrance.h"
#include "game/session/rooms.h"
#include "game/town/entering.h"
#include "game/town/main_scene.h"

void installTown(Rooms& rooms) {
    rooms.addScene<MainScene>("MainScene");
    rooms.offer(Entrance{.begin = [](const Value& roles) { model<Entering>().begin(roles); },
                         .isInGame = [] { return model<Entering>().isInGame(); },
                         .expectNewRole = [] { model<Entering>().expectNewRole(); }});
    rooms.showBars(MainScene::moduleName,
                   {.resource = {1, 2, 3, 5}, .bottomEntry = {1, 2, 3, 4, 5, 6, 7, 8, 9}});
}
