#include "engine/base/error.h"
#include "engine/base/files.h"
#include "game/data/table_meta_helper.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

// The tables refer to each other all the time. These checks follow every reference and say which row of which
// table points nowhere.

using Ids = std::set<std::string>;

static std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> parts;
    for (size_t start = 0; start <= text.size();) {
        size_t end = std::min(text.find(separator, start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

// "1-3 7 10-30/10" are 1, 2, 3, 7, 10, 20 and 30.
static std::vector<int> numbers(const std::string& text) {
    std::vector<int> found;
    for (const std::string& run : split(text, ' ')) {
        int first = 0, last = 0, step = 1;
        if (std::sscanf(run.c_str(), "%d-%d/%d", &first, &last, &step) == 1) last = first;
        for (int number = first; number <= last; number += step) found.push_back(number);
    }
    return found;
}

// A path leads to the ids in a column's text: each character takes the text apart, and a digit behind it
// keeps only that part of each piece. "#:0" is the first field of every entry.
static std::vector<std::string> idsIn(const Value& column, std::string_view path) {
    if (column.isNothing()) return {};
    std::vector<std::string> ids{column.text()};
    for (size_t i = 0; i < path.size(); i++) {
        int only = i + 1 < path.size() && isdigit(path[i + 1]) ? path[i + 1] - '0' : -1;
        std::vector<std::string> parts;
        for (const std::string& id : ids) {
            auto pieces = split(id, path[i]);
            if (only < 0)
                parts.insert(parts.end(), pieces.begin(), pieces.end());
            else
                parts.push_back(size_t(only) < pieces.size() ? pieces[size_t(only)] : "");
        }
        ids = parts;
        if (only >= 0) i++;
    }
    return ids;
}

// A column is named as in "14.npcTeam"; what follows the name is the path to its ids.
struct Column {
    int table;
    std::string name, path;

    Column(const std::string& text) : table(std::atoi(text.c_str())) {
        size_t start = text.find('.') + 1;
        size_t end = std::min(text.find_first_of("#:,$", start), text.size());
        name = text.substr(start, end - start);
        path = text.substr(end);
    }
    Column(const char* text) : Column(std::string(text)) {}
};

class TableReferences : public testing::Test {
protected:
    TableReferences() {
        files.setSearchPaths({SOURCE_FOLDER});
        TableMetaHelper::readFrom(files);
    }

    // Every row, ordered by id; a table that can't be read counts as a fault once.
    const std::vector<Value>& rows(int table) {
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
        std::ranges::sort(known->second, {}, [](const Value& row) { return row["id"].number(); });
        return known->second;
    }

    const Ids& valuesOf(const Column& column) {
        auto [known, isNew] = values.try_emplace({column.table, column.name});
        if (isNew)
            for (const Value& row : rows(column.table))
                if (row.has(column.name)) known->second.insert(row[column.name].text());
        return known->second;
    }
    bool exists(const Column& column, const std::string& value) { return valuesOf(column).contains(value); }

    // A row of the table with these values.
    bool hasRow(int table, std::initializer_list<std::pair<const char*, Value>> wanted) {
        return std::ranges::any_of(rows(table), [&](const Value& row) {
            return std::ranges::all_of(wanted,
                                       [&](const auto& pair) { return row[pair.first] == pair.second; });
        });
    }

    static void fault(int table, const Value& row, const std::string& what) {
        ADD_FAILURE() << "table " << table << ", row " << row["id"].text() << ": " << what;
    }
    static void expect(bool holds, int table, const Value& row, const std::string& what) {
        if (!holds) fault(table, row, what);
    }

    bool isItem(const std::string& id) {
        return !TableMetaHelper::getPropData(id.empty() || !isdigit(id[0]) ? "0" : id).isNothing();
    }

    void checkAward(int table, const Value& row, const std::string& column, const std::string& award) {
        auto fields = split(award, ':');
        bool isAward =
            (fields.size() == 3 || fields.size() == 4) && std::ranges::all_of(fields, [](const auto& field) {
                return !field.empty() && field.find_first_not_of("0123456789") == std::string::npos;
            });
        if (!isAward || TableMetaHelper::getPropData(fields[1], "id", fields[0]).isNothing())
            fault(table, row, column + " awards \"" + award + "\", which is nothing");
    }

    Files files;
    std::map<int, std::vector<Value>> tables;
    std::map<std::pair<int, std::string>, Ids> values;
};

TEST_F(TableReferences, everyTableIsThere) {
    for (int table : numbers("1-25 27 29-33 35-47 49-54 67-116 880-881"))
        EXPECT_FALSE(rows(table).empty()) << "table " << table;
}

TEST_F(TableReferences, awardsNameThingsThatExist) {
    const char* columns =
        "4.needString 7.priceString 8.priceString 9.priceString 10.priceString 52.priceString "
        "103.priceString 108.priceString 10.converts 11.something 33.something 42.something "
        "43.something 49.something 72.something 78.something 79.something 80.something "
        "85.something 88.something 90.something 92.something 93.something 97.something "
        "98.something 111.something 114.something 115.something 880.something 13.fulls "
        "14.doloopString 14.outputs 14.wipeouts 14.extraouts 14.flowerOutputs 16.outputs "
        "83.outputs 83.wipeouts 83.extraouts 83.firstString 96.outputs 96.wipeouts 96.extraouts "
        "20.clearSomething 20.buyString 20.buyPrice 30.rescues 30.secretlys 30.secretlyFials "
        "30.makeloves 35.rankSomething 35.sectionSomething 39.signSomething 39.sevenSomething "
        "47.needSomething 51.firstSomething 51.winSomething 75.depleteString 82.depletes "
        "84.depletes 88.depletes 82.occupyouts 82.helpouts 82.out4 82.out8 82.out12 82.defenseouts "
        "82.exploratouts 82.helpedouts 94.boxSomething 94.boxSomethingtemp 94.extraSomething "
        "105.award 105.exploreAward 106.award 106.pay 115.fromSomething 115.toSomething "
        "881.fromSomething 881.toSomething";
    for (const Column column : split(columns, ' '))
        for (const Value& row : rows(column.table))
            for (const std::string& award : idsIn(row[column.name], "#$,"))
                checkAward(column.table, row, column.name, award);

    for (const Value& row : rows(75)) {
        if (row["fateType"] == 2)
            for (const std::string& award : idsIn(row["something"], "$"))
                checkAward(75, row, "something", award);
        if (row["fateType"] == 1)
            expect(exists("1.id", idsIn(row["something"], ":0")[0]), 75, row, "something names no attribute");
    }
    for (const char* key : {"FIRST_PAY_SOMETHING", "CONTEST_LUCKY_BOXS", "SKILL_ONCE_PRICE"})
        for (const std::string& award : idsIn(TableMetaHelper::getSystemByKey(key), "#"))
            checkAward(17, Record{{"id", key}}, "value", award);
}

TEST_F(TableReferences, pricesHaveCurrenciesWithAPicture) {
    const char* prices = "41.priceString:0 52.priceString:1 20.buyPrice:1 92.something:1 115.something:1 "
                         "115.fromSomething:1 106.pay:1";
    for (const Column column : split(prices, ' '))
        for (const Value& row : rows(column.table))
            for (const std::string& currency : idsIn(row[column.name], column.path))
                expect(TableMetaHelper::getRow(DIC_AWARD, currency).get("noBgIcon").isText(), column.table,
                       row, column.name + " asks for " + currency + ", which has no picture");
}

TEST_F(TableReferences, everyIdExists) {
    struct {
        const char* to;
        // Values that stand for something else, or for a dialogue without lines.
        Ids also;
        const char* from;
    } references[] = {
        {"1.id",
         {},
         "3.additions#:0 6.additions#:0 7.additions#:0 15.additions#:0 20.additions#:0 44.additions#:0 "
         "110.additions#:0 111.additions#:0 112.additions#:0 2.attributes#:0 12.attributes#:0 "
         "109.attributes#:0 109.levelString#:0 109.stageString#:0"},
        {"31.id",
         {"2004", "2008", "2011", "2013", "2014", "21000", "90000", "90001", "90003", "99999999"},
         "49.gotoModule 80.gotoModule 93.gotoModule 880.gotoModule"},
        {"23.id",
         {},
         "2.commonSkills 2.powerSkills 2.passiveSkills 12.commonSkills 12.powerSkills 12.passiveSkills"},
        {"2.id", {"0"}, "6.baseId"},
        {"7.id", {}, "6.equips#"},
        {"2.id", {}, "15.baseId 44.owerKey 44.otherKeys: 9.peopleId 114.baseBeauty 76.partnerId"},
        {"19.id",
         {},
         "14.npcTeam 83.npcTeam 35.npcTeamKey 42.npcTeamKey 82.npcTeamKey 94.npcTeamKey 96.npcTeamKey "
         "16.monster 51.monster 20.monsters# 106.npcId 106.endNpcId"},
        {"12.id", {}, "106.cardNpcId 19.leader:0 19.baseNpcs#:0"},
        {"104.id", {}, "102.fatherKey 103.fatherKey"},
        {"97.qualityKey", {}, "104.quality"},
        {"98.qualityKey", {}, "104.quality"},
        {"109.id", {}, "108.fatherKey"},
        {"112.categoryKey", {}, "109.categoryKey"},
        {"110.qualityKey", {}, "109.quality"},
        {"111.qualityKey", {}, "109.quality"},
        {"79.id", {}, "41.mallType"},
        {"13.id", {}, "14.duplicate 83.duplicate 95.duplicate"},
        {"16.id", {}, "14.story 83.story 95.story"},
        {"96.id", {}, "95.firstKey 95.secondKey 95.thirdKey"},
        {"46.id", {}, "51.baseKey"},
        {"42.id", {}, "43.bossKey"},
        {"20.id", {}, "11.familyKey"},
        {"68.group", {}, "16.dialogId 68.stepTo#,1"},
        {"68.fightId", {}, "16.gameNpc"},
        {"68.group", {"0", "1", "2"}, "68.sign"},
        {"37.id", {"0"}, "68.roleId"},
        {"37.id", {}, "68.roleAdd#,0 30.storyNpcId"},
        {"30.storyNpcId", {}, "68.intimates,0"},
        {"69.id", {}, "68.scene 30.scene"},
        {"8.id", {}, "30.intyId"},
        {"18.id", {}, "30.loveLimit"},
        {"30.id", {}, "74.haremId 77.haremId 114.baseBeauty"},
        {"105.id", {}, "106.baseKey"},
        {"113.group", {"210"}, "114.dialogId 114.comTaskDialogId 113.stepTo#,1"},
        {"14.id", {}, "114.completeCondition:1"},
        {"76.id", {}, "75.destinyKey"},
        {"81.id", {}, "82.baseId"},
        {"82.id", {"0"}, "82.beforeKey"},
        {"89.id", {}, "94.sectionKey"},
    };
    for (const auto& [to, also, from] : references)
        for (const Column column : split(from, ' '))
            for (const Value& row : rows(column.table))
                for (const std::string& id : idsIn(row[column.name], column.path))
                    expect(exists(to, id) || also.contains(id), column.table, row,
                           column.name + " names " + id + ", which is not in " + to);
}

TEST_F(TableReferences, keysAreUniqueAndNumbersHaveNoGaps) {
    const std::pair<int, std::vector<const char*>> keys[] = {
        {4, {"fKey", "sKey"}},
        {6, {"baseId", "quality"}},
        {15, {"baseId", "reamIndex"}},
        {97, {"levelKey", "qualityKey"}},
        {110, {"levelKey", "qualityKey"}},
        {98, {"stageKey", "qualityKey"}},
        {111, {"stageKey", "qualityKey"}},
        {30, {"storyNpcId"}},
        {9, {"peopleId"}},
        {103, {"fatherKey"}},
        {108, {"fatherKey"}},
        {17, {"paramKey"}},
        {54, {"paramKey"}},
        {73, {"trigger"}},
        {70, {"guideId", "seq"}},
        {68, {"group", "seq"}},
        {113, {"group", "seq"}},
        {68, {"fightId"}},
    };
    for (const auto& [table, columns] : keys) {
        Ids seen;
        for (const Value& row : rows(table)) {
            std::string key;
            for (const char* column : columns) key += row[column].text() + " ";
            if (row.has(columns[0]) && !seen.insert(key).second)
                fault(table, row, "has the same keys as another: " + key);
        }
    }

    // What counts on without a gap, and within which columns.
    const std::tuple<int, const char*, std::vector<const char*>> runs[] = {
        {14, "id", {}},
        {16, "id", {}},
        {75, "id", {}},
        {76, "id", {}},
        {83, "id", {}},
        {95, "id", {}},
        {105, "id", {}},
        {116, "id", {}},
        {68, "seq", {"group"}},
        {97, "levelKey", {"qualityKey"}},
        {98, "stageKey", {"qualityKey"}},
        {110, "levelKey", {"qualityKey"}},
        {111, "stageKey", {"qualityKey"}},
        {74, "group", {"haremId", "intyLevel"}},
        {107, "group", {"exploreBaseKey"}}};
    for (const auto& [table, column, within] : runs) {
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
}

TEST_F(TableReferences, guideAndAssistantFitTogether) {
    for (int guide = 300; guide <= 321; guide++)
        EXPECT_TRUE(hasRow(70, {{"guideId", guide}, {"guideType", 1}})) << "guide " << guide;
    for (const Value& row : rows(70))
        expect((row["guideId"].integer() >= 300) == (row["guideType"] == 1), 70, row,
               "main line and branches are mixed up");
    for (const Value& row : rows(73)) {
        auto trigger = split(row["trigger"].text(), ':');
        expect(trigger[0] == "1" ? hasRow(70, {{"guideId", trigger[1]}, {"seq", trigger[2]}})
                                 : exists("14.id", trigger[1]),
               73, row, "waits for something that never comes: " + row["trigger"].text());
        expect(exists("2.anim", row["spine"].text()), 73, row, "its figure is no partner's");
    }
    for (const Value& row : rows(31))
        if (auto condition = split(row["conditions"].text(), ':'); condition[0] == "1")
            expect(exists("16.id", condition[1]), 31, row, "opens with a story that isn't there");
}

TEST_F(TableReferences, everyPartnerCanGrow) {
    Ids realms, raised;
    for (const Value& row : rows(4))
        if (row["sKey"] == 3) {
            realms.insert(row["fKey"].text());
            if (row["fKey"].number() > 0) raised.insert(row["fKey"].text());
        }
    EXPECT_FALSE(realms.empty()) << "table 4 has no grade 3";
    for (const Value& row : rows(4))
        if (row.has("nextKey"))
            expect(hasRow(4, {{"fKey", row["nextKey"]}, {"sKey", row["sKey"]}}), 4, row,
                   "its next realm is missing");

    for (const Value& partner : rows(2)) {
        const Value id = partner["id"], stars = partner["stars"];
        expect(!exists("12.id", id.text()), 2, partner, "its id is an NPC's too");
        expect(hasRow(9, {{"peopleId", id}, {"id", 5000 + id.integer()}}), 2, partner, "has no shard");
        for (int quality = 1; quality <= 10; quality++)
            expect(hasRow(6, {{"baseId", id}, {"quality", quality}}), 2, partner,
                   "no gear for a quality in table 6");
        for (const std::string& realm : raised)
            expect(hasRow(15, {{"baseId", id}, {"reamIndex", realm}}), 2, partner,
                   "no realm " + realm + " in table 15");
        for (const std::string& realm : realms)
            expect(hasRow(4, {{"fKey", realm}, {"sKey", stars}}), 2, partner,
                   "no realm " + realm + " in table 4");
        for (int type = 1; type <= 3; type++)
            expect(hasRow(47, {{"starKey", stars}, {"skillType", type}}), 2, partner,
                   "a skill can't rise in table 47");
    }
    for (const std::string& stars : valuesOf("2.stars"))
        for (int level = 1; level <= 100; level++)
            EXPECT_TRUE(hasRow(3, {{"level", level}, {"starKey", stars}}))
                << "table 3: level " << level << " of " << stars;
    for (const Value& row : rows(6))
        expect(split(row["equips"].text(), '#').size() == 6, 6, row, "a set has six pieces");
}

TEST_F(TableReferences, teamsStandOnNineDifferentPlaces) {
    for (const Value& team : rows(19)) {
        auto places = idsIn(team["leader"], "#:3");
        auto others = idsIn(team["baseNpcs"], "#:3");
        places.insert(places.end(), others.begin(), others.end());
        Ids different(places.begin(), places.end());
        expect(different.size() == places.size(), 19, team, "two stand on one place");
        for (const std::string& place : places)
            expect(place.size() == 1 && place >= "1" && place <= "9", 19, team, "no place " + place);
    }
    for (const Value& row : rows(24))
        expect(row["id"].number() < 2000, 24, row, "belongs to the arts' effects");
    for (const Value& row : rows(102))
        expect(row["id"].number() >= 2000, 102, row, "belongs to the skills' effects");
}

TEST_F(TableReferences, artsAndDivineEquipmentAreComplete) {
    for (const Value& art : rows(104)) {
        expect(exists("103.fatherKey", art["id"].text()), 104, art, "has no piece");
        auto shown = std::ranges::count_if(rows(102), [&](const Value& effect) {
            return effect["fatherKey"] == art["id"] && effect["show"] == 1;
        });
        expect(shown == 1, 104, art, "one effect shows, not " + std::to_string(shown));
    }
    std::map<std::string, Ids> sets;
    for (const Value& piece : rows(109)) {
        expect(exists("108.fatherKey", piece["id"].text()), 109, piece, "has no fragment");
        expect(sets[piece["categoryKey"].text()].insert(piece["position"].text()).second, 109, piece,
               "its slot is taken");
    }
    for (const auto& [set, slots] : sets)
        EXPECT_EQ(slots, (Ids{"1", "2", "3", "4", "5", "6"})) << "set " << set;
}

TEST_F(TableReferences, itemsSayWhereTheyComeFrom) {
    for (int table : {7, 10})
        for (const Value& row : rows(table))
            for (const std::string& item : idsIn(row["materials"], "#:0"))
                expect(isItem(item), table, row, "is made of " + item + ", which is no item");
    for (int table : {7, 9, 10, 29})
        for (const Value& row : rows(table))
            for (const std::string& way : idsIn(row["source"], "#")) {
                if (!way.starts_with("1:")) {
                    expect(std::atoi(way.c_str()) >= 2 && std::atoi(way.c_str()) <= 13, table, row,
                           "no way " + way);
                    continue;
                }
                for (const std::string& pair : split(way.substr(2), ',')) {
                    auto point = split(pair, '-');
                    expect(point.size() == 2 && hasRow(14, {{"id", point[1]}, {"duplicate", point[0]}}),
                           table, row, "drops at " + pair + ", which is no point");
                }
            }
    int tickets = 0;
    for (const Value& good : rows(41)) {
        expect(isItem(good["fatherKey"].text()), 41, good, "sells nothing");
        tickets += good["fatherKey"] == 7101;
    }
    EXPECT_EQ(tickets, 1) << "table 41 sells item 7101 in one row";
    for (const char* resource : {"2", "5", "8", "11"}) {
        std::set<int> times;
        for (const Value& row : rows(52))
            if (row["someType"] == 1 && row["someKey"] == resource) times.insert(row["times"].integer());
        EXPECT_TRUE(!times.empty() && *times.begin() == 1 && *times.rbegin() == int(times.size()))
            << "table 52: the purchases of resource " << resource;
    }
    for (const Value& card : rows(22))
        expect(card["cardType"] == 1 ? exists("2.id", card["selectKey"].text())
                                     : isItem(card["selectKey"].text()),
               22, card, "draws nothing");
}

TEST_F(TableReferences, chaptersHoldTheirPoints) {
    const std::tuple<int, int, int> ranges[] = {{14, 1, 499}, {83, 500, 999}, {95, 1001, 1003}};
    std::map<std::string, int> points, fights;
    for (auto [table, first, last] : ranges)
        for (const Value& point : rows(table)) {
            int chapter = point["duplicate"].integer();
            expect(chapter >= first && chapter <= last, table, point, "stands in another dungeon's chapter");
            points[point["duplicate"].text()]++;
            if (point["copyType"] != 2) fights[point["duplicate"].text()]++;
        }
    for (const Value& chapter : rows(13)) {
        std::string id = chapter["id"].text();
        expect(chapter["maxStart"] == 3 * fights[id], 13, chapter,
               "its points give " + std::to_string(3 * fights[id]) + " stars");
        if (chapter["id"].number() < 500)
            expect(points[id] == 8, 13, chapter, "has " + std::to_string(points[id]) + " points");
    }
    for (const Value& band : rows(43)) {
        auto reward = split(band["something"].text(), ':');
        const Value boss = TableMetaHelper::getRow(DIC_DAILY_CHANGE_BOSS, band["bossKey"]);
        auto base = split(boss["something"].text(), ':');
        expect(reward[0] == base[0] && reward[1] == base[1], 43, band,
               "pays in another currency than its boss");
    }
    for (const Value& task : rows(80))
        if (task["actionType"] == 400)
            expect(exists("46.id", task["someKey"].text()), 80, task, "names no hero trial");
}

TEST_F(TableReferences, storySectionsKeepToTheirOwnGroups) {
    Ids sections;
    for (const Value& section : rows(16)) {
        std::string chapter = std::to_string(section["dialogId"].integer() / 100);
        expect(sections.insert(chapter).second, 16, section, "shares its groups with another section");
        if (section.has("monster") || section.has("gameNpc"))
            expect(section.has("gameNpc"), 16, section, "no line starts its fight");
        if (section.has("gameNpc")) {
            auto line = std::ranges::find_if(
                rows(68), [&](const Value& line) { return line["fightId"] == section["gameNpc"]; });
            expect(line != rows(68).end() && std::to_string((*line)["group"].integer() / 100) == chapter, 16,
                   section, "its fight starts in another section");
        }
    }
    for (const Value& line : rows(68)) {
        auto next = idsIn(line["stepTo"], "#,1");
        expect(next.empty() || next.size() >= 2, 68, line, "one answer is no choice");
        if (line["sign"].number() > 2) next.push_back(line["sign"].text());
        for (const std::string& group : next)
            expect(std::atoi(group.c_str()) / 100 == line["group"].integer() / 100, 68, line,
                   "leads into another section");
    }
}

TEST_F(TableReferences, haremMembersHaveTheirLines) {
    std::map<std::string, Ids> situations, levels;
    for (const Value& line : rows(74)) {
        std::string level = line["haremId"].text() + " at level " + line["intyLevel"].text();
        std::string situation = line["haremId"].text() + " in situation " + line["beRobContent"].text();
        if (line.has("beRobContent")) {
            situations[level].insert(line["beRobContent"].text());
            levels[situation].insert(line["intyLevel"].text());
        }
    }
    for (const auto* map : {&situations, &levels})
        for (const auto& [which, found] : *map) EXPECT_EQ(found.size(), 1u) << "table 74: member " << which;

    Ids speakers = valuesOf("30.id");
    speakers.merge(Ids(valuesOf("106.cardNpcId")));
    for (const std::string& speaker : speakers)
        EXPECT_TRUE(exists("107.exploreBaseKey", speaker)) << "table 107: " << speaker;

    for (const Value& area : rows(105))
        for (int event : {1, 2})
            expect(hasRow(106, {{"baseKey", area["id"]}, {"eventKey", event}}), 105, area,
                   "an event is missing in table 106");
    for (const Value& event : rows(106)) {
        std::vector<const char*> columns{"npcId", "endNpcId"};
        for (const char* column : event["eventKey"] == 1 ? std::vector{"midContent", "endContent"}
                                                         : std::vector{"condition", "pay", "cardNpcId"})
            columns.push_back(column);
        for (const char* column : columns)
            expect(event.has(column), 106, event, std::string("has no ") + column);
    }
}

TEST_F(TableReferences, stagesAndRunsAreWhole) {
    const std::tuple<int, char> stages[] = {{49, ':'}, {93, ':'}, {80, ','}, {880, ','}};
    for (auto [table, separator] : stages)
        for (const Value& row : rows(table))
            expect(split(row["valueString"].text(), separator).size() ==
                       split(row["something"].text(), ',').size(),
                   table, row, "has not as many awards as stages");

    const std::pair<int, const char*> runs[] = {{75, "destinyKey"}, {82, "baseId"}, {94, "sectionKey"}};
    for (auto [table, column] : runs) {
        Ids ended;
        std::string current;
        for (const Value& row : rows(table)) {
            std::string now = row[column].text();
            if (now != current)
                expect(!ended.contains(now), table, row, std::string("breaks into a finished ") + column);
            ended.insert(current = now);
        }
    }
    std::map<std::string, int> bosses;
    for (const Value& boss : rows(94)) bosses[boss["sectionKey"].text()]++;
    for (const auto& [section, count] : bosses)
        EXPECT_EQ(count, 5) << "table 94: bosses of section " << section;
}

TEST_F(TableReferences, rowsThatTheCodeAsksForAreThere) {
    const std::pair<int, const char*> wanted[] = {
        {1, "1-20 23 25-26 200 500 600"},
        {2, "1-15 22 102 109-111 116 201-202 205"},
        {7, "1301-1303 1401-1403 1409-1411"},
        {8, "3000-3009"},
        {10, "7000-7003 7101-7111 7123-7130 8301-8303 8401-8403 8409-8411"},
        {12, "1001-1003"},
        {13, "1001-1003"},
        {14, "1-59"},
        {16, "0-6"},
        {18, "1-8"},
        {19, "1-3 60010-60630/10 70010-70090/10 84010-84540/10"},
        {20, "1-7"},
        {21, "1-5"},
        {29, "1-16"},
        {30, "2-4 9 11-12 14-17"},
        {31, "3000 3004 5000 7000-10000/1000 10014-10016 11000-18000/1000 17004 19000-19002 20018 "
             "22000-23000/1000 90002 90004-90005"},
        {33, "0-12"},
        {36, "1-11"},
        {38, "2031-2038 2049 3001 4003"},
        {39, "1-31"},
        {40, "1-45"},
        {42, "1-3"},
        {46, "1-3"},
        {50, "1-17"},
        {53, "1-5"},
        {67, "1-102"},
        {69, "101-137 201-203 601"},
        {71, "1-8"},
        {72, "1-6 10-21"},
        {78, "1-10"},
        {79, "0-4"},
        {81, "1"},
        {83, "5000"},
        {84, "1-3"},
        {85, "1-13"},
        {87, "1-16"},
        {88, "1-3"},
        {89, "1-11"},
        {90, "1-5"},
        {91, "1-8"},
        {93, "500-502 504-517"},
        {95, "10001-10018"},
        {96, "84010-84540/10"},
        {100, "1-12 100-112"},
        {115, "2000-2012"},
        {116, "1-17"},
    };
    for (const auto& [table, ids] : wanted)
        for (int id : numbers(ids))
            EXPECT_TRUE(hasRow(table, {{"id", id}})) << "table " << table << ": " << id;

    const std::tuple<int, const char*, const char*, const char*, const char*> grids[] = {
        {11, "familyKey", "1-7", "levelKey", "1-9"},
        {45, "type", "1", "step", "1-3"},
        {45, "type", "2", "step", "1-2"},
        {51, "baseKey", "1-3", "levelKey", "1-3"},
        {86, "type", "1-2", "typeId", "1-30"},
        {92, "mallType", "2", "counts", "1-21"},
        {92, "mallType", "3", "counts", "1-22"},
        {99, "type", "1 2 5 6 8", "level", "0"},
        {112, "categoryKey", "1-9", "secondKey", "2 4 6"},
        {114, "baseBeauty", "3", "taskKey", "1-6"},
    };
    for (const auto& [table, first, firstNumbers, second, secondNumbers] : grids)
        for (int a : numbers(firstNumbers))
            for (int b : numbers(secondNumbers))
                EXPECT_TRUE(hasRow(table, {{first, a}, {second, b}}))
                    << "table " << table << ": " << a << ", " << b;

    // Whoever is sent to a shop finds the thing there: in the town's, and in the arena's.
    for (int table : {DIC_PROP_PARTNER, DIC_PROP_COST})
        for (const Value::Entry& thing : TableMetaHelper::getData(table).fields())
            for (const std::string& way : split(thing.value["source"].text(), '#'))
                for (auto [shop, mallType] : {std::pair{"3", 3}, {"4", 1}})
                    EXPECT_TRUE(way != shop ||
                                hasRow(DIC_MALL_OUTFIT_CONFIG,
                                       {{"fatherKey", thing.value["id"]}, {"mallType", mallType}}))
                        << thing.value["name"].text() << ": " << way;

    const char* settings =
        "USER_ROLE_MAX PAY_SCALE VIP_EXP_FREE_VALUE VIP_EXP_MAXLV FIGHT_MAX_BOUTS FIGHT_MAX_LIANJI "
        "EMAIL_MAX_SAVE_DAYS SENSITIVITY_INIT_VALUE MAXPHYSICAL_INIT_VALUE ADDPHYSICAL_ONCELV_VALUE "
        "OUTFIT_EXP_KEYS DUPLICATE_MAX_FIGHTS LEADER_DEFAULT_POSITION CHALLENGE_MIN_LEVEL "
        "CHALLENGE_RESETS_STRING FIGHT_BOUT_POWER FIGHT_POWER_VALUE FORMATION_LV_LIMITS "
        "FORMATION_LVNUM_LIMITS CARD_SELECT_NORMAL_CONFIGS CARD_SELECT_SUPER_CONFIGS "
        "CARD_SELECT_ACTIVITY_CONFIGS CARD_SELECT_SECRET_CONFIGS BEAUTY_CONFIG_STRING "
        "BEAUTY_DOUBLE_STRING BEAUTY_SEIZE_CONFIG BEAUTY_MARK_CONFIG CONTEST_CONFIG_STRING "
        "CONTEST_LUCKY_BOXS DAILY_RECORD_SIGN_CYCLE DAILY_BOSS_FREE_FIGHTS DAILY_BOSS_BUYS_PRICE "
        "HERO_CLONE_CONFIGS ARENA_RANKAWARD_SHOW_COUNT ACTIVITY_CHOUKA_TYPE SKILL_STRONG_MAXPOINTS "
        "SKILL_STRONG_ONCECD SKILL_ONCE_PRICE MALL_REFRESH_CONFIG MALL_MULTI_CONVERT ACTIVITY_BUY_PRICE "
        "FIVE_RESTRAINT FIVE_RESTRAINT_VALUE FRIEND_CONFIG FRIEND_COUNTCONFIG FRIEND_HANDSEL_CONFIG "
        "PRACTICE_MAX FIRST_PAY_SOMETHING ORGANIZE_CONFIG CAPTURE_HELP_MAX STORY_VIP";
    for (const std::string& key : split(settings, ' '))
        EXPECT_FALSE(TableMetaHelper::getSystemByKey(key).isNothing()) << key;
    const char* tips =
        "HiddenFamily_InsufficientMoney_ShopBuy HiddenFamily_InsufficientMoney_Reset "
        "HiddenFamily_Over_ResetCount HiddenFamily_NoPartner_OnFight HiddenFamily_MaxPartner_OnEmbattle "
        "HiddenFamily_NeedSelect_OnAddition HiddenFamily_FailAddition_OnAddition "
        "HiddenFamily_NoHaveGoods_OnStore HiddenFamily_NoEnoughMoney_OnStroeRefresh "
        "Arena_Succ_BuyDekaronCount Arena_Succ_CleanCoolingTimer Arena_Fail_CleanCoolingTimer "
        "Arena_Tie_OnFight Arena_SuccButNoUpLocation_OnFight Arena_FailButNoUpLocation_OnFight "
        "Arena_FailDownLocation_OnFight Arena_NoEnoughMoney_BuyDekaronCount "
        "Arena_NoEnoughMoney_BuyCoolingTimer Arena_BuyDekaronCount_OnFight "
        "Arena_CantDekaronForTimer_OnFight Mall_CantBuyAnyOne_OnMall Mall_FailBuy_OnMall "
        "Practice_FailEatMedicion_OnEatMedicionRQE Sekkoku_HelpingCount_Over Sekkoku_Receive_Fail "
        "Sekkoku_Help_Inspire_Fail Sekkoku_Help_Robbery_Fail Sekkoku_Helped_Fail Rank_LookRole_Fail "
        "RwardHall_Award_Fail";
    for (const std::string& key : split(tips, ' '))
        EXPECT_FALSE(TableMetaHelper::getClientByKey(key).isNothing()) << key;
}
