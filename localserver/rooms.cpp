/*
 * Reads rooms.inc twice: first to declare each serve function, then to call it.
 */
#include "localserver/local_server.h"

#define ROOM(name) void serve##name(LocalServer& server);
#include "localserver/rooms.inc"
#undef ROOM

void serveRooms(LocalServer& server) {
#define ROOM(name) serve##name(server);
#include "localserver/rooms.inc"
#undef ROOM
}
