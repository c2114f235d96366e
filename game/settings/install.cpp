#include "game/settings/settings_view.h"
#include "game/start/rooms.h"

void installSettings(Rooms& rooms) {
    rooms.add({.open = [] { createWithMask<SettingsView>({}, {.opacity = 220, .popup = true}); },
               .button = "btnConfig"});
}
