#include "bench/frames.h"
#include "bench/real_time.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>
#include <new>

// What this thread asks of the heap. Inlined, the compiler would take these for a mistake.
static thread_local long allocations = 0;
[[gnu::noinline]] void* operator new(size_t size) {
    allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

// A frame of the town with everything that moves in it: left alone (0), and turning under the finger (1).
static void town(benchmark::State& state) {
    Player player;
    player.enterTown();
    player.pass(8);
    engine().draw();

    const bool isTurning = state.range(0);
    if (isTurning) engine().stage.touchBegan({500, 300});
    double own = 0;
    long frames = 0, asked = 0;
    for (auto _ : state) {
        const long before = allocations;
        own += playFrame([&] {
            if (isTurning) engine().stage.touchMoved({500 + static_cast<float>(frames % 200), 300});
        });
        asked += allocations - before;
        frames++;
    }
    state.counters["own_ms"] = own / static_cast<double>(frames);
    state.counters["allocations"] = static_cast<double>(asked) / static_cast<double>(frames);
    state.counters["quads"] = engine().renderer.counts().quads;
    state.counters["batches"] = engine().renderer.counts().batches;
}
BENCHMARK(town)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// What a player waits for: from the start of the program to the login screen, and from the chosen server to
// the standing town.
static void startingInRealTime(benchmark::State& state) {
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        Player player;
        player.start();
        secondsUntil([&] { return player.sees("btnLogin"); });
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}
BENCHMARK(startingInRealTime)->UseManualTime()->Unit(benchmark::kMillisecond);

static void enteringInRealTime(benchmark::State& state) {
    for (auto _ : state) {
        LivePlayer player;
        player.chooseServer();
        // Nobody presses the button as soon as it is there.
        bool isPressed = false;
        engine().timers.after(1, [&] { isPressed = true; });
        secondsUntil([&] { return isPressed; });
        player.tap("btnEnterGame");
        state.SetIterationTime(secondsUntil([&] { return player.sees("layerRoleInfo"); }));
    }
}
BENCHMARK(enteringInRealTime)->UseManualTime()->Unit(benchmark::kMillisecond);
