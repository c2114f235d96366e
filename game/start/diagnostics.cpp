/*
 * Shows the frame rate as a label in the system layer, which outlives changes of scene, and logs
 * the memory of pictures from a repeating timer. Both run without a handle to stop them, and a
 * second call of showDiagnostics would add a second pair.
 */
#include "game/start/diagnostics.h"

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/label.h"
#include "game/session/config.h"
#include "game/stage/views_manager.h"

#include <cstdio>

// Above messages and the bands of tall screens.
static constexpr int ORDER = 1000;
static constexpr double LOOKS_EVERY = 0.5;

// Frames a second, and what the last one took of the graphics card.
class FrameRate : public Label {
public:
    FrameRate() : Label("", {.size = 18}) {
        setName("frameRate");
        setAnchor(0, 0);
        eachFrame([this](double) { count(); });
    }

private:
    void count() {
        frames++;
        const double now = engine().steadyClock(), passed = now - since;
        // The rate is an average over at least half a second: 30 frames in 0.5 s read as 60.0 fps.
        // Batches and quads are not averaged; they are the renderer's counts at this moment.
        if (passed < LOOKS_EVERY) return;
        const auto [quads, batches] = engine().renderer.counts();
        char text[64];
        std::snprintf(text, sizeof text, "%.1f fps, %d batches, %d quads", frames / passed, batches, quads);
        setText(text);
        since = now;
        frames = 0;
    }
    double since = engine().steadyClock();
    int frames = 0;
};

void showDiagnostics() {
    if (config().DEBUG_FPS) viewsManager().getSystemLayer().addChild(std::make_shared<FrameRate>(), ORDER);
    if (config().DEBUG_MEM)
        engine().timers.every(config().DEBUG_MEM_INTERVAL, [] {
            char text[64];
            std::snprintf(text, sizeof text, "memory: %.1f MB of pictures", engine().pictures.megabytes());
            logInfo(text);
        });
}
