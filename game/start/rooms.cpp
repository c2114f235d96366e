/*
 * Looks a module up by its number, with null for an unknown one.
 */
#include "game/start/rooms.h"

const Module* Rooms::find(int number) const {
    auto found = modules.find(number);
    return found == modules.end() ? nullptr : &found->second;
}
