/*
 * Connects arts with the rest of the game. It declares the fields of the 24.x services, then
 * registers what happens on a push, on entering the game and on refreshing red points, and adds
 * the room with its guide and button. The work itself is left to ModelXinfa and XinfaView.
 */
#include "game/account/model_user.h"
#include "game/arts/model_xinfa.h"
#include "game/arts/xinfa_view.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

static void addServices() {
    using ServiceMeta::add;
    // The full list and the push share this shape, because addNewXinfaInstance reads both.
    const AnswerField arts =
        listOf("awakes", {"wakeKey", "fatherKey", "level", "stage", "vitality", "ownerKey", "position"});
    // ModelXinfa::grow reads this one answer for pouring, levels and stages.
    const std::vector<AnswerField> grown = {"message", "wakeKey", "fatherKey", "level", "stage", "vitality"};
    add("24.0", "查询心法", {}, {"message", arts});
    add("24.1", "合成心法", {"fatherKey"}, {"message"});
    add("24.2", "注入真气", {"awakeKey", "vitality"}, grown);
    add("24.3", "心法升级", {"awakeKey"}, grown);
    add("24.4", "心法升阶", {"awakeKey"}, grown);
    add("24.5", "装备心法", {"ownerKey", "awakeKey", "position"}, {"message"});
    add("24.6", "卸下心法", {"awakeKey", "position"}, {"message"});
    // Six keys go out however few arts are chosen; recoverXinfa_REQ fills the rest with 0.
    add("24.7", "还原心法", {"awakeKey1", "awakeKey2", "awakeKey3", "awakeKey4", "awakeKey5", "awakeKey6"},
        {"message", "breaks"});
    add("24.100", "获得心法", {}, {"message", arts});
}

void installArts(Rooms& rooms) {
    addServices();
    // A push adds to the list or updates it, whereas the answer to 24.0 replaces it.
    rooms.onPush("24.100", [](const Value& push) {
        if (succeeded(push)) model<ModelXinfa>().addNewXinfaInstance(push["awakes"]);
    });
    rooms.onEnterGame(DataTurn::Arts, MODULE_XIN_FA, [] { model<ModelXinfa>().getXinfaInfo_REQ(); });
    rooms.onRefreshRedPoints(RedPointTurn::Arts, [] { model<ModelXinfa>().updateRedPointState(); });
    rooms.offer(OpeningGuide{MODULE_XIN_FA, 320, true});
    rooms.add({.number = MODULE_XIN_FA,
               .open = [] { createWithMask<XinfaView>({}, {.opacity = 204, .keepShown = true}); },
               .button = "btnXinfa",
               .redPoint = "btnXinfaRed"});
}
