#pragma once

#include "engine/base/lifetime.h"
#include "engine/base/value.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// The name of something that an object tells. A text isn't one by itself, so that a misspelt name doesn't
// compile:
//
//     static constexpr News INBOX_CHANGED{"INBOX_CHANGED"};
struct News {
    explicit constexpr News(const char* name) : name(name) {}
    operator std::string_view() const { return name; }
    const char* name;
};

// Named events of one object: others bind callbacks to a name, the object triggers it. Names are free texts;
// the app-wide events with fixed names go through the MessagerCenter.
class Events {
public:
    // What a callback may answer to stop the ones behind it.
    enum class Go { On, Stop };
    using Callback = std::function<Go(const Value&)>;
    // Names one binding, so that it can be undone.
    using Binding = uint64_t;

    Events() = default;
    ~Events() { stopListening(); }
    Events(const Events&) = delete;
    Events& operator=(const Events&) = delete;

    // Calls back at every trigger of that name; several names may stand in one text, parted by blanks. A
    // callback takes the payload or nothing, and may answer Go::Stop.
    template <class F>
    Binding bind(std::string_view names, F callback) {
        return append(names, adapt(std::move(callback)), false);
    }
    // The same for an owner without events of its own: the binding ends with it.
    template <class F>
    Binding bind(std::string_view names, const Lifetime& owner, F callback) {
        return append(names, adapt(std::move(callback)), false, owner.watch());
    }
    // Calls back at the next trigger only.
    template <class F>
    Binding one(std::string_view names, F callback) {
        return append(names, adapt(std::move(callback)), true);
    }
    // Calls the callbacks of that name in the order of binding. True when there were some and none stopped
    // the rest. An error in a callback reaches the caller.
    bool trigger(std::string_view name, const Value& payload = {});

    // Undoes one binding, the bindings of the given names, or all.
    void unbind(Binding binding);
    void unbind(std::string_view names);
    void unbindAll() { lists.clear(); }

    // Binds on another object; the binding ends with this one, or with stopListening.
    template <class F>
    Binding listenTo(Events& other, std::string_view names, F callback, bool once = false) {
        Binding binding = other.append(names, adapt(std::move(callback)), once, life.watch());
        listeningTo.push_back({&other, binding});
        return binding;
    }
    // The same for one call only.
    template <class F>
    Binding listenToOnce(Events& other, std::string_view names, F callback) {
        return listenTo(other, names, std::move(callback), true);
    }
    // Undoes what listenTo bound: all of it, or on one object, or there under the given names.
    void stopListening();
    void stopListening(Events& other, std::string_view names = {});

    const Lifetime& lifetime() const { return life; }

private:
    struct Bound {
        Binding id;
        Callback callback;
        bool once;
        // Whose callback it is, where that matters: it is not called once they are gone.
        bool owned;
        std::weak_ptr<void> owner;

        bool isOver() const { return owned && owner.expired(); }
    };
    using List = std::vector<Bound>;

    template <class F>
    static Callback adapt(F callback) {
        return [callback = std::move(callback)](const Value& payload) mutable {
            auto call = [&] {
                if constexpr (std::is_invocable_v<F&, const Value&>)
                    return callback(payload);
                else
                    return callback();
            };
            if constexpr (std::is_same_v<decltype(call()), Go>)
                return call();
            else
                return call(), Go::On;
        };
    }
    Binding append(std::string_view names, Callback callback, bool once, std::weak_ptr<void> owner = {});
    void remove(std::string_view name, Binding binding);

    std::map<std::string, std::shared_ptr<List>, std::less<>> lists;
    std::vector<std::pair<Weak<Events>, Binding>> listeningTo;
    Lifetime life;
};
