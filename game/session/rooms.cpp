/*
 * Looks up modules by number, building or button; where several match, the one added first wins.
 */
#include "game/session/rooms.h"

#include <algorithm>

template <class Test>
static const Module* first(const std::vector<Module>& modules, Test test) {
    auto found = std::ranges::find_if(modules, test);
    // Points into the vector, so a later add() may leave it dangling.
    return found == modules.end() ? nullptr : &*found;
}

const Module* Rooms::find(int number) const {
    // Modules without a number hold 0, so without this check a search for 0 would return the first
    // of them.
    return first(modules, [&](const Module& module) { return number && module.number == number; });
}

const Module* Rooms::in(int building) const {
    return first(modules, [&](const Module& module) { return building && module.building == building; });
}

const Module* Rooms::behind(std::string_view button) const {
    return first(modules, [&](const Module& module) { return !button.empty() && module.button == button; });
}
