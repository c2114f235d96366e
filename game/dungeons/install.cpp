#include "game/account/model_user.h"
#include "game/dungeons/model_copy.h"
#include "game/link/service_meta.h"
#include "game/start/rooms.h"

static void addServices() {
    using ServiceMeta::add;
    const std::vector<AnswerField> famous = {"firstName", "firstCombat", "firstReportKey",
                                             "riskName",  "riskCombat",  "riskReportKey"};
    auto withFamous = [&](std::vector<AnswerField> fields) {
        fields.insert(fields.end(), famous.begin(), famous.end());
        return fields;
    };
    auto chapters = [&](std::string_view key, std::vector<AnswerField> point) {
        return listOf(key, {"duplicate", "total", "receive", listOf("items", withFamous(std::move(point)))});
    };
    add("8.2", "查询普通副本", {},
        {"message", chapters("duplicates", {"baseKey", "maxStar", "fights", "resets"}), "story", "lastItem",
         "maxreset"});
    add("8.3", "挑战副本", {"baseItemId"}, {"message", "star", "fights", "story"});
    add("8.4", "扫荡副本", {"baseItemId", "count"}, {"message", "results", "fights"});
    add("8.5", "领取章节宝箱", {"duplicateId"}, {"message", "something"});
    add("8.6", "重置副本次数", {"baseItemId"}, {"message"});
    add("8.7", "查询精英副本", {},
        {"message", chapters("elites", {"baseKey", "maxStar", "fights", "resets"}), "lastElite", "totalCount",
         "maxCount"});
    add("8.8", "查询英雄副本", {},
        {"message", chapters("difficults", {"baseKey", "difficult", "fights"}), "lastIndex", "totalCount",
         "maxCount"});
    add("8.9", "挑战英雄副本", {"baseKey", "difficult"}, {"message", "story", "difficult", "fights"});
    add("8.10", "查询首杀与险胜", {"baseKey"}, withFamous({"message"}));
    add("8.100", "首杀与险胜变化", {}, withFamous({"message", "duplicateType", "duplicateKey"}));
    add("19.2", "撒花奖励", {"flowerType", "itemKey", "flowerString"}, {"message"});
}

static void askWhenOpen(Rooms& rooms, DataTurn turn, int module, DungeonKind kind) {
    rooms.onEnterGame(turn, [=] {
        if (model<ModelUser>().isModuleOpen(module)) model<ModelCopy>().reqCopyData(kind);
    });
}

void installDungeons(Rooms& rooms) {
    addServices();
    rooms.onEnterGame(DataTurn::Dungeon, [] { model<ModelCopy>().reqCopyData(DungeonKind::Normal); });
    askWhenOpen(rooms, DataTurn::EliteDungeon, MODULE_COPY_ELITE, DungeonKind::Elite);
    askWhenOpen(rooms, DataTurn::HeroDungeon, MODULE_COPY_HERO, DungeonKind::Hero);
    rooms.onRefreshRedPoints(RedPointTurn::Dungeon, [] { model<ModelCopy>().updateRed(); });
    rooms.onPush("8.100", [](const Value& push) { model<ModelCopy>().updateCopyData(push); });
}
