// Tasks, the requests of companions among them, and achievements: how far a role is, and what it gets for
// them.
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "localserver/local_server.h"

#include <map>

static constexpr int DAILY = 1;
// The level of intimacy from which a companion asks for more.
static constexpr int TRUSTING = 5;

// How many sections of each have brought their awards: of a day's tasks today.
static Value sections(Role& role, const Value& row) {
    return role.own(row["targetType"] == DAILY ? "tasksToday" : "tasksEver");
}

static Value entryOf(Role& role, const Value& row) {
    const int kind = row["conditionType"].integer();
    const Value key = row["someKey"];
    return Record{
        {"baseKey", row["id"]},
        {"value", row["targetType"] == DAILY ? role.countedToday(kind, key) : role.counted(kind, key)},
        {"section", sections(role, row)[row["id"].text()].number()}};
}

static Value systems(Role& role) {
    Value entries = List();
    for (const Value::Entry& row : LocalServer::table(DIC_TASK).fields())
        entries.add(entryOf(role, row.value));
    return entries;
}

// Each companion asks for another thing every day, and one who knows the player well for two.
static Value requests(Role& role) {
    std::vector<Value> rows;
    for (const Value::Entry& row : LocalServer::table(DIC_HAREM_TASK).fields()) rows.push_back(row.value);
    Value entries = List();
    const double day = role["createDays"].number();
    for (const Value& companion : role.own("10.0")["beautys"].items()) {
        if (!(companion["unlockStatus"] == 1)) continue;
        const double key = companion["beautyKey"].number();
        int count = companion["intimateLv"].integer() < TRUSTING ? 1 : 2;
        for (auto next = static_cast<size_t>(day + key); count && entries.size() < rows.size(); next++) {
            Value entry = entryOf(role, rows[next % rows.size()]);
            if (!entries.find("baseKey", entry["baseKey"]).isNothing()) continue;
            entry.set("beautyKey", key);
            entries.add(entry);
            count--;
        }
    }
    return entries;
}

static bool isReached(const Value& row, double value, double target) {
    constexpr int AT_MOST = 1;
    return value != 0 && (row["type"] == AT_MOST ? value <= target : value >= target);
}

static Value getAwards(Role& role, const Value& fields) {
    const Value key = fields["baseKey"];
    Value row = LocalServer::row(DIC_TASK, key);
    Value entry = systems(role).find("baseKey", key);
    if (row.isNothing()) {
        row = LocalServer::row(DIC_HAREM_TASK, key);
        entry = requests(role).find("baseKey", key);
    }
    const int section = entry["section"].integer();
    const Value target = splitText(row["valueString"], ':')[section];
    constexpr int IS_OF_YESTERDAY = 117002;
    if (entry.isNothing()) throw Refusal{IS_OF_YESTERDAY};
    if (fields["section"].integer() <= section) throw Refusal{HAD_ALREADY};
    if (target.isNothing() || !(fields["section"] == section + 1) ||
        !isReached(row, entry["value"].number(), target.number()))
        throw Refusal{TOO_EARLY};
    sections(role, row).set(key.text(), section + 1);
    role.show(role.give(splitText(row["something"], ',')[section]));
    return Record();
}

void serveTasks(LocalServer& server) {
    server.on("17.4", [](Role& role, const Value&) {
        return Record{{"systems", systems(role)}, {"beautys", requests(role)}};
    });
    server.on("17.5", getAwards);
    server.onNewDay([](Role& role) { role.record.set("tasksToday", {}); });
    // Tells which are further than a second ago.
    server.onSecond([told = std::map<std::string, std::map<int, double>>()](Role& role) mutable {
        auto& known = told[role.account];
        const bool isFirst = known.empty();
        Value changes = List();
        for (const Value& entries : {systems(role), requests(role)})
            for (const Value& entry : entries.items()) {
                double& value = known[entry["baseKey"].integer()];
                if (std::exchange(value, entry["value"].number()) != value) changes.add(entry);
            }
        if (!isFirst && !changes.empty()) role.push("17.100", Record{{"changes", changes}});
    });
}
