#include "engine/base/settings.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"

Settings::Settings(std::string path) : path(std::move(path)), values(Record()) {
    reread();
}

void Settings::reread() {
    // Where nothing can be read, what is known stays.
    const Value stored = readJsonOrNothing(Files().read(path).value_or(""));
    if (stored.isRecord()) values = stored;
}

void Settings::set(std::string_view key, std::string_view text) {
    const FileLock lock(path + ".lock");
    reread();
    if (get(key) == text) return;
    values.set(key, text.empty() ? Value() : Value(text));
    if (!writeFile(path, writeJson(values))) logError("settings can't be written to " + path);
}
