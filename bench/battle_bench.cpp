#include "game/battle/fights.h"
#include "game/battle/model_fight.h"
#include "localserver/battle.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

static double ownSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Two full teams, well matched.
static Value report() {
    const LineUp team = partnerTeam("小满", {2, 1, 4, 3, 6}, 20);
    return fightOut({.cause = FIGHT_REASON_DEBUG, .left = team, .right = team}).report;
}

// The frames of a battle's first rounds. Counts what this thread computes until everything is handed to the
// driver, whose own work (in software here) is no part of it.
static void battle(benchmark::State& state) {
    Player player;
    player.enterTown();
    double seconds = 0, slowest = 0;
    long frames = 0;
    player.server.push("9.100", report());
    player.passUntil("the first blow falls", [] { return model<ModelFight>().curAction != nullptr; });
    for (auto _ : state) {
        const double start = ownSeconds();
        engine().advance(1.0 / 30);
        const double advanced = ownSeconds();
        engine().renderer.begin(engine().stage.getSize(), {0, 0, 0, 255});
        const double drawing = ownSeconds();
        engine().stage.draw(engine().renderer);
        const double frame = ownSeconds() - drawing + advanced - start;
        engine().renderer.end();
        seconds += frame;
        slowest = std::max(slowest, frame);
        frames++;
    }
    state.counters["own_ms"] = seconds * 1000 / static_cast<double>(frames);
    state.counters["slowest_ms"] = slowest * 1000;
}
BENCHMARK(battle)->Iterations(500)->Unit(benchmark::kMillisecond);

// What a player waits for at the real pace from the report to the first blow, beyond the time that the
// loading door takes to close and to open.
static void fromReportToFirstBlow(benchmark::State& state) {
    constexpr double DOOR = 2.8;
    Player player;
    player.enterTown();
    for (auto _ : state) {
        player.server.push("9.100", report());
        const double start = engine().steadyClock();
        const Timers::Id look = engine().timers.every(0, [] {
            if (model<ModelFight>().curAction) engine().quit();
        });
        engine().run();
        engine().timers.cancel(look);
        state.SetIterationTime(std::max(0., engine().steadyClock() - start - DOOR));
        // The server goes on answering meanwhile, or the line would count as broken.
        while (model<ModelFight>().inFight) {
            player.server.settle();
            engine().advance(0.25);
        }
    }
}
BENCHMARK(fromReportToFirstBlow)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);
