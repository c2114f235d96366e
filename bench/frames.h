#pragma once

#include "engine/engine.h"

#include <algorithm>
#include <ctime>
#include <functional>
#include <vector>

// What frames take of our own time, without the drawing driver's.
inline double ownMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// What each of some frames takes, begun by what the player does in it.
inline std::vector<double> playFrames(int frames, const std::function<void(int frame)>& act) {
    std::vector<double> times;
    for (int frame = 0; frame < frames; frame++) {
        const double start = ownMilliseconds();
        act(frame);
        engine().advance(1. / 30);
        const double advanced = ownMilliseconds();
        engine().renderer.begin(engine().stage.getSize(), {0, 0, 0, 255});
        const double drawing = ownMilliseconds();
        engine().stage.draw(engine().renderer);
        times.push_back(ownMilliseconds() - drawing + advanced - start);
        engine().renderer.end();
    }
    return times;
}

// The slowest of some frames, only to make and move everything, each begun by what the player does in it.
inline double slowest(int frames, const std::function<void(int frame)>& act) {
    double worst = 0;
    for (int frame = 0; frame < frames; frame++) {
        const double start = ownMilliseconds();
        act(frame);
        engine().advance(1. / 30);
        worst = std::max(worst, ownMilliseconds() - start);
        engine().draw();
    }
    return worst;
}
