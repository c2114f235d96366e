#include "engine/base/error.h"
#include "engine/engine.h"
#include "game/start/app.h"
#include "game/start/start_up.h"

#include <SDL2/SDL_main.h>
#include <cstdlib>

// Where the client keeps its settings and updates.
static std::string writableFolder() {
    const char* given = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    return (given ? std::string(given) : std::string(home ? home : ".") + "/.local/share") + "/zq/";
}

int main(int, char**) {
    try {
        Engine engine({.resources = {SOURCE_FOLDER, BUILD_FOLDER "art/"}, .writable = writableFolder()});
        App app(installRooms());
        startUp();
        engine.run();
        return 0;
    } catch (...) {
        reportCurrentError("the start");
        return 1;
    }
}
