#include "game/items/model_prop.h"
#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installItems(Rooms& rooms) {
    ServiceMeta::add("11.0", "查询背包", {"baseOutfitId"}, {"message", "size", "objects"});
    ServiceMeta::add("11.1", "查询道具售价", {"baseOutfitId"}, {"message", "coins"});
    ServiceMeta::add("11.2", "合成道具", {"baseOutfitId"}, {"message"});
    ServiceMeta::add("11.3", "出售道具", {"baseOutfitId", "count"}, {"message"});
    ServiceMeta::add("11.4", "使用道具", {"baseOutfitId", "count"}, {"message"});
    ServiceMeta::add("11.5", "打开宝箱", {"baseOutfitId", "count"}, {"message"});
    ServiceMeta::add("11.100", "背包变化", {}, {"message", "changes"});
    ServiceMeta::add("11.101", "获得物品", {}, {"message", "changeType", "something"});

    rooms.onEnterGame(DataTurn::Bag, [] { model<ModelProp>().reqRolePropData(); });
    rooms.onRefreshRedPoints(RedPointTurn::Bag, [] { model<ModelProp>().updateBagTips(); });
    rooms.onPush("11.100", [](const Value& push) { model<ModelProp>().updateRolePropData(push["changes"]); });
}
