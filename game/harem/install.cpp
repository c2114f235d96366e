#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installHarem(Rooms&) {
    using ServiceMeta::add;
    add("10.0", "查询后宫", {},
        {"message",
         listOf("beautys", {"beautyKey", "id", "unlockStatus", "intimateLv", "intimate", "makeloveTime",
                            "taskKey", "taskValue", "taskComplete", "formations"}),
         listOf("secretlies", {"secretlyKey", "fatherKey", "complyKey", "complyName", "enemyKey",
                               "complyTime", "rescueTime", "makeloveTime", "markTime", "markType"}),
         "peoples", "ticketLimits", "ticketPrice"});
    add("10.14", "查询夺爱", {},
        {"message",
         listOf("objects", {"playerKey", "playerName", "playerCombat", "playerLevel", "beautyKey",
                            "fatherKey", "enemys"}),
         listOf("secretlies", {"secretlyKey", "beautyKey", "fatherKey", "enemyKey", "enemyName", "enemyLevel",
                               "complyTime", "makeloveTime"}),
         "coolTime", "cooling"});
    add("10.100", "后宫可解锁", {}, {"message", "beautyKey"});
    add("10.101", "亲密度变化", {}, {"message", "beautyKey", "level", "intimate", "change", "levelup"});
    add("10.102", "后宫任务变化", {}, {"message", listOf("changes", {"beautyKey", "taskKey", "taskValue"})});
}
