/*
 * Passes the player's id and name and the server's key to Android's native side; login may be
 * called at each entry to the town, as it does nothing once VOICE_LOGINSUCESS has come.
 */
#include "game/chat/voice_login.h"

#include "engine/base/json.h"
#include "game/account/model_user.h"
#include "game/session/config.h"
#include "game/start/native_bridge.h"

VoiceLogin::VoiceLogin() {
    listen(Event::VOICE_LOGINSUCESS, [this] { ifLoginSucess = true; });
}

void VoiceLogin::login() {
    if (ifLoginSucess || !NativeBridge::isPlatform("android")) return;
    const Value player = Record{{"uid", config().USER_ID}, {"nickname", model<ModelUser>().getName()}};
    NativeBridge::callHost(NativeBridge::ACTIVITY, "login",
                           List{writeJson(player), config().SERVER_CONFIG["serverKey"].text()});
}
