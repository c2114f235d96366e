/*
 * Hands out gifts that a role fetches himself: those waiting in the hall and the one for his first
 * purchase. Each new day removes gifts older than a week and leaves two more in the role's record
 * under "19.3". A request names one by its giftKey; it is taken from the list and its award text
 * is given or, for the innkeeper's present, booked as a purchase. The gift for the first purchase
 * depends on the role's payCount and is marked by a flag, so it is given once.
 */
#include "game/text/texts.h"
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

// Nobody can pay on this machine, so the innkeeper does: his present counts as a purchase of diamonds.
static constexpr const char* PRESENT = "掌柜的红包";

// Every day brings provisions and that.
static void leaveDailyGifts(Role& role, double now) {
    constexpr double DAY = 86400000;
    constexpr int KEPT_DAYS = 7;
    // Goes by modifyTime, the moment the gift was left. It runs before the new gifts are added, so
    // what wasn't fetched within seven days is gone.
    std::erase_if(role.own("19.3")["gifts"].list(),
                  [&](const Value& gift) { return gift["modifyTime"].number() < now - KEPT_DAYS * DAY; });
    leaveGift(role, now, "每日补给", "江湖路远，带上这些再出门。", "2:7125:20#1:2:10000");
    leaveGift(role, now, PRESENT, "钱掌柜翻错账页，算成他欠你一百钻。快收下，VIP等级也会提升。", "1:1:100#1:4:100");
}

static Value takeGift(Role& role, const Value& fields) {
    std::vector<Value>& gifts = role.own("19.3")["gifts"].list();
    auto gift =
        std::ranges::find_if(gifts, [&](const Value& one) { return one["giftKey"] == fields["giftKey"]; });
    constexpr int IS_GONE = 119001;
    if (gift == gifts.end()) throw Refusal{IS_GONE};
    // Award and name are read before the erase, after which the iterator must not be used any
    // more.
    const Value awards = (*gift)["something"];
    const bool isPresent = (*gift)["giftName"] == PRESENT;
    gifts.erase(gift);
    // The present is known by its name alone. Its amount is the third part of the first award, 100
    // in "1:1:100", and goes through recharge instead of give; the client is shown the whole text.
    if (isPresent) role.recharge(awardSplit(awards)[0][2].number());
    role.show(isPresent ? awards : Value(role.give(awards)));
    return Record();
}

// --- The gift for the first purchase of diamonds

static Value takeFirstPay(Role& role) {
    // The flag is asked first, so somebody who had the gift hears that and not that he is too
    // early.
    if (role["firstPay"] == 1) throw Refusal{HAD_ALREADY};
    if (!role.own("1.1")["payCount"].isYes()) throw Refusal{TOO_EARLY};
    role.set("firstPay", 1);
    role.show(role.give(LocalServer::setting("FIRST_PAY_SOMETHING")));
    return Record();
}

void serveRewards(LocalServer& server) {
    server.on("19.4", takeGift);
    server.onNewDay([&server](Role& role) { leaveDailyGifts(role, server.now()); });
    server.on("20.6", [](Role& role, const Value&) { return takeFirstPay(role); });
}
