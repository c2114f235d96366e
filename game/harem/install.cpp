/*
 * Connects the harem to the rest of the game. installHarem first names the fields of its services,
 * then subscribes to what the server pushes, and after that registers the building, red points,
 * guides and the wish shown in town. The callbacks capture no state and fetch their models when
 * they are called.
 */
#include "game/account/model_user.h"
#include "game/harem/harem_girl.h"
#include "game/harem/harem_view.h"
#include "game/harem/model_capture.h"
#include "game/harem/model_harem.h"
#include "game/harem/tasks/harem_task_complete.h"
#include "game/harem/tasks/harem_task_view.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"
#include "game/town/task_prompt.h"

static void nameServices() {
    using ServiceMeta::add;
    // Three answers carry this list, 10.8, 10.9 and 10.14, so a change here reaches all of them.
    const AnswerField rivals = listOf("objects", {"playerKey", "playerName", "playerCombat", "playerLevel",
                                                  "beautyKey", "fatherKey", "enemys"});
    // The entries of secretlies aren't the same as in 10.14: only these have complyName,
    // rescueTime and the mark, and only those have beautyKey, enemyName and enemyLevel.
    add("10.0", "查询后宫", {},
        {"message",
         listOf("beautys", {"beautyKey", "id", "unlockStatus", "intimateLv", "intimate", "makeloveTime",
                            "taskKey", "taskValue", "taskComplete", "formations"}),
         listOf("secretlies", {"secretlyKey", "fatherKey", "complyKey", "complyName", "enemyKey",
                               "complyTime", "rescueTime", "makeloveTime", "markTime", "markType"}),
         "peoples", "ticketLimits", "ticketPrice"});
    // An evening at home and one on a visit, 10.10, answer with the same fields, which lets
    // HaremHome use one callback for both.
    add("10.1", "同游", {"beautyKey"}, {"message", "makeloveTime", "loveSomething"});
    add("10.2", "谈心出题", {}, {"message", "topics", "bribes"});
    add("10.3", "谈心结果", {"rights", "supers"}, {"message"});
    add("10.5", "谈心翻牌", {"beautyKey"}, {"message", "doubles", "selected"});
    add("10.6", "解锁", {"beautyKey"}, {"message"});
    // With a count in the request, a whole series of gifts needs to be sent only once.
    add("10.7", "赠送礼物", {"targetKey", "baseOutfitId", "count"}, {"message", "intimateLv", "intimate"});
    add("10.8", "刷新夺爱", {}, {"message", rivals, "coolTime", "cooling"});
    add("10.9", "夺爱", {"beautyKey"}, {"message", "secretlyResult", "complyTime", rivals});
    add("10.10", "做客同游", {"beautyKey"}, {"message", "makeloveTime", "loveSomething"});
    add("10.11", "留名", {"beautyKey", "markType"}, {"message", "markTime", "markType"});
    add("10.12", "反击", {"secretlyKey"}, {"message", "rescueTime"});
    add("10.13", "守护站位", {"beautyKey", "peopleKey", "position"}, {"message"});
    add("10.14", "查询夺爱", {},
        {"message", rivals,
         listOf("secretlies", {"secretlyKey", "beautyKey", "fatherKey", "enemyKey", "enemyName", "enemyLevel",
                               "complyTime", "makeloveTime"}),
         "coolTime", "cooling"});
    add("10.15", "清除留名", {"noteKey"}, {"message"});
    add("10.16", "查询留名", {"beautyKey"},
        {"message", listOf("marks", {"noteKey", "markTime", "markType", "markName"})});
    add("10.17", "清除冷却", {}, {"message", "coolTime", "cooling"});
    add("10.18", "接受请求", {"beautyKey"}, {"message", "taskKey", "taskValue", "taskComplete"});
    add("10.19", "完成请求", {"beautyKey"}, {"message"});
    // The last three take no request fields, as the server sends them by itself. hearPushes
    // receives them.
    add("10.100", "后宫可解锁", {}, {"message", "beautyKey"});
    add("10.101", "亲密度变化", {}, {"message", "beautyKey", "level", "intimate", "change", "levelup"});
    add("10.102", "后宫任务变化", {}, {"message", listOf("changes", {"beautyKey", "taskKey", "taskValue"})});
}

static void hearPushes(Rooms& rooms) {
    rooms.onPush("10.100", [](const Value& push) {
        if (succeeded(push)) model<ModelHarem>().updateLockGirlStatus(push["beautyKey"].integer());
    });
    rooms.onPush("10.101", [](const Value& push) { model<ModelHarem>().updateIntimacyValue(push); });
    rooms.onPush("10.102", [](const Value& push) {
        // A failed push is dropped before its list is read.
        if (!succeeded(push)) return;
        // One push may bring changes for several companions. Each is passed to the model, and only
        // where updateGirlTask returns true does the message of completion appear.
        for (const Value& change : push["changes"].items())
            if (model<ModelHarem>().updateGirlTask(change))
                HaremTaskComplete::show(*model<ModelHarem>().getGirl(change["beautyKey"].integer()));
    });
}

// Whoever can meet her, but hasn't, is shown the button for that.
static bool findHer(GuideTarget& target) {
    // The cast gives null if the view isn't there, and the button is looked for only after that
    // check. In that case, or when the glow is hidden, target stays as it was, while the result is
    // true all the same.
    auto* view = dynamic_cast<HaremView*>(model<GuideManager>().getInstance(HaremView::moduleName));
    const Node* glow = view ? view->getWidget("btnLock").find("glow") : nullptr;
    if (glow && glow->isShown()) target = {HaremView::moduleName, "btnLock"};
    return true;
}

void installHarem(Rooms& rooms) {
    nameServices();
    hearPushes(rooms);
    // On entering the game both models are asked for their data, because the home of a companion
    // draws on both: tasks and formations from one, marks and absences from the other.
    rooms.onEnterGame(DataTurn::Harem, MODULE_HAREM, [] {
        model<ModelHarem>().reqHaremData();
        model<ModelCapture>().reqCaptureData();
    });
    rooms.onRefreshRedPoints(RedPointTurn::Harem, [] { model<ModelHarem>().updateRed(); });
    rooms.add(
        {.number = MODULE_HAREM, .open = [] { open<HaremView>(); }, .building = 11, .redPoint = "hao_11"});
    // This is the same module that decides in HaremHome whether btnDefend is shown.
    rooms.offer(OpeningGuide{MODULE_CATPURE, 313});
    rooms.offer(GuidedWork{HaremGirl::moduleName, findHer});
    rooms.showBars("game.views.harem.HaremCapture", {.resource = {1, 2, 4, 5}});
    rooms.offer(Wish{.get =
                         [] {
                             const Girl* girl = model<ModelHarem>().getTaskGirl();
                             // An empty Value says that no companion has a task to show. Otherwise
                             // the wish consists of her key and that of the task, so it differs as
                             // soon as either changes.
                             if (!girl) return Value();
                             return Value(Record{{"beautyKey", girl->beautyKey}, {"taskKey", girl->taskKey}});
                         },
                     .show = [](std::function<void()> go) { HaremTaskView::showInTown(std::move(go)); }});
}
