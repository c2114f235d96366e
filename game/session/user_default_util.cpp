/*
 * Reads and writes remembered texts, sending the password to the credentials store and every other
 * key to the settings. Flags are stored as texts through the same two functions.
 */
#include "game/session/user_default_util.h"

#include "engine/engine.h"
#include "engine/host/credentials.h"

static constexpr std::string_view PASSWORD = "pwd";

std::string UserDefaultUtil::getStringForKey(std::string_view key) {
    if (key != PASSWORD) return engine().settings.get(key);
    auto& credentials = *engine().credentials;
    // Earlier versions kept it with the other settings. It moves, and goes there once it lies here.
    if (std::string old = engine().settings.get(PASSWORD); !old.empty()) {
        // A password already in the store wins over the old copy.
        if (credentials.get("pwd").empty()) credentials.set("pwd", old);
        // The old copy goes only once the store confirms that it keeps one, so a failed write
        // loses nothing.
        if (credentials.isKept("pwd")) engine().settings.set(PASSWORD, "");
    }
    return credentials.get("pwd");
}

void UserDefaultUtil::setStringForKey(std::string_view key, std::string_view text) {
    if (key != PASSWORD) return engine().settings.set(key, text);
    // If the old copy stayed, clearing the password would bring it back at the next read.
    engine().settings.set(PASSWORD, "");
    engine().credentials->set("pwd", std::string(text));
}

bool UserDefaultUtil::getBoolForKey(std::string_view key) {
    return getStringForKey(key) == "true";
}

void UserDefaultUtil::setBoolForKey(std::string_view key, bool flag) {
    // False is stored as an empty text, so it reads the same as a key that was never set.
    setStringForKey(key, flag ? "true" : "");
}
