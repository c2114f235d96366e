#pragma once

#include "engine/base/files.h"
#include "engine/base/value.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <string>
#include <vector>

// The tables of res/data/ refer to each other all the time. These checks follow the references and say which
// row of which table points nowhere; each room's stand in tests/tables/ROOM.cpp.
//
// Columns are named as in "14.npcTeam 83.npcTeam". Where a text holds more than an id, the path to the ids
// follows the name: each character takes the text apart, and a digit behind it keeps only that part of each
// piece. "19.baseNpcs#:0" is the first field of every entry.
class Tables : public testing::Test {
protected:
    using Ids = std::set<std::string>;

    Tables();

    // Every row, ordered by id; a table that can't be read counts as a fault once.
    const std::vector<Value>& rows(int table);
    // Whether a column holds that value in any row: exists("2.id", "205").
    bool exists(const std::string& column, const std::string& value) {
        return valuesOf(column).contains(value);
    }
    const Ids& valuesOf(const std::string& column);
    // A row of the table with these values.
    bool hasRow(int table, std::initializer_list<std::pair<const char*, Value>> wanted);
    static bool isItem(const std::string& id);
    // Whether art/ holds a picture, a figure or a sound of that name.
    static bool isDrawn(const std::string& file);

    static void expect(bool holds, int table, const Value& row, const std::string& what);

    // --- References

    // The ids in these columns stand in the other one. `also` are values that mean something else.
    void expectIds(const std::string& columns, const std::string& in, const Ids& also = {});
    void expectItems(const std::string& columns);
    // Awards like "1:2:800#2:7001:2" name things that exist.
    void expectAwards(const std::string& columns);
    void expectAward(int table, const Value& row, const std::string& column, const std::string& award);
    void expectAwardsInSetting(const char* key);
    // The currencies have a picture to stand beside the price.
    void expectPrices(const std::string& columns);
    // Pictures, figures and sounds are drawn.
    void expectArt(const std::string& columns);

    // --- Rows that the code asks for, by their numbers

    void expectRows(int table, const std::string& ids);
    // A row for each pair of numbers in two columns.
    void expectRows(int table, const char* first, const std::string& firstNumbers, const char* second,
                    const std::string& secondNumbers);
    static void expectSettings(const std::string& keys);
    static void expectTips(const std::string& keys);

    // --- Order

    // No two rows have the same values in these columns.
    void expectUnique(int table, const std::vector<const char*>& columns);
    // The column counts on without a gap: all rows together, or from 1 for each value of `within`.
    void expectNoGaps(int table, const char* column, const std::vector<const char*>& within = {});
    // Rows with the same value follow each other.
    void expectTogether(int table, const char* column);
    // "valueString" names as many stages as "something" has awards.
    void expectAnAwardForEachStage(int table, char betweenStages);

private:
    Files files;
    std::map<int, std::vector<Value>> tables;
    std::map<std::string, Ids> values;
};

// "1-3 7 10-30/10" are 1, 2, 3, 7, 10, 20 and 30.
std::vector<int> numbers(const std::string& text);
std::vector<std::string> split(const std::string& text, char separator);
// One part of a text: the first is 0. Where there is none, "".
std::string part(const std::string& text, char separator, size_t place);
// What a path leads to.
std::vector<std::string> idsIn(const Value& text, std::string_view path);
