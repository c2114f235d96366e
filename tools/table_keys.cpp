#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "tools/words.h"

#include <algorithm>
#include <filesystem>
#include <iostream>
#include <map>

// Lists the columns of every data table in all_keys.json, for the people who edit the tables:
//     table_keys FOLDER_WITH_TABLES FOLDER_FOR_THE_LIST
// Names every table that can't be read, and then ends with 1.

// A row leaves out the columns without a value, so its columns are fitted in between those of the rows
// before.
static void addColumns(std::vector<std::string>& columns, const Value& row) {
    auto place = columns.begin();
    for (const Value::Entry& field : row.fields()) {
        auto known = std::ranges::find(columns, field.name());
        place = (known == columns.end() ? columns.insert(place, std::string(field.name())) : known) + 1;
    }
}

int main(int count, char** given) {
    const auto folders = readWords(count, given, "table_keys FOLDER_WITH_TABLES FOLDER_FOR_THE_LIST", 2, 2);
    std::map<int, std::string> tables;
    for (const auto& file : std::filesystem::directory_iterator(folders[0]))
        if (int number = std::atoi(file.path().stem().c_str())) tables[number] = file.path().string();

    bool allRead = true;
    Value list = Record();
    for (const auto& [number, path] : tables) {
        try {
            std::vector<std::string> columns;
            const Value rows = readJson(Files().require(path), path);
            for (const Value::Entry& row : rows.fields()) addColumns(columns, row.value);
            std::string joined;
            for (const std::string& column : columns) joined += (joined.empty() ? "" : ",") + column;
            list.set(std::to_string(number), joined);
        } catch (const Error& error) {
            std::cerr << error.what() << '\n';
            allRead = false;
        }
    }
    std::string target = folders[1] + "/all_keys.json";
    if (!writeFile(target, writeJson(list) + "\n")) {
        std::cerr << "can't write " << target << '\n';
        return 1;
    }
    return allRead ? 0 : 1;
}
