#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installRaid(Rooms&) {
    using ServiceMeta::add;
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
