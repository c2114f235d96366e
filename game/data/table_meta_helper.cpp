/*
 * Reads tables from JSON files on demand, keeps them by number, and hands out rows, lists or maps
 * of them. readFrom has to come first; after that every lookup goes through getData, which reads a
 * table once and then returns the kept one. getData gives the shared table itself, while the row
 * lookups here copy what they return. forgetPlayer drops the tables that carry a player's state,
 * so the next request reads them afresh.
 */
#include "game/data/table_meta_helper.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"

#include <algorithm>
#include <unordered_map>

namespace TableMetaHelper {

// The tables into whose rows features write the player's own state.
static constexpr int WITH_PLAYER_STATE[] = {DIC_COPY_POINT, DIC_COPY_ELITE, DIC_COPY_HERO, DIC_EXPLORE,
                                            DIC_MALL_OUTFIT_CONFIG};

// Not owned: the Files given to readFrom must live as long as tables may be asked for.
static const Files* source = nullptr;
static std::unordered_map<int, Value> loaded;

// Dropping what is loaded makes later requests read from the new place instead of returning tables
// of the old one.
void readFrom(const Files& files) {
    source = &files;
    loaded.clear();
}

// A feature that starts writing into the rows of another table must add that table to the list, or
// its state would last into the next session.
void forgetPlayer() {
    for (int table : WITH_PLAYER_STATE) loaded.erase(table);
}

// Which row of a damaged table can't be read. A table has one row a line, so a line tells.
static std::string damagedRow(std::string_view text) {
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find('\n'));
        // The last line has no line break after it, so its size plus one would reach past the end
        // of the text.
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        if (line.ends_with(',')) line.remove_suffix(1);
        // Braces make a record of the single line: "12":{"a":1} becomes {"12":{"a":1}}. Lines that
        // don't begin with a quote, such as a lone brace, are passed over.
        if (line.starts_with('"') && readJsonOrNothing("{" + std::string(line) + "}").isNothing())
            return ", row " + std::string(line.substr(0, line.find(':')));
    }
    return {};
}

// Any failure is thrown again with the damaged row added, if one can be found.
static Value readTable(const std::string& name) {
    if (!source) throw Error(name + " is asked for before the start has said where tables are");
    try {
        return requireJson(*source, name, [&](const Value& table) {
            // Where the program came with rows, it counts on some.
            const auto ownHasRows = [&] {
                return !requireJson(Files(), source->findAll(name).back()).empty();
            };
            // An empty table passes only if the last file found under that name is empty too.
            if (!table.isRecord() || (table.empty() && ownHasRows())) throw Error("it holds no rows");
            for (const Value::Entry& row : table.fields())
                if (!row.value.isRecord()) throw Error("row " + std::string(row.name()) + " has no columns");
        });
    } catch (const Error& error) {
        throw Error(error.what() + damagedRow(source->read(name).value_or("")));
    }
}

// A table is kept only after it was read in full. A failed one throws before that, so the next
// request tries again.
Value getData(const Value& table) {
    int number = table.integer();
    if (auto known = loaded.find(number); known != loaded.end()) return known->second;
    Value rows = readTable("res/data/" + std::to_string(number) + ".json");
    loaded[number] = rows;
    return rows;
}

// The two are equal and of the same kind: a column of texts never matches a number.
static bool same(const Value& column, const Value& wanted) {
    return column.isText() == wanted.isText() && column == wanted;
}

template <class Test>
static Value copiesWhere(const Value& table, Test test) {
    Value rows = getData(table);
    Value found = List();
    for (const Value::Entry& row : rows.fields())
        if (test(row.value)) found.add(row.value.copy());
    return found;
}

// By "id" the row is found directly by its key, and id1 plays no part. Any other column is
// scanned, and the second condition counts only if both its value and its name are given. An id
// that is there but not numeric is an Error, not a missing row.
Value getRow(const Value& table, const Value& id, std::string_view idName, const Value& id1,
             std::string_view id1Name) {
    if (table.isNothing() || id.isNothing()) return {};
    if (!id.isNumeric())
        throw Error("table " + table.text() + " has no row named \"" + id.text() + "\", only numbers");
    const Value rows = getData(table);
    // The number is written anew as text, because that is how the keys stand in the table.
    if (idName == "id") return rows[numberToString(id.number())].copy();
    bool both = !id1.isNothing() && !id1Name.empty();
    for (const Value::Entry& row : rows.fields())
        if (same(row.value[idName], id.number()) && (!both || same(row.value[id1Name], id1)))
            return row.value.copy();
    return {};
}

// Compares with a plain ==, without the check of kinds that getRow makes through same.
Value filterRows(const Value& table, const Value& value, std::string_view key) {
    return copiesWhere(table, [&](const Value& row) { return row[key] == value; });
}

Value filterCanFightBoss(const Value& table, const Value& value, std::string_view key) {
    return copiesWhere(table, [&](const Value& row) { return row[key].number() <= value.number(); });
}

Value getDataInArray(const Value& table) {
    return copiesWhere(table, [](const Value&) { return true; });
}

// The chosen columns together must tell the rows apart, as each key holds one row.
Value getDataInMap(const Value& table, std::string_view keyName1, std::string_view keyName2,
                   std::string_view keyName3) {
    const Value rows = getData(table);
    Value map = Record();
    for (const Value::Entry& row : rows.fields()) {
        std::string key = row.value[keyName1].text();
        for (std::string_view further : {keyName2, keyName3})
            if (!further.empty()) key += "_" + row.value[further].text();
        map.set(key, row.value.copy());
    }
    return map;
}

Value getProperty(const Value& value, std::string_view key) {
    const Value rows = getData(DIC_PROPERTY);
    for (const Value::Entry& row : rows.fields())
        if (row.value[key] == value) return row.value.copy();
    return {};
}

} // namespace TableMetaHelper
