/*
 * Tells the machine's time in seconds, or one frozen value that both clocks share once it is set.
 */
#include "engine/base/clock.h"

#include <chrono>
#include <ctime>
#include <optional>

// Empty while time runs; an optional, so that 0 is a moment to stop at like any other.
static std::optional<double> stopped;

double wallClock() {
    if (stopped) return *stopped;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double steadyClock() {
    // The one that counts on while the device sleeps.
#ifdef CLOCK_BOOTTIME
    constexpr clockid_t clock = CLOCK_BOOTTIME;
#else
    constexpr clockid_t clock = CLOCK_MONOTONIC;
#endif
    if (stopped) return *stopped;
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

void stopClocks(double at) {
    stopped = at;
}
