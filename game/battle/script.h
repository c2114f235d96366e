#pragma once

#include "engine/scene/actions.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>

// Something that takes time, written as steps from top to bottom:
//
//     Script Battlefield::strike(const FightAction& action) {
//         co_await 0.2;                                          // seconds
//         co_await attacker->run(moveTo(0.2, target));           // until it has ended, or its node is gone
//         const auto burst = playEffect(action.skill.hitEff);
//         view.calculateSingleHP(action.skillReports[0], target);
//         co_await gone(burst);
//         co_await goBack();                                     // another Script, with its errors
//     }
//
// A node runs it like any action, in its own time: view.run(perform(strike(action))). When that is stopped,
// the script ends where it is, and its locals with it: what it leaves running must not point at them.
class Script {
public:
    struct promise_type;

    Script() = default;
    Script(Script&& other) noexcept : steps(std::exchange(other.steps, {})) {}
    Script& operator=(Script&& other) noexcept {
        std::swap(steps, other.steps);
        return *this;
    }
    ~Script() {
        if (steps) steps.destroy();
    }

    // Goes on for that long. Below 0: still running; otherwise what is left of the time. An error in a step
    // ends it and reaches the caller.
    double advance(double seconds);

private:
    explicit Script(std::coroutine_handle<promise_type> steps) : steps(steps) {}
    std::coroutine_handle<promise_type> steps;
};

// Waits for a condition, which is asked every frame. One that is written right behind co_await may capture
// pointers and numbers only: GCC 12 destroys everything else twice. Let a function make it, as gone() does.
struct until {
    explicit until(std::function<bool()> isTrue) : isTrue(std::move(isTrue)) {}
    std::function<bool()> isTrue;
};

// Waits for a script, and ends it with an Error when it takes longer than that.
struct atMost {
    atMost(double seconds, Script script) : seconds(seconds), script(std::move(script)) {}
    double seconds;
    Script script;
};

// The script as an action of a node.
Action perform(Script script);

struct Script::promise_type {
    Script get_return_object() { return Script(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    struct Step {
        promise_type& promise;
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<>) const {}
        // What went wrong in the awaited script goes on in this one.
        void await_resume() const {
            if (promise.error) std::rethrow_exception(std::exchange(promise.error, {}));
        }
    };
    // Each kind of step waits in its way: given the time, it says what is left of it, or below 0 that it
    // isn't over.
    Step await_transform(double seconds);
    Step await_transform(ActionHandle action);
    Step await_transform(until condition);
    Step await_transform(atMost limited);
    Step await_transform(Script script);

    std::function<double(double)> waiting;
    std::exception_ptr error;
};
