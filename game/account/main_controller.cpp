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
    for (auto& [turn, request] : app().rooms.firstRequests)
        if (std::ranges::count(modules.items(), Value(request.module))) byTheWay(request.ask);
}

void MainController::cacheBaseData(std::function<void()> cached) {
    for (auto& [turn, request] : app().rooms.firstRequests)
        if (!request.module || home.get<ModelUser>().isModuleOpen(request.module)) byTheWay(request.ask);
    byTheWay([&] { app().rooms.offered<LastRequest>()->ask(std::move(cached)); });
}

void MainController::checkRedTipsFromcacheBaseData() {
    for (auto& [turn, refresh] : app().rooms.redPoints) guarded("refreshing the red points", refresh);
}
