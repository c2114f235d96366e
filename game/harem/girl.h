#pragma once

#include "engine/base/value.h"

#include <map>

// Somebody whom the player has met in the story, and who lives here.
struct Girl {
    // Her row of DIC_HAREM, by whose id she is named, and her number in this player's home.
    int beautyKey = 0;
    int64_t id = 0;
    Value row;
    // Only the server knows whether she can be unlocked.
    enum Status { UNLOCKED = 1, UNLOCKABLE = 2, LOCKED = 3 };
    int unlockStatus = LOCKED;
    // The level of DIC_INTIMACY, and all points that led there.
    int intimateLv = 1, intimate = 0;
    // When the player last spent an evening with her, in milliseconds; 0 for never.
    double eveningTime = 0;
    // Her request: the number of the last one that he took on, and how far it is.
    enum TaskState { TASK_TAKEN = 1, NO_TASK = 3 };
    int taskKey = 0, taskValue = 0, taskComplete = NO_TASK;
    // Which partners guard her, by the server's numbers, and where they stand: 1 to 9.
    std::map<int64_t, int> formations;

    bool isUnlocked() const { return unlockStatus == UNLOCKED; }
    bool hasTask() const { return taskComplete == TASK_TAKEN && taskKey > 0; }
    // It is fulfilled and waits to be told of.
    bool taskIsCom() const { return hasTask() && taskValue >= taskGoal(taskKey); }

    // The row of one of her requests, or nothing, and how often its deed is to be done.
    Value getTask(int key) const;
    int taskGoal(int key) const;
    // The one that she would ask for next, if she trusts him enough; nothing otherwise.
    Value getOfferedTask() const;
};
