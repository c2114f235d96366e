/*
 * Measures how long frames take while a bag with 500 stacks is opened, scrolled and changed, and
 * what one count of a thing costs. The windows are driven through playFrames(), and reportFrames()
 * makes first_ms of the first repetition and worst_ms of the later ones. Whatever puts the bag
 * back for the next repetition happens outside the timed frames.
 */
#include "bench/frames.h"
#include "engine/widgets/list_view.h"
#include "game/bag/bag_view.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

// A player with 500 stacks in the bag.
static void enterWithFullBag(Player& player) {
    static constexpr int STACKS = 500;
    player.enterTown();
    Value stacks = List();
    const Value items = TableMetaHelper::getDataInArray(DIC_PROP_EQUIPMENT);
    // Each stack is a text of four parts, the first being "1:", the id of the first item, ":1:1".
    // The remainder starts the table over when it has fewer than 500 items; it must have at least
    // one.
    for (int i = 0; i < STACKS; i++) {
        const std::string number = std::to_string(i + 1);
        stacks.add(number + ":" + items[i % static_cast<int>(items.size())]["id"].text() + ":" + number +
                   ":" + number);
    }
    model<ModelProp>().updateRolePropData(stacks);
    // The town is drawn before.
    playFrames(2, [](int) {});
}

// No frame may take 8 ms.

static void openTheBag(benchmark::State& state) {
    Player player;
    enterWithFullBag(player);
    reportFrames(state, [&] {
        BagView* bag = nullptr;
        const auto times = playFrames(20, [&](int frame) {
            // Opened inside the first frame, so that building the window is part of its time.
            if (frame == 0) bag = createWithMask<BagView>({}, {.keepShown = true});
        });
        bag->close();
        player.pass(0.1);
        return times;
    });
}
// At least two repetitions are needed, as worst_ms is taken from the second one on.
BENCHMARK(openTheBag)->Unit(benchmark::kMillisecond)->Iterations(5);

static void scrollTheBag(benchmark::State& state) {
    Player player;
    enterWithFullBag(player);
    auto& list = createWithMask<BagView>()->getWidget<ListView>("listItems");
    player.pass(1);
    reportFrames(state, [&] {
        // Goes from 1 to 100, so that the very first frame already moves the list away from 0.
        const auto times = playFrames(100, [&](int frame) { list.scrollTo(static_cast<float>(frame) + 1); });
        list.scrollTo(0);
        return times;
    });
}
BENCHMARK(scrollTheBag)->Unit(benchmark::kMillisecond)->Iterations(5);

// A stack leaves, and the others close up.
static void sellFromTheBag(benchmark::State& state) {
    Player player;
    enterWithFullBag(player);
    createWithMask<BagView>();
    player.pass(1);
    // Counts on over the repetitions, so each one names another stack: "1:1101:1:0", then
    // "2:1101:2:0".
    int stack = 0;
    reportFrames(state, [&] {
        return playFrames(20, [&](int frame) {
            // Only the first frame brings the change; the other 19 show what follows from it.
            if (frame > 0) return;
            const std::string number = std::to_string(++stack);
            model<ModelProp>().updateRolePropData(List{number + ":1101:" + number + ":0"});
        });
    });
}
BENCHMARK(sellFromTheBag)->Unit(benchmark::kMillisecond)->Iterations(5);

// How many of a thing there are, as hundreds of cells ask in a frame.
static void countThings(benchmark::State& state) {
    Player player;
    player.enterTown();
    // Made before the loop, so that only the count itself is measured.
    const Value id = 7001;
    for (auto _ : state) benchmark::DoNotOptimize(model<ModelProp>().getPropNum(id));
}
BENCHMARK(countThings);
