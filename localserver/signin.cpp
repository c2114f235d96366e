#include "game/data/tables.h"
#include "localserver/local_server.h"

#include <ctime>

// "signs" is the day of the month that comes next, "signStatus" says of today: it can be taken, has been
// taken once of two times, or is done.
static constexpr int OPEN = 1, TAKEN_ONCE = 2, DONE_FOR_TODAY = 3;

static Value signIn(Role& role) {
    const int status = role["signStatus"].integer(), next = role["signs"].integer();
    const bool isAgain = status == TAKEN_ONCE;
    const Value day = LocalServer::row(DIC_DAILY_SIGN, isAgain ? next - 1 : next), vip = day["viplv"];
    constexpr int IS_SIGNED = 102025;
    if (day.isNothing() || status == DONE_FOR_TODAY) throw Refusal{IS_SIGNED};
    if (isAgain) role.needVip(vip);
    role.set("signs", isAgain ? next : next + 1);
    role.set("signStatus", isAgain || vip.isNothing() ? DONE_FOR_TODAY : TAKEN_ONCE);
    role.show(role.give(day["signSomething"]));
    return Record{{"signs", role["signs"]}, {"signStatus", role["signStatus"]}};
}

static std::tm dateOf(double milliseconds) {
    const auto moment = static_cast<std::time_t>(milliseconds / 1000);
    std::tm date{};
    localtime_r(&moment, &date);
    return date;
}

static int daysOfMonth(std::tm date) {
    date.tm_mon++;
    date.tm_mday = 0;
    date.tm_isdst = -1;
    std::mktime(&date);
    return date.tm_mday;
}

// Every month begins with the first day's reward.
void serveSignIn(LocalServer& server) {
    server.on("2.13", [](Role& role, const Value&) { return signIn(role); });
    server.onNewDay([](Role& role) { role.set("signStatus", OPEN); });
    server.onSecond([&server](Role& role) {
        const std::tm date = dateOf(server.now());
        if (role.record["signMonth"] == date.tm_mon) return;
        role.record.set("signMonth", date.tm_mon);
        role.set("monthDays", daysOfMonth(date));
        role.set("signs", 1);
    });
}
