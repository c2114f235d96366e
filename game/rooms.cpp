#include "game/start/rooms.h"

// The one list of rooms, in the order in which they are installed.
void installAccount(Rooms& rooms);

Rooms installRooms() {
    Rooms rooms;
    installAccount(rooms);
    return rooms;
}
