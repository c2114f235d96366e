#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installTasks(Rooms&) {
    using ServiceMeta::add;
    const AnswerField tasks = listOf("systems", {"baseKey", "value", "section"});
    const AnswerField wishes = listOf("beautys", {"baseKey", "value", "section", "beautyKey"});
    add("17.4", "查询任务成就", {}, {"message", tasks, wishes});
    add("17.100", "任务进度变化", {}, {"message", listOf("changes", {"baseKey", "value", "section"})});
    add("17.101", "获得新任务", {}, {"message", tasks, wishes});
}
