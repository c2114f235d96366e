// What the account asks of rooms that stand on it.
#include "game/account/belongings.h"
#include "game/account/doors.h"
#include "game/account/entrance.h"
#include "game/account/model_user.h"
#include "game/start/app.h"

const Entrance& entrance() {
    // Returned when no room offers an Entrance: its functions do nothing or answer false, so
    // callers can use the reference without a check.
    static const Entrance none{[](const Value&) {}, [] { return false; }, [] {}};
    auto* offered = app().rooms.offered<Entrance>();
    return offered ? *offered : none;
}

bool canEnter(const Value& module) {
    // A module needs both: a room here that is marked open, and the server's leave for the role.
    const Module* room = app().rooms.find(module.integer());
    return room && room->open && model<ModelUser>().isModuleOpen(module);
}

void belongingsChanged() {
    if (auto* watch = app().rooms.offered<BelongingsWatch>()) watch->changed();
}
