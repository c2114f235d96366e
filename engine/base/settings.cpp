#include "engine/base/settings.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"

Settings::Settings(std::string path) : path(std::move(path)) {
    Files files;
    auto stored = files.read(this->path);
    if (stored) values = readJsonOrNothing(*stored);
    if (!values.isRecord()) values = Record();
}

void Settings::set(std::string_view key, std::string_view text) {
    if (get(key) == text) return;
    values.set(key, text.empty() ? Value() : Value(text));
    if (!writeFile(path, writeJson(values))) logError("settings can't be written to " + path);
}
