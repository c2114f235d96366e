#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

static constexpr int STACKS = 500;

// A full bag whose cells are all there at once: made, and drawn for the first time. The CPU column counts:
// the rest is the driver, which draws in software here.
static void fillBag(benchmark::State& state) {
    Player player;
    player.enterTown();
    Value stacks = List();
    const Value items = TableMetaHelper::getDataInArray(DIC_PROP_EQUIPMENT);
    for (int i = 0; i < STACKS; i++) {
        const std::string number = std::to_string(i + 1);
        stacks.add(number + ":" + items[i % static_cast<int>(items.size())]["id"].text() + ":" + number +
                   ":" + number);
    }
    for (auto _ : state) {
        model<ModelProp>().updateRolePropData(stacks);
        auto* bag = engine().stage.getScene()->add<Node>();
        int place = 0;
        for (const auto& [item, row] : model<ModelProp>().getTab(BagTab::All)) {
            auto* cell = bag->add<PropItem>(row);
            cell->setNumString("x" + std::to_string(item.num));
            cell->setTipsEnabled(true);
            cell->setPosition(static_cast<float>(place % 12) * 90, static_cast<float>(place / 12 % 8) * 90);
            place++;
        }
        state.PauseTiming();
        engine().renderer.begin(engine().stage.getSize(), {0, 0, 0, 255});
        state.ResumeTiming();
        engine().stage.draw(engine().renderer);
        state.PauseTiming();
        engine().renderer.end();
        bag->remove();
        engine().stage.advance(0);
        state.ResumeTiming();
    }
}
BENCHMARK(fillBag)->Unit(benchmark::kMillisecond);

// How many of a thing there are, as hundreds of cells ask in a frame.
static void countThings(benchmark::State& state) {
    Player player;
    player.enterTown();
    const Value id = 7001;
    for (auto _ : state) benchmark::DoNotOptimize(model<ModelProp>().getPropNum(id));
}
BENCHMARK(countThings);
