#include "engine/base/error.h"
#include "engine/engine.h"
#include "game/start/app.h"
#include "game/start/start_up.h"

#include <SDL2/SDL_main.h>

int main(int, char**) {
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
