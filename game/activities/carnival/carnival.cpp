/*
 * Works out what each carnival day offers, what can be claimed and how a task is worded. The table
 * of tasks is read into groups once per session and kept; progress is not kept here, but asked of
 * ModelActivity each time. The red point asks the days, a day its groups and a group its rows, so
 * one rule decides at every level.
 */
#include "game/activities/carnival/carnival.h"

#include "game/account/model_user.h"
#include "game/activities/counted.h"
#include "game/activities/model_activity.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/session/session.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>
#include <map>

// A rank has to come down to its target.
static constexpr int AT_MOST = 1;

int Carnival::today() {
    return dayOfActivity(model<ModelUser>().getRoleValue("createTime"));
}

bool Carnival::getCarnivalOpenState() {
    // With 7 days of tasks, day 8 is still open and day 9 is not.
    return today() <= DAYS + 1;
}

// --- What a day brings

// The groups of a day stand in the order of their numbers: "2:副本进度".
using CarnivalDays = std::map<int, std::vector<Carnival::Group>>;
static CarnivalDays readGroups() {
    // Two sorted maps put days and groups in order, whatever order the table has; the group
    // numbers may have gaps, as they are dropped below.
    std::map<int, std::map<int, Carnival::Group>> days;
    for (const Value::Entry& entry : TableMetaHelper::getData(DIC_CARNIVAL).fields()) {
        const Value &task = entry.value, title = splitText(task["title"], ':');
        Carnival::Group& group = days[task["beginDays"].integer()][title[0].integer()];
        group.name = title[1].text();
        for (ActivityRow& stage : stagesOf(task, task["id"].id())) group.rows.push_back(std::move(stage));
    }
    CarnivalDays all;
    for (auto& [day, groups] : days)
        for (auto& [number, group] : groups) all[day].push_back(std::move(group));
    return all;
}

// Read anew with each session: an update may have brought others.
struct CarnivalGroups {
    CarnivalDays days = readGroups();
};

const std::vector<Carnival::Group>& Carnival::getGroups(int day) {
    // A day without tasks gets an empty list. The map never moves its entries, so references and
    // pointers to groups stay good as long as the session keeps it.
    return session().get<CarnivalGroups>().days[day];
}

std::vector<Value> Carnival::getCarnivalSaleBaseData(int day) {
    std::vector<Value> sales;
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_ACTIVITY_SALE).fields())
        if (row.value["beginDays"] == day) sales.push_back(row.value);
    std::ranges::sort(sales, {}, [](const Value& sale) { return sale["id"].number(); });
    return sales;
}

// --- What waits

bool Carnival::getCarnivalOperateState(const Group& group) {
    constexpr int AT_LEAST = 2;
    return std::ranges::any_of(group.rows, [](const ActivityRow& row) {
        // Red points are for what is counted and for ranks.
        const int comparison = row.dic["compareType"].integer();
        // A claimable task with any other comparison lights nothing.
        return (comparison == AT_MOST || comparison == AT_LEAST) &&
               model<ModelActivity>().getActivityItemState(row) == ClaimState::Claimable;
    });
}

bool Carnival::getCarnivalOperateState(int day) {
    // The day is tested first: a task of day 5 that is already fulfilled shows nothing on day 3.
    return day <= today() && std::ranges::any_of(getGroups(day), [](const Group& group) {
               return getCarnivalOperateState(group);
           });
}

void Carnival::updateCarnivalTips() {
    if (!getCarnivalOpenState()) return;
    bool waits = false;
    // On day 8 all seven count, so what was left unclaimed still shows.
    for (int day = 1; day <= DAYS; day++) waits |= getCarnivalOperateState(day);
    showRedPoint(MODULE_CARNIVAL, waits);
}

// --- Words

// Targets that name something that is cleared or not.
static std::string clearedFamily(const ActivityRow& row) {
    // The target holds two numbers: 305 is stage 5 of family 3.
    constexpr int FAMILY = 100;
    const int target = static_cast<int>(row.target);
    const Value family = TableMetaHelper::getRow(DIC_HIDDEN_FAMILY, target / FAMILY);
    if (family.isNothing()) return "取不到对应世家数据" + std::to_string(target);
    return family["name"].text() + "通关第" + std::to_string(target % FAMILY) + "关";
}

static std::string clearedTrial(const ActivityRow& row) {
    static constexpr const char* DIFFICULTIES[] = {"", "普通", "英雄", "无双"};
    const Value key = row.dic["someKey"], trial = TableMetaHelper::getRow(DIC_HERO_TRIAL, key);
    if (trial.isNothing()) return "取英雄试炼数据:id = " + key.text();
    return trial["name"].text() + "通关" + DIFFICULTIES[std::clamp(static_cast<int>(row.target), 0, 3)] +
           "难度";
}

Carnival::Goal Carnival::goalOf(const ActivityRow& row) {
    constexpr double POINTS_OF_CHAPTER = 8, STARS_OF_POINT = 3;
    const auto& activity = model<ModelActivity>();
    const int kind = row.dic["actionType"].integer();
    const bool isReached = activity.getActivityItemState(row) != ClaimState::Waiting;
    // Cleared or not: the goal's target keeps its default of 1, so this reads 0/1 or 1/1.
    if (kind == counted::HIDDEN_FAMILY) return {clearedFamily(row), isReached ? 1. : 0.};
    if (kind == counted::HERO_TRIAL) return {clearedTrial(row), isReached ? 1. : 0.};

    // The server counts in smaller steps than the player.
    auto told = [kind](double counted) {
        switch (kind) {
        case counted::RECHARGED:
            return counted * TableMetaHelper::getSystemByKey("PAY_SCALE").number(1);
        case counted::DUNGEON_POINT:
            // Rounded up, as a chapter that is begun counts: 9 points are chapter 2.
            return std::ceil(counted / POINTS_OF_CHAPTER);
        case counted::ELITE_STARS:
            // Rounded down, as only full points count: 8 stars make 2.
            return std::floor(counted / STARS_OF_POINT);
        default:
            return counted;
        }
    };
    // Cut to the target before conversion, so 12 counted of 10 shows as 10; both numbers go
    // through the same conversion to stay comparable.
    Goal goal{.reached = told(std::min(activity.getComplete(row.baseKey), row.target)),
              .target = told(row.target)};
    goal.text = formatWithParamsEx(row.dic["desc"], goal.target);
    // For a rank less is better: 500 against a target of 100 would be cut to 100 and look reached,
    // so it shows all or nothing.
    if (row.dic["compareType"] == AT_MOST) goal.reached = isReached ? goal.target : 0;
    return goal;
}
