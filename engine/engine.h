#pragma once

#include "engine/base/files.h"
#include "engine/base/settings.h"
#include "engine/base/timers.h"
#include "engine/draw/renderer.h"
#include "engine/draw/textures.h"
#include "engine/draw/typesetter.h"
#include "engine/draw/window.h"
#include "engine/motion/motion_files.h"
#include "engine/scene/stage.h"
#include "engine/widgets/layout_files.h"

class Http;
class Host;
class Audio;
class Credentials;

// How the client is started.
struct StartOptions {
    // Where files are looked up first, and where the client may write; each ends in "/".
    std::vector<std::string> resources;
    std::string writable;
    // "linux", "android", "ios", "windows": what only one platform does can be reached on any machine.
    std::string platform = "linux";
    Size window{1080, 720};
    // Without one everything is drawn into memory.
    bool visible = true;
};

// Everything the game stands on, made once at the start: files, settings, window, pictures, stage, sound,
// network and the phone's native side. Knows nothing of the game.
class Engine {
public:
    explicit Engine(StartOptions options);
    ~Engine();

    const StartOptions options;
    Files files;
    Settings settings;
    Window window;
    Renderer renderer;
    Pictures pictures;
    MotionFiles motions;
    LayoutFiles layouts;
    Typesetter typesetter;
    // Calls that outlive every scene and every login.
    Timers timers;
    std::unique_ptr<Http> http;
    std::unique_ptr<Audio> audio;
    std::unique_ptr<Credentials> credentials;
    std::unique_ptr<Host> host;
    Stage stage;

    // Seconds since the epoch by the device's clock, which can be changed, and since some moment by one that
    // can't.
    double wallClock() const;
    double steadyClock() const;

    // One frame: first time passes, with input, network, timers and movement, then everything is drawn.
    void frame(double seconds) {
        advance(seconds);
        draw();
    }
    void advance(double seconds);
    void draw();
    // Runs frames in real time until quit.
    void run();
    void quit() { running = false; }
    // Called once a frame before everything else, for whoever keeps the game.
    std::function<void(double)> onFrame;
    // Called in the time that a frame leaves over, with how long that is: waits for what may come within, and
    // handles it at once. Again and again until the time is over.
    std::function<void(double seconds)> onIdle;
    // The back key of the device.
    std::function<void()> onBackKey;

private:
    void handle(const InputEvent& event);
    double pace() const;
    bool running = false;
    // Frames in a row that weren't shown, because pictures were missing.
    int heldBack = 0;
};

// The one engine of this process. Fails with an Error before it is made.
Engine& engine();
