/*
 * Reads layouts as JSON by name and keeps each result until forget() empties the maps. Where
 * several files exist for one name, a newer one is first built with LayoutBuilder and compared
 * with the last one found. Styles come through the same path, and their chains are then flattened
 * into single records.
 */
#include "engine/widgets/layout_files.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/widgets/layout_builder.h"

static constexpr const char* STYLES = "styles";
// So many styles may build on each other; more of them go in a circle.
static constexpr int DEEPEST = 8;

Value LayoutFiles::get(std::string_view name) {
    if (auto known = layouts.find(name); known != layouts.end()) return known->second;
    const std::string file = "res/ui/" + std::string(name) + ".json";
    const std::vector<std::string> all = files.findAll(file);
    Value found = requireJson(files, file, [&](const Value& newer) {
        if (all.size() > 1) check(name, newer, requireJson(Files(), all.back()));
    });
    return layouts.emplace(name, std::move(found)).first->second;
}

// Whatever the program does with a panel it can do with every widget.
static void compare(const LayoutBuilder::Parts& newer, const LayoutBuilder::Parts& own) {
    // Names that only the newer one has don't matter. An own "panel" may have become a "button",
    // but not the other way round.
    for (auto& [name, kind] : own)
        if (auto found = newer.find(name); found == newer.end() || (found->second != kind && kind != "panel"))
            throw Error("there is no " + kind + " " + name);
}

void LayoutFiles::check(std::string_view name, const Value& newer, const Value& own) {
    if (name != STYLES)
        return compare(LayoutBuilder(*this).partsOf(newer), LayoutBuilder(*this).partsOf(own));
    // Every layout that builds on them must find what it knows.
    LayoutFiles withNewer(files), withOwn(files);
    // Filled in beforehand, so that get(STYLES) finds these values and doesn't come back to this
    // check.
    withNewer.layouts.emplace(STYLES, newer);
    withOwn.layouts.emplace(STYLES, own);
    for (const Value::Entry& style : own.fields()) {
        const Value styled = Record{{"name", style.name()}, {"style", style.name()}};
        compare(LayoutBuilder(withNewer).partsOf(styled), LayoutBuilder(withOwn).partsOf(styled));
    }
}

Value LayoutFiles::style(std::string_view name) {
    auto known = styles.find(name);
    if (known != styles.end()) return known->second;
    Value whole = Record{};
    std::string next(name);
    // Depth runs from 0 to 8, so a chain of nine styles passes and a circle ends with an Error at
    // the tenth.
    for (int depth = 0; !next.empty(); depth++) {
        Value from = get(STYLES)[next];
        if (!from.isRecord() || depth > DEEPEST) throw Error("unknown style " + next);
        // The nearer style is read first, so its fields win over those it builds on.
        for (auto& field : from.fields())
            if (!whole.has(field.name())) whole.set(field.name(), field.value);
        next = from["style"].text();
    }
    return styles.emplace(name, whole).first->second;
}

void LayoutFiles::forget() {
    layouts.clear();
    styles.clear();
}
