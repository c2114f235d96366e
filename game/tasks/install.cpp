/*
 * Connects ModelTask with the session: it describes the messages, asks for the lists on entering
 * the game, hands on what the server pushes, and registers the module with its button and red
 * point.
 */
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"
#include "game/tasks/task_view.h"

void installTasks(Rooms& rooms) {
    using ServiceMeta::add;
    const AnswerField tasks = listOf("systems", {"baseKey", "value", "section"});
    const AnswerField requests = listOf("beautys", {"baseKey", "value", "section", "beautyKey"});
    add("17.4", "查询任务成就", {}, {"message", tasks, requests});
    // The answer brings no new section, so reqGetTaskData() advances it by itself.
    add("17.5", "领取任务奖励", {"baseKey", "section"}, {"message"});
    add("17.100", "任务进度变化", {}, {"message", listOf("changes", {"baseKey", "value", "section"})});
    add("17.101", "获得新任务", {}, {"message", tasks, requests});

    rooms.onEnterGame(DataTurn::Tasks, [] { model<ModelTask>().reqTaskData(); });
    rooms.onRefreshRedPoints(RedPointTurn::Tasks, [] { model<ModelTask>().updateTaskRed(); });
    // Progress needs just the list of changes. New tasks are handed over whole, because take()
    // reads both "systems" and "beautys", as it does for 17.4.
    rooms.onPush("17.100", [](const Value& push) { model<ModelTask>().updateTaskData(push["changes"]); });
    rooms.onPush("17.101", [](const Value& push) { model<ModelTask>().updateAddNewTaskData(push); });
    rooms.offer(OpeningGuide{MODULE_TASK, 302});
    rooms.add({.number = MODULE_TASK, .open = TaskView::open, .button = "btnTask", .redPoint = "btnTaskRed"});
}
