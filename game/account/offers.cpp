// What the account asks of rooms that stand on it.
#include "game/account/belongings.h"
#include "game/account/entrance.h"
#include "game/start/app.h"

const Entrance& entrance() {
    static const Entrance none{[](const Value&) {}, [] { return false; }, [] {}};
    auto* offered = app().rooms.offered<Entrance>();
    return offered ? *offered : none;
}

void belongingsChanged() {
    if (auto* watch = app().rooms.offered<BelongingsWatch>()) watch->changed();
}
