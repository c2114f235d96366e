/*
 * Plays a companion's lines one tap at a time and then moves her request forward. `updateDialogs`
 * loads a group of lines, `popDialog` shows the next one, and when none is left `finish` either
 * offers a new request or reports the current one as done. After a report the view stays open
 * until the model's HAREM_TASK_HIDE news for this companion leads to `checkNextTask`, which goes
 * on with her next request or closes.
 */
#include "game/harem/tasks/harem_task.h"

#include "game/common/typewriter.h"
#include "game/data/table_meta_helper.h"
#include "game/harem/model_harem.h"
#include "game/harem/tasks/harem_goto.h"
#include "game/harem/tasks/harem_task_view.h"
#include "game/stage/alert_view.h"

#include <algorithm>

HaremTask::HaremTask(Value given)
    : BaseView(moduleName, std::move(given)), beautyKey(config["beautyKey"].integer()) {
    loadSheet("story0");
    loadLayout("haremTask");
    setText("nameLabel", girl().row["name"]);
    Widget& place = getWidget("contentLabel");
    words = place.add<RichTextEX>("", 24.f, place.getSize());
    setHandle("Panel_20", [this] { onTap(); });
    listen(model<ModelHarem>(), ModelHarem::HAREM_TASK_HIDE, [this](const Value& news) {
        if (news["beautyKey"] == beautyKey) checkNextTask();
    });
    updateDialogs(girl().taskIsCom() ? girl().getTask(girl().taskKey)["comTaskDialogId"]
                                     : girl().getOfferedTask()["dialogId"]);
    // What she opens without a word lies above this.
    after(0, [this] { popDialog(); });
}

// Looked up anew at each call, so that the steps after a server answer see the state of that
// moment.
const Girl& HaremTask::girl() const {
    return model<ModelHarem>().girlAt(beautyKey);
}

// An empty group leaves no lines, and the next `popDialog` then goes straight to `finish`.
void HaremTask::updateDialogs(const Value& group) {
    next = 0;
    lines.clear();
    if (!group.isNothing()) lines = TableMetaHelper::filterRows(DIC_HAREMTASK_DUIBAI, group, "group").items();
    std::ranges::sort(lines, {}, [](const Value& line) { return line["seq"].number(); });
}

// While a line is still being written a tap completes it; only the tap after that moves on.
void HaremTask::onTap() {
    auto& typewriter = model<Typewriter>();
    typewriter.isShowContent() ? typewriter.showAllRichContent() : popDialog();
}

void HaremTask::popDialog() {
    if (next == lines.size()) return finish();
    const Value line = lines[next++];
    if (line.has("stepTo"))
        HaremGoto::show(line["stepTo"].text(), lifetime().guard([this](const std::string& group) {
            updateDialogs(group);
            popDialog();
        }));
    // A line without words leaves the last one there.
    model<Typewriter>().showRichTextContent(*words, line["content"].text());
}

void HaremTask::finish() {
    if (!girl().taskIsCom())
        return HaremTaskView::offerNext(beautyKey, lifetime().guard([this] { close(); }));
    // The first call finds false and sends the request; taps before the answer find true and only
    // get the message, so it is reported once.
    if (std::exchange(isTelling, true)) return AlertView::showMessage("请稍候~");
    model<ModelHarem>().reqUpHaremTask(beautyKey, lifetime().guard([this](bool succeeded) {
        isTelling = false;
        // He can tell her again when he likes.
        if (!succeeded) close();
    }));
}

// The last line stays until the next tap, if there was one.
void HaremTask::checkNextTask() {
    const Value task = girl().getOfferedTask();
    if (task.isNothing()) return close();
    // Must be read before `updateDialogs` refills the lines.
    const bool wasSilent = lines.empty();
    updateDialogs(task["dialogId"]);
    if (wasSilent) popDialog();
}
