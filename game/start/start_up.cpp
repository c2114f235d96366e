#include "game/start/start_up.h"

#include "engine/engine.h"
#include "game/start/app.h"
#include "game/start/config.h"
#include "game/start/error_banner.h"
#include "game/start/native_bridge.h"
#include "game/start/sdk.h"
#include "game/start/user_default_util.h"

#include <sstream>

void setSearchPaths() {
    std::vector<std::string> paths;
    for (const std::string& root : engine().options.resources) {
        paths.push_back(root);
        paths.push_back(root + "res/");
    }
    std::istringstream versions(UserDefaultUtil::getStringForKey("version-paths"));
    for (std::string version; std::getline(versions, version, ',');) {
        double number = Value(version).number();
        if (number <= config().APP_VERSION) continue;
        std::string folder = engine().files.getWritablePath() + numberToString(number) + "/";
        paths.insert(paths.begin(), {folder, folder + "res/"});
    }
    engine().files.setSearchPaths(std::move(paths));
    engine().motions.forget();
}

static void startChannel() {
    startSdk([] { app().run(); });
}

void startUp() {
    showErrors();
    setSearchPaths();
    NativeBridge::install();
    if (NativeBridge::isPlatform("android")) NativeBridge::callHost(NativeBridge::ACTIVITY, "getDeviceModel");
    // What every window is built of.
    engine().pictures.loadSheet("plist/common");
    app().onRestart = startChannel;
    startChannel();
}
