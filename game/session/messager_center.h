#pragma once

#include "engine/base/lifetime.h"
#include "engine/base/value.h"
#include "game/session/event.h"

#include <array>
#include <functional>
#include <list>
#include <memory>

// The hub through which models, controllers and views tell each other what happened without knowing each
// other. It belongs to the session: a reset ends every registration. Models and views listen through their
// own listen(), which ends with them.
class MessagerCenter {
public:
    using Callback = std::function<void(const Value&)>;
    // Names one registration.
    using Id = uint64_t;

    // Calls back at every such event, in the order of registration, as long as the owner lives.
    Id listen(Event event, const Lifetime& owner, Callback callback);
    void stop(Event event, Id id);
    void stopAll();
    // Calls everybody who listens. An error in a callback reaches the caller.
    void send(Event event, const Value& payload = {});

private:
    struct Listener {
        Id id;
        std::weak_ptr<void> owner;
        Callback callback;
    };
    // Who listens to one event. Entries stay in place while they are walked along, so a callback may register
    // and end others, or itself, and nobody else is passed over.
    struct Listeners {
        std::list<Listener> entries;
        int walks = 0;
    };

    std::array<std::shared_ptr<Listeners>, EVENT_COUNT> lists;
    Id lastId = 0;
};

// Tells everybody who listens: raise(Event::SHOW_RED_CIRCLE, Record{{"moudle", MODULE_PAY}}).
void raise(Event event, const Value& payload = {});
// Leads the player to a module, wherever he is: goToModule(MODULE_PAY).
void goToModule(const Value& module);
