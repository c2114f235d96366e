// The services of practice, arts, divine equipment and harem.
#include "game/link/service_meta.h"

using ServiceMeta::add;

// The names are matched with the server's values by position alone (see
// ServiceHelper::parseOutValue), so a name that is added, dropped or moved shifts the meaning of
// those behind it.
static void addPractice() {
    add("14.0", "查询修炼位", {},
        {"message", listOf("details", {"siteId", "siteKey", "fatherId", "partnerId", "partnerLv",
                                       "partnerExps", "partnerQuality", "growExp", "history", "siteTime"})});
    add("14.100", "修炼进度变化", {}, {"message", listOf("changes", {"id", "heroLv", "heroExps"})});
}

static void addArts() {
    // Query and push share one layout, so the same reader of "awakes" can serve both, and a change
    // made here reaches both.
    const AnswerField arts =
        listOf("awakes", {"wakeKey", "fatherKey", "level", "stage", "vitality", "ownerKey", "position"});
    add("24.0", "查询心法", {}, {"message", arts});
    add("24.100", "获得心法", {}, {"message", arts});
}

static void addEquipment() {
    const AnswerField pieces = listOf("panoplys", {"panoplyKey", "fatherKey", "level", "stage", "combat",
                                                   "vitality", "ownerKey", "attributes"});
    add("7.2", "查询神装", {}, {"message", pieces});
    add("7.100", "获得神装", {}, {"message", pieces});
}

static void addHarem() {
    // Position counts across lists too: "message" is value 0, the two lists are 1 and 2, and
    // "peoples" is value 3 even when a list before it is empty.
    add("10.0", "查询后宫", {},
        {"message",
         listOf("beautys", {"beautyKey", "id", "unlockStatus", "intimateLv", "intimate", "makeloveTime",
                            "taskKey", "taskValue", "taskComplete", "formations"}),
         listOf("secretlies", {"secretlyKey", "fatherKey", "complyKey", "complyName", "enemyKey",
                               "complyTime", "rescueTime", "makeloveTime", "markTime", "markType"}),
         "peoples", "ticketLimits", "ticketPrice"});
    // These "secretlies" are laid out differently from those of 10.0: "complyTime" is the seventh
    // value of a row here and the sixth there, so the two can't share one description.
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

// Has to run before a request or message of these services is handled, since an unknown service is
// an Error there.
void addGrowthServices() {
    addPractice();
    addArts();
    addEquipment();
    addHarem();
}
