#pragma once

#include <memory>
#include <utility>

// Whoever registers callbacks owns one of these: a callback that went through guard() does nothing once its
// owner is gone or has ended them.
class Lifetime {
public:
    Lifetime() = default;
    Lifetime(const Lifetime&) : Lifetime() {}
    Lifetime& operator=(const Lifetime&) { return *this; }

    // The same callback, which ends with this lifetime.
    template <class F>
    auto guard(F callback) const {
        return [watch = watch(), callback = std::move(callback)](auto&&... args) mutable {
            if (!watch.expired()) callback(std::forward<decltype(args)>(args)...);
        };
    }
    // Something to ask later whether this is still there.
    std::weak_ptr<void> watch() const { return token; }
    // Ends every callback registered so far; later ones work again.
    void end() { token = std::make_shared<char>(); }

private:
    std::shared_ptr<void> token = std::make_shared<char>();
};

// A pointer across trees: it turns empty when its object is gone. T has an operation lifetime().
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* object) : object(object), watch(object ? object->lifetime().watch() : std::weak_ptr<void>()) {}

    T* get() const { return watch.expired() ? nullptr : object; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(const T* other) const { return get() == other; }

private:
    T* object = nullptr;
    std::weak_ptr<void> watch;
};
