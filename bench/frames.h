#pragma once

#include "engine/engine.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <functional>
#include <vector>

// What this thread has computed until now, without the drawing driver's part.
double ownMilliseconds();

// What a frame takes of our own time, begun by what the player does in it.
double playFrame(const std::function<void()>& act = {});
// The same for each of some frames.
std::vector<double> playFrames(int frames, const std::function<void(int frame)>& act);

// The slowest of them.
inline double slowest(int frames, const std::function<void(int frame)>& act) {
    const auto times = playFrames(frames, act);
    return *std::ranges::max_element(times);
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
