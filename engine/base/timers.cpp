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
    timers.push_back({++lastId, time + seconds, interval, std::move(callback)});
    return lastId;
}

void Timers::cancel(Id id) {
    std::erase_if(timers, [id](const Timer& timer) { return timer.id == id; });
}

void Timers::advance(double seconds) {
    time += seconds;
    Id newest = lastId;
    // A callback may cancel, clear or set timers, so each round looks anew for what is due.
    std::vector<Id> done;
    while (true) {
        Timer* next = nullptr;
        for (Timer& timer : timers) {
            if (timer.due > time + 1e-9 || timer.id > newest) continue;
            if (std::find(done.begin(), done.end(), timer.id) != done.end()) continue;
            if (!next || timer.due < next->due) next = &timer;
        }
        if (!next) return;
        done.push_back(next->id);
        auto callback = next->callback;
        if (next->interval >= 0)
            next->due = std::max(next->due + next->interval, time);
        else
            cancel(next->id);
        guarded("timer", callback);
    }
}
