#include "game/start/app.h"

#include "engine/base/error.h"
#include "engine/engine.h"
#include "game/data/table_meta_helper.h"
#include "game/link/socket_controller.h"
#include "game/stage/alert_view.h"
#include "game/stage/loading_view.h"
#include "game/stage/views_manager.h"
#include "game/start/native_bridge.h"

#include <chrono>
#include <thread>

static App* current = nullptr;

// The pause between the end of a session and the channel's next login, in seconds.
static constexpr double RESTART_DELAY = 0.2;
// Whoever gets no frame for so many seconds has slept.
static constexpr double SLEEP = 5;

App& app() {
    if (!current) throw Error("the game hasn't been started");
    return *current;
}

Session& session() {
    return app().getSession();
}
ViewsManager& viewsManager() {
    return app().getViewsManager();
}

static Rooms withDoors(Rooms rooms) {
    int door = 0;
    for (Module& module : rooms.modules)
        if (module.open)
            module.open = [door = ++door, open = module.open] { viewsManager().enter(door, open); };
    return rooms;
}

App::App(Rooms given) : rooms(withDoors(std::move(given))) {
    if (current) throw Error("there can be only one app");
    current = this;
    TableMetaHelper::readFrom(engine().files);
    views = std::make_unique<ViewsManager>();
    engine().onIdle = [this](double seconds) { waitForLink(seconds); };
    engine().onFrame = [this](double seconds) { advance(seconds); };
}

App::~App() {
    engine().onFrame = {};
    engine().onIdle = {};
    engine().timers.cancel(restart);
    clearStage();
    // What was still asked for goes before what it stands on.
    engine().stage.forgetBuried();
    views.reset();
    session.reset();
    current = nullptr;
}

// --- Scenes

std::shared_ptr<Scene> App::make(const std::string& name, const Value& config) {
    auto found = rooms.scenes.find(name);
    if (found == rooms.scenes.end()) throw Error("no room has a scene " + name);
    return found->second(config);
}

void App::enterScene(const std::string& name, const Value& config, Transition transition) {
    engine().stage.replace(make(name, config), transition);
}

void App::pushScene(const std::string& name, const Value& config, Transition transition) {
    engine().stage.push(make(name, config), transition);
}

// The views first: whatever asks for another one while it closes finds no place for it.
void App::clearStage() {
    views->clear();
    engine().stage.clear();
}

// --- The running game

void App::run() {
    running = true;
    enterScene("LoginScene");
}

void App::showLoading() {
    auto door = LoadingView::getInstance();
    viewsManager().popup(door);
    door->show();
}

void App::exitLoading() {
    LoadingView::destroyInstance();
}

void App::reset() {
    if (!running) return;
    running = false;
    if (NativeBridge::isPlatform("android")) NativeBridge::callHost(NativeBridge::ANALYTICS, "logout");
    // Nothing of the old session calls back any more. The objects themselves may be in the middle of a call,
    // and go with the next frame.
    session->end();
    ended = std::exchange(session, std::make_unique<Session>());
    TableMetaHelper::forgetPlayer();
    // What the old session asks or waits for ends with it; a notice runs on above the next scene.
    AlertView::closeAll();
    views->getSystemLayer().stopActions();
    views->getSystemLayer().detach();
    clearStage();
    engine().stage.replace(std::make_shared<Scene>());
    views->clearCache(true);
    restart = engine().timers.after(RESTART_DELAY, [this] {
        if (onRestart) onRestart();
    });
}

void App::exit() {
    engine().quit();
}

void App::pollLink() {
    if (auto* controller = session->peek<SocketController>()) controller->socket.poll();
}

void App::waitForLink(double seconds) {
    if (auto* controller = session->peek<SocketController>())
        controller->socket.wait(seconds);
    else
        std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    pollLink();
}

void App::advance(double seconds) {
    ended.reset();
    pollLink();
    const double clock = engine().steadyClock(), slept = clock - std::exchange(lastFrame, clock);
    if (auto* controller = session->peek<SocketController>(); controller && slept > SLEEP)
        controller->socket.wakeUp();
    session->timers.advance(seconds);
}
