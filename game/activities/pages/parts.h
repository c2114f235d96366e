#pragma once

#include "game/activities/activity.h"
#include "game/stage/layout_owner.h"

// What several pages of the activities' window show in the same way.

// What a row asks for, in the place "goal": "队伍等级达到10级(8/10)". Where the tables count money, diamonds
// are told.
struct GoalText {
    bool hasProgress = true, isMoney = false;
};
void showGoal(const LayoutOwner& cell, const ActivityRow& row, GoalText text);

// One thing with its name and its whole count, in the places "thing" and "labelName".
void showThing(const LayoutOwner& cell, const Value& award);

// How many there are on the server, in large digits of that strip, four at least.
void showCounter(const LayoutOwner& page, std::string_view strip, double number);
// When an activity ends, and until when its awards can be had. An activity that isn't there leaves both
// blank.
void showDates(const LayoutOwner& page, const Value& activity);
