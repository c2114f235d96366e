/*
 * Answers questions about single game tables: parameters, tips, server messages, VIP counts,
 * items, dialogues, story choices and shop goods. Where the row key alone can't settle a question,
 * sharedWhere or firstWhere scans the whole table with a test, and listOf or dialogues may then
 * turn the hits into a list. Rows found by such a scan belong to the shared table, so writing into
 * one changes it for everybody who asks later. getPropData goes through getRow instead and hands
 * out copies.
 */
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>
#include <array>
#include <map>

// The lookups that know one table each.
namespace TableMetaHelper {

// The rows come in the order of the table's fields, on which no caller may count. Whoever needs an
// order sorts afterwards, as dialogues does.
template <class Test>
static std::vector<Value> sharedWhere(int table, Test test) {
    const Value rows = getData(table);
    std::vector<Value> found;
    for (const Value::Entry& row : rows.fields())
        if (test(row.value)) found.push_back(row.value);
    return found;
}

static Value listOf(const std::vector<Value>& rows) {
    Value list = List();
    for (const Value& row : rows) list.add(row);
    return list;
}

// Stops at the first row that passes. When several would, the table's own order decides, so the
// test should fit one row at most unless any of them will do.
template <class Test>
static Value firstWhere(int table, Test test) {
    const Value rows = getData(table);
    for (const Value::Entry& row : rows.fields())
        if (test(row.value)) return row.value;
    return {};
}

Value getSystemByKey(std::string_view key) {
    const Value row = firstWhere(DIC_SYSTEM, [&](const Value& row) { return row["paramKey"].view() == key; });
    if (row.isNothing()) reportMissing("parameter missing: " + std::string(key));
    return row["value"];
}

// Only a tip whose alert column is 1 goes out. Any other gives nothing, just as an unknown key
// does, but the log tells the cases apart.
Value getClientByKey(std::string_view key) {
    const Value tip =
        firstWhere(DIC_CLIENT_TIPS, [&](const Value& row) { return row["paramKey"].view() == key; });
    if (tip.isNothing()) {
        reportMissing("tip missing: " + std::string(key));
        return {};
    }
    if (tip["alert"].number() == 1) return tip["msg"];
    logError((tip.has("alert") ? "Error/Warning , 54号表 alert不为1( 不提供Tips ) ; paramKey :"
                               : "Error , 54号表 alert为nil ; paramKey :") +
             std::string(key));
    return {};
}

// The message code is itself the row key, so no scan is needed. The row is a record even for an
// unknown code, which gets a general text for failure.
OperateMsg getSystemOperateMsg(const Value& message) {
    const Value row = getData(DIC_SYSTEM_OPERATE_MESSAGE).get(message.text());
    if (row.isNothing()) return {"操作失败", Record()};
    return {row["msg"].text(), row};
}

// Takes the step with the highest level that vipLevel has reached, whatever order the steps come
// in. With steps at levels 0, 3 and 5, level 4 gets the num of step 3. Below the first step the
// count is 0.
int getVipNum(int type, int vipLevel) {
    // Below every real level, so that a step at level 0 still counts.
    int reached = -1;
    int count = 0;
    for (const Value& step :
         sharedWhere(DIC_VIP_RIGHT_CONGIG, [&](const Value& row) { return row["type"] == type; })) {
        int level = step.get("level").integer();
        if (level > vipLevel || level <= reached) continue;
        reached = level;
        count = step.get("num").integer();
    }
    return count;
}

// Sorted because the table promises no order.
std::vector<double> getTeamValues() {
    std::vector<double> values;
    const Value levels = getData(DIC_TEAMLEVEL);
    for (const Value::Entry& level : levels.fields()) values.push_back(level.value.get("exp").number());
    std::ranges::sort(values);
    return values;
}

// Both outer bounds are excluded: 1000 and 10000 give 0, while 1001 and 9999 have a kind. The
// kinds don't rise with the ranges: 4500 is kind 6, but 5500 is kind 3.
int getModelPropTypeIndex(const Value& id) {
    double number = id.number();
    if (number <= 1000 || number >= 10000) return 0;
    if (number < 3000) return 1;
    if (number < 4000) return 2;
    if (number < 5000) return 6;
    if (number < 6000) return 3;
    if (number < 7000) return 5;
    return 4;
}

Value getPropData(const Value& id, std::string_view key, const Value& type) {
    // Ordered by the kinds of getModelPropTypeIndex, which start at 1: id 4500 is kind 6 and so
    // takes the last table. Both must change together.
    static constexpr std::array ITEMS = {DIC_PROP_EQUIPMENT, DIC_HAREM_PROP,        DIC_PROP_PARTNER,
                                         DIC_PROP_COST,      DIC_PROP_XIN_FA_PIECE, DIC_PROP_EQUIPMENT_PIECE};
    switch (type.integer()) {
    case 1:
        return getRow(DIC_AWARD, id);
    case 2:
        // Kind 0 ends the condition, so the index below never becomes -1.
        if (int kind = getModelPropTypeIndex(id)) return getRow(ITEMS[size_t(kind - 1)], id);
        logError("道具类型2, 获取不到道具:" + std::string(key) + "=" + id.text());
        return {};
    case 3:
        return getRow(DIC_BASE_PARTNER, id);
    case 4:
        return getRow(DIC_XIN_FA_BASE, id);
    case 5:
        return getRow(DIC_EQUIPMENT_BASE, id);
    default:
        return {};
    }
}

// All lines for one step stand in a single content column, separated by "#". One is drawn anew at
// each call.
static Value anyLine(int type, int step) {
    const Value row = firstWhere(
        DIC_HAREM_ASK_DUIBAI, [&](const Value& row) { return row["type"] == type && row["step"] == step; });
    if (row.isNothing()) return {};
    const Value lines = splitText(row["content"], '#');
    return lines.empty() ? Value() : lines[randomWhole(0, int(lines.size()) - 1)];
}

Value getDaTiDuiBai(int step) {
    return anyLine(1, step);
}

Value getFanPaiDuiBai(int step) {
    return anyLine(2, step);
}

// Puts lines into their dialogues, which are numbered from 1 without gaps.
static Value dialogues(std::vector<Value> lines) {
    // Sorted before grouping, so that each group receives its lines in order of dialogueId. The
    // map then yields the groups by ascending number, which puts group 1 at index 0.
    std::ranges::stable_sort(lines, {}, [](const Value& line) { return line["dialogueId"].number(); });
    std::map<int, std::vector<Value>> groups;
    for (const Value& line : lines) groups[line["group"].integer()].push_back(line);
    Value list = List();
    for (const auto& [number, group] : groups) list.add(listOf(group));
    return list;
}

Value getHaremDuiBai(int haremId, int intimacyLevel) {
    return dialogues(sharedWhere(DIC_HAREM_DUIBAI, [&](const Value& row) {
        return row["haremId"] == haremId && row["intyLevel"] == intimacyLevel;
    }));
}

Value getHaremDuiBaiType(int haremId, int intimacyLevel, int situation) {
    return dialogues(sharedWhere(DIC_HAREM_DUIBAI, [&](const Value& row) {
        return row["haremId"] == haremId && row["intyLevel"] == intimacyLevel &&
               row["beRobContent"] == situation;
    }));
}

Value getHaremDuiBaiByType(int haremId, int situation) {
    return dialogues(sharedWhere(DIC_HAREM_DUIBAI, [&](const Value& row) {
        return row["haremId"] == haremId && row["beRobContent"] == situation;
    }));
}

Value getExploreDuiBai(int speaker) {
    return dialogues(
        sharedWhere(DIC_EXPLORE_DUIBAI, [&](const Value& row) { return row["exploreBaseKey"] == speaker; }));
}

Value getExploreEvent(int area) {
    return listOf(sharedWhere(DIC_EXPLORE_EVENT, [&](const Value& row) { return row["baseKey"] == area; }));
}

// The hint is drawn by row key, so the keys have to run from "1" to the number of rows without
// gaps.
std::string getLoadingContent() {
    const Value hints = getData(DIC_FAQ);
    return hints[std::to_string(randomWhole(1, int(hints.size())))]["content"].text();
}

// Walks the choices that are still ahead, picks an answer for each, and collects the first line of
// the group it leads to, if that line changes intimacy. Two choices that lead to the same group
// add its line twice.
Value getStoryIntymacy(int group, int lineId) {
    // The lines of a chapter have groups that share all but the last two digits.
    int chapter = group / 100;
    // Group 1203 belongs to chapter 12, so groups 1200 to 1299 are searched. The line at lineId
    // itself is left out.
    auto choices = sharedWhere(DIC_DUIBAI, [&](const Value& row) {
        return row["id"].number() > lineId && row.has("stepTo") && row["group"].integer() / 100 == chapter;
    });
    Value found = List();
    for (const Value& line : choices) {
        const Value answers = splitText(line["stepTo"], '#');
        // Index 1 at most, or 0 where a choice has a single answer.
        const int last = std::min(1, int(answers.size()) - 1);
        // Of an answer's parts, separated by commas, the second names the group that follows.
        const Value next = splitText(answers[randomWhole(0, last)], ',')[1];
        for (const Value& changed : sharedWhere(DIC_DUIBAI, [&](const Value& row) {
                 return row["group"] == next && row["seq"] == 1 && row.has("intimates");
             }))
            found.add(changed);
    }
    return found;
}

// The list is copied before it goes out, unlike the shared lists of the other lookups here.
Value filterPops(const Value& activityType) {
    return listOf(sharedWhere(DIC_POPCARDS,
                              [&](const Value& row) {
                                  return row["cardType"] == 1 && row["activityType"] == activityType;
                              }))
        .copy();
}

Value getShopData(int shopType, bool unconditional) {
    return listOf(sharedWhere(DIC_MALL_OUTFIT_CONFIG, [&](const Value& row) {
        // The two sides differ exactly when an unconditional row is wanted and has no conditions,
        // or a conditional one is wanted and has them.
        return row["mallType"] == shopType && row.has("conditions") != unconditional;
    }));
}

} // namespace TableMetaHelper
