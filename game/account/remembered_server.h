#pragma once

#include "engine/base/json.h"
#include "game/session/user_default_util.h"

// The server that the player entered or chose last, as the login centre described it; nothing when there is
// none.
inline Value rememberedServer() {
    const Value server = readJsonOrNothing(UserDefaultUtil::getStringForKey("gameServer"));
    return server.isRecord() ? server : Value();
}

inline void rememberServer(const Value& server) {
    UserDefaultUtil::setStringForKey("gameServer", writeJson(server));
}
