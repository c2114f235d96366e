/*
 * Turns raw activity data into what pages need: comma-separated targets into numbered stages, and
 * begin moments in milliseconds into a day number or a date.
 */
#include "game/activities/activity.h"

#include "game/account/model_user.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"

#include <ctime>

std::vector<ActivityRow> stagesOf(const Value& dic, int64_t baseKey) {
    const Value targets = splitText(dic["valueString"], ',');
    // A single target takes the award text whole, without splitting it at commas; several are
    // matched to their awards by position.
    const Value awards = targets.size() > 1 ? splitText(dic["something"], ',') : List{dic["something"]};
    std::vector<ActivityRow> rows;
    for (const Value& target : targets.items()) {
        const int step = static_cast<int>(rows.size()) + 1;
        rows.push_back({baseKey, step, target.number(), awards[step - 1].text(), dic});
    }
    return rows;
}

int dayOfActivity(const Value& beginTime) {
    return TimeUtil::getDaysPassed(beginTime.number(), model<ModelUser>().getServerMilliseconds()) + 1;
}

std::string dateOfActivity(const Value& beginTime, const Value& days) {
    constexpr double DAY = 24 * 3600, MILLISECONDS = 1000;
    // Milliseconds become seconds before days of 86400 are added: 5000 and 2 give 172805. The date
    // is then read in the local time zone.
    const auto moment = static_cast<std::time_t>(beginTime.number() / MILLISECONDS + days.number() * DAY);
    std::tm date{};
    localtime_r(&moment, &date);
    return std::to_string(date.tm_year + 1900) + "年" + std::to_string(date.tm_mon + 1) + "月" +
           std::to_string(date.tm_mday) + "日0时";
}
