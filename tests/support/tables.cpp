/*
 * Loads game tables on demand and reports rows that break a rule, as test failures that let the
 * loop go on to the next row. A check turns its text of columns into Column objects, walks the
 * rows of their tables, takes ids out of a cell with idsIn and hands the verdict to expect. Rows
 * and column values are cached in the fixture, which the test framework makes anew for each test,
 * while the names of drawn things are read once for the whole process. The constructor must have
 * read the table descriptions before a check asks for rows.
 */
#include "tests/support/tables.h"

#include "engine/base/error.h"
#include "game/data/table_meta_helper.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

// Separators at the edges count: "a," gives "a" and "", and an empty text gives one empty part, so
// the result is never empty. The loop runs while start <= size for this reason.
std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> parts;
    for (size_t start = 0; start <= text.size();) {
        size_t end = std::min(text.find(separator, start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

std::string part(const std::string& text, char separator, size_t place) {
    const auto parts = split(text, separator);
    return place < parts.size() ? parts[place] : "";
}

// With the path "#:0", "5:1#7:2" first becomes "5:1" and "7:2", then "5" and "7". An empty path
// gives the whole text as the one id. Nothing gives no ids, but a text that is present and empty
// gives one empty id.
std::vector<std::string> idsIn(const Value& text, std::string_view path) {
    if (text.isNothing()) return {};
    std::vector<std::string> ids{text.text()};
    for (size_t i = 0; i < path.size(); i++) {
        // A digit belongs to the character before it and is a single one, so only parts 0 to 9 can
        // be chosen; -1 keeps all parts.
        int only = i + 1 < path.size() && isdigit(path[i + 1]) ? path[i + 1] - '0' : -1;
        std::vector<std::string> parts;
        for (const std::string& id : ids) {
            if (only < 0)
                std::ranges::copy(split(id, path[i]), std::back_inserter(parts));
            else
                parts.push_back(part(id, path[i], size_t(only)));
        }
        ids = parts;
        // Steps over the digit, which would otherwise be taken for a separator.
        if (only >= 0) i++;
    }
    return ids;
}

std::vector<int> numbers(const std::string& text) {
    std::vector<int> found;
    for (const std::string& run : split(text, ' ')) {
        int first = 0, last = 0, step = 1;
        // A lone number fills only `first`, so the range must be closed by hand; "1-3" fills two
        // and keeps step 1. A step has to be above zero for the loop below to end.
        if (std::sscanf(run.c_str(), "%d-%d/%d", &first, &last, &step) == 1) last = first;
        for (int number = first; number <= last; number += step) found.push_back(number);
    }
    return found;
}

namespace {
struct Column {
    int table;
    std::string name, path;

    // "19.baseNpcs#:0" becomes table 19, name "baseNpcs" and path "#:0"; atoi stops at the dot.
    // Only # : , and $ end a name, so a path has to begin with one of these.
    explicit Column(const std::string& text) : table(std::atoi(text.c_str())) {
        size_t start = text.find('.') + 1;
        size_t end = std::min(text.find_first_of("#:,$", start), text.size());
        name = text.substr(start, end - start);
        path = text.substr(end);
    }
};
} // namespace

static std::vector<Column> columnsIn(const std::string& text) {
    std::vector<Column> columns;
    for (const std::string& column : split(text, ' ')) columns.emplace_back(column);
    return columns;
}

// Without folder and ending.
static std::string stem(const std::string& file) {
    return std::filesystem::path(file).stem().string();
}

// Gathers names without folder and ending, the form in which isDrawn looks them up.
static std::set<std::string> readArt() {
    std::set<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "art")) {
        std::ifstream lines(file.path());
        for (std::string line; std::getline(lines, line);) {
            std::istringstream words(line);
            std::string name;
            words >> name;
            // A frame of a sheet begins with its name, everything else with what it is.
            if (!line.starts_with(' ')) words >> name;
            names.insert(stem(name));
            if (!line.starts_with("person ")) continue;
            // His head and his half-length figure may have a name of their own.
            std::string head;
            // "person a b" adds "a", "b" and "b_half"; with "#" or no third word, "a" and "a_half"
            // stand in.
            if (!(words >> head) || head == "#") head = name;
            names.insert({head, head + "_half"});
        }
    }
    return names;
}

Tables::Tables() {
    files.setSearchPaths({SOURCE_FOLDER});
    TableMetaHelper::readFrom(files);
}

// The entry is made before reading, so a table that fails is remembered with what it has and isn't
// reported again. References stay valid while other tables load, because a std::map doesn't move
// its elements; expectIds relies on that when it looks into a second table inside its loop.
const std::vector<Value>& Tables::rows(int table) {
    auto [known, isNew] = tables.try_emplace(table);
    if (!isNew) return known->second;
    try {
        const Value all = TableMetaHelper::getData(table);
        for (const Value::Entry& row : all.fields()) {
            if (row.value["id"].text() != row.name() && row.name() != "undefined")
                ADD_FAILURE() << "table " << table << ": row " << row.name() << " has another id";
            known->second.push_back(row.value);
        }
    } catch (const Error& error) {
        ADD_FAILURE() << error.what();
    }
    // expectTogether compares neighbours, so its result depends on this order.
    std::ranges::sort(known->second, {}, [](const Value& row) { return row["id"].number(); });
    return known->second;
}

// Collects the whole text of cells, without applying a path. Rows that lack the column add
// nothing, so an absent value doesn't pass for an empty one.
const Tables::Ids& Tables::valuesOf(const std::string& text) {
    auto [known, isNew] = values.try_emplace(text);
    if (!isNew) return known->second;
    const Column column(text);
    for (const Value& row : rows(column.table))
        if (row.has(column.name)) known->second.insert(row[column.name].text());
    return known->second;
}

// The values must meet in one and the same row.
bool Tables::hasRow(int table, std::initializer_list<std::pair<const char*, Value>> wanted) {
    return std::ranges::any_of(rows(table), [&](const Value& row) {
        return std::ranges::all_of(wanted, [&](const auto& pair) { return row[pair.first] == pair.second; });
    });
}

// An id that is empty or doesn't begin with a digit gets the answer for item "0".
bool Tables::isItem(const std::string& id) {
    return !TableMetaHelper::getPropData(id.empty() || !isdigit(id[0]) ? "0" : id).isNothing();
}

bool Tables::isDrawn(const std::string& file) {
    static const std::set<std::string> drawn = readArt();
    return drawn.contains(stem(file));
}

void Tables::expect(bool holds, int table, const Value& row, const std::string& what) {
    if (!holds) ADD_FAILURE() << "table " << table << ", row " << row["id"].text() << ": " << what;
}

// --- References

void Tables::expectIds(const std::string& columns, const std::string& in, const Ids& also) {
    for (const Column& column : columnsIn(columns))
        for (const Value& row : rows(column.table))
            for (const std::string& id : idsIn(row[column.name], column.path))
                expect(exists(in, id) || also.contains(id), column.table, row,
                       column.name + " names " + id + ", which is not in " + in);
}

void Tables::expectItems(const std::string& columns) {
    for (const Column& column : columnsIn(columns))
        for (const Value& row : rows(column.table))
            for (const std::string& id : idsIn(row[column.name], column.path))
                expect(isItem(id), column.table, row, column.name + " names " + id + ", which is no item");
}

void Tables::expectAwards(const std::string& columns) {
    for (const Column& column : columnsIn(columns))
        for (const Value& row : rows(column.table))
            for (const std::string& award : idsIn(row[column.name], "#$,"))
                expectAward(column.table, row, column.name, award);
}

// "1:2:800" looks up id 2 in kind 1. The fields from the third on are only checked to be digits.
// The count is tested first, so fields[1] is not touched in a shorter text.
void Tables::expectAward(int table, const Value& row, const std::string& column, const std::string& award) {
    auto fields = split(award, ':');
    bool isAward =
        (fields.size() == 3 || fields.size() == 4) && std::ranges::all_of(fields, [](const auto& field) {
            return !field.empty() && field.find_first_not_of("0123456789") == std::string::npos;
        });
    expect(isAward && !TableMetaHelper::getPropData(fields[1], "id", fields[0]).isNothing(), table, row,
           column + " awards \"" + award + "\", which is nothing");
}

// The setting is no row at hand, so a small record with the key as its id lets the message name
// it. Only "#" parts the awards here.
void Tables::expectAwardsInSetting(const char* key) {
    for (const std::string& award : idsIn(TableMetaHelper::getSystemByKey(key), "#"))
        expectAward(17, Record{{"id", key}}, "value", award);
}

void Tables::expectPrices(const std::string& columns) {
    for (const Column& column : columnsIn(columns))
        for (const Value& row : rows(column.table))
            for (const std::string& currency : idsIn(row[column.name], column.path))
                expect(TableMetaHelper::getRow(DIC_AWARD, currency).get("noBgIcon").isText(), column.table,
                       row, column.name + " asks for " + currency + ", which has no picture");
}

void Tables::expectArt(const std::string& columns) {
    for (const Column& column : columnsIn(columns))
        for (const Value& row : rows(column.table))
            for (const std::string& file : idsIn(row[column.name], column.path))
                expect(isDrawn(file), column.table, row,
                       column.name + " shows " + file + ", which nobody draws");
}

// --- Rows that the code asks for

void Tables::expectRows(int table, const std::string& ids) {
    for (int id : numbers(ids)) EXPECT_TRUE(hasRow(table, {{"id", id}})) << "table " << table << ": " << id;
}

void Tables::expectRows(int table, const char* first, const std::string& firstNumbers, const char* second,
                        const std::string& secondNumbers) {
    // Checks the full product: "1-2" with "1-3" asks for six rows.
    for (int a : numbers(firstNumbers))
        for (int b : numbers(secondNumbers))
            EXPECT_TRUE(hasRow(table, {{first, a}, {second, b}}))
                << "table " << table << ": " << first << " " << a << ", " << second << " " << b;
}

void Tables::expectSettings(const std::string& keys) {
    for (const std::string& key : split(keys, ' '))
        EXPECT_FALSE(TableMetaHelper::getSystemByKey(key).isNothing()) << key;
}

void Tables::expectTips(const std::string& keys) {
    for (const std::string& key : split(keys, ' '))
        EXPECT_FALSE(TableMetaHelper::getClientByKey(key).isNothing()) << key;
}

// --- Order

void Tables::expectUnique(int table, const std::vector<const char*>& columns) {
    // A row without the first column is passed over and its key not stored. The space after each
    // value keeps "1", "23" apart from "12", "3". `columns` must hold at least one name.
    Ids seen;
    for (const Value& row : rows(table)) {
        std::string key;
        for (const char* column : columns) key += row[column].text() + " ";
        expect(!row.has(columns[0]) || seen.insert(key).second, table, row,
               "has the same keys as another: " + key);
    }
}

void Tables::expectNoGaps(int table, const char* column, const std::vector<const char*>& within) {
    // Sets drop repeated numbers, so 1, 1, 2, 3 has no gap: 3 - 1 + 1 equals the size 3. With 1,
    // 2, 4 the span is 4 and the size 3, which fails. With `within` empty, all rows fall into one
    // group, which may start at any number.
    std::map<std::string, std::set<int>> numbers;
    for (const Value& row : rows(table)) {
        std::string part;
        for (const char* name : within) part += row[name].text() + " ";
        numbers[part].insert(row[column].integer());
    }
    for (const auto& [part, found] : numbers) {
        EXPECT_TRUE(within.empty() || *found.begin() == 1)
            << "table " << table << ", " << column << " of " << part;
        EXPECT_EQ(*found.rbegin() - *found.begin() + 1, int(found.size()))
            << "table " << table << ": a gap in " << column << " of " << part;
    }
}

// For a, a, b, a the last row fails: it differs from the current b, and a was seen before.
void Tables::expectTogether(int table, const char* column) {
    Ids ended;
    std::string current;
    for (const Value& row : rows(table)) {
        std::string now = row[column].text();
        expect(now == current || !ended.contains(now), table, row,
               std::string("breaks into a finished ") + column);
        ended.insert(current = now);
    }
}

// Compares only the numbers of pieces: with '|', "a|b|c" needs three pieces between commas in
// "something". An empty text counts as one piece.
void Tables::expectAnAwardForEachStage(int table, char betweenStages) {
    for (const Value& row : rows(table))
        expect(split(row["valueString"].text(), betweenStages).size() ==
                   split(row["something"].text(), ',').size(),
               table, row, "has not as many awards as stages");
}
