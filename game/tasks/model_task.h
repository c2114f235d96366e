#pragma once

#include "game/link/model.h"

#include <functional>
#include <string>
#include <vector>

// Something that the player is to do, in one section or several: each has a target of its own, and awards.
struct Task {
    // As the player reads them, from the top.
    enum Status { Claimable = 1, InProgress, Done };

    // The id of its row in the tables.
    int baseKey = 0;
    // Whose request it is; 0 when it is nobody's.
    int beautyKey = 0;
    // How far the player is, and how many sections have brought their awards.
    double value = 0;
    int section = 0;

    Status status = InProgress;
    // Target and awards of the section in play, or of the last one. Awards are as sumAwards gives them.
    double comValue = 0;
    Value awards;
    Value row;

    // Two companions may ask for the same.
    std::string getKey() const;
    // "通关副本10次".
    std::string getTitle() const;
    // "7/10".
    std::string getProgress() const;
};

// The player's tasks, with the requests of his companions among them, and his achievements.
class ModelTask : public Model {
public:
    // Raised whenever anything in the two lists has changed.
    static constexpr News TASKS_CHANGED{"TASKS_CHANGED"};
    enum Kind { Tasks = 1, Achievements };

    // Asks for both lists. `listed` follows when they have come; a newer one takes its place.
    void reqTaskData(std::function<void()> listed = {});
    bool isListed() const { return listed; }
    // In the order in which the player reads them.
    const std::vector<Task>& getTasks(Kind kind) const { return kind == Tasks ? tasks : achievements; }
    bool hasClaimable(Kind kind) const;

    // Takes the awards of a task's section, which come by push. Passed over while that task is being
    // asked for.
    void reqGetTaskData(const Task& task, Done done = {});

    // What the server tells by itself: progress, and new tasks.
    void updateTaskData(const Value& changes);
    void updateAddNewTaskData(const Value& record);
    // Says whether awards wait.
    void updateTaskRed();

    // Whether the role has come as far as the tables ask for a module. What the server has opened by now,
    // ModelUser::isModuleOpen() knows.
    static bool checkModelOpen(const Value& moduleId);

private:
    void take(const Value& record);
    void catchUp() override { reqTaskData(); }
    void put(Kind kind, const Value& entry);
    Task* find(const std::string& key);
    void changed();

    std::vector<Task> tasks, achievements;
    bool listed = false;
    std::function<void()> whenListed;
};
