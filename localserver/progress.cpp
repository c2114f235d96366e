// What depends on how far a role has come, and what the shops sell: worked out from the role and the tables,
// so that no two answers disagree.
#include "game/data/tables.h"
#include "localserver/local_server.h"

#include <map>

// The activities as 20.3 lists them.
static Value activities(Role& role) {
    Value activities = List();
    auto add = [&](const Value& key, const Value& row) {
        activities.add(Record{{"baseKey", key},
                              {"complete", role.counted(row["actionType"].integer(), row["someKey"])},
                              {"sections", List()}});
    };
    for (const Value::Entry& row : LocalServer::table(DIC_CARNIVAL).fields()) add(row.value["id"], row.value);
    for (const Value& activity : role.own("20.4")["dynamics"].items()) add(activity["baseKey"], activity);
    return activities;
}

// Which of them are further than they were a second ago.
static Value further(const Value& before, const Value& after) {
    Value texts = List();
    for (size_t i = 0; i < before.size() && i < after.size(); i++) {
        const Value one = after[static_cast<int>(i)], complete = one["complete"];
        if (!(before[static_cast<int>(i)]["complete"] == complete))
            texts.add(one["baseKey"].text() + ":" + complete.text());
    }
    return texts;
}

void serveProgress(LocalServer& server) {
    server.on("20.3", [](Role& role, const Value&) { return Record{{"completes", activities(role)}}; });
    server.onSecond([told = std::map<std::string, Value>()](Role& role) mutable {
        const Value now = activities(role), changes = further(std::exchange(told[role.account], now), now);
        if (!changes.empty()) role.push("20.100", Record{{"changes", changes}});
    });
    server.on("16.0", [](Role&, const Value& fields) {
        const Value shop = LocalServer::row(DIC_SHOP_CONFIG, fields["mallType"]);
        // Only a shop that changes its goods has a number of them and a token that changes them at once.
        const bool isChanging = shop["counts"].number() > 0;
        Value offered = List();
        for (const Value::Entry& row : LocalServer::table(DIC_MALL_OUTFIT_CONFIG).fields()) {
            const Value& one = row.value;
            if (!(one["mallType"] == fields["mallType"])) continue;
            if (isChanging && offered.size() == static_cast<size_t>(shop["counts"].integer())) break;
            offered.add(Record{{"baseMallKey", one["id"]},
                               {"fatherKey", one["fatherKey"]},
                               {"limitCount", isChanging ? 1 : one["limitString"].number(-1)},
                               {"priceString", one["priceString"]},
                               {"stime", 0},
                               {"etime", 0},
                               {"haveCount", 0}});
        }
        const std::string token = shop["something"].text();
        return Record{{"mallOutfits", offered},
                      {"lastTime", shop["intervals"].number() * 3600},
                      {"moenyCount", 0},
                      {"depleteCount", isChanging ? token.substr(0, token.rfind(':')) + ":0" : ""}};
    });
}
