#include "localserver/growth.h"

#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

// The attributes that a partner's record names have the ids from 1 to here (table 1).
static constexpr int NAMED = 11;
using Attributes = std::array<double, NAMED>;
static constexpr int PASSIVE = 3;

// The others are percentages, which come on top in a fight.
using Percentages = std::map<int, double>;

static void add(Attributes& sum, const Value& list, Percentages* percentages = nullptr) {
    for (const Value& entry : splitText(list, '#').items()) {
        const Value fields = splitText(entry, ':');
        const int id = fields[0].integer();
        if (id >= 1 && id <= NAMED)
            sum[static_cast<size_t>(id - 1)] += fields[1].number();
        else if (percentages && id > NAMED)
            (*percentages)[id] += fields[1].number();
    }
}

static double worthOf(int id) {
    return LocalServer::row(DIC_PROPERTY, id)["combat"].number() / 10;
}

static double strengthOf(const Attributes& sum, const Percentages& percentages) {
    constexpr double ONE_PER_CENT = 40;
    double strength = 0;
    for (int id = 1; id <= NAMED; id++) strength += sum[static_cast<size_t>(id - 1)] * worthOf(id);
    for (auto& [id, percent] : percentages) strength += percent * ONE_PER_CENT;
    return strength;
}

// What the steps of a ladder add up to: by whom it is for, and by the step.
using Ladder = std::map<int, std::map<int, Attributes>>;

static Ladder readLadder(int table, const char* whose, const char* step) {
    Ladder ladder;
    for (const Value::Entry& row : LocalServer::table(table).fields()) {
        Attributes& gain = ladder[row.value[whose].integer()][row.value[step].integer()];
        add(gain, row.value["additions"]);
        add(gain, row.value["extraString"]);
        // The gear that a quality takes stays with who wore it.
        for (const Value& gear : splitText(row.value["equips"], '#').items())
            add(gain, LocalServer::row(DIC_PROP_EQUIPMENT, gear)["additions"]);
    }
    for (auto& [key, steps] : ladder) {
        Attributes sum{};
        for (auto& [number, gain] : steps) {
            std::ranges::transform(sum, gain, sum.begin(), std::plus());
            gain = sum;
        }
    }
    return ladder;
}

static void climb(Attributes& sum, const Ladder& ladder, int whose, int step) {
    auto steps = ladder.find(whose);
    if (steps == ladder.end()) return;
    auto next = steps->second.upper_bound(step);
    if (next == steps->second.begin()) return;
    std::ranges::transform(sum, std::prev(next)->second, sum.begin(), std::plus());
}

// Every further level of the skills that strike lets his attack count for one per cent more.
static double strengthOfSkills(const Value& partner, double attack) {
    constexpr int ATTACK = 2;
    double levels = 0;
    for (const Value& skill : partner["skills"].items())
        if (!(LocalServer::row(DIC_FIGHT_SKILL, skill["fatherKey"])["skillType"] == PASSIVE))
            levels += skill["level"].number() - 1;
    return attack * worthOf(ATTACK) * levels / 100;
}

// A passive skill says in its title what it raises: "攻击+{0}".
static std::string passiveOf(const Value& partner) {
    for (const Value& skill : partner["skills"].items())
        if (const Value row = LocalServer::row(DIC_FIGHT_SKILL, skill["fatherKey"]);
            row["skillType"] == PASSIVE)
            return promisedIn(formatWithParamsEx(row["titleDetails"],
                                                 row["baseValue"].number() +
                                                     skill["level"].number() * row["growthValue"].number()));
    return {};
}

Value attributesOf(const Value& partner, const Value& more) {
    static const Ladder levels = readLadder(DIC_LEVEL, "starKey", "level"),
                        realms = readLadder(DIC_UP_JINGJIE, "baseId", "reamIndex"),
                        qualities = readLadder(DIC_UP_QUALITY, "baseId", "quality");
    const int base = partner["fatherid"].integer();
    const Value row = LocalServer::row(DIC_BASE_PARTNER, base);
    Attributes sum{};
    add(sum, row["attributes"]);
    climb(sum, levels, row["stars"].integer(), partner["level"].integer() - 1);
    climb(sum, realms, base, partner["realm"].integer());
    climb(sum, qualities, base, partner["quality"].integer() - 1);
    for (const Value& gear : partner["equips"].items()) {
        constexpr int WORN = 1;
        const Value fields = splitText(gear, ':');
        if (fields[1] == WORN) add(sum, LocalServer::row(DIC_PROP_EQUIPMENT, fields[0])["additions"]);
    }
    Percentages percentages;
    add(sum, passiveOf(partner), &percentages);
    add(sum, more, &percentages);

    Value attributes = Record();
    for (int id = 1; id <= NAMED; id++)
        attributes.set(LocalServer::row(DIC_PROPERTY, id)["varName"].view(),
                       sum[static_cast<size_t>(id - 1)]);
    std::string list;
    for (auto& [id, percent] : percentages)
        list += (list.empty() ? "" : "#") + std::to_string(id) + ":" + shortNumber(percent);
    attributes.set("percentages", list);
    attributes.set("combat", std::floor(strengthOf(sum, percentages) +
                                        strengthOfSkills(partner, attributes["attack"].number())));
    return attributes;
}

double strengthOf(const Value& attributes) {
    Attributes sum{};
    Percentages percentages;
    add(sum, attributes, &percentages);
    return std::floor(strengthOf(sum, percentages));
}

std::string promisedIn(const std::string& words) {
    // Its row has another name.
    static constexpr const char* HEALING = "治疗效果";
    constexpr int HEALING_ID = 13;
    std::string list;
    auto look = [&](const std::string& name, const Value& id, bool isPercentage) {
        const size_t at = words.find(name + "+");
        if (name.empty() || at == std::string::npos) return;
        const size_t from = at + name.size() + 1, end = words.find_first_not_of("0123456789.", from);
        if ((end != std::string::npos && words[end] == '%') == isPercentage)
            list += (list.empty() ? "" : "#") + id.text() + ":" + words.substr(from, end - from);
    };
    for (const Value::Entry& row : LocalServer::table(DIC_PROPERTY).fields())
        look(row.value["displayName"].text(), row.key, row.value["pType"].isYes());
    look(HEALING, HEALING_ID, true);
    return list;
}

Value grownPartner(const Value& base, int level, int quality) {
    const Value row = LocalServer::row(DIC_BASE_PARTNER, base), stars = row["stars"];
    int realm = 0;
    for (const Value::Entry& step : LocalServer::table(DIC_PARTNER_LEVEL).fields())
        if (step.value["sKey"] == stars && step.value["level"].number() <= level)
            realm = std::max(realm, step.value["fKey"].integer());
    Value skills = List();
    for (const char* skill : {"commonSkills", "powerSkills", "passiveSkills"})
        skills.add(Record{{"id", row[skill]}, {"fatherKey", row[skill]}, {"level", level}});
    Value partner =
        Record{{"fatherid", row["id"]},
               {"id", row["id"]},
               {"leader", 0},
               {"level", level},
               {"realm", realm},
               {"quality", quality},
               {"fives", 0},
               {"exps", LocalServer::row(DIC_LEVEL, level - 1, "level", stars, "starKey")["exp"].number()},
               {"position", 0},
               {"equips", List()},
               {"skills", skills}};
    partner.merge(attributesOf(partner));
    return partner;
}
