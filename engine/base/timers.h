#pragma once

#include "engine/base/lifetime.h"

#include <cstdint>
#include <functional>
#include <vector>

// Delayed and repeated calls on engine time. The scenes' time scale never reaches them: the link to the
// server lives by them. Nodes have timers of their own (Node::after), which end with the node.
class Timers {
public:
    using Id = uint64_t;

    // Calls once after that many seconds; with 0 at the next frame.
    Id after(double seconds, std::function<void()> callback);
    // Calls again and again at that interval; with 0 at every frame.
    Id every(double seconds, std::function<void()> callback);
    // Ends a timer. An id that ended already, or 0, is fine.
    void cancel(Id id);
    void clear() { timers.clear(); }

    // Time passes: calls what is due, in the order in which it fell due. A timer that was set meanwhile waits
    // for the next frame, and each calls at most once a frame.
    void advance(double seconds);
    double now() const { return time; }

private:
    struct Timer {
        Id id;
        double due;
        // Below 0: it calls only once.
        double interval;
        // Empty while it runs.
        std::function<void()> callback;
        // The frame in which it was called last.
        uint64_t called;
    };
    Id add(double seconds, double interval, std::function<void()> callback);

    std::vector<Timer> timers;
    double time = 0;
    Id lastId = 0;
    uint64_t rounds = 0;
};
