#include "game/items/model_prop.h"
#include "game/link/service_meta.h"
#include "game/partners/model_role.h"
#include "game/practice/exercise_room_main_view.h"
#include "game/practice/exercise_room_medicine_cell_render.h"
#include "game/practice/model_practices.h"
#include "game/practice/room_cells.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

#include <algorithm>

static void addServices() {
    using ServiceMeta::add;
    const std::vector<AnswerField> room = {"siteId",    "siteKey",     "fatherId",       "partnerId",
                                           "partnerLv", "partnerExps", "partnerQuality", "growExp",
                                           "history",   "siteTime"};
    auto withMessage = [](std::vector<AnswerField> fields) {
        fields.insert(fields.begin(), "message");
        return fields;
    };
    add("14.0", "查询修炼位", {}, {"message", listOf("details", room)});
    add("14.1", "开始修炼", {"partnerId", "siteId"}, withMessage(room));
    add("14.2", "停止修炼", {"siteId"}, {"message"});
    add("14.3", "升级修炼位", {"siteId"}, {"message"});
    add("14.4", "查询空闲伙伴", {},
        {"message", listOf("results", {"id", "fatherId", "level", "exps", "quality"})});
    add("14.5", "解锁修炼位", {}, {"message", "siteId", "siteKey", "growExp", "history"});
    add("14.6", "服用经验丹", {"targetKey", "baseOutfitId", "count"}, {"message", "exps", "level"});
    add("14.7", "同步修炼位", {"siteId"}, {"message", "siteId", "partnerLv", "partnerExps", "fatherId"});
    add("14.100", "修炼进度变化", {},
        {"message", listOf("changes", {"id", "heroLv", "heroExps", "growExp"})});
}

// Who has none of the pill that the tutorial points at takes the common one.
static bool findPill(GuideTarget& target) {
    constexpr const char* COMMON = "7000";
    const auto& bag = model<ModelProp>();
    if (!bag.getPropNum(target.value)) target.value = COMMON;
    return bag.getPropNum(target.value) > 0;
}

// Somebody is left whom the player can send into a free room.
static bool isAnybodyIdle(GuideTarget&) {
    return std::ranges::any_of(model<ModelRole>().listCharacters(), [](const Partner* partner) {
        return !model<ModelPractices>().isPracticeByBaseId(partner->fatherid);
    });
}

void installPractice(Rooms& rooms) {
    addServices();
    rooms.offer(GuidedWork{ExerciseRoomMedicineCellRender::moduleName, findPill});
    rooms.offer(GuidedWork{ExerciseRoomMainAddPartnerCell::moduleName, isAnybodyIdle});
    rooms.add({.number = MODULE_XUNLIAN,
               .open = [] { createWithMask<ExerciseRoomMainView>({}, {.opacity = 220, .keepShown = true}); },
               .button = "btnPractice",
               .redPoint = "btnPracticeRed"});
    auto refresh = [] { model<ModelPractices>().initGetPractice_REQ(); };
    rooms.onEnterGame(DataTurn::Practice, [] { model<ModelPractices>().enterGame(); });
    rooms.onRefreshRedPoints(RedPointTurn::Practice, refresh);
    // The bag and the partners have taken these pushes already.
    rooms.onPush("11.100", [=](const Value&) { refresh(); });
    rooms.onPush("14.100", [](const Value& push) { model<ModelPractices>().updatePractices(push); });
    rooms.onPush("2.104", [](const Value& push) { model<ModelPractices>().updatePracticesOnRole(push); });
    rooms.onPush("2.108", [](const Value& push) { model<ModelPractices>().addAllowPracticesPartner(push); });
}
