#include "game/start/rooms.h"
#include "game/town/main_scene.h"

void installTown(Rooms& rooms) {
    rooms.addScene<MainScene>("MainScene");
    rooms.showBars(MainScene::moduleName,
                   {.resource = {1, 2, 3, 5}, .bottomEntry = {1, 2, 3, 4, 5, 6, 7, 8, 9}});
}
