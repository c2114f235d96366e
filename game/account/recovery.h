#pragma once

// A resource that refills by itself: when its next points come, and when it is full. Times are the server's,
// in whole seconds.
struct Recovery {
    // How it refills: up to `max`, so many points every so many seconds.
    struct Pace {
        double max = 0, points = 1, seconds = 0;
    };

    // When the next points come; 0 when none are on their way.
    double next = 0;

    // The player enters the game; the server says how long the step takes that has begun.
    void begin(double now, double untilNext, double amount, const Pace& pace);
    // The amount has changed, by the refilling itself (`isStep`) or by what the player did.
    void change(double now, double before, double after, const Pace& pace, bool isStep);

    double untilNext(double now) const { return next > now ? next - now : 0; }
    double untilFull(double now, double amount, const Pace& pace) const;
};
