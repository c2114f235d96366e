#pragma once

#include "game/activities/activity.h"

#include <string>
#include <vector>

// The carnival of a player's first days. Each day brings tasks, in groups, and things to buy at half price.
namespace Carnival {

constexpr int DAYS = 7;

// The day that it is, the first being the one on which the role was created.
int today();
// A day longer than there are tasks, the carnival still gives what was earned.
bool getCarnivalOpenState();

struct Group {
    std::string name;
    std::vector<ActivityRow> rows;
};
const std::vector<Group>& getGroups(int day);
// Rows of the table of sales, by id.
std::vector<Value> getCarnivalSaleBaseData(int day);

// Whether something can be claimed.
bool getCarnivalOperateState(const Group& group);
bool getCarnivalOperateState(int day);
// Lights or puts out the way to the carnival: days to come don't count.
void updateCarnivalTips();

// What a task asks for, in the words and numbers of the player: "副本进度达到第2章", 1 of 2.
struct Goal {
    std::string text;
    double reached = 0, target = 1;
};
Goal goalOf(const ActivityRow& row);

} // namespace Carnival
