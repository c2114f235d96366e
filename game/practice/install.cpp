/*
 * Connects the practice rooms with the rest of the game. It describes the fields of the 14.x
 * messages, gives the tutorial a check for each kind of cell it may point at, and registers the
 * module with its button and red point. Entering the game, refreshing red points and pushes from
 * the server all end in the one ModelPractices, which keeps the state; nothing is stored here.
 */
#include "game/items/model_prop.h"
#include "game/link/service_meta.h"
#include "game/partners/model_role.h"
#include "game/practice/exercise_room_choose_hore_view.h"
#include "game/practice/exercise_room_main_view.h"
#include "game/practice/exercise_room_medicine_cell_render.h"
#include "game/practice/model_practices.h"
#include "game/practice/room_cells.h"
#include "game/practice/room_rules.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

#include <algorithm>

static void addServices() {
    using ServiceMeta::add;
    // Shared by 14.0, where each entry of "details" is such a room, and 14.1, where the answer
    // itself is one.
    const std::vector<AnswerField> room = {"siteId",    "siteKey",     "fatherId",       "partnerId",
                                           "partnerLv", "partnerExps", "partnerQuality", "growExp",
                                           "history",   "siteTime"};
    // Takes the list by value, so the shared one stays without "message".
    auto withMessage = [](std::vector<AnswerField> fields) {
        fields.insert(fields.begin(), "message");
        return fields;
    };
    add("14.0", "查询修炼位", {}, {"message", listOf("details", room)});
    add("14.1", "开始修炼", {"partnerId", "siteId"}, withMessage(room));
    add("14.2", "停止修炼", {"siteId"}, {"message"});
    // The answer brings no grade, so the model raises it by one itself.
    add("14.3", "升级修炼位", {"siteId"}, {"message"});
    add("14.4", "查询空闲伙伴", {},
        {"message", listOf("results", {"id", "fatherId", "level", "exps", "quality"})});
    add("14.5", "解锁修炼位", {}, {"message", "siteId", "siteKey", "growExp", "history"});
    // No partner is among these fields: a room just opened is read as free.
    add("14.6", "服用经验丹", {"targetKey", "baseOutfitId", "count"}, {"message", "exps", "level"});
    add("14.7", "同步修炼位", {"siteId"}, {"message", "siteId", "partnerLv", "partnerExps", "fatherId"});
    add("14.100", "修炼进度变化", {},
        {"message", listOf("changes", {"id", "heroLv", "heroExps", "growExp"})});
}

// --- What the tutorial shows. Where it names a partner, it means that one.

static bool isMeant(const GuideTarget& target, int fatherId) {
    // A target by "guideMark" fits anybody; otherwise its value has to be the partner's fatherId.
    return target.field == "guideMark" || Value(target.value).integer() == fatherId;
}

// Who has none of the pill that it points at takes the common one. The one in hand is put away again.
static bool findPill(GuideTarget& target) {
    constexpr const char* COMMON = "7000";
    const bool isInHand =
        model<GuideManager>().getInstance(ExerciseRoomMedicineCellRender::moduleName, "guideMark", 1);
    if (target.field == "guideMark") return isInHand;
    const auto& bag = model<ModelProp>();
    // This changes the caller's target, so whoever goes on with it looks for the common pill, too.
    if (!bag.getPropNum(target.value)) target.value = COMMON;
    return bag.getPropNum(target.value) > 0 && !isInHand;
}

// Somebody who practises can learn from a pill.
static bool canFeed(GuideTarget& target) {
    // Being seated isn't enough: who can't gain any more is passed over, and without a pill nobody
    // counts.
    return RoomRules::hasPill() &&
           std::ranges::any_of(model<ModelPractices>().getRooms(), [&](const PracticeRoom& room) {
               return !room.isFree() && isMeant(target, room.partner.fatherId) &&
                      TraineeLevels::canGain(room.partner);
           });
}

// Somebody is left whom the player can send into a free room.
static bool canSeat(GuideTarget& target) {
    return std::ranges::any_of(model<ModelRole>().listCharacters(), [&](const Partner* partner) {
        return isMeant(target, partner->fatherid) &&
               !model<ModelPractices>().isPracticeByBaseId(partner->fatherid);
    });
}

void installPractice(Rooms& rooms) {
    addServices();
    rooms.offer(GuidedWork{ExerciseRoomMedicineCellRender::moduleName, findPill});
    rooms.offer(GuidedWork{ExerciseRoomMainPartnerCell::moduleName, canFeed});
    rooms.offer(GuidedWork{ExerciseRoomMainAddPartnerCell::moduleName, canSeat});
    rooms.offer(GuidedWork{ExerciseRoomChooseHoreCell::moduleName, canSeat});
    rooms.add({.number = MODULE_XUNLIAN,
               .open = [] { createWithMask<ExerciseRoomMainView>({}, {.opacity = 220, .keepShown = true}); },
               .button = "btnPractice",
               .redPoint = "btnPracticeRed"});
    // The first call asks for the rooms; once they are known, it just judges the red point anew.
    auto refresh = [] { model<ModelPractices>().initGetPractice_REQ(); };
    rooms.onEnterGame(DataTurn::Practice, [] { model<ModelPractices>().enterGame(); });
    rooms.onRefreshRedPoints(RedPointTurn::Practice, refresh);
    // The bag and the partners have taken these pushes already.
    rooms.onPush("11.100", [=](const Value&) { refresh(); });
    // These gains are passed on to the partners' own records by the model. Those of 2.104 aren't,
    // as the records have them by then.
    rooms.onPush("14.100", [](const Value& push) { model<ModelPractices>().updatePractices(push); });
    rooms.onPush("2.104", [](const Value& push) { model<ModelPractices>().updatePracticesOnRole(push); });
    rooms.onPush("2.108", [](const Value& push) { model<ModelPractices>().addAllowPracticesPartner(push); });
}
