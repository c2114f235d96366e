// The data tables as the server reads them: each once, whatever the client does with its own.
#include "game/data/tables.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "localserver/local_server.h"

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

Value LocalServer::row(int table, const Value& value, std::string_view column, const Value& value2,
                       std::string_view column2) {
    for (const Value::Entry& row : LocalServer::table(table).fields())
        if (row.value[column] == value && (column2.empty() || row.value[column2] == value2)) return row.value;
    return {};
}

Value LocalServer::setting(std::string_view key) {
    return row(DIC_SYSTEM, key, "paramKey")["value"];
}
