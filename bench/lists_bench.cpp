#include "bench/frames.h"
#include "engine/widgets/list_view.h"
#include "game/chat/chat_view.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

// A world channel of 10,000 lines, as after a long day, read from the last to the first; then somebody
// writes, and the player leaves. No frame may take 6.7 ms, neither on the way nor behind it.
static void readALongChat(benchmark::State& state) {
    constexpr int LINES = 10'000;
    Player player;
    player.enterTown();
    const auto say = [](int line) {
        model<ModelChat>().onChat(Record{{"message", 1},
                                         {"messageType", static_cast<int>(Channel::World)},
                                         {"roleKey", 20000 + line % 50},
                                         {"roleName", "云游散人"},
                                         {"messageContent", "第" + std::to_string(line) + "句话"}});
    };
    for (int line = 1; line < LINES; line++) say(line);
    for (auto _ : state) {
        state.counters["open_ms"] = slowest(10, [](int frame) {
            if (frame == 0) openPlain(std::make_shared<ChatView>());
        });
        auto& list = dynamic_cast<ListView&>(player.look("ScrollView"));
        double way = 0;
        while (list.getPercent().y > 0) {
            const double start = ownMilliseconds();
            list.moveContent(list.getContent().getPosition() - Vec2{0, list.getSize().height});
            engine().advance(1. / 30);
            way = std::max(way, ownMilliseconds() - start);
        }
        state.counters["way_ms"] = way;
        state.counters["worst_ms"] = slowest(20, [&](int frame) {
            if (frame == 5) say(LINES);
            if (frame == 10) player.tap("Button_Back");
        });
    }
}
BENCHMARK(readALongChat)->Iterations(1)->Unit(benchmark::kMillisecond);
