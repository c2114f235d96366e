#include "engine/base/timers.h"

#include "engine/base/error.h"

#include <algorithm>

Timers::Id Timers::after(double seconds, std::function<void()> callback) {
    return add(seconds, -1, std::move(callback));
}

Timers::Id Timers::every(double seconds, std::function<void()> callback) {
    return add(seconds, seconds, std::move(callback));
}

Timers::Id Timers::add(double seconds, double interval, std::function<void()> callback) {
    timers.push_back({++lastId, time + seconds, interval, std::move(callback), 0});
    return lastId;
}

void Timers::cancel(Id id) {
    std::erase_if(timers, [id](const Timer& timer) { return timer.id == id; });
}

void Timers::advance(double seconds) {
    time += seconds;
    const Id newest = lastId;
    const uint64_t round = ++rounds;
    // A callback may cancel, clear or set timers, so each turn looks anew for what is due.
    while (true) {
        Timer* next = nullptr;
        for (Timer& timer : timers) {
            if (timer.due > time + 1e-9 || timer.id > newest || timer.called >= round || !timer.callback)
                continue;
            if (!next || timer.due < next->due) next = &timer;
        }
        if (!next) return;
        next->called = round;
        // It must outlive the timer, which it may cancel, and a copy would cost memory every frame.
        const Id id = next->id;
        auto callback = std::move(next->callback);
        next->callback = {};
        if (next->interval >= 0)
            next->due = std::max(next->due + next->interval, time);
        else
            cancel(id);
        guarded("timer", callback);
        auto still = std::ranges::find(timers, id, &Timer::id);
        if (still != timers.end()) still->callback = std::move(callback);
    }
}
