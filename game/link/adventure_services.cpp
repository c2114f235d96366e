// The services of dungeon, story, battle, arena, raid and trials.
#include "game/link/service_meta.h"

using ServiceMeta::add;

static void addDungeons() {
    // Six fields about the first and the risk record, kept once because each point of the three
    // chapter answers ends with them and 8.100 carries them too.
    const std::vector<AnswerField> records = {"firstName", "firstCombat", "firstReportKey",
                                              "riskName",  "riskCombat",  "riskReportKey"};
    // Takes its list by value and appends, so records stays as it is: the four fields of a point
    // become ten, with riskReportKey last.
    auto withRecords = [&](std::vector<AnswerField> fields) {
        fields.insert(fields.end(), records.begin(), records.end());
        return fields;
    };
    // A list of chapters under the given key, each with its own list of points under items. The
    // answers differ in that key, in the fields a point starts with and in what follows the list.
    auto chapters = [&](std::string_view key, std::vector<AnswerField> point) {
        return listOf(key, {"duplicate", "total", "receive", listOf("items", withRecords(std::move(point)))});
    };
    add("8.2", "查询普通副本", {},
        {"message", chapters("duplicates", {"baseKey", "maxStar", "fights", "resets"}), "story", "lastItem",
         "maxreset"});
    add("8.7", "查询精英副本", {},
        {"message", chapters("elites", {"baseKey", "maxStar", "fights", "resets"}), "lastElite", "totalCount",
         "maxCount"});
    add("8.8", "查询英雄副本", {},
        {"message", chapters("difficults", {"baseKey", "difficult", "fights"}), "lastIndex", "totalCount",
         "maxCount"});
    // Here the records stand in the answer itself, behind message, duplicateType and duplicateKey,
    // and not in a list.
    add("8.100", "首杀与险胜变化", {}, withRecords({"message", "duplicateType", "duplicateKey"}));
}

static void addStory() {
    add("2.8", "查询故事进度", {}, {"message", "story", "storyStatus", "talkIndex"});
}

static void addBattles() {
    const AnswerField hits = listOf("skillReports", {"sequence", "continued", "targeterId", "effectValue",
                                                     "power", "extraValue", "effectType", "fiveValue"});
    // Built from the inside out: an action holds its hits, and a bout below holds its actions. The
    // three effect lists share targeterId, effectId and effectTypeId; befallEffects adds
    // effectValue, newlyEffects adds sequence.
    const AnswerField actions =
        listOf("actions", {"executorId", "baseSkillId", "actionType", hits,
                           listOf("befallEffects", {"targeterId", "effectId", "effectTypeId", "effectValue"}),
                           listOf("newlyEffects", {"targeterId", "effectId", "effectTypeId", "sequence"}),
                           listOf("clearEffects", {"targeterId", "effectId", "effectTypeId"})});
    // To reach a single hit, a reader goes through boutReports, actions and skillReports. The
    // fighters stand once, beside the bouts.
    add("9.100", "战报", {},
        {"message", "endType",
         listOf("fighters", {"number", "camp", "baseMemberId", "name", "maxHp", "initHp", "level", "position",
                             "quality", "power"}),
         listOf("boutReports", {"boutIndex", actions}), "harmTotals", "fightCause", "something", "start",
         listOf("officers", {"npc", "avatar", "name"}), "reportId"});
}

static void addArena() {
    add("12.0", "进入竞技场", {},
        {"message", "location", "history", "lastFights", "lastBuyFights", "lastFightTime", "coolTime",
         "cooling",
         listOf("matchs", {"location", "name", "level", "combat", "isnpc", "basekey", "formations"}),
         "luckyNumber"});
    add("12.100", "竞技场排名变化", {}, {"message", "before", "current"});
    add("12.101", "竞技场历史最高排名", {}, {"message", "before", "current", "something"});
}

static void addRaid() {
    // Each capture carries its own captureNotes, a list within the list, while helpCount stands
    // once behind both outer lists.
    add("22.0", "查询雪谷", {},
        {"message",
         listOf("captures",
                {"captureKey", "roleKey", "fatherKey", "fettle", "heroKey", "occupyTime", "beginTime",
                 "velocity", "totalTime", "exploreTime", "defendTime", "negative", "lastExploreTime",
                 "lastAttackTime",
                 listOf("captureNotes", {"eventType", "eventKey", "noteTime", "something", "extras"})}),
         listOf("peoples", {"heroKey", "fatherKey", "fettle", "position"}), "helpCount"});
    add("22.8", "查询好友雪谷", {},
        {"message",
         listOf("friends", {"friendKey", "avatar", "name", "level", "logouts", "haves", "explores", "defends",
                            "onece", "twoce"}),
         "helpCount"});
    add("22.100", "雪谷据点失守", {}, {"message", "fatherKey"});
}

static void addTrials() {
    add("17.1", "查询日常挑战", {}, {"message", "lastCount", "buyCount"});
    add("18.0", "查询英雄试炼", {}, {"message", listOf("details", {"baseKey", "level", "fights", "open"})});
}

// Called from addBasicServices. No helper uses what another has added, so a new subject can go
// anywhere among them.
void addAdventureServices() {
    addDungeons();
    addStory();
    addBattles();
    addArena();
    addRaid();
    addTrials();
}
