#pragma once

#include "engine/base/value.h"

#include <string>
#include <vector>

// One stage of an activity or of a carnival's task: a target, and the awards for reaching it.
struct ActivityRow {
    // The number of the whole, by which the server counts; its stages follow from 1.
    int64_t baseKey = 0;
    int step = 1;
    double target = 0;
    // An award text: "2:7103:1#1:2:20000".
    std::string something;
    // All that the server, or the carnival's table, says of the whole.
    Value dic;

    // Tells it from all other rows, for lists that know their rows again.
    std::string key() const { return std::to_string(baseKey) + ":" + std::to_string(step); }
    // The key of the row whose awards ACTIVITY_REWARD_SUCCESS tells of.
    static std::string keyOf(const Value& claim) { return claim["id"].key() + ":" + claim["step"].key(); }
};

// The stages of an activity, or of a task, that counts under that number. Targets and awards of several are
// lists: {"valueString": "5,10", "something": "1:1:20,1:1:50"}.
std::vector<ActivityRow> stagesOf(const Value& dic, int64_t baseKey);

// Counts of awards are told in ten thousands from here on.
constexpr double IN_TEN_THOUSANDS = 100000;

// The day on which an activity runs that began at that moment, the first being 1.
int dayOfActivity(const Value& beginTime);
// The day so many days after its beginning: "2027年3月5日0时".
std::string dateOfActivity(const Value& beginTime, const Value& days);
