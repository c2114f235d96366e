#pragma once

#include "game/activities/carnival/carnival.h"
#include "game/activities/reward_list.h"
#include "game/common/tabs.h"

#include <set>
#include <string>
#include <vector>

// The carnival's seven days at the left, a day's groups of tasks and its sale above, and the rows of one of
// them.
class CarnivalView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.activity.CarnivalView";
    explicit CarnivalView(Value config = {});

private:
    // What one of a day's tabs shows: a group of tasks, or its sale, which is none.
    struct Tab {
        std::string name;
        const Carnival::Group* group = nullptr;
        // It had something to claim when the day was laid out: only those have a red point.
        bool hadSomething = false;
    };
    void begin();
    void chooseDay(int day);
    void showTabs();
    void chooseTab(size_t number);
    const Carnival::Group* getGroup() const;
    void showDates();
    void showTasks();
    void showSales();
    void showTask(Cell& cell, const ActivityRow& row);
    static void showSale(Cell& cell, const Value& sale);
    void refreshDots();

    // The day on which the window began.
    int begunOn = 0;
    Tabs days;
    // The same of days.
    std::set<int> dottedDays;
    std::vector<Tab> tabs;
    size_t chosen = 0;
    RewardList tasks;
};
