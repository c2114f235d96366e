#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installAccount(Rooms&) {
    addBasicServices();
}
