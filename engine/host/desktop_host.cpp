#include "engine/host/desktop_host.h"

#include "engine/base/log.h"
#include "engine/engine.h"

#include <SDL2/SDL.h>

void DesktopHost::call(const std::string&, const std::string& method, const Value& arguments) {
    // Answers come later, as from a phone.
    auto answer = [this](const char* callback, Value values) {
        engine().timers.after(0, [this, callback, values] { raise(callback, values); });
    };
    if (method == "getDeviceModel") return answer("deviceModel", List{SDL_GetPlatform()});
    if (method == "openWebview") {
        // The browser doesn't tell when its page is closed.
        openWebPage(arguments[0].text());
        return answer("globalOnMainSceneNoticeClosed", List{});
    }
    // Spoken messages are heard on phones only: here each is over at once, and the music goes on.
    if (method == "playAudio") return answer("vexaGlobalMsg", List{"playSucess"});
    logOnce("this machine has no native " + method);
}

bool DesktopHost::openWebPage(const std::string& url) {
    if (!isWebAddress(url)) {
        logError("no web address, so it isn't opened: " + url);
        return false;
    }
    // Starts the system's opener with the address as its one argument; no shell reads it.
    return SDL_OpenURL(url.c_str()) == 0;
}
