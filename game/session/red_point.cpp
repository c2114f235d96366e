/*
 * Remembers the lit modules in a set that belongs to the session, so a new session starts with
 * none lit.
 */
#include "game/session/red_point.h"

#include "game/session/messager_center.h"
#include "game/session/session.h"

#include <set>

struct RedPoints {
    std::set<int> shown;
};

void showRedPoint(int module, bool isShown) {
    auto& shown = session().get<RedPoints>().shown;
    isShown ? (void)shown.insert(module) : (void)shown.erase(module);
    // Raised after the set has changed, so a listener that asks getModuleOperateState gets the new
    // state. It goes out even if nothing changed.
    raise(Event::SHOW_RED_CIRCLE, Record{{"moudle", module}, {"isShow", isShown}});
}

bool getModuleOperateState(int module) {
    return session().get<RedPoints>().shown.contains(module);
}
