/*
 * Shows tasks and achievements as two lists on two tabs of one window. The data stays in
 * ModelTask: open() has it fetched first, and refresh() fills both lists again at each
 * TASKS_CHANGED. A row's buttons lead on to another module or ask the model for the awards.
 */
#include "game/tasks/task_view.h"

#include "engine/widgets/list_view.h"
#include "game/common/go_to_module.h"
#include "game/items/claims.h"
#include "game/items/prop_item.h"
#include "game/stage/views_manager.h"

static constexpr Color REACHED{26, 224, 50}, UNDER_WAY{0xff, 0xd7, 0x67};

void TaskView::open() {
    auto& tasks = model<ModelTask>();
    // Passes itself as the callback, so the whole check runs again then and goes on to the window
    // once the lists are there.
    if (!tasks.isListed()) return tasks.reqTaskData(open);
    if (!viewsManager().returnTo(moduleName)) createWithMask<TaskView>({}, {.opacity = 204});
}

TaskView::TaskView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("task");
    setHandle("btnClose", [this] { close(); });
    auto& list = getWidget<ListView>("renderPanel");
    list.setScrollHandler([this, &list] { setVisible("mask_up", list.getPercent().y > 0); });
    // The tab index is compared with ModelTask::Kind, so the buttons must stand in the order of
    // that enum. This comes before refresh(), which sets the red marks on the tabs.
    tabs.set(*this, {"btnTaskEnabled", "btnAchEnabled"}, [this](int tab) {
        setVisible("renderPanel", tab == ModelTask::Tasks);
        setVisible("renderAchPanel", tab == ModelTask::Achievements);
        setVisible("mask_up", false);
    });
    refresh();
    listen(model<ModelTask>(), ModelTask::TASKS_CHANGED, [this] { refresh(); });
}

void TaskView::refresh() {
    showList("renderPanel", ModelTask::Tasks);
    showList("renderAchPanel", ModelTask::Achievements);
}

void TaskView::showList(const char* name, ModelTask::Kind kind) {
    fillList(
        name, model<ModelTask>().getTasks(kind), [this](Cell& cell, const Task& task) { show(cell, task); },
        &Task::getKey);
    tabs.setRedVisible(kind, model<ModelTask>().hasClaimable(kind));
}

void TaskView::show(Cell& cell, const Task& task) {
    cell.getWidget("thing").add<PropItem>(task.row);
    cell.setText("labelTitle", task.getTitle());
    showAwards(cell.getWidget("awards"), task.awards);

    const bool isClaimable = task.status == Task::Claimable, isDone = task.status == Task::Done;
    showClaim(cell, isDone ? ClaimState::Taken : isClaimable ? ClaimState::Claimable : ClaimState::Waiting);
    cell.setText("labelProgress", isDone ? "" : isClaimable ? "已完成" : task.getProgress());
    cell.getWidget("labelProgress").setColor(isClaimable ? REACHED : UNDER_WAY);
    // Both handlers hold a copy of the task, since the model may have replaced its lists by the
    // time of the click.
    cell.setHandle("btnGo", [this, task] { go(task); });
    cell.setHandle("btnGet",
                   [&cell, task] { model<ModelTask>().reqGetTaskData(task, cell.untilAnswered("btnGet")); });
}

void TaskView::go(const Task& task) {
    const Value place = task.row["gotoModule"];
    if (!place.isNothing()) goToModule(place, [this] { close(); });
}
