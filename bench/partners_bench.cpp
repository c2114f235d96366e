#include "bench/frames.h"
#include "engine/widgets/list_view.h"
#include "game/partners/details/character_view.h"
#include "game/partners/list/character_list_view.h"
#include "game/partners/model_role.h"
#include "game/partners/partner_list.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

#include <algorithm>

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

// --- The windows. "first_ms" and "worst_ms" are what the slowest frame takes of our own time to make and
// move everything: the first time, when pictures are read as well, and later. No frame may take 8 ms.

// Opened for the first time, so that every picture is read as well, and again.
static void openTheList(benchmark::State& state) {
    Player player;
    enterWithEverybody(player);
    double first = 0, again = 0;
    for (auto _ : state) {
        CharacterListView* list = nullptr;
        const double worst = slowest(20, [&](int frame) {
            if (frame == 0) list = createWithMask<CharacterListView>();
        });
        (first == 0 ? first : again) = std::max(first == 0 ? 0 : again, worst);
        list->close();
        player.pass(0.1);
    }
    state.counters["first_ms"] = first;
    state.counters["worst_ms"] = again;
}
BENCHMARK(openTheList)->Unit(benchmark::kMillisecond)->Iterations(5);

static void scrollTheList(benchmark::State& state) {
    Player player;
    enterWithEverybody(player);
    auto& list = createWithMask<CharacterListView>()->getWidget<ListView>("layerScroll");
    player.pass(1);
    double first = 0, again = 0;
    for (auto _ : state) {
        double& worst = first == 0 ? first : again;
        worst = std::max(
            worst, slowest(60, [&](int frame) { list.scrollTo(static_cast<float>(frame) * 100 / 60); }));
        list.scrollTo(0);
    }
    state.counters["first_ms"] = first;
    state.counters["worst_ms"] = again;
}
BENCHMARK(scrollTheList)->Unit(benchmark::kMillisecond)->Iterations(5);

// From one partner to the next, on each tab.
static void leadOn(benchmark::State& state) {
    Player player;
    enterWithEverybody(player);
    CharacterView::show(*model<ModelRole>().listCharacters().front());
    player.pass(1);
    const int tab = static_cast<int>(state.range(0));
    if (tab > 1) player.tap("c_label_" + std::to_string(tab));
    player.pass(1);
    const Node& button = player.look("btnRight");
    const Vec2 middle = button.toScreen()({button.getSize().width / 2, button.getSize().height / 2});
    double first = 0, again = 0;
    for (auto _ : state) {
        double& worst = first == 0 ? first : again;
        for (int partner = 0; partner < 24; partner++)
            worst = std::max(worst, slowest(8, [&](int frame) {
                                 if (frame == 0) engine().stage.touchBegan(middle);
                                 if (frame == 1) engine().stage.touchEnded(middle);
                             }));
    }
    state.counters["first_ms"] = first;
    state.counters["worst_ms"] = again;
}
BENCHMARK(leadOn)->Arg(1)->Arg(2)->Arg(3)->Arg(4)->Arg(6)->Unit(benchmark::kMillisecond)->Iterations(2);
