#include "game/battle/fight_scene.h"
#include "game/start/rooms.h"

void installBattle(Rooms& rooms) {
    rooms.addScene<FightScene>("FightScene");
}
