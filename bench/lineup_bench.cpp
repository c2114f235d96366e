#include "bench/frames.h"
#include "game/lineup/embattle_main_view.h"
#include "game/lineup/embattle_view.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

#include <algorithm>

// The windows of the line-up for a player with every partner there is. "first_ms" and "worst_ms" are what the
// slowest frame takes to make and move everything: the first time, when pictures are read as well, and later.
// No frame may take 8 ms.
static void measure(benchmark::State& state, int frames, const std::function<void(int frame)>& act,
                    const std::function<void()>& over) {
    double first = 0, again = 0;
    for (auto _ : state) {
        const double worst = slowest(frames, act);
        (first == 0 ? first : again) = std::max(first == 0 ? 0 : again, worst);
        over();
    }
    state.counters["first_ms"] = first;
    state.counters["worst_ms"] = again;
}

static void openTheLineUp(benchmark::State& state) {
    Player player;
    player.enterTown(Player::VETERAN);
    measure(
        state, 40,
        [](int frame) {
            if (frame == 0) EmbattleView::show();
        },
        [&] { player.tap("btnClose"); });
}
BENCHMARK(openTheLineUp)->Unit(benchmark::kMillisecond)->Iterations(5);

static void openTheOverview(benchmark::State& state) {
    Player player;
    player.enterTown(Player::VETERAN);
    measure(
        state, 40,
        [](int frame) {
            if (frame == 0) EmbattleMainView::show();
        },
        [&] { player.tap("btnBack"); });
}
BENCHMARK(openTheOverview)->Unit(benchmark::kMillisecond)->Iterations(5);

// From the first place to the last and back.
static void dragAPartner(benchmark::State& state) {
    Player player;
    player.enterTown(Player::VETERAN);
    player.tap("btnEmbattle");
    player.pass(1);
    auto middleOf = [&](const char* panel) {
        const Node& node = player.look(panel);
        return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
    };
    Vec2 from = middleOf("Panel_1"), to = middleOf("Panel_9");
    constexpr int DRAGS = 20;
    measure(
        state, DRAGS + 20,
        [&](int frame) {
            if (frame == 0) engine().stage.touchBegan(from);
            if (frame <= DRAGS)
                engine().stage.touchMoved(from + (to - from) * (static_cast<float>(frame) / DRAGS));
            if (frame == DRAGS) engine().stage.touchEnded(to);
        },
        [&] { std::swap(from, to); });
}
BENCHMARK(dragAPartner)->Unit(benchmark::kMillisecond)->Iterations(6);
