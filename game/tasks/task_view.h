#pragma once

#include "game/common/tabs.h"
#include "game/stage/base_view.h"
#include "game/tasks/model_task.h"

// What the player is to do, and what he has achieved. Each row leads to where that is done, or brings its
// awards.
class TaskView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.task.TaskView";
    explicit TaskView(Value config = {});
    // Opens it, when the lists have come.
    static void open();

private:
    void refresh();
    void showList(const char* name, ModelTask::Kind kind);
    void show(Cell& cell, const Task& task);
    void go(const Task& task);

    Tabs tabs;
};
