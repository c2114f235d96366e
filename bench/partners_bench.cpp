#include "game/partners/model_role.h"
#include "game/partners/partner_list.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

// A player with every partner there is and 500 stacks in the bag, in the town. What a push of the server
// starts has to take well under a millisecond.
static void enterWithEverybody(Player& player) {
    Value partners = List(), objects = List();
    for (int id = 1; id <= 24; id++)
        partners.add(
            Record{{"fatherid", id},
                   {"id", 90000 + id},
                   {"level", 20},
                   {"realm", 11 + id % 6},
                   {"quality", 1 + id % 10},
                   {"equips", List{"1101:1", "1104:1", "1108:5", "1110:5", "1120:5", "1124:5"}},
                   {"skills", List{Record{{"id", id}, {"fatherKey", id * 10 + 1}, {"level", 20}},
                                   Record{{"id", -id}, {"fatherKey", id * 10 + 2}, {"level", 20}}}}});
    for (int seq = 1; seq <= 500; seq++)
        objects.add(std::to_string(seq) + ":" + std::to_string(1101 + seq % 40) + ":" + std::to_string(seq) +
                    ":1");
    player.server.answer("2.4", Record{{"partners", partners}});
    player.server.answer("11.0", Record{{"size", 500}, {"objects", objects}});
    player.enterTown();
}

static void tipsOfEverybody(benchmark::State& state) {
    Player player;
    enterWithEverybody(player);
    for (auto _ : state) model<ModelRole>().updateCharacterTipData();
}
BENCHMARK(tipsOfEverybody)->Unit(benchmark::kMicrosecond);

static void listOfEverybody(benchmark::State& state) {
    Player player;
    enterWithEverybody(player);
    for (auto _ : state) benchmark::DoNotOptimize(model<PartnerList>().filterCharacterList());
}
BENCHMARK(listOfEverybody)->Unit(benchmark::kMicrosecond);
