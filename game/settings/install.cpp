/*
 * Puts the settings window behind its button, without a module number, so it is always open.
 */
#include "game/session/rooms.h"
#include "game/settings/sys_view.h"

void installSettings(Rooms& rooms) {
    rooms.add({.open = [] { createWithMask<SysView>({}, {.opacity = 220, .popup = true}); },
               .button = "btnConfig"});
}
