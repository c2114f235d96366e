// What depends on how far a role has come, and what the shops sell: worked out from the role and the tables,
// so that no two answers disagree.
#include "game/data/tables.h"
#include "localserver/local_server.h"

#include <array>
#include <map>

// The tasks as 17.4 lists them. Those of a day begin anew each morning.
static Value tasks(Role& role) {
    constexpr int DAILY = 1;
    Value tasks = List();
    for (const Value::Entry& entry : LocalServer::table(DIC_TASK).fields()) {
        const Value &row = entry.value, key = row["someKey"];
        const int kind = row["conditionType"].integer();
        const double value =
            row["targetType"] == DAILY ? role.countedToday(kind, key) : role.counted(kind, key);
        tasks.add(Record{{"baseKey", row["id"]}, {"value", value}, {"section", 0}});
    }
    return tasks;
}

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
static Value further(const Value& before, const Value& after, const char* value) {
    Value further = List();
    for (size_t i = 0; i < before.size() && i < after.size(); i++) {
        const int place = static_cast<int>(i);
        if (!(before[place][value] == after[place][value])) further.add(after[place]);
    }
    return further;
}

void serveProgress(LocalServer& server) {
    server.on("17.4", [](Role& role, const Value&) {
        return Record{{"systems", tasks(role)}, {"beautys", List()}};
    });
    server.on("20.3", [](Role& role, const Value&) { return Record{{"completes", activities(role)}}; });
    server.onSecond([told = std::map<std::string, std::array<Value, 2>>()](Role& role) mutable {
        auto& [toldTasks, toldActivities] = told[role.account];
        const Value newTasks = tasks(role), newActivities = activities(role);
        const Value changes = further(toldTasks, newTasks, "value");
        if (!changes.empty()) role.push("17.100", Record{{"changes", changes}});
        Value texts = List();
        for (const Value& one : further(toldActivities, newActivities, "complete").items())
            texts.add(one["baseKey"].text() + ":" + one["complete"].text());
        if (!texts.empty()) role.push("20.100", Record{{"changes", texts}});
        toldTasks = newTasks;
        toldActivities = newActivities;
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
