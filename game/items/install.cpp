/*
 * Connects the bag with the server and the rest of the game. `installItems` describes the messages
 * of group 11 with their request and answer fields, then registers what loads the bag on entering,
 * refreshes its red points and takes in the two pushes. Changes of the bag go to the model, while
 * awards go to `showReward`, which decides whether a window tells of them.
 */
#include "game/items/model_prop.h"
#include "game/items/prop_show_view.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"

#include <algorithm>

// The changes whose awards a room shows in its own way.
static constexpr int SHOWN_ELSEWHERE[] = {1007, 1008, 1010, 1011, 1012, 1013, 1014, 1015, 1019, 1020,
                                          1021, 1023, 1025, 1026, 1028, 1030, 1031, 1032, 1033, 1034};
static constexpr int FIRST_SILENT = 2000;

static void showReward(const Value& push) {
    const int cause = push["changeType"].integer();
    // Failed pushes and causes from 2000 on show nothing. Of the rest, 1009 opens the window, and
    // 1010 doesn't because it is in the list above.
    if (!succeeded(push) || cause >= FIRST_SILENT) return;
    if (std::ranges::find(SHOWN_ELSEWHERE, cause) == std::end(SHOWN_ELSEWHERE))
        PropShowView::show(push["something"]);
}

void installItems(Rooms& rooms) {
    ServiceMeta::add("11.0", "查询背包", {"baseOutfitId"}, {"message", "size", "objects"});
    ServiceMeta::add("11.1", "查询道具售价", {"baseOutfitId"}, {"message", "coins"});
    ServiceMeta::add("11.2", "合成道具", {"baseOutfitId"}, {"message"});
    ServiceMeta::add("11.3", "出售道具", {"baseOutfitId", "count"}, {"message"});
    ServiceMeta::add("11.4", "使用道具", {"baseOutfitId", "count"}, {"message"});
    ServiceMeta::add("11.5", "打开宝箱", {"baseOutfitId", "count"}, {"message"});
    // This and the next have no request fields: the server sends them unasked, and the handlers
    // below receive them.
    ServiceMeta::add("11.100", "背包变化", {}, {"message", "changes"});
    ServiceMeta::add("11.101", "获得物品", {}, {"message", "changeType", "something"});

    rooms.onEnterGame(DataTurn::Bag, [] { model<ModelProp>().reqRolePropData(); });
    rooms.onRefreshRedPoints(RedPointTurn::Bag, [] { model<ModelProp>().updateBagTips(); });
    rooms.onPush("11.100", [](const Value& push) { model<ModelProp>().updateRolePropData(push["changes"]); });
    rooms.onPush("11.101", showReward);
}
