#pragma once

#include "engine/engine.h"

#include <benchmark/benchmark.h>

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

// Tells what the slowest frame takes: "first_ms" when every picture and letter is seen for the first time,
// "worst_ms" from then on. What else runs on this machine disturbs single frames, so each counts as the best
// of its repetitions.
inline void reportFrames(benchmark::State& state, const std::function<std::vector<double>()>& play) {
    std::vector<double> first, best;
    for (auto _ : state) {
        const std::vector<double> times = play();
        if (first.empty())
            first = times;
        else if (best.empty())
            best = times;
        else
            std::ranges::transform(best, times, best.begin(),
                                   [](double a, double b) { return std::min(a, b); });
    }
    state.counters["first_ms"] = *std::ranges::max_element(first);
    state.counters["worst_ms"] = *std::ranges::max_element(best);
}
