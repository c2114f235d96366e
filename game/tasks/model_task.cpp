/*
 * Keeps two lists of tasks in step with the server. Entries bring only keys, value and section;
 * put() joins them with their table row, and changed() has judge() work out target, awards and
 * status before it sorts and tells the listeners. So whoever alters a value or section must end
 * with changed(), and only then updateTaskRed(), which reads the status. Pushes are passed over
 * until the first full list has come.
 */
#include "game/tasks/model_task.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>

// How a value is compared with its target: a rank has to come down to it.
static constexpr int AT_MOST = 1, AT_LEAST = 2, EXACTLY = 3;
static constexpr int LISTED_AS_TASK = 1;
// Its numbers name a hidden family and one of its levels: 109 is the first family's ninth.
static constexpr int CLEARED_FAMILY = 220, FAMILY = 100;

// For the first two kinds 0 means that there is no value yet: with AT_MOST and a target of 10,
// rank 7 is enough, 12 isn't, and neither is 0, though it is smaller. EXACTLY takes 0 like any
// other number, and an unknown type is never reached.
static bool isReached(int type, double value, double target) {
    switch (type) {
    case AT_MOST:
        return value != 0 && value <= target;
    case AT_LEAST:
        return value != 0 && value >= target;
    case EXACTLY:
        return value == target;
    default:
        return false;
    }
}

// Works out what follows from how far the player is.
static void judge(Task& task) {
    const Value targets = splitText(task.row["valueString"], ':'),
                awards = splitText(task.row["something"], ',');
    // `section` counts from 0. With targets "10:20:30" `last` is 2: section 0 aims at 10, section
    // 2 at 30, and section 3 is past the end and still shows 30. The inner max keeps the bounds of
    // clamp in order if there are no targets.
    const int last = static_cast<int>(targets.size()) - 1,
              shown = std::clamp(task.section, 0, std::max(0, last));
    task.comValue = targets[shown].number();
    task.awards = sumAwards(awards[shown]);
    // Done is asked first, since a finished task usually still meets its last target and would
    // look claimable.
    task.status = task.section > last                                                ? Task::Done
                  : isReached(task.row["type"].integer(), task.value, task.comValue) ? Task::Claimable
                                                                                     : Task::InProgress;
}

// Requests have a table of their own, so their ids may equal those of plain tasks: 12:0 and 12:3
// are two different tasks.
std::string Task::getKey() const {
    return std::to_string(baseKey) + ":" + std::to_string(beautyKey);
}

std::string Task::getTitle() const {
    std::string title = row["desc"].text(), target = numberToString(comValue);
    // A target of 109 gives "1", the row of the first family. Taking one digit works for families
    // 1 to 9.
    if (baseKey == CLEARED_FAMILY)
        target = TableMetaHelper::getRow(DIC_HIDDEN_FAMILY, target.substr(0, 1))["name"].text();
    // Moves on past what was put in, so an X within the target isn't replaced in turn.
    for (size_t at = 0; (at = title.find('X', at)) != std::string::npos; at += target.size())
        title.replace(at, 1, target);
    return beautyKey ? TableMetaHelper::getRow(DIC_HAREM, beautyKey)["name"].text() + "的请求：" + title
                     : title;
}

std::string Task::getProgress() const {
    // For 109 the family part is 100, so a value of 107 reads "7/9". A value from a lower family
    // would be negative and shows as 0.
    const double family = baseKey == CLEARED_FAMILY ? std::floor(comValue / FAMILY) * FAMILY : 0;
    return numberToString(std::max(0.0, value - family)) + "/" + numberToString(comValue - family);
}

// --- The lists

void ModelTask::reqTaskData(std::function<void()> callback) {
    // A call without a callback, such as catchUp(), leaves the one that still waits in place.
    if (callback) whenListed = std::move(callback);
    send(
        "17.4", {},
        [this](const Value& answer) {
            // Taken out before the answer is checked, so a refusal drops it too, and the callback
            // may ask anew. The old lists are kept until an answer has succeeded.
            const auto callback = std::exchange(whenListed, {});
            if (!succeeded(answer)) return;
            tasks.clear();
            achievements.clear();
            listed = true;
            take(answer);
            if (callback) callback();
        },
        [this] { whenListed = {}; });
}

void ModelTask::take(const Value& record) {
    for (const Value& entry : record["systems"].items()) {
        const Value row = TableMetaHelper::getRow(DIC_TASK, entry["baseKey"]);
        put(row["targetType"] == LISTED_AS_TASK ? Tasks : Achievements, entry);
    }
    for (const Value& entry : record["beautys"].items()) put(Tasks, entry);
    changed();
}

// One that is there already begins anew.
void ModelTask::put(Kind kind, const Value& entry) {
    Task task{.baseKey = entry["baseKey"].integer(),
              .beautyKey = entry["beautyKey"].integer(),
              .value = entry["value"].number(),
              .section = entry["section"].integer()};
    task.row = TableMetaHelper::getRow(task.beautyKey ? DIC_HAREM_TASK : DIC_TASK, task.baseKey);
    // An entry that the tables don't know is dropped, so judge() can count on a row.
    if (task.row.isNothing()) return;
    if (Task* known = find(task.getKey()))
        *known = task;
    else
        (kind == Tasks ? tasks : achievements).push_back(task);
}

// The pointer leads into one of the vectors: adding a task or sorting in changed() can make it
// invalid or point to another task.
Task* ModelTask::find(const std::string& key) {
    for (auto* list : {&tasks, &achievements})
        if (auto found = std::ranges::find(*list, key, &Task::getKey); found != list->end()) return &*found;
    return nullptr;
}

void ModelTask::changed() {
    for (auto* list : {&tasks, &achievements}) {
        // Judged before sorting, as the status comes first in the order; tasks of equal status
        // follow by `baseKey`.
        std::ranges::for_each(*list, judge);
        std::ranges::sort(*list, {}, [](const Task& task) { return std::pair(task.status, task.baseKey); });
    }
    raise(TASKS_CHANGED);
}

// --- What the player and the server change

void ModelTask::reqGetTaskData(const Task& task, Done done) {
    // Claiming the first section, 0, sends 1, which is also the number of sections claimed
    // afterwards. The key is copied for the answer, because `task` may have moved in its list by
    // then. The larger section wins, so a push that is further ahead isn't undone.
    const int section = task.section + 1;
    ask(
        "17.5", Record{{"baseKey", task.baseKey}, {"section", section}},
        [this, key = task.getKey(), section](const Value&) {
            // A push may have said so before.
            if (Task* claimed = find(key)) claimed->section = std::max(claimed->section, section);
            changed();
            updateTaskRed();
        },
        std::move(done));
}

void ModelTask::updateTaskData(const Value& changes) {
    // The list that is still to come holds them.
    if (!listed) return;
    for (const Value& change : changes.items())
        for (auto* list : {&tasks, &achievements})
            for (Task& task : *list) {
                if (!(change["baseKey"] == task.baseKey)) continue;
                task.value = change["value"].number(task.value);
                task.section = change["section"].integer(task.section);
            }
    changed();
    updateTaskRed();
}

void ModelTask::updateAddNewTaskData(const Value& record) {
    if (!listed) return;
    take(record);
    updateTaskRed();
}

bool ModelTask::hasClaimable(Kind kind) const {
    return std::ranges::count(getTasks(kind), Task::Claimable, &Task::status) > 0;
}

void ModelTask::updateTaskRed() {
    showRedPoint(MODULE_TASK, hasClaimable(Tasks) || hasClaimable(Achievements));
}

bool ModelTask::checkModelOpen(const Value& moduleId) {
    constexpr int STORY = 1, LEVEL = 5;
    const Value row = TableMetaHelper::getData(DIC_MODULES)[moduleId.text()],
                condition = splitText(row["conditions"], ':');
    const auto& user = model<ModelUser>();
    // "5:20" asks for level 20 and "1:30" for a story index of 30. With any other kind the number
    // is compared with itself, so the module counts as open.
    const Value reached = condition[0] == STORY   ? user.getRoleValue("storyIndex")
                          : condition[0] == LEVEL ? Value(user.getLevel())
                                                  : condition[1];
    return reached.number() >= condition[1].number();
}
