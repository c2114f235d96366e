#include "bench/frames.h"
#include "bench/real_time.h"
#include "game/battle/fights.h"
#include "game/battle/model_fight.h"
#include "localserver/battle.h"

#include <benchmark/benchmark.h>

#include <algorithm>

// Two full teams, well matched.
static Value report() {
    const LineUp team = partnerTeam("小满", {2, 1, 4, 3, 6}, 20);
    return fightOut({.cause = FIGHT_REASON_DEBUG, .left = team, .right = team}).report;
}

// The frames of a battle's first rounds.
static void battle(benchmark::State& state) {
    Player player;
    player.enterTown();
    double all = 0, slowest = 0;
    player.server.push("9.100", report());
    player.passUntil("the first blow falls", [] { return model<ModelFight>().curAction != nullptr; });
    for (auto _ : state) {
        const double frame = playFrame();
        all += frame;
        slowest = std::max(slowest, frame);
    }
    state.counters["own_ms"] = benchmark::Counter(all, benchmark::Counter::kAvgIterations);
    state.counters["slowest_ms"] = slowest;
}
BENCHMARK(battle)->Iterations(500)->Unit(benchmark::kMillisecond);

// What a player waits for at the real pace from the report to the first blow, beyond the time that the
// loading door takes to close and to open.
static void fromReportToFirstBlow(benchmark::State& state) {
    constexpr double DOOR = 2.8;
    LivePlayer player;
    player.enterTown();
    for (auto _ : state) {
        player.server.push("9.100", report());
        const double seconds = secondsUntil([] { return model<ModelFight>().curAction != nullptr; });
        state.SetIterationTime(std::max(0., seconds - DOOR));
        while (model<ModelFight>().inFight) player.pass(1);
    }
}
BENCHMARK(fromReportToFirstBlow)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);

// The megabytes of pictures that a phone has to hold for a player who fights: in the town, at most in a
// battle between partners of all elements, in the town again, and at the login behind it.
static void picturesOfABattle(benchmark::State& state) {
    Player player;
    player.enterTown();
    player.pass(2);
    const Pictures& pictures = engine().pictures;
    double most = 0;
    for (auto _ : state) {
        state.counters["town_mb"] = pictures.megabytes();
        player.server.push("9.100", fightOut({.cause = FIGHT_REASON_DEBUG,
                                              .left = partnerTeam("小满", {2, 1, 4, 3, 6}, 20),
                                              .right = partnerTeam("天下第一人", {5, 9, 8, 12, 14}, 20)})
                                        .report);
        player.passUntil("the battle begins", [] { return model<ModelFight>().inFight; });
        while (model<ModelFight>().inFight) {
            player.pass(1. / 30);
            most = std::max(most, pictures.megabytes());
        }
        player.pass(2);
        state.counters["after_mb"] = pictures.megabytes();
        app().reset();
        player.pass(2);
        state.counters["login_mb"] = pictures.megabytes();
    }
    state.counters["battle_mb"] = most;
}
BENCHMARK(picturesOfABattle)->Iterations(1)->Unit(benchmark::kSecond);
