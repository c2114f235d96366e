// The activities of the server, the progress that they share with the carnival, and what waits behind the
// tabs of their window: the presents of the first days, the opening fund, gifts for VIPs, exchanges and gift
// codes.
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <map>

// What the client has no names for: the server's own activities, and its exchanges.
static constexpr int ACTIVITIES = 880, EXCHANGES = 881;

// --- When they run: from the first day on that the role plays, and again when they are over

static constexpr int LAST_DAY = 10;

// Reading also writes: the first call of a round stores the present time as its beginning, and
// later calls return it. The step for a new day clears it when the round is over, so the next call
// begins another round.
static double begun(Role& role, LocalServer& server) {
    Value state = role.own("activities");
    if (!state.has("begun")) state.set("begun", server.now());
    return state["begun"].number();
}

// --- How far the role is

// Everybody else on this server: how many have bought diamonds, and how many the fund. More do each day.
static constexpr double PAYERS = 60, PAYERS_A_DAY = 6, FUNDS_A_DAY = 19;

// On day 1 this is 60, on day 3 it is 60 + 6 * 2 = 72, and one more once the role has paid itself.
static double payers(Role& role) {
    return PAYERS + PAYERS_A_DAY * (role["createDays"].number() - 1) +
           (role.own("1.1")["payCount"].isYes() ? 1 : 0);
}

static double complete(Role& role, const Value& row) {
    // What somebody pays is counted in money.
    constexpr int MONEY = 1, ALL_PAYERS = 5;
    const int kind = row["actionType"].integer();
    const Value key = row["someKey"];
    // The two special keys must be tested before the general case for payments, which would
    // otherwise count them for today alone. Payments never reach the last line, so onceDay has no
    // say in how they are counted.
    if (kind == RECHARGED && key == ALL_PAYERS) return payers(role);
    if (kind == RECHARGED && key == MONEY)
        return role.counted(kind, key) / LocalServer::setting("PAY_SCALE").number();
    if (kind == RECHARGED) return role.countedToday(kind);
    return row["onceDay"].isYes() ? role.countedToday(kind, key) : role.counted(kind, key);
}

// The numbers of the stages whose awards the role has had, of what begins anew each day today.
static Value taken(Role& role, const Value& row) {
    // onceDay is asked first, so a daily row that also has beginDays is kept with today's and is
    // emptied with them.
    Value all = role.own(row["onceDay"].isYes() ? "activitiesToday"
                         : row.has("beginDays") ? "carnival"
                                                : "activities");
    const std::string key = row["id"].text();
    // An empty list is stored at the first look, so that what is returned is the role's own list.
    // takeAwards adds to it directly and relies on that.
    if (!all.has(key)) all.set(key, List());
    return all[key];
}

static Value progress(Role& role) {
    Value entries = List();
    for (int table : {DIC_CARNIVAL, ACTIVITIES})
        for (const Value::Entry& row : LocalServer::table(table).fields())
            entries.add(Record{{"baseKey", row.value["id"]},
                               {"complete", complete(role, row.value)},
                               {"sections", taken(role, row.value)}});
    return entries;
}

// One stage's part of a row's targets or awards.
static Value stageOf(const Value& row, const char* column, int step) {
    // With a valueString of "10,50,100", step 2 gives the second part of the column. A row with a
    // single target returns its column whole at step 1, so commas within its award don't cut it.
    // Steps count from 1, and one past the end gives nothing, which callers use to find the end.
    const bool isOne = splitText(row["valueString"], ',').size() < 2;
    return isOne && step == 1 ? row[column] : splitText(row[column], ',')[step - 1];
}

static bool isEarned(Role& role, const Value& row, int step) {
    constexpr int AT_MOST = 1;
    // The comparison may stand in either column, and type goes first. The VIP level needed is the
    // part of conditions after the colon.
    const Value comparison = row["type"].isNothing() ? row["compareType"] : row["type"],
                needsVip = splitText(row["conditions"], ':')[1];
    const double value = complete(role, row), target = stageOf(row, "valueString", step).number();
    // A value of 0 means that nothing has been done yet. Without this test, a row that asks for at
    // most 10 would be earned from the start; with it, 3 is enough and 0 isn't.
    return value != 0 && (comparison == AT_MOST ? value <= target : value >= target) &&
           role.vipLevel() >= needsVip.number();
}

static void takeAwards(Role& role, const Value& fields) {
    // The server's own activities are searched first, so a number found in both tables means the
    // activity and not the carnival's row.
    Value row = LocalServer::row(ACTIVITIES, fields["baseKey"]);
    if (row.isNothing()) row = LocalServer::row(DIC_CARNIVAL, fields["baseKey"]);
    const int step = fields["rIndrx"].integer();
    // Must come before stageOf, which subtracts 1 from the step to find the part.
    if (step < 1) throw Refusal{WRONG};
    // Catches a step past the last stage, and also a number that is in neither table.
    if (stageOf(row, "valueString", step).isNothing()) throw Refusal{WRONG};
    if (std::ranges::count(taken(role, row).items(), step)) throw Refusal{HAD_ALREADY};
    if (!isEarned(role, row, step)) throw Refusal{TOO_EARLY};
    // All refusals lie above this line, so a refused request has changed nothing. The stage is
    // noted before the award is given out.
    taken(role, row).add(step);
    role.show(role.give(stageOf(row, "something", step)));
}

// What the day that ends has brought and nobody has fetched, though he could.
static std::string unfetched(Role& role, LocalServer& server) {
    // Counts up to the role's recorded day, not up to now. With 2 days passed, a row whose
    // disableDays is 3 still counts, and one with 2 is over.
    const int before = TimeUtil::getDaysPassed(begun(role, server), role.record["day"].number());
    std::string awards;
    for (const Value::Entry& entry : LocalServer::table(ACTIVITIES).fields()) {
        const Value& row = entry.value;
        if (!row["onceDay"].isYes() || before >= row["disableDays"].integer()) continue;
        // The stages of a row have no stored count; the first step without a target ends the loop.
        for (int step = 1; !stageOf(row, "valueString", step).isNothing(); step++)
            if (isEarned(role, row, step) && !std::ranges::count(taken(role, row).items(), step))
                awards += "#" + stageOf(row, "something", step).text();
    }
    return awards;
}

static void serveProgress(LocalServer& server) {
    server.on("20.3", [](Role& role, const Value&) { return Record{{"completes", progress(role)}}; });
    server.on("20.4", [&server](Role& role, const Value&) {
        Value activities = List();
        for (const Value::Entry& row : LocalServer::table(ACTIVITIES).fields()) {
            // The row belongs to the table that all roles share. Without the copy, one role's
            // beginTime would be written into it for everybody.
            Value activity = row.value.copy();
            activity.merge(Record{{"baseKey", activity["id"]},
                                  {"compareType", activity["type"]},
                                  {"conditions", activity["conditions"].text()},
                                  {"beginTime", begun(role, server)}});
            activities.add(activity);
        }
        return Record{{"dynamics", activities}};
    });
    server.on("20.5", [](Role& role, const Value& fields) {
        takeAwards(role, fields);
        return Record();
    });
    // Tells what is further than a second ago.
    server.onSecond([told = std::map<std::string, std::map<int, double>>()](Role& role) mutable {
        // What each account was last told lives in the handler itself, not in the role's record,
        // so it starts empty with the server.
        auto& known = told[role.account];
        // Must be read before the loop, which fills the map.
        const bool isFirst = known.empty();
        Value changes = List();
        for (const Value& entry : progress(role).items()) {
            const double complete = entry["complete"].number();
            double& before = known[entry["baseKey"].integer()];
            // Stores the new value and compares the old one in a single step. An entry not seen
            // before counts as 0.
            if (std::exchange(before, complete) != complete)
                changes.add(entry["baseKey"].text() + ":" + numberToString(complete));
        }
        // The first pass just notes where everything stands; otherwise all progress above 0 would
        // be pushed as if it had just been made.
        if (!isFirst && !changes.empty()) role.push("20.100", Record{{"changes", changes}});
    });
    server.onNewDay([&server](Role& role) {
        // Has to come before the daily list is emptied below: unfetched reads there what was
        // already taken, and would owe those awards a second time.
        role.owe("activities", unfetched(role, server));
        role.record.set("activitiesToday", {});
        // What was counted counts on, and what was paid for it isn't paid again.
        if (TimeUtil::getDaysPassed(begun(role, server), server.now()) >= LAST_DAY) {
            // The beginning is cleared rather than set, so the next call of begun chooses it. The
            // exchange counts go with it, which lets each offer be used up to its limit again.
            role.own("activities").set("begun", {});
            role.record.set("exchanged", {});
        }
        Value fund = role.own("20.0");
        fund.set("totalCount", fund["totalCount"].number() + FUNDS_A_DAY);
    });
}

// --- The opening fund: "buyCount" is the player's own, "totalCount" that of the server

static Value buyFund(Role& role, const Value&) {
    constexpr int VIP_LEVEL_NEEDED = 2, NEEDS_VIP = 120001, HAS_FUND = 120004;
    Value fund = role.own("20.0");
    if (fund["buyCount"].isYes()) throw Refusal{HAS_FUND};
    if (role.vipLevel() < VIP_LEVEL_NEEDED) throw Refusal{NEEDS_VIP};
    // The payment stands before the fund is marked, so a refusal thrown from there leaves buyCount
    // unset.
    role.pay(LocalServer::setting("ACTIVITY_BUY_PRICE"));
    fund.set("buyCount", 1);
    // The role's own purchase counts among those of the server, and so helps towards the rewards
    // that depend on the total.
    fund.set("totalCount", fund["totalCount"].number() + 1);
    return fund;
}

static Value takeFundReward(Role& role, const Value& fields) {
    Value fund = role.own("20.0"), taken = fund["records"];
    const Value row = LocalServer::row(DIC_FUND, fields["welfareIndex"]);
    if (row.isNothing()) throw Refusal{WRONG};
    if (std::ranges::count(taken.items(), row["id"])) throw Refusal{HAD_ALREADY};
    // Two sorts of reward: one needs the role's own fund and the level after the colon in
    // conditions, the other just enough buyers on the whole server, whether or not the role is one
    // of them.
    const bool isReached = row["welfareType"].isYes()
                               ? fund["buyCount"].isYes() &&
                                     role["level"].number() >= splitText(row["conditions"], ':')[1].number()
                               : fund["totalCount"].number() >= row["conQF"].number();
    if (!isReached) throw Refusal{TOO_EARLY};
    // taken is the list inside the fund, so the fund returned below already holds the new number.
    taken.add(row["id"]);
    role.show(role.give(row["something"]));
    return fund;
}

// --- Presents, gifts, codes and exchanges

static Value takeLoginPrize(Role& role, const Value& fields) {
    const Value day = fields["sevenIndex"], awards = LocalServer::row(DIC_DAILY_SIGN, day)["sevenSomething"];
    Value taken = role["sevenDays"];
    // Days that have passed stay open: on day 3 the presents of days 1 to 3 can be had. A day
    // without a row is refused in the same way as one still to come.
    if (awards.isNothing() || day.number() > role["createDays"].number()) throw Refusal{TOO_EARLY};
    if (std::ranges::count(taken.items(), day)) throw Refusal{HAD_ALREADY};
    taken.add(day);
    role.show(role.give(awards));
    return Record{{"sevenDays", taken}};
}

static Value buyGift(Role& role, const Value& fields) {
    const Value gift = LocalServer::row(DIC_VIP_GIFT, fields["packageKey"]);
    Value bought = role.own("20.0")["packages"];
    constexpr int HAS_GIFT = 120005;
    if (gift.isNothing()) throw Refusal{WRONG};
    if (std::ranges::count(bought.items(), gift["id"])) throw Refusal{HAS_GIFT};
    // The VIP level and the price come before the gift is noted, so that a refusal in either
    // leaves it to be bought later.
    role.needVip(gift["viplv"]);
    // The price is put into the same text form as an award: 60 becomes "1:1:60".
    role.pay("1:1:" + gift["price"].text());
    bought.add(gift["id"]);
    role.show(role.give(gift["something"]));
    return Record();
}

static Value redeem(Role& role, const Value& fields) {
    constexpr const char *CODE = "江湖有礼", *GIFT = "1:1:200#2:7125:30#2:7103:3";
    constexpr int NO_SUCH_CODE = 105001, USED = 105002;
    if (!(fields["giftCode"] == CODE)) throw Refusal{NO_SUCH_CODE};
    Value codes = role.own("giftCodes");
    // Each role can use the code once; the mark stays in its own record.
    if (codes.has(CODE)) throw Refusal{USED};
    codes.set(CODE, 1);
    role.show(role.give(GIFT));
    return Record();
}

// How often the role has made each exchange, those of the carnival among them.
static Value exchanged(Role& role) {
    return role.own("exchanged");
}

static Value exchange(Role& role, const Value& fields) {
    const Value key = fields["convertKey"];
    // Offers of the carnival are found here as well, as a second choice after the server's own.
    // Both share one set of counts, by number.
    Value offer = LocalServer::row(EXCHANGES, key);
    if (offer.isNothing()) offer = LocalServer::row(DIC_ACTIVITY_SALE, key);
    const double before = exchanged(role)[key.text()].number();
    constexpr int NO_MORE = 120006;
    if (offer.isNothing()) throw Refusal{WRONG};
    // before is the count of earlier exchanges: with a limit of 3, the counts 0, 1 and 2 pass and
    // 3 is refused.
    if (before >= offer["limitCount"].number()) throw Refusal{NO_MORE};
    role.pay(offer["fromSomething"]);
    // The count is kept under the key's text, the form in which it is read above.
    exchanged(role).set(key.text(), before + 1);
    role.show(role.give(offer["toSomething"]));
    return Record();
}

void serveActivities(LocalServer& server) {
    serveProgress(server);
    server.on("20.1", buyFund);
    server.on("20.2", takeFundReward);
    server.on("2.14", takeLoginPrize);
    server.on("20.7", buyGift);
    server.on("5.2", redeem);
    server.on("20.8", [&server](Role& role, const Value&) {
        Value offers = List(), counts = List();
        for (const Value::Entry& row : LocalServer::table(EXCHANGES).fields()) {
            // Copied for the same reason as the activities: beginTime differs from role to role
            // and mustn't reach the shared table.
            Value offer = row.value.copy();
            offer.merge(Record{{"convertKey", offer["id"]}, {"beginTime", begun(role, server)}});
            offers.add(offer);
        }
        // Counts go out as text, so offer 12 made twice is "12:2". Offers never made have no
        // entry.
        for (const Value::Entry& count : exchanged(role).fields())
            counts.add(count.key.text() + ":" + count.value.text());
        return Record{{"converts", offers}, {"counts", counts}};
    });
    server.on("20.9", exchange);
}
