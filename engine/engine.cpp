#include "engine/engine.h"

#include "engine/base/clock.h"
#include "engine/base/error.h"
#include "engine/host/credentials.h"
#include "engine/host/desktop_host.h"
#include "engine/net/http.h"
#include "engine/sound/audio.h"

#include <chrono>
#include <thread>

static Engine* current = nullptr;

Engine& engine() {
    if (!current) throw Error("the engine hasn't been started");
    return *current;
}

// The game is drawn thirty times a second.
static constexpr double FRAME_SECONDS = 1.0 / 30;
// While nothing is drawn, time only has to go on for the timers, and to notice that somebody looks again.
static constexpr double UNSEEN_SECONDS = 0.15;
// After a pause (a phone that slept, a window that was dragged) time goes on, but doesn't jump.
static constexpr double LONGEST_FRAME = 0.25;
// What has just been opened is shown as a whole: a frame waits so long for its pictures, and so many frames
// are left out, while everything else goes on. Then what is missing appears when it is there.
static constexpr double PICTURE_SECONDS = 0.012;
static constexpr int MOST_HELD_BACK = 5;
static constexpr Size DESIGN{1080, 720};

Engine::Engine(StartOptions given)
    : options(std::move(given)),
      settings(options.writable + "settings.json"),
      window("云起", options.window, options.visible),
      renderer(files),
      pictures(files),
      motions(files),
      layouts(files),
      http(std::make_unique<Http>()),
      audio(std::make_unique<Audio>(files, options.writable + "sound.json")),
      credentials(Credentials::make()),
      host(std::make_unique<DesktopHost>()) {
    if (current) throw Error("there can be only one engine");
    current = this;
    files.setSearchPaths(options.resources);
    files.setWritablePath(options.writable);
    stage.setScreen(window.getPixels(), DESIGN);
    typesetter.setPixelsPerUnit(1 / stage.unitsPerPixel());
}

Engine::~Engine() {
    stage.clear();
    current = nullptr;
}

double Engine::wallClock() const {
    return ::wallClock();
}

double Engine::steadyClock() const {
    return ::steadyClock();
}

void Engine::handle(const InputEvent& event) {
    Vec2 point = stage.fromPixel(event.point);
    Writer* writer = stage.getWriter();
    auto write = [&](void (Writer::*hear)(const std::string&)) {
        if (!writer) return;
        stage.stayAwake();
        (writer->*hear)(event.text);
    };
    switch (event.kind) {
    case InputEvent::Kind::TouchBegan:
        return stage.touchBegan(point);
    case InputEvent::Kind::TouchMoved:
        return stage.touchMoved(point);
    case InputEvent::Kind::TouchEnded:
        return stage.touchEnded(point);
    case InputEvent::Kind::FocusLost:
        if (writer) writer->keepWord();
        return stage.touchCancelled();
    case InputEvent::Kind::Wheel:
        return stage.wheelTurned(point, event.notches);
    case InputEvent::Kind::Text:
        return write(&Writer::typed);
    case InputEvent::Kind::Composing:
        return write(&Writer::composing);
    case InputEvent::Kind::Key:
        return write(&Writer::keyPressed);
    case InputEvent::Kind::Back:
        return onBackKey ? onBackKey() : void();
    case InputEvent::Kind::Quit:
        return quit();
    case InputEvent::Kind::Resized:
        stage.fitInto(window.getPixels());
        return typesetter.setPixelsPerUnit(1 / stage.unitsPerPixel());
    }
}

void Engine::advance(double seconds) {
    if (onFrame) guarded("frame", [&] { onFrame(seconds); });
    for (const InputEvent& event : window.takeEvents()) guarded("input", [&] { handle(event); });
    http->poll();
    audio->poll();
    pictures.poll();
    timers.advance(seconds);
    stage.advance(seconds);
}

void Engine::draw() {
    if (!window.wantsFrame()) return;
    // Whoever steps through frames by hand sees them complete.
    heldBack = pictures.finish(running ? PICTURE_SECONDS : 3600) ? 0 : heldBack + 1;
    if (heldBack > 0 && heldBack <= MOST_HELD_BACK) return;
    renderer.begin(stage.getSize(), {0, 0, 0, 255});
    stage.draw(renderer);
    renderer.end();
    window.present();
}

double Engine::pace() const {
    const bool rests = !window.wantsFrame() && !http->busy() && !pictures.isLoading();
    return rests ? UNSEEN_SECONDS : FRAME_SECONDS;
}

// For the pace alone, whatever the game's own clocks say.
static double realSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void Engine::run() {
    running = true;
    double last = realSeconds(), next = last;
    while (running) {
        const double now = realSeconds();
        frame(std::min(now - last, LONGEST_FRAME));
        last = now;
        // One that comes a little late doesn't delay those after it.
        next = std::max(next + pace(), now);
        for (double left; running && (left = next - realSeconds()) > 0;)
            if (onIdle)
                guarded("idle time", [&] { onIdle(left); });
            else
                std::this_thread::sleep_for(std::chrono::duration<double>(left));
    }
}
