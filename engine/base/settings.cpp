/*
 * Keeps texts in memory and in a JSON record on disk. set() changes memory first, then takes the
 * lock, reads the file anew and puts only the unwritten keys into it, so that what other windows
 * stored survives. Those keys wait until a write succeeds, and reread() leaves them alone
 * meanwhile.
 */
#include "engine/base/settings.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"

static Value readRecord(const std::string& text) {
    const Value stored = readJsonOrNothing(text);
    return stored.isRecord() ? stored : Value();
}

static void keep(Value& values, std::string_view key, std::string_view text) {
    values.set(key, text.empty() ? Value() : Value(text));
}

Settings::Settings(std::string path) : path(std::move(path)), values(Record()) {
    values.merge(readRecord(Files().read(this->path).value_or("")));
}

void Settings::reread(std::string_view key) {
    const Value stored = readRecord(Files().read(path).value_or(""));
    // Where nothing can be read, what is known stays.
    if (!stored.isNothing() && !unwritten.has(key)) keep(values, key, stored[key].text());
}

void Settings::set(std::string_view key, std::string_view text) {
    keep(values, key, text);
    // An empty text is stored as such, since a nothing would drop the key and the clearing would
    // never reach the file.
    unwritten.set(key, Value(text));
    const FileLock lock(path + ".lock");
    const std::string before = Files().read(path).value_or("");
    Value stored = readRecord(before);
    // A copy, because the changes below would otherwise show in values too.
    if (stored.isNothing()) stored = values.copy();
    for (const Value::Entry& one : unwritten.fields()) keep(stored, one.name(), one.value.text());
    const std::string after = writeJson(stored);
    if (after != before && !writeFile(path, after)) return logError("settings can't be written to " + path);
    unwritten = Record();
}
