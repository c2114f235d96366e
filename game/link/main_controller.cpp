/*
 * Connects what the rooms have registered in app().rooms with the running session. Pushes are
 * bound to the socket at construction, while first requests and red points wait until they are
 * called for.
 */
#include "game/link/main_controller.h"

#include "engine/base/error.h"
#include "game/partners/model_role.h"
#include "game/start/app.h"

MainController::MainController() {
    GameSocket& socket = home.get<SocketController>().socket;
    for (auto& [service, handler] : app().rooms.pushes) socket.listenServiceEvent(service, handler);
    listen(Event::SHOW_RED_CIRCLE, [this](const Value& verdict) {
        home.get<ModelRole>().setModuleOperateState(verdict["moudle"].integer(), verdict["isShow"].isYes());
    });
}

void MainController::cacheBaseData(std::function<void()> cached, std::function<void()> unanswered) {
    for (auto& [turn, request] : app().rooms.firstRequests) guarded("a room's first request", request);
    // Both callbacks belong to this request alone; nothing here waits for the answers to the
    // rooms' requests above.
    home.get<ModelRole>().reqListMercenary(std::move(cached), std::move(unanswered));
}

void MainController::checkRedTipsFromcacheBaseData() {
    for (auto& [turn, refresh] : app().rooms.redPoints) guarded("refreshing the red points", refresh);
}
