#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"

#include <algorithm>

// --- The opening fund: "buyCount" is the player's own, "totalCount" that of the server.

static Value buyFund(Role& role, const Value&) {
    Value fund = role.own("20.0");
    if (fund["buyCount"].isYes()) throw Refusal{WRONG};
    role.pay(LocalServer::setting("ACTIVITY_BUY_PRICE"));
    fund.set("buyCount", 1);
    fund.set("totalCount", fund["totalCount"].number() + 1);
    return fund;
}

static Value takeFundReward(Role& role, const Value& fields) {
    Value fund = role.own("20.0"), taken = fund["records"];
    const Value row = LocalServer::row(DIC_FUND, fields["welfareIndex"]);
    if (row.isNothing() || std::ranges::count(taken.items(), row["id"])) throw Refusal{WRONG};
    const bool isReached = row["welfareType"].isYes()
                               ? fund["buyCount"].isYes() &&
                                     role["level"].number() >= splitText(row["conditions"], ':')[1].number()
                               : fund["totalCount"].number() >= row["conQF"].number();
    if (!isReached) throw Refusal{WRONG};
    taken.add(row["id"]);
    role.show(role.give(row["something"]));
    return fund;
}

// Gifts that wait for the player.
void serveRewards(LocalServer& server) {
    server.on("20.1", buyFund);
    server.on("20.2", takeFundReward);
    // The one for the first purchase of diamonds.
    server.on("20.6", [](Role& role, const Value&) {
        if (!role.own("1.1")["payCount"].isYes() || role["firstPay"] == 1) throw Refusal{WRONG};
        role.set("firstPay", 1);
        role.show(role.give(LocalServer::setting("FIRST_PAY_SOMETHING")));
        return Record();
    });
}
