#include "bench/frames.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

// The chapter maps of somebody who has been everywhere: 1 the normal dungeon, 2 the elite and 3 the hero one.
// No frame may take 8 ms of our own time, neither while a map opens nor while it is dragged.

static void enterTown(Player& player) {
    player.enterTown(Player::VETERAN);
    // The town is drawn before.
    playFrames(2, [](int) {});
}

// Shows the map of that kind and tells what each frame took from the tap on.
static std::vector<double> openMap(Player& player, int64_t kind) {
    const auto opened = playFrames(60, [&](int frame) {
        if (frame == 0) app().rooms.find(MODULE_COPY)->open();
    });
    if (kind == 1) return opened;
    player.passUntil("the normal map is there", [&] { return player.sees("btnEliteEnabled"); });
    player.pass(2);
    const Node& button = player.look(kind == 2 ? "btnEliteEnabled" : "btnHeroEnabled");
    const Vec2 middle = button.toScreen()({button.getSize().width / 2, button.getSize().height / 2});
    return playFrames(90, [&](int frame) {
        if (frame == 0) engine().stage.touchBegan(middle);
        if (frame == 1) engine().stage.touchEnded(middle);
    });
}

static void openAMap(benchmark::State& state) {
    Player player;
    enterTown(player);
    reportFrames(state, [&] {
        const auto times = openMap(player, state.range(0));
        player.pass(2);
        player.tap("back");
        player.pass(0.5);
        return times;
    });
}
BENCHMARK(openAMap)->Arg(1)->Arg(2)->Arg(3)->Unit(benchmark::kMillisecond)->Iterations(5);

// Back to the first chapter and forth again, more than half a screen at a time.
static void dragAMap(benchmark::State& state) {
    Player player;
    enterTown(player);
    openMap(player, state.range(0));
    player.pass(3);
    reportFrames(state, [&] {
        constexpr int DRAGS = 24, FRAMES = 12;
        return playFrames(DRAGS * FRAMES, [](int frame) {
            const int step = frame % FRAMES;
            const bool isBack = frame < DRAGS * FRAMES / 2;
            const Vec2 at{static_cast<float>(isBack ? 200 + 60 * step : 860 - 60 * step), 700};
            if (step == 0) engine().stage.touchBegan(at);
            engine().stage.touchMoved(at);
            if (step == FRAMES - 1) engine().stage.touchEnded(at);
        });
    });
}
BENCHMARK(dragAMap)->Arg(1)->Arg(2)->Arg(3)->Unit(benchmark::kMillisecond)->Iterations(4);
