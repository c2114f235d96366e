#include "engine/base/error.h"
#include "engine/engine.h"
#include "game/start/app.h"
#include "game/start/start_up.h"

#include <SDL2/SDL_main.h>
#include <unistd.h>

int main(int, char**) {
    // What ./run has opened for this window isn't left to a browser that the game starts.
    close_range(3, ~0u, CLOSE_RANGE_CLOEXEC);
    try {
        Engine engine({.resources = {SOURCE_FOLDER, BUILD_FOLDER "art/"}, .writable = userFolder() + "zq/"});
        App app(installRooms());
        startUp();
        engine.run();
        return 0;
    } catch (...) {
        reportCurrentError("the start");
        return 1;
    }
}
