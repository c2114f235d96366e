#pragma once

#include <string>

// Durations and moments as players read them. Durations are seconds; dates are those of the device's own time
// zone.
namespace TimeUtil {

// "02:05": minutes and seconds, without the hours.
std::string formatTime(double seconds);
// "01:02:05", and "100:00:00".
std::string formatHourTime(double seconds);
// "1天1小时1分1秒", from the largest unit that counts.
std::string formatWordTime(double seconds);
// The largest unit alone, "3小时"; from thirty days on "一个月以上".
std::string formatWordShortTime(double seconds);
// The same for something that was so long ago: "3小时前", "一个月以上".
std::string formatAgo(double seconds);
// At least two characters: "7" gives "07".
std::string fillZeros(std::string number);

// That hour of today in milliseconds since the epoch, as the server gives its times. 24 is the next midnight.
// Today is the device's, or the day of `now` (seconds since the epoch).
double getSecTime(int hour);
double getSecTime(int hour, double now);
// "2015年09月10日 16:50:54" for a moment in seconds since the epoch.
std::string getComNameTime(double moment);
// How many midnights lie between two moments, below 0 when the second is the earlier. Both may be given in
// seconds or, as the server sends them, in milliseconds.
int getDaysPassed(double begin, double end);

} // namespace TimeUtil
