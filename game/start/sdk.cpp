/*
 * Chooses the native call that starts the SDK from the platform and SDK_NAME, while ready waits
 * behind the callback named by READY.
 */
#include "game/start/sdk.h"

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/host/host.h"
#include "game/session/config.h"
#include "game/start/native_bridge.h"

using namespace NativeBridge;

static constexpr const char* READY = "onSdkInitComplete";

void startSdk(std::function<void()> ready) {
    // Set before a call goes out, so that an answer that comes at once is heard too.
    engine().host->callbacks[READY] = [ready](const Value&) {
        // A channel may say so twice.
        engine().host->callbacks[READY] = [](const Value&) {};
        ready();
    };
    const std::string& sdk = config().SDK_NAME;
    bool android = isPlatform("android"), apple = isPlatform("ios");
    if ((android || apple) && sdk == "qb") return callHost(AGGREGATOR, "initSdk", List{READY});
    if (apple) return callHost(CHANNEL, "initSdk", Record());
    if (android && sdk == "uc") return callHost(ACTIVITY, "initUc");
    if (android && sdk == "huawei") return callHost(ACTIVITY, "initSDKHuawei");
    if (android && sdk != "nosdk" && sdk != "huashuo" && sdk != "vivo")
        return logError("there is no channel " + sdk + " on Android, so the game can't start");
    // What gets here needs no native start, so the game gives the answer itself.
    engine().host->raise(READY);
}
