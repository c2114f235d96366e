// Tasks, the requests of companions among them, and achievements: how far a role is, and what it gets for
// them.
#include "game/data/tables.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <map>
#include <set>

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

// Nobody is asked for something behind a door that is closed to him.
static bool isOpen(Role& role, const Value& module) {
    return LocalServer::row(DIC_MODULES, module).isNothing() ||
           std::ranges::count(role["openSystems"].items(), module) > 0;
}

// What partners learn: a level, one of a skill, and experience up to the end of their level.
enum class Lesson { Level, Skill, Experience };

// Whether some partner can learn that. Whoever may still rise can learn everything.
static bool canLearn(Role& role, Lesson lesson) {
    return std::ranges::any_of(role.own("2.4")["partners"].items(), [&](const Value& partner) {
        const Value stars = LocalServer::row(DIC_BASE_PARTNER, partner["fatherid"])["stars"];
        if (mayRise(stars, partner["level"].integer(), role["level"])) return true;
        if (lesson == Lesson::Skill)
            return std::ranges::any_of(partner["skills"].items(), [&](const Value& skill) {
                return isReadyFor(nextSkillLevel(partner, skill), partner, role["level"]);
            });
        const Value level = LocalServer::row(DIC_LEVEL, partner["level"], "level", stars, "starKey");
        return lesson == Lesson::Experience && partner["exps"].number() < level["exp"].number();
    });
}

// Nor for what he can't do within the day: exchange more often than his VIP level allows, draw more cards
// than he can pay for, or teach those who know everything.
static bool isWithinReach(Role& role, const Value& row) {
    constexpr int DRAWS_OF_CARDS = 15001, SKILLS = 6001, PILLS = 14006;
    const Value kind = row["conditionType"], key = row["someKey"], target = row["valueString"];
    if (kind == PURCHASES) {
        const Value offer = LocalServer::row(DIC_MALL_SPECIAL, key, "someKey", target.number(), "times");
        return !offer.isNothing() && offer["viplv"].number() <= role.vipLevel();
    }
    if (kind == PARTNER_LEVELS) return canLearn(role, Lesson::Level);
    if (kind == REQUESTS && key == SKILLS) return canLearn(role, Lesson::Skill);
    if (kind == REQUESTS && key == PILLS) return canLearn(role, Lesson::Experience);
    if (kind == REQUESTS && key == DRAWS_OF_CARDS) {
        const Value terms = splitText(LocalServer::setting("CARD_SELECT_NORMAL_CONFIGS"), '#');
        return role.itemCount(terms[1].integer()) + role.amount(RESOURCE_YOU_XI_BI) / terms[0].number() >=
               target.number();
    }
    return true;
}

// What he has begun today stays.
static Value systems(Role& role) {
    Value entries = List();
    for (const Value::Entry& row : LocalServer::table(DIC_TASK).fields()) {
        if (!isOpen(role, row.value["gotoModule"])) continue;
        const Value entry = entryOf(role, row.value);
        if (!(row.value["targetType"] == DAILY) || entry["value"].isYes() || isWithinReach(role, row.value))
            entries.add(entry);
    }
    return entries;
}

// Each companion asks for another thing every day, and one who knows the player well for two. That stays
// until night, whatever opens meanwhile.
static Value requests(Role& role) {
    std::vector<int> rows;
    for (const Value::Entry& row : LocalServer::table(DIC_HAREM_TASK).fields())
        if (isOpen(role, row.value["gotoModule"]) && isWithinReach(role, row.value))
            rows.push_back(row.value["id"].integer());
    Value today = role.own("requestsToday"), entries = List();
    std::set<int> taken;
    for (const Value::Entry& asked : today.fields())
        for (const Value& row : asked.value.items()) taken.insert(row.integer());
    for (const Value& companion : role.own("10.0")["beautys"].items()) {
        if (!(companion["unlockStatus"] == 1)) continue;
        const Value key = companion["beautyKey"];
        const size_t count = companion["intimateLv"].integer() < TRUSTING ? 1 : 2;
        if (!today.has(key.text())) today.set(key.text(), List());
        Value asked = today[key.text()];
        auto next = static_cast<size_t>(role["createDays"].number() + key.number());
        for (; asked.size() < count && taken.size() < rows.size(); next++)
            if (const int row = rows[next % rows.size()]; taken.insert(row).second) asked.add(row);
        for (const Value& row : asked.items()) {
            Value entry = entryOf(role, LocalServer::row(DIC_HAREM_TASK, row));
            entry.set("beautyKey", key.number());
            entries.add(entry);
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

// What the day's tasks have brought and nobody has fetched, though he could.
static std::string unfetched(Role& role) {
    std::string awards;
    if (!isOpen(role, MODULE_TASK)) return awards;
    for (const auto& [table, entries] :
         {std::pair{DIC_TASK, systems(role)}, {DIC_HAREM_TASK, requests(role)}})
        for (const Value& entry : entries.items()) {
            const Value row = LocalServer::row(table, entry["baseKey"]),
                        targets = splitText(row["valueString"], ':');
            if (!(row["targetType"] == DAILY)) continue;
            for (int section = entry["section"].integer();
                 !targets[section].isNothing() &&
                 isReached(row, entry["value"].number(), targets[section].number());
                 section++)
                awards += "#" + splitText(row["something"], ',')[section].text();
        }
    return awards;
}

void serveTasks(LocalServer& server) {
    server.on("17.4", [](Role& role, const Value&) {
        return Record{{"systems", systems(role)}, {"beautys", requests(role)}};
    });
    server.on("17.5", getAwards);
    server.onNewDay([](Role& role) {
        role.owe("tasks", unfetched(role));
        for (const char* day : {"tasksToday", "requestsToday"}) role.record.set(day, {});
    });
    // Tells which are new or further than a second ago.
    server.onSecond([told = std::map<std::string, std::map<int, double>>()](Role& role) mutable {
        auto& known = told[role.account];
        const bool isFirst = known.empty();
        Value changes = List(), added = Record{{"systems", List()}, {"beautys", List()}};
        auto compare = [&](const Value& entries, const char* kind) {
            for (const Value& entry : entries.items()) {
                const double value = entry["value"].number();
                const auto [place, isNew] = known.try_emplace(entry["baseKey"].integer(), value);
                if (isNew)
                    added[kind].add(entry);
                else if (std::exchange(place->second, value) != value)
                    changes.add(entry);
            }
        };
        compare(systems(role), "systems");
        compare(requests(role), "beautys");
        if (isFirst) return;
        if (!added["systems"].empty() || !added["beautys"].empty()) role.push("17.101", added);
        if (!changes.empty()) role.push("17.100", Record{{"changes", changes}});
    });
}
