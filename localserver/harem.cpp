// The companions at home: who can be met, what they get and ask for, and the evenings.
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "localserver/harem_parts.h"
#include "localserver/intimacy.h"

#include <algorithm>
#include <set>

namespace {

// The first three are values of "unlockStatus", the other two of "taskComplete". Fulfilled
// conditions turn LOCKED into UNLOCKABLE; it takes unlock or meetCompanions to reach UNLOCKED.
constexpr int UNLOCKED = 1, UNLOCKABLE = 2, LOCKED = 3, TASK_TAKEN = 1, NO_TASK = 3;
constexpr int TICKET = 7101, INVITATION = 7105;
// Why something can't be: see table 100.
constexpr int NOT_NEAR = 110002, NOT_MET = 110007, NOT_FULFILLED = 110008;
// What a new friend brings along besides gifts that she likes.
constexpr const char* WELCOME = ":5#2:7101:1#2:7104:2";

// A field of the parameter, counted from 1.
Value configOf(int place) {
    return splitText(LocalServer::setting("BEAUTY_CONFIG_STRING"), '|')[place - 1];
}

// The functions below set fields on a companion found here without writing her back, so they count
// on Value sharing its contents with the role's record.
Value companions(Role& role) {
    return role.own("10.0")["beautys"];
}

// Refuses an unknown number as well as a companion who is merely unlockable. Handlers call it
// before they pay or change something.
Value companion(Role& role, const Value& key) {
    const Value found = companions(role).find("beautyKey", key);
    if (found.isNothing() || !(found["unlockStatus"] == UNLOCKED)) throw Refusal{NOT_MET};
    return found;
}

// Row n holds the points that end level n. With rows of 100, 300 and 600, 350 points make level 3;
// 600 would make 4, but the size of the table is the limit.
int levelOf(double points) {
    int level = 1;
    for (const Value::Entry& row : LocalServer::table(DIC_INTIMACY).fields())
        if (points >= row.value["intimate"].number()) level = std::max(level, row.value["id"].integer() + 1);
    return std::min(level, static_cast<int>(LocalServer::table(DIC_INTIMACY).size()));
}

// --- Who can be met

bool isMet(Role& role, const Value& key) {
    constexpr int BY_STORY = 1, BY_VIP = 4;
    const Value conditions = splitText(LocalServer::row(DIC_HAREM, key)["conditions"], '#');
    // All conditions must hold. A kind other than these two counts as 0 reached, so it fails as
    // soon as it asks for more than that.
    return std::ranges::all_of(conditions.items(), [&](const Value& condition) {
        const Value fields = splitText(condition, ':');
        const double reached = fields[0] == BY_STORY ? role["storyIndex"].number()
                               : fields[0] == BY_VIP ? role.vipLevel()
                                                     : 0;
        return reached >= fields[1].number();
    });
}

// Runs once for a role, when the companions are first asked for. A role below LONG_PLAYED is
// marked as begun too, so it doesn't get the head start when it reaches that level later.
void begin(LocalServer& server, Role& role) {
    constexpr int LONG_PLAYED = 40;
    Value state = role.own("harem");
    if (state["begun"].isYes()) return;
    state.set("begun", 1);
    state.set("boughtToday", 0);
    if (role["level"].integer() < LONG_PLAYED) return;
    meetCompanions(role);
    beginVisits(server, role);
}

Value everybody(LocalServer& server, Role& role) {
    // Must come before the rest: it may unlock companions and sets "boughtToday", which the ticket
    // limit is reckoned from.
    begin(server, role);
    Value answer = role.own("10.0");
    std::set<std::string> guards;
    for (Value girl : companions(role).items()) {
        if (girl["unlockStatus"] == LOCKED && isMet(role, girl["beautyKey"]))
            girl.set("unlockStatus", UNLOCKABLE);
        for (const Value& guard : girl["formations"].items()) guards.insert(splitText(guard, ':')[0].text());
    }
    Value peoples = List();
    for (const Value& partner : role.own("2.4")["partners"].items()) {
        const std::string key = numberToString(partner["id"].number());
        // 2 marks a partner who already guards somebody, 1 one who is free.
        peoples.add(key + (guards.contains(key) ? ":2" : ":1"));
    }
    const Value offer = LocalServer::row(DIC_MALL_OUTFIT_CONFIG, TICKET, "fatherKey", 0, "mallType");
    answer.set("peoples", peoples);
    // A game that was paid for and isn't over is one more, which costs nothing.
    const bool isWaiting = isGameWaiting(role);
    // With a limit of 5 and 2 bought today 3 are left, or 4 while a paid game is waiting.
    answer.set("ticketLimits", offer["limitString"].number() - role.own("harem")["boughtToday"].number() +
                                   (isWaiting ? 1 : 0));
    answer.set("ticketPrice", isWaiting ? Value("1:0") : offer["priceString"]);
    return answer;
}

Value unlock(Role& role, const Value& key) {
    Value girl = companions(role).find("beautyKey", key);
    // Asking again gives no second welcome.
    if (girl["unlockStatus"] == UNLOCKED) return Record();
    // The conditions are checked afresh, so she may still be LOCKED in the record when they have
    // just been fulfilled.
    if (girl.isNothing() || !isMet(role, key)) throw Refusal{NOT_MET};
    girl.set("unlockStatus", UNLOCKED);
    // With an "intyId" of 7 this gives "2:7:5#2:7101:1#2:7104:2": five of the gift she likes, then
    // the two fixed items.
    showLater(role, role.give("2:" + LocalServer::row(DIC_HAREM, key)["intyId"].text() + WELCOME));
    return Record();
}

// --- Gifts and evenings

Value takeGift(Role& role, const Value& fields) {
    const Value girl = companion(role, fields["targetKey"]), item = fields["baseOutfitId"];
    const double count = countOf(fields["count"]);
    // She takes only the item that her row names. The check stands before the payment, so a wrong
    // gift costs nothing.
    if (!(LocalServer::row(DIC_HAREM, girl["beautyKey"])["intyId"] == item)) throw Refusal{WRONG};
    role.pay("2:" + item.text() + ":" + numberToString(count));
    bringNearer(role, girl, count * LocalServer::itemRow(item)["intimate"].number());
    return Record{{"intimateLv", girl["intimateLv"]}, {"intimate", girl["intimate"]}};
}

// Free once in each of the two windows, else for an invitation.
bool isFree(LocalServer& server, double last) {
    const double now = server.now();
    for (const Value& window : splitText(configOf(10), ':').items()) {
        const Value hours = splitText(window, '-');
        const double begins = TimeUtil::getSecTime(hours[0].integer(), now / 1000),
                     ends = TimeUtil::getSecTime(hours[1].integer(), now / 1000);
        // The window that holds the present moment decides. In one from 12 to 14, an evening at
        // 12:30 makes another at 13:00 cost an invitation, while one from the day before doesn't
        // matter.
        if (now >= begins && now <= ends) return last <= begins || last >= ends;
    }
    return false;
}

Value spendEvening(LocalServer& server, Role& role, const Value& key) {
    Value girl = companion(role, key);
    if (girl["intimateLv"].number() < LocalServer::row(DIC_HAREM, key)["loveLimit"].number())
        throw Refusal{NOT_NEAR};
    // Has to be asked before "makeloveTime" is overwritten. An evening paid for between the
    // windows doesn't use up the next free one, as it lies before that begins.
    if (!isFree(server, girl["makeloveTime"].number())) {
        if (role.itemCount(INVITATION) < 1) throw Refusal{110003};
        role.changeItem(INVITATION, -1);
    }
    girl.set("makeloveTime", server.now());
    const double stamina = staminaOf(girl["intimateLv"]);
    role.change(RESOURCE_TI_LI, stamina);
    // The stamina has been added already; "loveSomething" only tells how much it was.
    return Record{{"makeloveTime", server.now()}, {"loveSomething", "1:5:" + numberToString(stamina)}};
}

// --- What they ask for

Value taskOf(const Value& girl, int further = 0) {
    // `further` is 0 for the task she has now and 1 for the one after it; nothing when the table
    // has no such row.
    return LocalServer::row(DIC_HAREMTASK, girl["beautyKey"], "baseBeauty",
                            girl["taskKey"].integer() + further, "taskKey");
}

// "335:10:1": the dungeon point 10 was won.
double progressOf(Role& role, const Value& task) {
    // All or nothing: with "335:10:1" a "duplicateIndex" of 9 gives 0, and 10 or more gives 1.
    const Value fields = splitText(task["completeCondition"], ':');
    return role["duplicateIndex"].number() >= fields[1].number() ? fields[2].number() : 0;
}

// How far it is follows by itself.
Value takeTask(Role& role, const Value& key) {
    Value girl = companion(role, key);
    const Value task = taskOf(girl, 1);
    // Asking again while a task is running changes nothing. "taskKey" moves on here and not in
    // endTask, so a finished task keeps its number until the next is taken.
    if (girl["taskComplete"] == TASK_TAKEN) return girl;
    if (task.isNothing()) throw Refusal{WRONG};
    if (girl["intimateLv"].number() < task["intimate"].number()) throw Refusal{NOT_NEAR};
    girl.merge(Record{{"taskKey", task["taskKey"]}, {"taskValue", 0}, {"taskComplete", TASK_TAKEN}});
    return girl;
}

Value endTask(Role& role, const Value& key) {
    Value girl = companion(role, key);
    const Value task = taskOf(girl);
    // A task that isn't running gives an empty answer, so its reward can't be fetched twice.
    if (!(girl["taskComplete"] == TASK_TAKEN)) return Record();
    // Worked out anew, because "taskValue" is only brought up to date by lookAfter once a second.
    if (progressOf(role, task) == 0) throw Refusal{NOT_FULFILLED};
    girl.set("taskComplete", NO_TASK);
    role.show(role.give(task["something"]));
    return Record();
}

// Reports changes only: an unlocked status is no longer LOCKED at the next round, and a task whose
// value stayed the same is passed over.
void lookAfter(Role& role) {
    Value changes = List();
    for (Value girl : companions(role).items()) {
        if (girl["unlockStatus"] == LOCKED && isMet(role, girl["beautyKey"])) {
            girl.set("unlockStatus", UNLOCKABLE);
            role.push("10.100", Record{{"beautyKey", girl["beautyKey"]}});
        }
        if (!(girl["taskComplete"] == TASK_TAKEN)) continue;
        const double value = progressOf(role, taskOf(girl));
        if (girl["taskValue"] == value) continue;
        girl.set("taskValue", value);
        changes.add(
            Record{{"beautyKey", girl["beautyKey"]}, {"taskKey", girl["taskKey"]}, {"taskValue", value}});
    }
    if (!changes.empty()) role.push("10.102", Record{{"changes", changes}});
}

// --- Who guards them

Value placeGuard(Role& role, const Value& fields) {
    Value girl = companion(role, fields["beautyKey"]), guards = List();
    const std::string key = fields["peopleKey"].text();
    if (role.partner(key).isNothing()) throw Refusal{WRONG};
    // The place he held so far, 0 if none. Whoever stands where he is going gets it in exchange.
    Value before = 0;
    for (const Value& guard : girl["formations"].items())
        if (const Value parts = splitText(guard, ':'); parts[0] == key) before = parts[1];
    for (const Value& guard : girl["formations"].items()) {
        const Value parts = splitText(guard, ':');
        if (parts[0] == key) continue;
        // With "11:1" and "12:2", sending 11 to place 2 moves 12 to 1. Had 11 stood nowhere, 12
        // would get 0 and drop out.
        const Value place = parts[1] == fields["position"] ? before : parts[1];
        if (place.isYes()) guards.add(parts[0].text() + ":" + place.text());
    }
    // Without a position, or with 0, he is just taken off.
    if (fields["position"].isYes()) guards.add(key + ":" + fields["position"].text());
    girl.set("formations", guards);
    return Record();
}

} // namespace

void bringNearer(Role& role, Value companion, double points) {
    const double value = companion["intimate"].number() + points;
    // The level follows from the total, so one large gift can skip several levels.
    const int before = companion["intimateLv"].integer(), level = levelOf(value);
    companion.set("intimate", value);
    companion.set("intimateLv", level);
    // Comes after the new level is stored, and is left out while the level stays the same.
    if (level != before) role.refreshPartners();
    role.push("10.101", Record{{"beautyKey", companion["beautyKey"]},
                               {"level", level},
                               {"intimate", value},
                               {"change", points},
                               {"levelup", level > before ? 1 : 0}});
}

void meetCompanions(Role& role) {
    constexpr int STRANGERS = 2;
    double points = 2300;
    const Value girls = companions(role);
    // Leaves out the last two of the list, which must therefore hold at least two.
    for (Value girl : girls.items().first(girls.size() - STRANGERS)) {
        if (!isMet(role, girl["beautyKey"])) continue;
        girl.set("unlockStatus", UNLOCKED);
        girl.set("intimate", points);
        girl.set("intimateLv", levelOf(points));
        // Shrinks only after one who was met: the first gets 2300 points, the next 1380, then 828.
        points *= 0.6;
    }
}

void showLater(Role& role, const std::string& awards) {
    // The name must be the one that serveHarem registers with onTime, which shows the awards.
    role.later(3.5, "presents", awards);
}

void serveHarem(LocalServer& server) {
    server.onTime("presents", [](Role& role, const Value& awards) { role.show(awards); });
    server.on("10.0", [&server](Role& role, const Value&) { return everybody(server, role); });
    server.on("10.1", [&server](Role& role, const Value& fields) {
        return spendEvening(server, role, fields["beautyKey"]);
    });
    server.on("10.6", [](Role& role, const Value& fields) { return unlock(role, fields["beautyKey"]); });
    server.on("10.7", takeGift);
    server.on("10.13", [](Role& role, const Value& fields) { return placeGuard(role, fields); });
    server.on("10.18", [](Role& role, const Value& fields) { return takeTask(role, fields["beautyKey"]); });
    server.on("10.19", [](Role& role, const Value& fields) { return endTask(role, fields["beautyKey"]); });
    server.onSecond([](Role& role) { lookAfter(role); });
    // Gives back the tickets that everybody takes off the daily limit.
    server.onNewDay([](Role& role) { role.own("harem").set("boughtToday", 0); });
    serveQuestions(server);
    serveVisits(server);
    serveMarks(server);
}
