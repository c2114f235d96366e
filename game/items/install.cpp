#include "game/items/model_prop.h"
#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installItems(Rooms& rooms) {
    ServiceMeta::add("11.0", "查询背包", {"baseOutfitId"}, {"message", "size", "objects"});
    ServiceMeta::add("11.100", "背包变化", {}, {"message", "changes"});
    ServiceMeta::add("11.101", "获得物品", {}, {"message", "changeType", "something"});

    rooms.onEnterGame(DataTurn::Bag, [] { model<ModelProp>().reqRolePropData(); });
    rooms.onPush("11.100", [](const Value& push) { model<ModelProp>().updateRolePropData(push["changes"]); });
}
