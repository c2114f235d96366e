// The data tables as the server reads them: each once, whatever the client does with its own.
#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "game/data/table_meta_helper.h"
#include "localserver/local_server.h"

// The lock covers the reading too, so two threads that ask at once for the same table read its
// file only once. An entry that is still nothing counts as unread: if the reading throws, it stays
// nothing and the next call tries again.
Value LocalServer::table(int number) {
    static std::mutex reading;
    static std::map<int, Value> tables;
    std::lock_guard guard(reading);
    Value& table = tables[number];
    const std::string path = SOURCE_FOLDER "res/data/" + std::to_string(number) + ".json";
    if (table.isNothing()) table = readJson(Files().require(path), path);
    return table;
}

Value LocalServer::row(int table, const Value& id) {
    return LocalServer::table(table)[id.text()];
}

// Walks the table and gives the first row that matches. Without a second column the first
// condition alone decides.
Value LocalServer::row(int table, const Value& value, std::string_view column, const Value& value2,
                       std::string_view column2) {
    for (const Value::Entry& row : LocalServer::table(table).fields())
        if (row.value[column] == value && (column2.empty() || row.value[column2] == value2)) return row.value;
    return {};
}

Value LocalServer::itemRow(const Value& item) {
    constexpr int TABLES[] = {DIC_PROP_EQUIPMENT, DIC_HAREM_PROP,        DIC_PROP_PARTNER,
                              DIC_PROP_COST,      DIC_PROP_XIN_FA_PIECE, DIC_PROP_EQUIPMENT_PIECE};
    const int kind = TableMetaHelper::getModelPropTypeIndex(item);
    // The kinds count from 1 and the array from 0: kind 2 leads to DIC_HAREM_PROP. Zero or less
    // gives nothing.
    return kind > 0 ? row(TABLES[kind - 1], item) : Value();
}

Value LocalServer::setting(std::string_view key) {
    const Value found = row(DIC_SYSTEM, key, "paramKey");
    if (found.isNothing()) reportMissing("parameter missing: " + std::string(key));
    return found["value"];
}
