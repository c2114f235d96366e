/*
 * Keeps what the server has told of the account and the role, and tells listeners when it changes.
 * takeRole builds the whole role on entering, while takeRecord and onResourceChange later update
 * single fields. The server's time is carried on by the local clock between two messages, and a
 * change of day asks for the role and the rooms' data again. Writes through the setters reach only
 * fields that exist already, so blankRole must have laid them out before.
 */
#include "game/account/model_user.h"

#include "engine/engine.h"
#include "game/account/belongings.h"
#include "game/account/entrance.h"
#include "game/account/main_controller.h"
#include "game/account/reward_gate.h"
#include "game/data/table_meta_helper.h"
#include "game/link/service_meta.h"
#include "game/session/config.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"

#include <algorithm>
#include <cmath>

// These amounts grow by themselves, and each has its own Recovery in recoveries.
static constexpr int REFILLING[] = {RESOURCE_TI_LI, RESOURCE_JING_LI, RESOURCE_SKILL_POINT};
// Stamina comes back one by one; the others say in their table row how they do.
static constexpr double SECONDS_PER_STAMINA = 360;
// How a push says that an amount has grown by itself.
static constexpr int RECOVERY_STEP = 1031;

static std::string resourceField(const Value& code) {
    return "resource_" + code.text();
}

// Nothing becomes 0, so callers can calculate at once but can't tell a missing value from a zero.
static Value valueOf(const Value& record, std::string_view key) {
    Value value = record.get(key);
    return value.isNothing() ? Value(0) : value;
}

// What a role has before the server has said anything of it. Others write into it, and only what is there can
// be written; what has opened is the exception, for until it is told every module is closed.
static Value blankRole() {
    Value role = Record();
    for (const AnswerField& field : ServiceMeta::find("2.2")->outs) role.set(field.key.view(), 0);
    // These are cleared again after the loop. A zero in openSystems would look like something
    // told.
    for (const char* notKept : {"message", "roleId", "openSystems", "resources", "restoreTimes"})
        role.set(notKept, {});
    role.merge(Record{{"id", 0}, {"buyTimes", List()}, {"sevenDays", List()}, {"firstString", ""}});
    for (auto& resource : TableMetaHelper::getData(DIC_AWARD).fields())
        role.set(resourceField(resource.value["id"]), 0);
    return role;
}

static void change(Value& record, std::string_view key, const Value& value) {
    // Drops unknown keys and missing values. An answer that leaves a field out therefore keeps the
    // old value, and callers can pass answer[field] without checking.
    if (record.has(key) && !value.isNothing()) record.set(key, value);
}

void ModelUser::takeAccount(const Value& answer) {
    Value whole = Record{{"vipLv", 0}, {"vipExp", 0}, {"payCount", 0}, {"payMoney", 0}};
    // Later layers win: the zeros, then what was known, then the answer. A payCount of 3 survives
    // an answer that doesn't mention it.
    whole.merge(userValues);
    whole.merge(answer);
    userValues = whole;
    // Stops setServerTime from beginning a new day until takeRole has set the time again.
    timeLogin = 0;
}

void ModelUser::takeRoles(const Value& roles) {
    userValues.set("roleList", roles);
    // Who plays already keeps everything until the server has described the role anew.
    if (!entrance().isInGame() && !roles.empty()) roleValues = roles[0].copy();
}

void ModelUser::takeRole(const Value& entered) {
    toldRole = Since();
    // The server answers in order: it is no older than the time that was told last.
    timeLogin = serverTime;
    // Has to run before the merge, because it compares the told day with the one still stored.
    forgetPurchases(entered);
    // Kept aside, since the merge below overwrites the list of open modules with the new one.
    const Value opened = roleValues["openSystems"];
    Value whole = blankRole();
    whole.merge(roleValues);
    whole.merge(entered.copy());
    if (entered.has("roleId")) whole.set("id", entered["roleId"]);
    for (const char* notKept : {"roleId", "message"}) whole.set(notKept, {});
    roleValues = whole;
    userValues.set("roleEnterGame", entered);
    for (const Value& resource : entered["resources"].items()) {
        // Each entry is code and amount: "3:250" sets resource_3 to 250. This follows the
        // assignment of roleValues, which would otherwise wipe the amounts.
        const Value fields = splitText(resource, ':');
        roleValues.set(resourceField(fields[0]), fields[1].number());
    }

    std::map<int, double> untilNext;
    for (const Value& wait : entered["restoreTimes"].items()) {
        // Each entry is code and milliseconds until the next point: "4:90000" gives 90 seconds for
        // code 4.
        const Value fields = splitText(wait, ':');
        untilNext[fields[0].integer()] = fields[1].number() / 1000;
    }
    for (int code : REFILLING) {
        // After a lost connection what isn't told goes on as before.
        if (recoveries.contains(code) && !untilNext.contains(code)) continue;
        // Without a told wait untilNext yields 0. That happens only for a resource that has no
        // recovery yet.
        recoveries[code].begin(getServerTime(), untilNext[code], getRoleResource(code), paceOf(code));
    }

    // After a lost connection the player sees at once what has changed meanwhile.
    if (opened.isList()) {
        // The old list is put back first, so that setModuleOpenState receives the new one while
        // the old state still stands. On the first entry there is no old list, and the merged one
        // simply stays.
        roleValues.set("openSystems", opened);
        setModuleOpenState(entered["openSystems"]);
    }
    // Listeners are told only now, when all values are complete, as they may read any of them.
    belongingsChanged();
    raise(Event::NOTIFY_TROOPS_LEVEL_UPDATE);
    raise(Event::NOTIFY_ROLE_COMBAT_UPDATE);
    raise(Event::NOTIFY_RESOURCE_UPDATE, Record{{"changes", List()}});
    raise(Event::VIP_LEVEL_UP);
    raise(Event::PAY_DATA_UPDATE);
    raise(ROLE_TOLD);
}

Value ModelUser::getUserValue(std::string_view key) const {
    return valueOf(userValues, key);
}

void ModelUser::setUserValue(std::string_view key, const Value& value) {
    change(userValues, key, value);
}

Value ModelUser::getRoleValue(std::string_view key) const {
    return valueOf(roleValues, key);
}

void ModelUser::setRoleValue(std::string_view key, const Value& value) {
    change(roleValues, key, value);
}

// --- Resources

double ModelUser::getRoleResource(const Value& code) const {
    return getRoleValue(resourceField(code)).number();
}

void ModelUser::setRoleResource(const Value& code, double amount) {
    setRoleValue(resourceField(code), amount);
}

Recovery::Pace ModelUser::paceOf(int code) const {
    if (code == RESOURCE_TI_LI) {
        // The limit grows with each level already passed. With a start of 100 and 5 for each of
        // the levels 1 and 2, a player at level 3 has 110.
        double max = TableMetaHelper::getSystemByKey("MAXPHYSICAL_INIT_VALUE").number();
        const int level = getLevel();
        for (auto& row : TableMetaHelper::getData(DIC_TEAMLEVEL).fields())
            if (row.value["id"].number() < level) max += row.value["physical"].number();
        return {max, 1, SECONDS_PER_STAMINA};
    }
    const Value row = TableMetaHelper::getData(DIC_AWARD)[std::to_string(code)];
    // The row reads minutes, step, limit: "10:1:20" becomes a limit of 20 and a step of 1 every
    // 600 seconds. The step is at least 1, even where the row gives less.
    const Value fields = splitText(row["restores"], ':');
    return {fields[2].number(), std::max(1.0, fields[1].number()), fields[0].number() * 60};
}

Recovery ModelUser::getRecovery(int code) const {
    auto found = recoveries.find(code);
    // A resource that doesn't refill gets a default Recovery, and looking it up adds nothing to
    // the map.
    return found == recoveries.end() ? Recovery() : found->second;
}

void ModelUser::onResourceChange(const Value& push) {
    if (!succeeded(push) || !push["changes"].isList()) return;
    const double now = getServerTime();
    for (const Value& changed : push["changes"].items()) {
        const int code = changed["code"].integer();
        // The old amount must be read before the new one is stored, for the recovery needs both.
        const double before = getRoleResource(code), after = changed["cvalue"].number();
        setRoleResource(code, after);
        if (std::ranges::find(REFILLING, code) != std::end(REFILLING))
            recoveries[code].change(now, before, after, paceOf(code), push["changeType"] == RECOVERY_STEP);
    }
    // Whoever hears of it finds the partners' tips done.
    belongingsChanged();
    raise(Event::NOTIFY_RESOURCE_UPDATE,
          Record{{"changes", push["changes"].copy()}, {"changeType", push["changeType"]}});
}

// --- Days

double ModelUser::getServerTime() const {
    return std::floor(getServerMilliseconds() / 1000);
}

double ModelUser::getServerMilliseconds() const {
    // Time is the last told value plus what has passed since. Before the server has told any, the
    // device's clock stands in.
    return std::floor(serverTime > 0 ? serverTime + toldTime.seconds() * 1000 : engine().wallClock() * 1000);
}

double ModelUser::getCreateTime() const {
    return std::floor(getRoleValue("createTime").number() / 1000);
}

// The number of the day at that moment where the game servers stand.
static double dayOfServers(double time) {
    // Milliseconds become hours, are shifted by the zone and cut into days. In zone 8, hour 15
    // gives 23 / 24 and day 0, while hour 17 gives 25 / 24 and day 1.
    return std::floor((time / 3600e3 + config().SERVER_TIME_ZONE) / 24);
}

void ModelUser::setServerTime(double time) {
    // Written this way it turns away NaN as well as zero and negative times.
    if (!(time > 0)) return;
    // The role was described before anybody knew the time.
    if (serverTime <= 0) timeLogin = time - toldRole.seconds() * 1000;
    // Time and stopwatch are always renewed together, as getServerMilliseconds adds one to the
    // other.
    serverTime = time;
    toldTime = Since();
    // No day can begin before a role is in the game; takeRole sets the time to compare with.
    if (!timeLogin || !entrance().isInGame()) return;
    // Abroad the server's midnight is another one than the player's.
    const bool isNewDay =
        TimeUtil::getDaysPassed(timeLogin, time) > 0 || dayOfServers(time) > dayOfServers(timeLogin);
    if (isNewDay) beginDay();
}

void ModelUser::beginDay() {
    // Moved forward first, or the next message from the server would begin the same day again.
    timeLogin = serverTime;
    // The role comes first, then the rooms' data, and the red points last, when all of it is
    // there.
    lookAgain([this] {
        auto& controller = home.get<MainController>();
        controller.cacheBaseData([&controller] { controller.checkRedTipsFromcacheBaseData(); });
    });
}

ModelUser::FirstPay ModelUser::getFirstPayRewardState() const {
    // A purchase is checked first, so the stored firstPay counts only for somebody who has paid.
    if (getUserValue("payCount").number() <= 0) return NothingBought;
    return getRoleValue("firstPay") == 1 ? RewardTaken : RewardWaits;
}

void ModelUser::sendSign(Done done) {
    ask(
        "2.13", {},
        [this](const Value& answer) {
            for (const char* field : {"signs", "signStatus"}) setRoleValue(field, answer[field]);
            raise(Event::DAY_SIGN_SUC, Record{{"responseData", answer}});
        },
        std::move(done));
}

void ModelUser::sendLoginPrize(int day, Done done) {
    const Done answered = home.get<RewardGate>().close(std::move(done));
    // The gate hands back an empty Done when this request may not go out. Otherwise its own Done
    // replaces the caller's and has to be the one passed on.
    if (!answered) return;
    ask(
        "2.14", Record{{"sevenIndex", day}},
        [this, day](const Value& answer) {
            setRoleValue("sevenDays", answer["sevenDays"]);
            raise(Event::GET_LOGIN_PRIZE_SUC, Record{{"baseId", day}});
        },
        answered);
}

void ModelUser::lookAgain(std::function<void()> heard) {
    // Serves both of send's callbacks, so whoever waits goes on after a failure too. The wrapper
    // allows an empty function.
    auto over = [heard = std::move(heard)] {
        if (heard) heard();
    };
    send(
        "2.2", Record{{"roleId", getRoleValue("id")}},
        [this, over](const Value& answer) {
            if (succeeded(answer)) takeRecord(answer);
            over();
        },
        over);
}

// On a new day nothing was bought yet, which a server needn't say.
void ModelUser::forgetPurchases(const Value& record) {
    // If day 5 is stored and 6 is told, the purchases are cleared. The same day leaves them alone.
    if (record["createDays"].integer() > getDay()) setRoleValue("buyTimes", List());
}

void ModelUser::takeRecord(const Value& record) {
    auto signedSoFar = [this] {
        return List{getRoleValue("signs"), getRoleValue("signStatus"), getRoleValue("monthDays")};
    };
    const Value before = signedSoFar();
    // Runs before the loop, which overwrites the stored day. If the record brings buyTimes, the
    // loop then fills them in again.
    forgetPurchases(record);
    for (const char* field : {"signs", "signStatus", "monthDays", "sevenDays", "createDays", "buyTimes",
                              "firstPay", "skyfateIndex", "avatar"})
        setRoleValue(field, record[field]);
    // The sign event goes out only if one of the three values has changed, the others every time.
    if (!(before == signedSoFar())) raise(Event::DAY_SIGN_SUC);
    raise(Event::ACTIVITY_CARNIVAL_DATA_UPDATE);
    raise(Event::PAY_DATA_UPDATE);
    raise(ROLE_TOLD);
}

void ModelUser::useGiftCode(const std::string& giftCode) {
    askEach("5.2", Record{{"giftCode", giftCode}}, {});
}

void ModelUser::serchRoleBattle(const Value& roleKey, Answered answered) {
    send("2.19", Record{{"roleKey", roleKey}}, std::move(answered));
}
