#pragma once

#include "engine/base/lifetime.h"
#include "engine/base/timers.h"
#include "game/session/type_key.h"

#include <memory>
#include <vector>

// Everything that one login creates: link, models, controllers. Logging out drops it and makes a new one:
// that is the whole reset.
class Session {
public:
    Session();
    ~Session();
    Session(const Session&) = delete;

    // The one T of this session, made when it is first asked for.
    template <class T>
    T& get() {
        if (void* found = find(typeKey<T>())) return *static_cast<T*>(found);
        auto made = std::make_shared<T>();
        keep(typeKey<T>(), made);
        return *made;
    }
    // The same, or nothing when nobody has asked for it yet.
    template <class T>
    T* peek() const {
        return static_cast<T*>(find(typeKey<T>()));
    }

    // Ends every timer and callback. What stands lives on, without being called any more.
    void end();

    // Timers that end with the session.
    Timers timers;
    const Lifetime& lifetime() const { return life; }

private:
    void* find(TypeKey type) const;
    void keep(TypeKey type, std::shared_ptr<void> thing);

    std::vector<std::pair<TypeKey, std::shared_ptr<void>>> things;
    Lifetime life;
};

// The session of the moment. There always is one.
Session& session();

// The one model of that kind: model<ModelUser>().isModuleOpen(...).
template <class T>
T& model() {
    return session().get<T>();
}
