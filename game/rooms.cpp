#include "game/start/rooms.h"

// The one list of rooms, in the order in which they are installed.
void installAccount(Rooms& rooms);
void installPartners(Rooms& rooms);
void installItems(Rooms& rooms);
void installTown(Rooms& rooms);
void installBattle(Rooms& rooms);
void installChat(Rooms& rooms);
void installExchanges(Rooms& rooms);
void installSettings(Rooms& rooms);

Rooms installRooms() {
    Rooms rooms;
    installAccount(rooms);
    installPartners(rooms);
    installItems(rooms);
    installTown(rooms);
    installBattle(rooms);
    installChat(rooms);
    installExchanges(rooms);
    installSettings(rooms);
    return rooms;
}
