/*
 * Turns durations into clock or word form and works with moments in the device's time zone.
 * count() gives a unit's share within the next larger one and number() the uncapped total, so the
 * formats use number() for the largest unit and count() for those below it. Dates go through
 * localTime().
 */
#include "game/text/time_util.h"

#include "engine/engine.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>

static constexpr double MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR, MONTH = 30 * DAY;
static constexpr double MILLISECONDS = 1000;
// A moment beyond this many seconds (the year 5138) was given in milliseconds.
static constexpr double LATEST_SECOND = 1e11;

// How many of a unit there are, without those that make up a larger one. Never below 0.
static long count(double seconds, double unit, double larger) {
    // For 3725 seconds in minutes: 62 whole minutes, less a full hour, leave 2. fmod keeps the
    // sign, so -5 seconds gives -5 and is lifted to 55.
    double rest = std::fmod(std::floor(seconds / unit), larger / unit);
    return static_cast<long>(rest < 0 ? rest + larger / unit : rest);
}

static std::tm localTime(double moment) {
    // Rounds down also before the epoch, where a plain cast would round towards it.
    auto seconds = static_cast<std::time_t>(std::floor(moment));
    std::tm local{};
    localtime_r(&seconds, &local);
    return local;
}

static std::string number(double whole) {
    return std::to_string(static_cast<long>(std::floor(whole)));
}

std::string TimeUtil::fillZeros(std::string number) {
    return number.size() < 2 ? std::string(2 - number.size(), '0') + number : number;
}

std::string TimeUtil::formatTime(double seconds) {
    return fillZeros(std::to_string(count(seconds, MINUTE, HOUR))) + ":" +
           fillZeros(std::to_string(count(seconds, 1, MINUTE)));
}

std::string TimeUtil::formatHourTime(double seconds) {
    return fillZeros(number(seconds / HOUR)) + ":" + formatTime(seconds);
}

std::string TimeUtil::formatWordTime(double seconds) {
    std::string text;
    // The limits fall from day to minute, so once one unit is shown all smaller ones follow, even
    // at zero: 3600 gives "1小时0分0秒".
    if (seconds >= DAY) text += number(seconds / DAY) + "天";
    if (seconds >= HOUR) text += std::to_string(count(seconds, HOUR, DAY)) + "小时";
    if (seconds >= MINUTE) text += std::to_string(count(seconds, MINUTE, HOUR)) + "分";
    return text + std::to_string(count(seconds, 1, MINUTE)) + "秒";
}

std::string TimeUtil::formatWordShortTime(double seconds) {
    if (seconds < MINUTE) return std::to_string(count(seconds, 1, MINUTE)) + "秒";
    if (seconds < HOUR) return number(seconds / MINUTE) + "分";
    if (seconds < DAY) return number(seconds / HOUR) + "小时";
    if (seconds < MONTH) return number(seconds / DAY) + "天";
    return "一个月以上";
}

std::string TimeUtil::formatAgo(double seconds) {
    // A moment slightly ahead of the clock counts as just now; -5 would otherwise wrap to 55
    // seconds.
    const std::string text = formatWordShortTime(std::max(0.0, seconds));
    return seconds < MONTH ? text + "前" : text;
}

double TimeUtil::getSecTime(int hour) {
    return getSecTime(hour, engine().wallClock());
}

double TimeUtil::getSecTime(int hour, double now) {
    std::tm time = localTime(now);
    time.tm_hour = hour;
    time.tm_min = time.tm_sec = time.tm_isdst = 0;
    // mktime carries an hour of 24 over into the next day, also across the end of a month.
    return static_cast<double>(std::mktime(&time)) * MILLISECONDS;
}

std::string TimeUtil::getComNameTime(double moment) {
    std::tm time = localTime(moment);
    // Room enough for the date with a four-digit year, whose Chinese characters take three bytes
    // each in UTF-8.
    char text[64];
    std::strftime(text, sizeof text, "%Y年%m月%d日 %H:%M:%S", &time);
    return text;
}

int TimeUtil::getDaysPassed(double begin, double end) {
    // Reduces a moment to its calendar date, so the time of day doesn't count: 23:59 to 00:01 is
    // one day. Each moment's unit is judged by itself, so one may be in seconds and the other in
    // milliseconds.
    auto dayOf = [](double moment) {
        using namespace std::chrono;
        std::tm date = localTime(moment > LATEST_SECOND ? moment / MILLISECONDS : moment);
        // tm counts years from 1900 and months from 0.
        return sys_days(year(date.tm_year + 1900) / (date.tm_mon + 1) / date.tm_mday);
    };
    return static_cast<int>((dayOf(end) - dayOf(begin)).count());
}
