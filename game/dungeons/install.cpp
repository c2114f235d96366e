#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installDungeons(Rooms&) {
    using ServiceMeta::add;
    const std::vector<AnswerField> records = {"firstName", "firstCombat", "firstReportKey",
                                              "riskName",  "riskCombat",  "riskReportKey"};
    auto withRecords = [&](std::vector<AnswerField> fields) {
        fields.insert(fields.end(), records.begin(), records.end());
        return fields;
    };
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
    add("8.100", "首杀与险胜变化", {}, withRecords({"message", "duplicateType", "duplicateKey"}));
}
