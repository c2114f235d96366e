#include "bench/frames.h"
#include "engine/draw/picture_loader.h"
#include "game/stage/base_view.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>

// Every room that has been handed over, opened by somebody who has everything. No frame may take 8 ms,
// neither when its pictures and letters are seen for the first time nor later.

static void closeAll(Node& below) {
    const std::vector<std::shared_ptr<Node>> children(below.getChildren().begin(), below.getChildren().end());
    for (auto& child : children)
        if (auto* view = dynamic_cast<BaseView*>(child.get()))
            view->close();
        else
            closeAll(*child);
}

// The slowest frame until everything stands there, with the answers that the room asked for.
static double open(Player& player, const Module& room) {
    double worst = playFrame(room.open);
    for (int frame = 1; frame < 20; frame++) {
        player.server.settle();
        worst = std::max(worst, playFrame());
    }
    if (viewsManager().getCurrentSceneName() != "MainScene") engine().stage.pop();
    closeAll(*engine().stage.getScene());
    player.pass(0.5);
    return worst;
}

static void openEveryRoom(benchmark::State& state) {
    double slowest = 0, again = 0;
    for (auto _ : state)
        for (size_t i = 0, count = 1; i < count; i++) {
            // Each in a town of its own, so that nothing of it has been seen.
            Player player;
            player.enterTown(Player::VETERAN);
            keepPictures(0);
            playFrame();
            count = app().rooms.modules.size();
            const Module& room = app().rooms.modules[i];
            const double first = open(player, room);
            again = std::max(again, open(player, room));
            char line[80];
            std::snprintf(line, sizeof line, "slowest: module %d %s", room.number, room.button.c_str());
            if (first > slowest) state.SetLabel(line);
            slowest = std::max(slowest, first);
        }
    state.counters["first_ms"] = slowest;
    state.counters["worst_ms"] = again;
}
BENCHMARK(openEveryRoom)->Unit(benchmark::kMillisecond)->Iterations(1);
