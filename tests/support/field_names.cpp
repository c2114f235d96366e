#include "tests/support/field_names.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/value.h"

#include <algorithm>
#include <filesystem>
#include <mutex>
#include <unordered_set>

namespace fs = std::filesystem;
using Names = std::unordered_set<std::string>;

// What writes the field whose name follows.
static constexpr std::string_view WRITERS[] = {"set(", "listOf(", "own(", "shared("};

// Names of fields are words; anything else is the number of a row or the key of a player.
static bool isName(std::string_view text) {
    auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
    auto isWord = [&](char c) { return isLetter(c) || (c >= '0' && c <= '9'); };
    return !text.empty() && isLetter(text[0]) && std::ranges::all_of(text, isWord);
}

// Columns that a table may have, though no row here does. It is enough that they stand in a source.
[[maybe_unused]] static constexpr const char* OPTIONAL[] = {"embattleTips", "explosionEff", "offsetX",
                                                            "offsetY"};

// Whether the quoted word behind this is only asked for there, or names a widget: mail["name"], find("name").
static bool isAsked(std::string_view before) {
    before = before.substr(0, before.find_last_not_of(" \n") + 1);
    if (before.ends_with('[')) return true;
    auto writes = [&](std::string_view writer) { return before.ends_with(writer); };
    return before.ends_with('(') && std::ranges::none_of(WRITERS, writes);
}

static void collect(const std::string& text, Names& names) {
    const std::string_view whole = text;
    for (size_t quote = text.find('"'); quote != text.npos; quote = text.find('"', quote + 1)) {
        // Also inside a longer text, where JSON stands in the sources.
        const size_t end = text.find_first_of("\"\n\\", quote + 1);
        const std::string_view word = whole.substr(quote + 1, end - quote - 1);
        if (isName(word) && !isAsked(whole.substr(0, quote))) names.emplace(word);
    }
}

static Names readNames() {
    Names names;
    for (const char* folder : {"engine", "game", "localserver", "tests", "tools", "res"})
        for (const auto& file : fs::recursive_directory_iterator(std::string(SOURCE_FOLDER) + folder))
            if (file.is_regular_file()) collect(Files().read(file.path().string()).value_or(""), names);
    return names;
}

// Some are made of a word and a number: "resource_" + id.
static bool isKnown(std::string_view name) {
    static const Names known = readNames();
    const std::string_view word = name.substr(0, name.find_last_not_of("0123456789") + 1);
    return known.contains(std::string(name)) || known.contains(std::string(word));
}

static void onMissing(std::string_view name) {
    static std::mutex lock;
    std::lock_guard guard(lock);
    static Names told;
    if (!isName(name) || isKnown(name) || !told.emplace(name).second) return;
    guarded("a field", [&] { throw Error("nobody writes a field \"" + std::string(name) + "\""); });
}

void watchFieldNames() {
    Value::onMissing = onMissing;
}
