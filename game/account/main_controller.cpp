/*
 * Passes requests and pushes between the rooms registered in the app and the game socket. Rooms
 * register handlers, first requests and red point refreshes, and this code only runs through those
 * tables.
 */
#include "game/account/main_controller.h"

#include "engine/base/error.h"
#include "game/account/model_user.h"
#include "game/link/socket_controller.h"
#include "game/start/app.h"

#include <algorithm>

MainController::MainController() {
    GameSocket& socket = home.get<SocketController>().socket;
    for (auto& [service, handler] : app().rooms.pushes) socket.listenServiceEvent(service, handler);
    listen(Event::NOTIFY_MODULE_OPEN, [this](const Value& modules) { askForModules(modules); });
}

void MainController::askForModules(const Value& modules) {
    for (auto& [turn, first] : app().rooms.firstRequests)
        if (std::ranges::count(modules.items(), Value(first.module))) request(first.ask);
}

void MainController::cacheBaseData(std::function<void()> cached) {
    // A request without a module goes out every time, one with a module only when that module is
    // open.
    for (auto& [turn, first] : app().rooms.firstRequests)
        if (!first.module || home.get<ModelUser>().isModuleOpen(first.module)) request(first.ask);
    request([cached = std::move(cached)] { app().rooms.offered<LastRequest>()->ask(cached); });
}

void MainController::request(const std::function<void()>& data, bool isSecondTry) {
    auto heard = lifetime().guard([=, this](bool areAnswered) {
        // A first failure sends the same request once more, and a second one is given up. Only a
        // late success refreshes the red points, which may have been worked out without this data.
        if (!areAnswered && !isSecondTry) request(data, true);
        if (areAnswered && isSecondTry) checkRedTipsFromcacheBaseData();
    });
    byTheWay([&] { home.get<SocketController>().socket.askAll(data, heard); });
}

void MainController::checkRedTipsFromcacheBaseData() {
    for (auto& [turn, refresh] : app().rooms.redPoints) guarded("refreshing the red points", refresh);
}
