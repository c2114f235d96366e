#include "game/data/tables.h"
#include "localserver/local_server.h"

#include <algorithm>

// --- The gifts that wait in the hall

static void leaveGift(Role& role, double now, const char* name, const std::string& description,
                      const std::string& awards) {
    role.own("19.3")["gifts"].add(Record{{"giftKey", role.newKey()},
                                         {"giftName", name},
                                         {"description", description},
                                         {"modifyTime", now},
                                         {"something", awards}});
}

// Every day brings provisions, and a purchase of diamonds: nobody can pay on this machine. The offers come
// one after the other, the dearest last.
static void leaveDailyGifts(Role& role, double now) {
    constexpr double DAY = 86400000;
    constexpr int KEPT_DAYS = 7, DEAREST = 7;
    std::erase_if(role.own("19.3")["gifts"].list(),
                  [&](const Value& gift) { return gift["modifyTime"].number() < now - KEPT_DAYS * DAY; });
    leaveGift(role, now, "每日补给", "江湖路远，带上这些再出门。", "2:7125:20#1:2:10000");
    const Value offer = LocalServer::row(DIC_VIPPAY, std::min(role["createDays"].integer(), DEAREST));
    leaveGift(role, now, "今日充值",
              "这台机器上没有充值渠道，今天的" + offer["money"].text() + "元由掌柜代付，贵宾等级照样提升。",
              "1:16:" + offer["zuanShi"].text());
}

static Value takeGift(Role& role, const Value& fields) {
    std::vector<Value>& gifts = role.own("19.3")["gifts"].list();
    auto gift =
        std::ranges::find_if(gifts, [&](const Value& one) { return one["giftKey"] == fields["giftKey"]; });
    if (gift == gifts.end()) throw Refusal{WRONG};
    const Value awards = (*gift)["something"];
    gifts.erase(gift);
    role.show(role.give(awards));
    return Record();
}

// --- The gift for the first purchase of diamonds

static Value takeFirstPay(Role& role) {
    if (!role.own("1.1")["payCount"].isYes() || role["firstPay"] == 1) throw Refusal{WRONG};
    role.set("firstPay", 1);
    role.show(role.give(LocalServer::setting("FIRST_PAY_SOMETHING")));
    return Record();
}

void serveRewards(LocalServer& server) {
    server.on("19.4", takeGift);
    server.onNewDay([&server](Role& role) { leaveDailyGifts(role, server.now()); });
    server.on("20.6", [](Role& role, const Value&) { return takeFirstPay(role); });
}
