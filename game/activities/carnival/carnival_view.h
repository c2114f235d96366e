#pragma once

#include "game/activities/carnival/carnival.h"
#include "game/activities/reward_list.h"
#include "game/common/tabs.h"

#include <set>

// The carnival's seven days at the left, a day's groups of tasks and its sale above, and the rows of one of
// them.
class CarnivalView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.CarnivalView";
    explicit CarnivalView(Value config = {});

private:
    void begin();
    void chooseDay(int day);
    void chooseGroup(int day, int number);
    void showDates(const Value& task);
    void showSales(int day);
    void showTask(Cell& cell, const ActivityRow& row);
    static void showSale(Cell& cell, const Value& sale);
    void refreshDots();

    // The day on which the window began.
    int begunOn = 0;
    Tabs days, groups;
    RewardList tasks;
    // Which days and groups had something to claim when they were laid out: only those have a red point.
    std::set<int> dottedDays, dottedGroups;
};
