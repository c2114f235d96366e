#include "engine/draw/x11/placing.h"

// These headers come with SDL2, which always says that the player himself has chosen the place; its successor
// doesn't. Their macros (None, Bool) keep this file in a folder of its own, since those of one folder are
// compiled as one.
#if __has_include(<X11/Xutil.h>)
#include <SDL_syswm.h>
#include <X11/Xutil.h>

void leavePlaceOpen(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    const auto& x11 = info.info.x11;
    XSizeHints hints;
    long known = 0;
    if (!XGetWMNormalHints(x11.display, x11.window, &hints, &known)) return;
    hints.flags &= ~USPosition;
    XSetWMNormalHints(x11.display, x11.window, &hints);
}
#else
void leavePlaceOpen(SDL_Window*) {}
#endif
