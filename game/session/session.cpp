/*
 * Owns what a login created and drops it in reverse order, after timers and callbacks have ended.
 */
#include "game/session/session.h"

Session::Session() = default;

void Session::end() {
    life.end();
    timers.clear();
}

Session::~Session() {
    end();
    // Whoever was made later may lean on what stood before.
    while (!things.empty()) {
        // Taken off the list before it is destroyed, so its destructor can still find what was
        // made earlier, but not itself.
        auto last = std::move(things.back());
        things.pop_back();
    }
}

void* Session::find(TypeKey type) const {
    for (auto& [known, thing] : things)
        if (known == type) return thing.get();
    return nullptr;
}

void Session::keep(TypeKey type, std::shared_ptr<void> thing) {
    things.emplace_back(type, std::move(thing));
}
