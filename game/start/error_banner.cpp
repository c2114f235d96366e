/*
 * Installs the handler that logs an error and, on Android with a scene on stage, shows it as a red
 * banner or hands it to the reporter that a room offers.
 */
#include "game/start/error_banner.h"

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/label.h"
#include "game/session/config.h"
#include "game/start/app.h"
#include "game/start/native_bridge.h"

static constexpr int ABOVE_EVERYTHING = 10;
static constexpr TextStyle LETTERS{.size = 20, .color = {255, 0, 0, 255}};

// The banner on screen. The first touch anywhere takes it away.
class ErrorBanner : public Label {
public:
    explicit ErrorBanner(const std::string& text) : Label(text, LETTERS) {
        // The label hangs by its upper left corner from that of the screen.
        setAnchor(0, 1);
        setPosition(0, engine().stage.getSize().height);
        TouchListener anywhere;
        // Together with the false below, this lets the touch that removes the banner still reach
        // what lies under it.
        anywhere.swallow = false;
        anywhere.began = [this](const Touch&) {
            remove();
            return false;
        };
        listenToTouches(std::move(anywhere));
    }
};

void showErrors() {
    static Weak<ErrorBanner> shown;
    setErrorHandler([](const std::string& what, const std::string& message, const std::string& trace) {
        std::string line(40, '-');
        std::string banner = line + "\nGAME ERROR: " + what + ": " + message + "\n" + trace + line;
        logError(banner);
        Scene* scene = engine().stage.getScene();
        // While a banner is up, further errors are only logged. The weak pointer empties with the
        // banner, so the next error after it counts again.
        if (!NativeBridge::isPlatform("android") || shown || !scene) return;
        if (config().SDK_NAME == "nosdk") {
            auto made = std::make_shared<ErrorBanner>(banner);
            scene->addChild(made, ABOVE_EVERYTHING);
            shown = made.get();
        }
        if (auto* reporter = app().rooms.offered<ErrorReporter>()) reporter->report(banner);
    });
}
