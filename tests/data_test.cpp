/*
 * Checks the lookups of TableMetaHelper, first against small tables that a test writes for itself
 * and then against the real ones. The helper keeps its tables outside the fixtures, so each
 * fixture points it at its own Files with readFrom() before anything is looked up. A table is read
 * at its first lookup and kept, which decides the order in many tests: write the file, ask, and
 * call readFrom() again if a changed file is to be noticed.
 */
#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "game/data/table_meta_helper.h"
#include "tests/support/faults.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

namespace fs = std::filesystem;
using namespace TableMetaHelper;

// Tables of a test's own, in a shipped folder and a newer update folder.
class DataTest : public testing::Test {
protected:
    // Leftovers of an interrupted run go first. The update folder stands before the shipped one in
    // the search paths, so its file wins where both have the same table.
    DataTest() {
        fs::remove_all(folder);
        files.setSearchPaths({(folder / "update/").string(), (folder / "shipped/").string()});
        readFrom(files);
    }
    ~DataTest() override { fs::remove_all(folder); }

    // The file is named after the table's number. It may be written after readFrom(), since
    // nothing is read before the first lookup.
    void ship(int table, const std::string& rows, const std::string& where = "shipped") {
        writeFile((folder / where / "res/data" / (std::to_string(table) + ".json")).string(), rows);
    }

    fs::path folder = fs::temp_directory_path() / "data";
    Files files;
};

TEST_F(DataTest, findsRowsByIdAndByColumns) {
    ship(9, R"({"5001": {"id": 5001, "peopleId": 1, "name": "7"}, "5002": {"id": 5002, "peopleId": 2}})");
    ship(3, R"({"1": {"id": 1, "level": 10, "starKey": 3}, "2": {"id": 2, "level": 10, "starKey": 4}})");

    // A number, its numeral and a numeral with a leading zero all mean the same id, and the table
    // too may be given as text.
    const Value ids = List{5002, "5002", "05002"};
    for (const Value& id : ids.items()) {
        EXPECT_EQ(getRow(DIC_PROP_PARTNER, id)["peopleId"], 2);
        EXPECT_EQ(getRow("9", id)["peopleId"], 2);
    }
    // Further arguments name the columns to search, in pairs of value and column; with two pairs
    // both must match, as only row 2 has level 10 and starKey 4.
    EXPECT_EQ(getRow(DIC_PROP_PARTNER, 1, "peopleId")["id"], 5001);
    EXPECT_EQ(getRow(DIC_LEVEL, 10, "level", 4, "starKey")["id"], 2);

    EXPECT_TRUE(getRow(DIC_PROP_PARTNER, 5003).isNothing());
    EXPECT_TRUE(getRow(DIC_PROP_PARTNER, {}).isNothing());
    EXPECT_TRUE(getRow(DIC_PROP_PARTNER, 7, "name").isNothing()) << "a column of texts has no numbers";
    // An id that is merely unknown gives nothing, but a text that is no number can't be an id and
    // throws.
    EXPECT_THROW(getRow(DIC_PROP_PARTNER, "PAY_SCALE"), Error);

    // Here the text "10" matches a column of numbers. A search without a match gives an empty
    // list, not nothing, so its result can be walked through unchecked.
    EXPECT_EQ(filterRows(DIC_LEVEL, "10", "level").size(), 2u);
    EXPECT_TRUE(filterRows(DIC_LEVEL, 11, "level").isList());
    EXPECT_EQ(filterCanFightBoss(DIC_LEVEL, "3", "starKey").size(), 1u);
    // The keys are the values of both columns joined by an underscore.
    const Value map = getDataInMap(DIC_LEVEL, "level", "starKey");
    EXPECT_EQ(map["10_4"]["id"], 2);
}

TEST_F(DataTest, handsOutCopiesAndForgetsThePlayerWithTheSession) {
    ship(
        41,
        R"({"1": {"id": 1, "mallType": 1, "fatherKey": 7101}, "2": {"id": 2, "mallType": 1, "conditions": "5:9"}})");
    // A row from getRow() is the caller's own: what is set on it never reaches the table.
    Value copy = getRow(DIC_MALL_OUTFIT_CONFIG, 1);
    copy.set("haveCount", 5);
    EXPECT_FALSE(getRow(DIC_MALL_OUTFIT_CONFIG, 1).has("haveCount"));

    // Shop rows are the exception. What is set on them shows up in later lookups, and this is how
    // the number bought is remembered until forgetPlayer().
    Value good = getShopData(1, true)[0];
    good.set("haveCount", 3);
    EXPECT_EQ(getRow(DIC_MALL_OUTFIT_CONFIG, 1)["haveCount"], 3);
    EXPECT_EQ(getShopData(1, false)[0]["id"], 2);

    forgetPlayer();
    EXPECT_FALSE(getRow(DIC_MALL_OUTFIT_CONFIG, 1).has("haveCount"));
}

TEST_F(DataTest, readsTheNewestFileOnceAndNamesADamagedRow) {
    ship(100, R"({"1": {"id": 1, "msg": "旧"}})");
    ship(100, R"({"1": {"id": 1, "msg": "新"}})", "update");
    EXPECT_EQ(getSystemOperateMsg(1).text, "新");
    // The answer must come from memory now; reading again would fall back to the shipped file and
    // its older text.
    fs::remove(folder / "update/res/data/100.json");
    EXPECT_EQ(getSystemOperateMsg("1").text, "新");
    // An unknown number still gives a usable message, with a general text and a record for its
    // row.
    EXPECT_EQ(getSystemOperateMsg(55).text, "操作失败");
    EXPECT_TRUE(getSystemOperateMsg(55).row.isRecord());

    // The doubled comma breaks row 2 only, and the error has to name that row as well as the file.
    ship(17, "{\n\"1\": {\"id\": 1},\n\"2\": {\"id\": 2,,},\n\"3\": {\"id\": 3}\n}");
    // Table 17 is asked for twice and must fail both times, so a failed reading isn't kept as an
    // empty table. Table 18 has no file at all.
    for (auto [table, named] :
         {std::pair(17, "17.json"), std::pair(17, "row \"2\""), std::pair(18, "18.json")})
        try {
            getData(table);
            ADD_FAILURE() << "table " << table << " was read";
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find(named), std::string::npos) << error.what();
        }
    EXPECT_FALSE(getData(DIC_SYSTEM_OPERATE_MESSAGE).isNothing());
}

TEST_F(DataTest, aTableWithoutRowsReplacesNone) {
    ship(116, R"({"1": {"id": 1, "content": "有"}})");
    ship(116, "{}", "update");
    // The empty update is passed over in favour of the shipped rows.
    EXPECT_EQ(getLoadingContent(), "有");
    ship(116, "{}");
    // Makes the helper forget the rows it has kept; otherwise the old text would come again.
    readFrom(files);
    EXPECT_EQ(getLoadingContent(), "");
}

// What the shipped tables answer to the lookups that know them.
class ShippedTables : public testing::Test {
protected:
    // Reads the tables of the source tree, so the numbers expected below change along with those
    // tables.
    ShippedTables() {
        files.setSearchPaths({SOURCE_FOLDER});
        readFrom(files);
    }
    Files files;
};

TEST_F(ShippedTables, settingsTipsAndDailyCounts) {
    EXPECT_EQ(getSystemByKey("PAY_SCALE"), 10);
    EXPECT_TRUE(getSystemByKey("NO_SUCH_KEY").isNothing());
    // Accounts for the fault that the unknown key has just reported.
    expectFault("parameter missing: NO_SUCH_KEY");
    EXPECT_EQ(getClientByKey("Arena_Tie_OnFight"), "平局");
    EXPECT_EQ(getSystemOperateMsg(105).text, "体力不足");
    EXPECT_EQ(getTeamValues().front(), 12);

    // The count goes by the VIP level reached and needn't change with each one: 3 and 4 both give
    // 2, 12 and 15 both give 6. Type 3 at level 1 gives 0.
    struct {
        int type, vipLevel, count;
    } counts[] = {{1, 3, 2}, {1, 4, 2}, {1, 11, 4}, {1, 12, 6}, {1, 15, 6}, {8, 2, 3}, {3, 1, 0}};
    for (auto [type, vipLevel, count] : counts)
        EXPECT_EQ(getVipNum(type, vipLevel), count) << "type " << type << " at VIP " << vipLevel;
}

TEST_F(ShippedTables, findWhatAnAwardNames) {
    struct {
        const char* type;
        int id;
        bool known;
    } awards[] = {{"2", 7101, true}, {"2", 5001, true}, {"2", 1000, false}, {"2", 10000, false},
                  {"1", 14, true},   {"3", 1, true},    {"6", 1, false}};
    for (auto [type, id, known] : awards)
        EXPECT_EQ(getPropData(id, "id", type)["id"] == id, known) << type << ":" << id;
    // Throws away what the unknown awards above have logged, so that the next takeLog() holds this
    // lookup alone. Without a type given, the message speaks of type 2.
    takeLog();
    getPropData(1000, "fatherKey");
    EXPECT_NE(takeLog().find("道具类型2, 获取不到道具:fatherKey=1000"), std::string::npos);
}

TEST_F(ShippedTables, dialoguesComeInOrderAndOneLineAtATime) {
    const Value dialogues = getExploreDuiBai(2);
    ASSERT_GT(dialogues.size(), 0u);
    for (const Value& dialogue : dialogues.items())
        for (size_t i = 1; i < dialogue.size(); i++)
            EXPECT_LT(dialogue[int(i) - 1]["dialogueId"].number(), dialogue[int(i)]["dialogueId"].number());

    std::set<std::string> lines;
    // The line is drawn by chance, so many draws are needed to see more than one. A `#` in a line
    // would mean that the text wasn't split.
    for (int i = 0; i < 100; i++) lines.insert(getDaTiDuiBai(3).text());
    EXPECT_GT(lines.size(), 1u);
    for (const std::string& line : lines) EXPECT_EQ(line.find('#'), std::string::npos) << line;
    EXPECT_TRUE(getDaTiDuiBai(99).isNothing());

    std::set<std::string> hints;
    // With 17 hints and even odds, a given hint is missed by all 1000 draws with a chance of
    // (16/17)^1000, which is practically never.
    for (int i = 0; i < 1000; i++) hints.insert(getLoadingContent());
    EXPECT_EQ(hints.size(), 17u);
    EXPECT_FALSE(hints.contains(""));
}

TEST_F(DataTest, aSkippedStoryCountsOneAnswerOfEveryLaterChoice) {
    ship(68, R"({
"1": {"id": 1, "group": 301, "seq": 1, "stepTo": "走,302,0#留,303,0"},
"2": {"id": 2, "group": 301, "seq": 2, "stepTo": "走,302,0#留,303,0#睡,304,0"},
"3": {"id": 3, "group": 302, "seq": 1, "intimates": "10002,5"},
"4": {"id": 4, "group": 303, "seq": 1, "intimates": "10002,9"},
"5": {"id": 5, "group": 304, "seq": 1, "intimates": "10002,1"},
"6": {"id": 6, "group": 401, "seq": 1, "stepTo": "走,302,0#留,303,0"}})");
    // Each call picks one way through the story and gives the one line it leads to, here from
    // group 302 or 303. A hundred calls make it all but certain that both turn up.
    std::set<int> granted;
    for (int i = 0; i < 100; i++) {
        const Value lines = getStoryIntymacy(301, 1);
        ASSERT_EQ(lines.size(), 1u);
        granted.insert(lines[0]["id"].integer());
    }
    // Row 5, which only the third option of row 2 leads to, never comes. Asked from seq 2 on,
    // there is no line left to count.
    EXPECT_EQ(granted, (std::set{3, 4}));
    EXPECT_EQ(getStoryIntymacy(301, 2).size(), 0u);
}
