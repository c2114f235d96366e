#include "localserver/local_server.h"

// The one list of rooms whose answers depend on what the player did before.
void serveProgress(LocalServer& server);
void serveExchanges(LocalServer& server);

void serveRooms(LocalServer& server) {
    serveProgress(server);
    serveExchanges(server);
}
