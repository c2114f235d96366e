/*
 * Runs a coroutine as an action that takes time. Each co_await stores a function in
 * promise.waiting, and advance feeds it the passed time until it returns 0 or more, then resumes
 * the coroutine with what is left. Awaited scripts are driven the same way from within that
 * function, so time and errors pass through all levels.
 */
#include "game/battle/script.h"

#include "engine/base/error.h"

double Script::advance(double seconds) {
    // Several steps can end in one call: with waits of 0.2 and 0.2, advance(0.5) passes 0.3 to the
    // second and returns 0.1.
    while (steps && !steps.done()) {
        promise_type& promise = steps.promise();
        if (promise.waiting) {
            try {
                seconds = promise.waiting(seconds);
            } catch (...) {
                // The time keeps its old value here, so the coroutine is resumed and the error
                // comes up at its co_await, where it can be caught.
                promise.error = std::current_exception();
            }
            if (seconds < 0) return seconds;
            // Cleared before resuming, because the next co_await puts its own function here.
            promise.waiting = {};
        }
        steps.resume();
        if (steps.done() && promise.error) std::rethrow_exception(promise.error);
    }
    return seconds;
}

Script::promise_type::Step Script::promise_type::await_transform(double seconds) {
    waiting = [left = seconds](double passed) mutable {
        left -= passed;
        return -left;
    };
    return {*this};
}

Script::promise_type::Step Script::promise_type::await_transform(ActionHandle action) {
    return await_transform(until([action] { return !action.isRunning(); }));
}

Script::promise_type::Step Script::promise_type::await_transform(until condition) {
    waiting = [isTrue = std::move(condition.isTrue)](double passed) { return isTrue() ? passed : -1; };
    return {*this};
}

Script::promise_type::Step Script::promise_type::await_transform(Script script) {
    // Functions that are kept must be able to be copied; this one never is.
    waiting = [inner = std::make_shared<Script>(std::move(script))](double passed) {
        return inner->advance(passed);
    };
    return {*this};
}

Script::promise_type::Step Script::promise_type::await_transform(atMost limited) {
    waiting = [left = limited.seconds,
               inner = std::make_shared<Script>(std::move(limited.script))](double passed) mutable {
        const double rest = inner->advance(passed);
        left -= passed;
        // A script that ends in the very call that exceeds the limit still counts as finished.
        if (rest < 0 && left < 0) throw Error("it doesn't come to its end");
        return rest;
    };
    return {*this};
}

namespace {

class Performance : public Motion {
public:
    explicit Performance(Script script) : script(std::move(script)) {}
    void start(Node&) override {}
    double advance(Node&, double seconds) override { return script.advance(seconds); }

private:
    Script script;
};

} // namespace

Action perform(Script script) {
    return std::make_unique<Performance>(std::move(script));
}
