#include "game/start/start_up.h"

#include "engine/engine.h"
#include "game/data/table_meta_helper.h"
#include "game/start/app.h"
#include "game/start/diagnostics.h"
#include "game/start/error_banner.h"
#include "game/start/native_bridge.h"
#include "game/start/sdk.h"
#include "game/start/versions.h"

void searchIn(const std::vector<int>& updates) {
    std::vector<std::string> paths;
    for (const std::string& root : engine().options.resources) {
        paths.push_back(root);
        paths.push_back(root + "res/");
    }
    for (int version : updates) {
        std::string folder = engine().files.getWritablePath() + std::to_string(version) + "/";
        paths.insert(paths.begin(), {folder, folder + "res/"});
    }
    // Beside the program, for those who work on it.
    if (NativeBridge::isPlatform("windows")) paths.insert(paths.begin(), "Resource/");
    if (paths == engine().files.getSearchPaths()) return;
    engine().files.setSearchPaths(std::move(paths));
    // What was read so far may have become older than what is there now.
    engine().pictures.forget();
    engine().motions.forget();
    engine().layouts.forget();
    TableMetaHelper::readFrom(engine().files);
}

static void startChannel() {
    startSdk([] {
        auto versions = std::make_shared<Versions>();
        engine().stage.replace(versions);
        versions->run();
    });
}

void startUp() {
    showErrors();
    // Whatever an update has brought, the next one can be fetched: nothing up to there is built from any.
    searchIn({});
    NativeBridge::install();
    if (NativeBridge::isPlatform("android")) NativeBridge::callHost(NativeBridge::ACTIVITY, "getDeviceModel");
    // What every window is built of.
    engine().pictures.loadSheet("plist/common");
    showDiagnostics();
    app().onRestart = [] {
        searchIn({});
        startChannel();
    };
    startChannel();
}
