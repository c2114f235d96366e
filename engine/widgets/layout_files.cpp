#include "engine/widgets/layout_files.h"

#include "engine/base/error.h"
#include "engine/base/json.h"

static constexpr const char* STYLES = "styles";
// So many styles may build on each other; more of them go in a circle.
static constexpr int DEEPEST = 8;

Value LayoutFiles::get(std::string_view name) {
    auto known = layouts.find(name);
    if (known == layouts.end())
        known = layouts.emplace(name, requireJson(files, "res/ui/" + std::string(name) + ".json")).first;
    return known->second;
}

Value LayoutFiles::style(std::string_view name) {
    auto known = styles.find(name);
    if (known != styles.end()) return known->second;
    Value whole = Record{};
    std::string next(name);
    for (int depth = 0; !next.empty(); depth++) {
        Value from = get(STYLES)[next];
        if (!from.isRecord() || depth > DEEPEST) throw Error("unknown style " + next);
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
