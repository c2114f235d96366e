/*
 * Expands rooms.inc twice: first to declare the installers, then to call them in the order listed.
 */
#include "game/session/rooms.h"

#define ROOM(name) void install##name(Rooms& rooms);
#include "game/rooms.inc"
#undef ROOM

Rooms installRooms() {
    Rooms rooms;
#define ROOM(name) install##name(rooms);
#include "game/rooms.inc"
#undef ROOM
    return rooms;
}
