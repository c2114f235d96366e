/*
 * Finds a companion's requests in the tables by her key and the request's number, and draws from
 * them the goal and the next offer.
 */
#include "game/harem/girl.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <limits>

Value Girl::getTask(int key) const {
    return TableMetaHelper::getRow(DIC_HAREMTASK, beautyKey, "baseBeauty", key, "taskKey");
}

int Girl::taskGoal(int key) const {
    const Value fields = splitText(getTask(key)["completeCondition"], ':');
    // A request that the tables don't know is never fulfilled.
    if (fields.empty()) return std::numeric_limits<int>::max();
    return fields[static_cast<int>(fields.size()) - 1].integer();
}

Value Girl::getOfferedTask() const {
    // With taskKey 2 and NO_TASK, row 3 is offered once her level reaches its intimate value.
    const bool isFree = taskComplete == NO_TASK || taskKey == 0;
    const Value next = isFree ? getTask(taskKey + 1) : Value();
    return !next.isNothing() && intimateLv >= next["intimate"].integer() ? next : Value();
}
