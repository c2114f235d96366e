/*
 * Runs the engine's own loop from a benchmark: a timer looks at a condition again and again and
 * quits the loop once it holds.
 */
#include "bench/real_time.h"

#include "engine/base/error.h"

#include <chrono>

LivePlayer::LivePlayer() {
    server.stop();
    server.hasThread = true;
    server.start();
}

double secondsUntil(const std::function<bool()>& happened) {
    constexpr double LONGEST = 60;
    const auto start = std::chrono::steady_clock::now();
    const auto passed = [=] {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    const Timers::Id look = engine().timers.every(0, [&] {
        if (happened() || passed() > LONGEST) engine().quit();
    });
    engine().run();
    engine().timers.cancel(look);
    // The loop also ends when the minute is over, so only asking again tells whether it happened.
    if (!happened()) throw Error("what is measured never came about");
    return passed();
}
